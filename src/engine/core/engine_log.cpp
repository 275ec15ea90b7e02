/*
 * Sends each log entry to standard error and then to the subscribed listeners. The list holds weak
 * pointers, so the object returned by Subscribe alone decides how long a listener stays. Write
 * locks the list just to collect the living ones and calls them afterwards. Exceptions are turned
 * into text by Describe and take the same path.
 */
#include "engine/core/engine_log.h"

#include <cxxabi.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <mutex>
#include <typeinfo>
#include <vector>

namespace Engine {

namespace {

struct Listeners {
    std::mutex Lock;
    std::vector<std::weak_ptr<EngineLog::Listener>> All;
};

// Never destroyed: static objects may log while the process ends.
Listeners& TheListeners() {
    static auto& listeners = *new Listeners;
    return listeners;
}

// One flag per thread: an entry from another thread still gets through while this one is busy with
// its listeners.
thread_local bool writing = false;

}  // namespace

void EngineLog::Write(EngineLogType type, std::string_view text, std::string_view trace) {
    // A listener that logs would otherwise call itself for ever.
    if (writing) return;
    writing = true;

    // Text "a" with trace "b" prints as "a\nb\n", without doubling a line end that is already
    // there. Listeners get the two unchanged.
    std::string line(text);
    if (!trace.empty()) line.append(line.ends_with('\n') ? "" : "\n").append(trace);
    if (!line.ends_with('\n')) line += '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);

    // Called without the lock, so that a listener may take locks that other logging threads hold.
    std::vector<std::shared_ptr<Listener>> listeners;
    {
        std::lock_guard guard(TheListeners().Lock);
        // Expired entries leave here. The shared pointers keep the others alive during the calls,
        // so a listener whose subscription ends meanwhile may still be called once.
        std::erase_if(TheListeners().All, [&](const auto& listener) {
            if (auto living = listener.lock()) listeners.push_back(std::move(living));
            return listener.expired();
        });
    }
    for (const auto& listener : listeners) {
        try {
            (*listener)(std::string(text), std::string(trace), type);
        } catch (const std::exception& failure) {
            std::fprintf(stderr, "A listener of the engine log failed: %s\n", failure.what());
        } catch (...) {
            std::fputs("A listener of the engine log failed\n", stderr);
        }
    }
    writing = false;
}

void EngineLog::Write(const std::exception& failure, std::string_view trace) {
    Write(EngineLogType::Exception, Describe(failure), trace);
}

std::shared_ptr<void> EngineLog::Subscribe(Listener listener) {
    auto subscription = std::make_shared<Listener>(std::move(listener));
    std::lock_guard guard(TheListeners().Lock);
    TheListeners().All.push_back(subscription);
    return subscription;
}

std::string Describe(const std::exception& failure) {
    const char* mangled = typeid(failure).name();
    // The demangler allocates with malloc, hence std::free. On failure it returns null, and the
    // raw type name is used.
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr),
                                                           std::free);
    std::string text = std::string(name ? name.get() : mangled) + ": " + failure.what();
    // Follows nested exceptions inwards, giving "A: x; cause: B: y". A cause that is no
    // std::exception adds nothing.
    try {
        std::rethrow_if_nested(failure);
    } catch (const std::exception& cause) {
        text += "; cause: " + Describe(cause);
    } catch (...) {
    }
    return text;
}

}  // namespace Engine
