#pragma once

#include <functional>
#include <memory>
#include <typeinfo>
#include <unordered_map>

namespace Vornholt::Net {

/// Hands an event or a message to the handler of its exact class; no base class is ever tried. Handlers may take a
/// sender as well:
///
///     ActionSwitch<ConnectionEventArgs> actions;
///     actions.SetAction<ConnectionLostEventArgs>([](const ConnectionLostEventArgs& e) { … });
///
///     ActionSwitch<Message, Session> messages;
///     messages.SetAction<RequestLogin>([](Session& session, const RequestLogin& request) { … });
template <class T, class... TSender>
class ActionSwitch {
public:
    /// Replaces the handler for this class; null removes it.
    template <class TEvent>
    void SetAction(std::function<void(TSender&..., const TEvent&)> action) {
        if (!action) {
            actions_.erase(&typeid(TEvent));
            return;
        }
        actions_[&typeid(TEvent)] =
            std::make_shared<Action>([action = std::move(action)](TSender&... sender, const T& event) {
                action(sender..., static_cast<const TEvent&>(event));
            });
    }

    /// For what has no handler of its own, which is dropped otherwise.
    void SetDefaultAction(std::function<void(TSender&..., const T&)> action) {
        defaultAction_ = action ? std::make_shared<Action>(std::move(action)) : nullptr;
    }

    void ProcessEvent(TSender&... sender, const T& event) const {
        const auto found = actions_.find(&typeid(event));
        // A copy of the pointer: the handler may replace itself.
        if (const auto action = found == actions_.end() ? defaultAction_ : found->second) (*action)(sender..., event);
    }

    void Clear() {
        actions_.clear();
        defaultAction_ = nullptr;
    }

private:
    using Action = std::function<void(TSender&..., const T&)>;

    std::unordered_map<const std::type_info*, std::shared_ptr<const Action>> actions_;
    std::shared_ptr<const Action> defaultAction_;
};

}  // namespace Vornholt::Net
