/*
 * Answers two questions from the tuning tables: what a kill streak is worth, and which scene
 * object drives a bot in a given tank and mode.
 */
#include "game/server/server_configuration.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Server {

namespace {

static_assert(Engine::Registered<ServerConfiguration>);
static_assert(Engine::Registered<UlmorUtilityAIConfiguration>);

}  // namespace

// Streaks below 3 earn nothing, and a streak of 9 earns the same as one of 6.
int32_t KillRewardData::KillStreakBonus(int32_t killStreak) const {
    if (killStreak < 3) return 0;
    if (killStreak == 3) return KillStreakBonus3;
    if (killStreak == 4) return KillStreakBonus4;
    return killStreak == 5 ? KillStreakBonus5 : KillStreakBonus6;
}

// The first entry that fits both tank and mode wins, even with a null template; the defaults serve
// only tanks without such an entry.
Ref<SceneObject> UlmorUtilityAIConfiguration::GetAIObjectTemplate(std::string_view tankId, GameMode mode) const {
    for (const TankAI& own : TankAIs) {
        if (own.TankId == tankId && own.Mode == mode) return own.Template;
    }
    switch (mode) {
        case GameMode::Domination:
            return DefaultBotDominationAI;
        case GameMode::Skirmish:
            return DefaultBotSkirmishAI;
        case GameMode::Tutorial:
            return DefaultBotTutorialAI;
    }
    return nullptr;
}

}  // namespace Vornholt::Game::Server
