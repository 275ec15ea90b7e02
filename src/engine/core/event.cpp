/*
 * Runs the listeners behind Event and CallbackSet and logs what they throw. ListenerList raises
 * over a snapshot, and a change during a raise works on a copy. ListenerSet keeps one list with an
 * index by key and puts off erasing until the outermost pass ends. Both ask Listener::Run, which
 * skips the dead.
 */
#include "engine/core/event.h"

#include <algorithm>

#include "engine/core/engine_log.h"
#include "engine/core/failure_context.h"

namespace Engine {

void LogCaught(std::string_view where) {
    if (where.empty()) where = FailureContext::Current();
    try {
        // Rethrows the exception being handled to learn its type; outside a catch block this would
        // end the process.
        throw;
    } catch (const std::exception& failure) {
        EngineLog::Write(failure, where);
    } catch (...) {
        EngineLog::Write(EngineLogType::Exception, "Unknown failure", where);
    }
}

namespace Detail {

// A subscription flag decides alone. Otherwise an owned reference counts if one was ever set, and
// the weak pointer if not.
bool Listener::IsAlive() const {
    if (Subscribed) return *Subscribed;
    return Owned.WasSet() ? bool(Owned) : !Shared.expired();
}

void Listener::Run(void* arguments) const {
    // Holds a shared object until its call returns, even if the listener drops the last other
    // owner.
    const auto keep = Shared.lock();
    if (IsAlive()) Call(arguments);
}

// ---- Events ----

std::vector<Listener>& ListenerList::Change() {
    if (!listeners_) listeners_ = std::make_shared<std::vector<Listener>>();
    // A second owner means that a raise is walking this vector, and changing it would invalidate
    // the iteration.
    if (listeners_.use_count() > 1) listeners_ = std::make_shared<std::vector<Listener>>(*listeners_);
    std::erase_if(*listeners_, [](const Listener& listener) { return !listener.IsAlive(); });
    return *listeners_;
}

void ListenerList::Remove(const ListenerKey& key) {
    if (!listeners_) return;
    auto& list = Change();
    const auto found = std::find_if(list.rbegin(), list.rend(), [&](const Listener& l) { return l.Key == key; });
    // A reverse iterator's base lies one element further on, so the step by next makes base()
    // point at the found listener itself.
    if (found != list.rend()) list.erase(std::next(found).base());
}

void ListenerList::Raise(void* arguments) const {
    const auto list = listeners_;  // keeps the list of this moment alive
    if (!list) return;
    for (const Listener& listener : *list) listener.Run(arguments);
}

void ListenerList::RaiseGuarded(void* arguments) const {
    const auto list = listeners_;
    if (!list) return;
    for (const Listener& listener : *list) {
        Guarded([&] { listener.Run(arguments); });
    }
}

bool ListenerList::HasListeners() const { return listeners_ && std::ranges::any_of(*listeners_, &Listener::IsAlive); }

// ---- Callbacks ----

size_t ListenerSet::Hash::operator()(const ListenerKey& key) const {
    size_t operation;
    std::memcpy(&operation, key.Operation.data(), sizeof operation);
    // Hashes just the first word of the operation; keys that collide are still told apart by
    // comparing all of it.
    return std::hash<const void*>()(key.Object) ^ operation * 31;
}

void ListenerSet::Add(Listener listener) {
    const ListenerKey key = listener.Key;
    if (const auto known = byKey_.find(key); known != byKey_.end()) {
        if (known->second->Callback.IsAlive()) {
            // Adding again during a pass cancels a pending removal, and the callback keeps its old
            // place.
            known->second->Removed = false;
            return;
        }
        Forget(known->second);  // another object lived at this address
    }
    listeners_.push_back({std::move(listener)});
    byKey_[key] = std::prev(listeners_.end());
}

void ListenerSet::Remove(const ListenerKey& key) {
    const auto known = byKey_.find(key);
    if (known == byKey_.end()) return;
    if (running_) {
        known->second->Removed = true;
    } else {
        Forget(known->second);
    }
}

void ListenerSet::Run(void* arguments) {
    const bool outermost = !std::exchange(running_, true);
    // Counts the entries at the start, so with 3 listeners a fourth added during the pass waits
    // for the next one. List iterators survive the push_back.
    size_t left = listeners_.size();
    for (auto entry = listeners_.begin(); left > 0; ++entry, --left) {
        Guarded([&] { entry->Callback.Run(arguments); });
    }
    // A nested pass must not erase, since the outer one may stand at any entry.
    if (!outermost) return;
    running_ = false;
    for (auto entry = listeners_.begin(); entry != listeners_.end();) {
        const auto next = std::next(entry);
        if (entry->Removed || !entry->Callback.IsAlive()) Forget(entry);
        entry = next;
    }
}

void ListenerSet::Forget(Entries::iterator entry) {
    const auto known = byKey_.find(entry->Callback.Key);
    // The key may already belong to a newer entry at the same address, which must stay findable.
    if (known != byKey_.end() && known->second == entry) byKey_.erase(known);
    if (running_) {
        entry->Removed = true;
    } else {
        listeners_.erase(entry);
    }
}

}  // namespace Detail

}  // namespace Engine
