#pragma once

#include <algorithm>
#include <array>
#include <cstring>
#include <deque>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string_view>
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

template <class... Args>
struct Listener {
    ListenerKey Key;
    std::function<bool()> Alive;
    std::function<void(Args...)> Call;
};

/// Holds the target weakly: a `Ref` to what the engine owns, a weak pointer to what is shared.
template <class T, class C, class... Args>
Listener<Args...> Listen(T* target, void (C::*operation)(Args...)) {
    const ListenerKey key = ListenerKey::Of(target, operation);
    if constexpr (requires { target->weak_from_this(); }) {
        std::weak_ptr weak = target->weak_from_this();
        if (weak.expired()) throw std::logic_error("A listener that nobody owns yet, as in its constructor");
        return {key, [weak] { return !weak.expired(); },
                [weak, target, operation](Args... args) {
                    if (auto alive = weak.lock()) (target->*operation)(args...);
                }};
    } else {
        Ref<T> ref = target;
        return {key, [ref] { return ref != nullptr; },
                [ref, operation](Args... args) {
                    if (T* alive = ref.Get()) (alive->*operation)(args...);
                }};
    }
}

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
        Change().push_back({{},
                            [alive] { return *alive; },
                            [alive, call = std::move(call)](Args... args) {
                                if (*alive) call(args...);
                            }});
        return Subscription(std::move(alive));
    }

    /// For components, assets, and objects that inherit `enable_shared_from_this`; ends by itself when they die.
    template <class T, class C>
    void Add(T* target, void (C::*operation)(Args...)) {
        Change().push_back(Detail::Listen(target, operation));
    }

    template <class T, class C>
    void Remove(T* target, void (C::*operation)(Args...)) {
        if (!listeners_) return;
        const auto key = Detail::ListenerKey::Of(target, operation);
        auto& list = Change();
        const auto found = std::find_if(list.rbegin(), list.rend(), [&](const auto& l) { return l.Key == key; });
        if (found != list.rend()) list.erase(std::next(found).base());
    }

    void Raise(Args... args) const {
        const auto list = listeners_;  // keeps the list of this moment alive
        if (!list) return;
        for (const auto& listener : *list) listener.Call(args...);
    }

    /// The same with a barrier around every listener.
    void RaiseGuarded(Args... args) const {
        const auto list = listeners_;
        if (!list) return;
        for (const auto& listener : *list) {
            Guarded([&] { listener.Call(args...); });
        }
    }

    bool HasListeners() const {
        return listeners_ &&
               std::any_of(listeners_->begin(), listeners_->end(), [](const auto& l) { return l.Alive(); });
    }
    void Clear() { listeners_ = nullptr; }

private:
    using List = std::vector<Detail::Listener<Args...>>;

    /// The list to change: a copy when a raise holds the current one. Dead listeners leave on the way.
    List& Change() {
        if (!listeners_) listeners_ = std::make_shared<List>();
        if (listeners_.use_count() > 1) listeners_ = std::make_shared<List>(*listeners_);
        std::erase_if(*listeners_, [](const auto& listener) { return !listener.Alive(); });
        return *listeners_;
    }

    std::shared_ptr<List> listeners_;
};

/// For what is called in every tick or frame: each (object, operation) once, changes made during a pass take effect
/// after it, and every callback has a barrier of its own.
template <class... Args>
class CallbackSet {
public:
    template <class T, class C>
    void Add(T* target, void (C::*operation)(Args...)) {
        if (Entry* known = Find(Detail::ListenerKey::Of(target, operation))) {
            known->Removed = false;
        } else {
            entries_.push_back({Detail::Listen(target, operation)});
        }
    }

    template <class T, class C>
    void Remove(T* target, void (C::*operation)(Args...)) {
        if (Entry* known = Find(Detail::ListenerKey::Of(target, operation))) known->Removed = true;
        Clean();
    }

    void Run(Args... args) {
        const bool outermost = !std::exchange(running_, true);
        for (size_t i = 0, count = entries_.size(); i < count; ++i) {
            Guarded([&] { entries_[i].Callback.Call(args...); });
        }
        if (outermost) running_ = false;
        Clean();
    }

    bool Empty() const { return entries_.empty(); }

private:
    struct Entry {
        Detail::Listener<Args...> Callback;
        bool Removed = false;
    };

    /// Not a dead one: another object may live at its address by now.
    Entry* Find(const Detail::ListenerKey& key) {
        const auto found = std::find_if(entries_.begin(), entries_.end(), [&](const Entry& entry) {
            return entry.Callback.Key == key && entry.Callback.Alive();
        });
        return found == entries_.end() ? nullptr : &*found;
    }
    void Clean() {
        if (running_) return;
        std::erase_if(entries_, [](const Entry& entry) { return entry.Removed || !entry.Callback.Alive(); });
    }

    std::deque<Entry> entries_;  // a callback stays where it is while others are added
    bool running_ = false;
};

}  // namespace Engine
