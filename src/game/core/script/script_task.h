#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "game/core/script/variable_specification.h"

namespace Vornholt::Game::Core {

struct IMapService;

/// Sees variables: its own of the scope `Task`, those of the tasks above it, and those of its context. A task is either
/// a `SkillTask` or a node of a behaviour tree.
class ScriptTask : public std::enable_shared_from_this<ScriptTask> {
public:
    ScriptTask(std::shared_ptr<ScriptTask> parentTask, std::shared_ptr<SkillTaskContext> context);
    ScriptTask(const ScriptTask&) = delete;
    ScriptTask& operator=(const ScriptTask&) = delete;
    virtual ~ScriptTask();

    /// Empty when it has none.
    virtual std::string_view Name() const { return {}; }
    virtual std::string ClassName() const;
    ScriptTask* ParentTask() const { return parentTask_.get(); }
    const std::shared_ptr<SkillTaskContext>& Context() const { return context_; }
    IMapService& MapService() const;

    VariableStorage& Variables();
    bool HasVariables() const { return variables_ && !variables_->Empty(); }

    /// The default is for a variable that the record leaves out.
    template <class T>
    ValueOf<T> GetVariableValue(const Variable<T>& variable, const std::type_identity_t<ValueOf<T>>& defaultValue) {
        const auto* specification = variable.Get();
        return specification ? specification->Get(AsAsker()).Variable() : defaultValue;
    }
    /// Fails when the record leaves the variable out.
    template <class T>
    ValueOf<T> GetVariableValue(const Variable<T>& variable) {
        const auto* specification = variable.Get();
        if (!specification) FailWithout(typeid(T));
        return specification->Get(AsAsker()).Variable();
    }
    /// Does nothing when the record leaves the variable out.
    template <class T>
    void SetVariableValue(const Variable<T>& variable, const std::type_identity_t<ValueOf<T>>& value) {
        if (const auto* specification = variable.Get()) specification->Get(AsAsker()).SetVariable(value);
    }

    Asker AsAsker() { return {this, *context_}; }

protected:
    [[noreturn]] void FailWithout(const std::type_info& valueType) const;

    std::shared_ptr<ScriptTask> parentTask_;

private:
    const std::shared_ptr<SkillTaskContext> context_;
    std::unique_ptr<VariableStorage> variables_;
};

}  // namespace Vornholt::Game::Core
