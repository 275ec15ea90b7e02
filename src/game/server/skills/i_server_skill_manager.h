#pragma once

#include <cstdint>
#include <memory>

#include "game/core/script/i_skill_manager.h"

namespace Vornholt::Game::Server {

class ServerMapObject;

/// A skill on the server. Its owner makes it with `specification.CreateServerSkillManager(owner)`, sets the level,
/// attaches it, and detaches it before letting go of it.
struct IServerSkillManager : Core::ISkillManager, std::enable_shared_from_this<IServerSkillManager> {
    /// Counts from 0.
    virtual int32_t Level() const = 0;
    virtual void SetLevel(int32_t level) = 0;

    /// `actor` is the object that the skill acts from: the unit itself for its own skills, the caster for the skill of
    /// a modifier.
    virtual void OnAttach(ServerMapObject& actor) = 0;
    /// A graph that is under way runs on.
    virtual void OnDetach(ServerMapObject& actor) = 0;
};

}  // namespace Vornholt::Game::Server
