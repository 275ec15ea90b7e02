#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "game/core/records/links.h"

namespace Vornholt::Game::Server {

ENUM(AIGameMode, int32_t, Domination, Skirmish, Tutorial);

/// Which AI drives which tank.
struct UlmorUtilityAIConfiguration : Asset {
    using GameMode = AIGameMode;

    /// A tank that has an AI of its own in one mode.
    struct TankAI {
        std::string TankId;
        GameMode Mode = GameMode::Skirmish;
        Ref<SceneObject> Template;

        static void Fields(auto&& f) {
            f(Member<&TankAI::TankId>);
            f(Member<&TankAI::Mode>);
            f(Member<&TankAI::Template>);
        }
    };

    /// A base target that carries it is not worth attacking.
    Core::ModifierSpecificationLink BaseTargetModifier;
    Ref<SceneObject> DefaultBotDominationAI, DefaultBotSkirmishAI, DefaultBotTutorialAI;
    std::vector<TankAI> TankAIs;

    Ref<SceneObject> GetAIObjectTemplate(std::string_view tankId, GameMode mode) const;

    static void Fields(auto&& f) {
        f(Member<&UlmorUtilityAIConfiguration::BaseTargetModifier>);
        f(Member<&UlmorUtilityAIConfiguration::DefaultBotDominationAI>);
        f(Member<&UlmorUtilityAIConfiguration::DefaultBotSkirmishAI>);
        f(Member<&UlmorUtilityAIConfiguration::DefaultBotTutorialAI>);
        f(Member<&UlmorUtilityAIConfiguration::TankAIs>);
    }
};

}  // namespace Vornholt::Game::Server
