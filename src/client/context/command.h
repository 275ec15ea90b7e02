#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/core/ref.h"

namespace Vornholt::UI {

/// What a button does. The button asks `CanExecute` whenever its view model announces a change; a click calls
/// `Execute`.
struct ICommand : Engine::Referable, std::enable_shared_from_this<ICommand> {
    virtual bool CanExecute() { return true; }
    virtual void Execute() = 0;
};

/// The type of command properties.
using Command = std::shared_ptr<ICommand>;

/// Asks its condition again before it acts. Without a condition it can always execute.
class GenericCommand : public ICommand {
public:
    explicit GenericCommand(std::function<void()> action, std::function<bool()> condition = {})
        : action_(std::move(action)), condition_(std::move(condition)) {}

    bool CanExecute() override { return !condition_ || condition_(); }
    void Execute() override {
        if (CanExecute()) action_();
    }

private:
    std::function<void()> action_;
    std::function<bool()> condition_;
};

/// Shows its button as disabled.
struct NotAvailableCommand final : ICommand {
    bool CanExecute() override { return false; }
    void Execute() override {}
};

}  // namespace Vornholt::UI
