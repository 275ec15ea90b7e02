#pragma once

namespace Vornholt::Game::Core {

class VariableStorage;

/// Owns variables of scripts: map objects, skills, executions, task contexts.
struct IVariableContext {
    virtual ~IVariableContext() = default;
    /// Made at the first call, the same one afterwards.
    virtual VariableStorage& Variables() = 0;
    /// True when the storage exists and holds something; never makes it.
    virtual bool HasVariables() const = 0;
};

}  // namespace Vornholt::Game::Core
