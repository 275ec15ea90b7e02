#pragma once

#include "game/core/script/variable_context.h"

namespace Vornholt::Game::Core {

struct IMapObject;
struct SkillSpecification;

/// A skill on its owner. It remembers the variables of the scope `Skill`. The server and the client have their own
/// kinds. Its graphs keep it alive, so it keeps none of their tasks beyond their end.
struct ISkillManager : virtual IVariableContext {
    virtual const SkillSpecification& Specification() const = 0;
    virtual IMapObject* Owner() const = 0;
};

}  // namespace Vornholt::Game::Core
