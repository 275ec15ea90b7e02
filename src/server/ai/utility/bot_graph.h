#pragma once

#include "engine/core/field_table.h"
#include "server/ai/utility/bot_context.h"

// What the actions and scorers of bots are made of. Each is a small record that a graph below assets/AI names by its
// class; none keeps a state, since all bots share the graphs.
namespace Vornholt::Game::Server {

using Engine::Extends;

ENUM(ComparisonType, int32_t, Above, Below);

inline bool IsBeyond(float value, ComparisonType comparison, float threshold) {
    return comparison == ComparisonType::Above ? value > threshold : value < threshold;
}
inline bool IsAtOrBeyond(float value, ComparisonType comparison, float threshold) {
    return value == threshold || IsBeyond(value, comparison, threshold);
}

struct BotAction : Engine::AIAction {
    virtual void Act(BotContext& bot) const = 0;
    void Execute(Engine::AIContext& context) const final { Act(BotContext::Of(context, typeid(*this))); }

    static void Fields(auto&&) {}
};

/// Chooses among options by the sum of its scorers.
template <class Option>
struct BotChoice : Engine::AIActionWithOptions<Option> {
    virtual void Act(BotContext& bot) const = 0;
    void Execute(Engine::AIContext& context) const final { Act(BotContext::Of(context, typeid(*this))); }

    static void Fields(auto&& f) { f(Extends<BotChoice, Engine::AIActionWithOptions<Option>>); }
};

/// Rates a position.
struct PositionScorer : Engine::AIOptionScorer<Vector3> {
    virtual float Rate(const BotContext& bot, const Vector3& position) const = 0;
    float Score(Engine::AIContext& context, const Vector3& position) const final {
        return Rate(static_cast<const BotContext&>(context), position);  // its action has checked the context
    }

    static void Fields(auto&& f) { f(Extends<PositionScorer, Engine::AIOptionScorer<Vector3>>); }
};

/// Rates a map object of the class T.
template <class T>
struct ObjectScorer : Engine::AIOptionScorer<T*> {
    virtual float Rate(const BotContext& bot, const T& candidate) const = 0;
    float Score(Engine::AIContext& context, T* const& candidate) const final {
        return Rate(static_cast<const BotContext&>(context), *candidate);
    }

    static void Fields(auto&& f) { f(Extends<ObjectScorer, Engine::AIOptionScorer<T*>>); }
};

// The two choices that the visualizers show.

struct PickStrategicTargetAction final : BotChoice<ServerMapObject*> {
    void Act(BotContext& bot) const override;

    static void Fields(auto&& f) { f(Extends<PickStrategicTargetAction, BotChoice>); }
};

/// Drives to the best of the travel positions, but only in a fight.
struct TacticalMovement final : BotChoice<Vector3> {
    float atDestinationThreshold = 1;

    void Act(BotContext& bot) const override;

    static void Fields(auto&& f) {
        f(Extends<TacticalMovement, BotChoice>);
        f(Member<&TacticalMovement::atDestinationThreshold>);
    }
};

}  // namespace Vornholt::Game::Server
