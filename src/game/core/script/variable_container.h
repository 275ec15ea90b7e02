#pragma once

#include <stdexcept>
#include <utility>

#include "game/core/script/variable_text.h"

namespace Vornholt::Game::Core {

/// Asked for something that its kind does not do: a choice that it does not have, a write to a computed value.
struct NotSupportedError : std::logic_error {
    explicit NotSupportedError(const char* what = "not supported") : std::logic_error(what) {}
};

/// The value of one variable as one task, skill or object remembers it.
struct IVariableContainer {
    virtual ~IVariableContainer() = default;
    /// Empty when there is no value.
    virtual std::string Text() const = 0;
};

template <class Value>
struct IGenericVariableContainer : IVariableContainer {
    virtual Value Variable() const = 0;
    virtual void SetVariable(const Value& value) = 0;

    std::string Text() const final { return VariableText(Variable()); }
};

template <class Value>
class GenericVariableContainer final : public IGenericVariableContainer<Value> {
public:
    explicit GenericVariableContainer(Value value) : variable_(std::move(value)) {}

    Value Variable() const override { return variable_; }
    void SetVariable(const Value& value) override { variable_ = value; }

private:
    Value variable_;
};

/// Its value is computed anew at every read.
template <class Value, class Read, class Write>
class ComputedContainer final : public IGenericVariableContainer<Value> {
public:
    ComputedContainer(Read read, Write write) : read_(std::move(read)), write_(std::move(write)) {}

    Value Variable() const override { return read_(); }
    void SetVariable(const Value& value) override { write_(value); }

private:
    const Read read_;
    const Write write_;
};

/// For `CreateContainer` of a specification whose variable is computed. Unless there is a `write`, it is read-only.
template <class Value, class Read, class Write>
std::shared_ptr<IVariableContainer> Computed(Read read, Write write) {
    return std::make_shared<ComputedContainer<Value, Read, Write>>(std::move(read), std::move(write));
}
template <class Value, class Read>
std::shared_ptr<IVariableContainer> Computed(Read read) {
    return Computed<Value>(
        std::move(read), [](const Value&) { throw NotSupportedError("a computed or given value cannot be written"); });
}

}  // namespace Vornholt::Game::Core
