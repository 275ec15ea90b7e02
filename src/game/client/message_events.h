#pragma once

#include <memory>
#include <typeinfo>
#include <unordered_map>

#include "engine/core/event.h"

namespace Vornholt::Game::Client {

/// An event for each class of messages that anybody listens to.
template <class Base>
class MessageEvents {
public:
    template <class Message>
    Engine::Event<const Message&>& Of() {
        auto& entry = events_[&typeid(Message)];
        if (!entry) entry = std::make_unique<TypedEntry<Message>>();
        return static_cast<TypedEntry<Message>&>(*entry).Event;
    }

    bool Contains(const Base& message) const { return events_.contains(&typeid(message)); }
    void Raise(const Base& message) const {
        const auto found = events_.find(&typeid(message));
        if (found != events_.end()) found->second->Raise(message);
    }

private:
    struct Entry {
        virtual ~Entry() = default;
        virtual void Raise(const Base& message) const = 0;
    };
    template <class Message>
    struct TypedEntry final : Entry {
        Engine::Event<const Message&> Event;
        void Raise(const Base& message) const override { Event.Raise(static_cast<const Message&>(message)); }
    };

    std::unordered_map<const std::type_info*, std::unique_ptr<Entry>> events_;
};

}  // namespace Vornholt::Game::Client
