#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <list>
#include <memory>
#include <stdexcept>
#include <string_view>
#include <tuple>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/ref.h"

namespace Engine {

/// Inside a catch block: logs the failure as an exception entry of the engine log.
void LogCaught(std::string_view where = {});

/// Runs a call behind a barrier: a failure is logged as an exception entry of the engine log. False when it failed.
template <class Call>
bool Guarded(Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        LogCaught();
        return false;
    }
}

/// Ends a listener when it dies. It outlives the event safely.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::shared_ptr<bool> alive) : alive_(std::move(alive)) {}
    Subscription(Subscription&&) noexcept = default;
    Subscription& operator=(Subscription&& other) noexcept {
        std::swap(alive_, other.alive_);
        return *this;
    }
    ~Subscription() { Reset(); }

    void Reset() {
        if (alive_) *alive_ = false;
        alive_ = nullptr;
    }

private:
    std::shared_ptr<bool> alive_;
};

namespace Detail {

/// Names a listener by object and operation, whatever their types.
struct ListenerKey {
    const void* Object = nullptr;
    std::array<unsigned char, 2 * sizeof(void*)> Operation{};

    bool operator==(const ListenerKey&) const = default;

    template <class T, class Operation>
    static ListenerKey Of(const T* object, Operation operation) {
        ListenerKey key{object, {}};
        static_assert(sizeof operation <= sizeof key.Operation);
        std::memcpy(key.Operation.data(), &operation, sizeof operation);
        return key;
    }
};

/// What an event calls. The arguments travel as a pointer to an `Arguments<…>`, so that lists of listeners are the same
/// for all events.
struct Listener {
    ListenerKey Key;
    std::function<void(void* arguments)> Call;
    // It lives as long as one of these: its subscription, its shared object, or what the engine owns.
    std::shared_ptr<const bool> Subscribed;
    std::weak_ptr<const void> Shared;
    AnyRef Owned;

    bool IsAlive() const;
    void Run(void* arguments) const;
};

template <class... Args>
using Arguments = std::tuple<std::remove_reference_t<Args>*...>;

template <class T, class C, class... Args>
Listener Listen(T* target, void (C::*operation)(Args...)) {
    Listener listener{ListenerKey::Of(target, operation),
                      [object = static_cast<C*>(target), operation](void* arguments) {
                          std::apply([&](auto*... args) { (object->*operation)(*args...); },
                                     *static_cast<Arguments<Args...>*>(arguments));
                      }};
    if constexpr (requires { target->weak_from_this(); }) {
        listener.Shared = target->weak_from_this();
        if (listener.Shared.expired()) throw std::logic_error("A listener that nobody owns yet, as in its constructor");
    } else {
        listener.Owned = Ref<T>(target);
    }
    return listener;
}

class ListenerList {
public:
    void Add(Listener listener) { Change().push_back(std::move(listener)); }
    void Remove(const ListenerKey& key);
    void Raise(void* arguments) const;
    void RaiseGuarded(void* arguments) const;
    bool HasListeners() const;
    void Clear() { listeners_ = nullptr; }

private:
    /// The list to change: a copy when a raise holds the current one. Dead listeners leave on the way.
    std::vector<Listener>& Change();

    std::shared_ptr<std::vector<Listener>> listeners_;
};

class ListenerSet {
public:
    void Add(Listener listener);
    void Remove(const ListenerKey& key);
    void Run(void* arguments);
    bool Empty() const { return listeners_.empty(); }

private:
    struct Entry {
        Listener Callback;
        bool Removed = false;
    };
    using Entries = std::list<Entry>;
    struct Hash {
        size_t operator()(const ListenerKey& key) const;
    };

    /// During a pass the entry stays, since the pass may stand at it.
    void Forget(Entries::iterator entry);

    Entries listeners_;  // in the order added
    std::unordered_map<ListenerKey, Entries::iterator, Hash> byKey_;
    bool running_ = false;
};

}  // namespace Detail

/// Listeners run in the order added, over the list as it was when the raise began: one removed meanwhile is still
/// called if it lives, one added is not, a dead one never. A listener that throws stops the raise. The same listener
/// added twice runs twice; one removal takes the latest.
template <class... Args>
class Event {
public:
    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    /// Runs until the subscription dies.
    Subscription Subscribe(std::function<void(Args...)> call) {
        auto alive = std::make_shared<bool>(true);
        listeners_.Add({{},
                        [call = std::move(call)](void* arguments) {
                            std::apply([&](auto*... args) { call(*args...); },
                                       *static_cast<Detail::Arguments<Args...>*>(arguments));
                        },
                        alive});
        return Subscription(std::move(alive));
    }

    /// For components, assets, and objects that inherit `enable_shared_from_this`; ends by itself when they die.
    template <class T, class C>
    void Add(T* target, void (C::*operation)(Args...)) {
        listeners_.Add(Detail::Listen(target, operation));
    }

    template <class T, class C>
    void Remove(T* target, void (C::*operation)(Args...)) {
        listeners_.Remove(Detail::ListenerKey::Of(target, operation));
    }

    void Raise(Args... args) const {
        Detail::Arguments<Args...> arguments(&args...);
        listeners_.Raise(&arguments);
    }

    /// Raises with a barrier around every listener.
    void RaiseGuarded(Args... args) const {
        Detail::Arguments<Args...> arguments(&args...);
        listeners_.RaiseGuarded(&arguments);
    }

    bool HasListeners() const { return listeners_.HasListeners(); }
    void Clear() { listeners_.Clear(); }

private:
    Detail::ListenerList listeners_;
};

/// For what is called in every tick or frame: each (object, operation) once, changes made during a pass take effect
/// after it, and every callback has a barrier of its own.
template <class... Args>
class CallbackSet {
public:
    CallbackSet() = default;
    CallbackSet(const CallbackSet&) = delete;
    CallbackSet& operator=(const CallbackSet&) = delete;

    template <class T, class C>
    void Add(T* target, void (C::*operation)(Args...)) {
        callbacks_.Add(Detail::Listen(target, operation));
    }
    template <class T, class C>
    void Remove(T* target, void (C::*operation)(Args...)) {
        callbacks_.Remove(Detail::ListenerKey::Of(target, operation));
    }
    void Run(Args... args) {
        Detail::Arguments<Args...> arguments(&args...);
        callbacks_.Run(&arguments);
    }
    bool Empty() const { return callbacks_.Empty(); }

private:
    Detail::ListenerSet callbacks_;
};

}  // namespace Engine
