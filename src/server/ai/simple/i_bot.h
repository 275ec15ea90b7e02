#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "game/core/records/links.h"
#include "game/server/objects/object_kinds.h"

// What a skill's task and the bot that it puts in charge of a tank know of each other.
namespace Vornholt::Game::Server {

class ServerUserTriggeredSkill;

/// Where near its goal the tank stops: on it, at the nearest free place, or anywhere in range.
ENUM(FreeSpotSearch, int32_t, None, Normal, Random);

struct MovementActor {
    std::shared_ptr<ServerMapObject> TargetUnit{};
    std::optional<Vector3> TargetPosition{}, TargetDirection{};
    /// From where on the goal counts as reached.
    std::optional<float> TargetRange{};
    FreeSpotSearch FreeSpotSearchMode = FreeSpotSearch::None;

    bool HasSameGoal(const MovementActor& other) const {
        return TargetUnit == other.TargetUnit && TargetPosition == other.TargetPosition &&
               TargetDirection == other.TargetDirection;
    }
    std::string ToString() const;
};

struct AutoAttackActor {
    std::shared_ptr<ServerDestructibleObject> Target;
    bool Enabled = false;

    std::string ToString() const;
};

struct SkillActor {
    std::shared_ptr<ServerUserTriggeredSkill> SkillManager;
    std::optional<Vector3> TargetPosition{}, TargetDirection{};
    std::shared_ptr<ServerMapObject> TargetInstance{};

    std::string ToString() const;
};

/// One decision.
struct BotActors {
    std::optional<MovementActor> Movement;
    std::optional<AutoAttackActor> AutoAttack;
    std::vector<SkillActor> Skills;
};

struct IBot {
    virtual ~IBot() = default;

    /// Without a target the standing order ends.
    virtual void SetCommanderOrder(ServerMapObject* target, float value) = 0;
    virtual BotActors Solve() = 0;
    /// Whether it writes its reasons into the log; off at first.
    virtual bool LoggingEnabled() const = 0;
    virtual void SetLoggingEnabled(bool enabled) = 0;
};

/// How quick a bot is at a level of difficulty.
struct IBotSpecification {
    virtual ~IBotSpecification() = default;

    /// Seconds between two decisions.
    virtual float GetBotIntervalS(int32_t level) const = 0;
    /// Seconds from a decision to its effect; each call draws anew.
    virtual float GetActorDelayS(int32_t level) const = 0;
    /// While the tank carries it, decisions wait. May be none.
    virtual const Core::ModifierSpecification* RecallModifierSpecification() const = 0;
};

}  // namespace Vornholt::Game::Server
