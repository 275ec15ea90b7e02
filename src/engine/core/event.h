#pragma once

#include <algorithm>
#include <array>
#include <cstring>
#include <functional>
#include <list>
#include <memory>
#include <stdexcept>
#include <string_view>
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

    struct Hash {
        size_t operator()(const ListenerKey& key) const {
            size_t operation;
            std::memcpy(&operation, key.Operation.data(), sizeof operation);
            return std::hash<const void*>()(key.Object) ^ operation * 31;
        }
    };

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

    /// Raises with a barrier around every listener.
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
    CallbackSet() = default;
    CallbackSet(const CallbackSet&) = delete;
    CallbackSet& operator=(const CallbackSet&) = delete;

    template <class T, class C>
    void Add(T* target, void (C::*operation)(Args...)) {
        const auto key = Detail::ListenerKey::Of(target, operation);
        if (const auto known = byKey_.find(key); known != byKey_.end()) {
            if (known->second->Callback.Alive()) {
                known->second->Removed = false;
                return;
            }
            Forget(known->second);  // another object lived at this address
        }
        callbacks_.push_back({Detail::Listen(target, operation)});
        byKey_[key] = std::prev(callbacks_.end());
    }

    template <class T, class C>
    void Remove(T* target, void (C::*operation)(Args...)) {
        const auto known = byKey_.find(Detail::ListenerKey::Of(target, operation));
        if (known == byKey_.end()) return;
        if (running_) {
            known->second->Removed = true;
        } else {
            Forget(known->second);
        }
    }

    void Run(Args... args) {
        const bool outermost = !std::exchange(running_, true);
        size_t left = callbacks_.size();
        for (auto entry = callbacks_.begin(); left > 0; ++entry, --left) {
            Guarded([&] { entry->Callback.Call(args...); });
        }
        if (!outermost) return;
        running_ = false;
        for (auto entry = callbacks_.begin(); entry != callbacks_.end();) {
            const auto next = std::next(entry);
            if (entry->Removed || !entry->Callback.Alive()) Forget(entry);
            entry = next;
        }
    }

    bool Empty() const { return callbacks_.empty(); }

private:
    struct Entry {
        Detail::Listener<Args...> Callback;
        bool Removed = false;
    };
    using Entries = std::list<Entry>;

    /// During a pass the entry stays, since the pass may stand at it.
    void Forget(typename Entries::iterator entry) {
        const auto known = byKey_.find(entry->Callback.Key);
        if (known != byKey_.end() && known->second == entry) byKey_.erase(known);
        if (running_) {
            entry->Removed = true;
        } else {
            callbacks_.erase(entry);
        }
    }

    Entries callbacks_;  // in the order added
    std::unordered_map<Detail::ListenerKey, typename Entries::iterator, Detail::ListenerKey::Hash> byKey_;
    bool running_ = false;
};

}  // namespace Engine
