#pragma once

#include <limits>
#include <string>
#include <vector>

#include "game/core/records/catalogue_record.h"
#include "game/core/records/links.h"
#include "net/common/match.h"

namespace Vornholt::Game::Core {

/// One map: its economy and its rules.
struct MapSpecification final : CatalogueRecord {
    /// What a game mode changes. A number that is not set leaves the map's own in force.
    struct GameModeSpecification {
        Common::GameMode GameMode = Common::GameMode::Tutorial1;
        // The skill that runs the mode.
        SkillSpecificationLink Behavior;
        std::string ForcedTankId;  // tutorials only
        ModifierSpecificationLink GuidedMatchModifier;
        bool DisableTankConfiguration = false;
        bool DisableAutoBuy = false;
        bool DisableBoosts = false;         // there are none yet
        float PreparationDuration = Unset;  // seconds; a negative one is as good as none
        float DominationPoints = Unset;     // likewise
        bool UseDominationPointPools = true;
        bool CustomMatchFinish = false;
        float IntervalDurationS = Unset;
        float CreditsPerInterval = Unset;
        float CreditsIntervalMultiplicator = Unset;
        float ResearchPointsPerS = Unset;
        float ResearchPointsIntervalS = Unset;
        // By the profile level of a human player, from 0.
        std::vector<ModifierSpecificationLink> HumanPlayerModifiers;

        static void Fields(auto&& f) {
            f(Member<&GameModeSpecification::GameMode>);
            f(Member<&GameModeSpecification::Behavior>);
            f(Member<&GameModeSpecification::ForcedTankId>);
            f(Member<&GameModeSpecification::GuidedMatchModifier>);
            f(Member<&GameModeSpecification::DisableTankConfiguration>);
            f(Member<&GameModeSpecification::DisableAutoBuy>);
            f(Member<&GameModeSpecification::DisableBoosts>);
            f(Member<&GameModeSpecification::PreparationDuration>);
            f(Member<&GameModeSpecification::DominationPoints>);
            f(Member<&GameModeSpecification::UseDominationPointPools>);
            f(Member<&GameModeSpecification::CustomMatchFinish>);
            f(Member<&GameModeSpecification::IntervalDurationS>);
            f(Member<&GameModeSpecification::CreditsPerInterval>);
            f(Member<&GameModeSpecification::CreditsIntervalMultiplicator>);
            f(Member<&GameModeSpecification::ResearchPointsPerS>);
            f(Member<&GameModeSpecification::ResearchPointsIntervalS>);
            f(Member<&GameModeSpecification::HumanPlayerModifiers>);
        }
    };

    float InitialCredits = 0;
    float IntervalDurationS = 1;  // seconds between two payments
    float CreditsPerInterval = 10;
    float CreditsIntervalMultiplicator = 10;  // by which each payment exceeds the last
    float SellPriceMultiplier = 0.5f;
    float ImmediateSellPriceMultiplier = 1;  // the shop knows no immediate sale yet
    float ResearchPointsPerS = 0;
    float ResearchPointsIntervalS = 1;
    float MaxDominationPoints = 300;
    float DominationPointsWarning = 100;
    float GlobalMaxAttackSpeed = std::numeric_limits<float>::infinity();
    std::vector<SentrySpecificationLink> SentryObjectTemplates;  // by the team's sentry level
    int32_t MaxNumSentries = 4;
    // Carried while the shop is open to a tank.
    ModifierSpecificationLink ShopOpenModifier;
    // For everything that comes onto the map.
    ModifierSpecificationLink MapModifier;
    ModifierSpecificationLink TeamWipeModifier;
    int32_t TeamWipeCoolDown = 45;  // seconds
    // Who carries it is in his base.
    ModifierSpecificationLink BaseRepairModifier;
    ItemConfigurationSpecificationLink RecommendedConsumable;
    SkillSpecificationLink BotBehaviorSkill;  // no bot asks for it yet
    std::vector<GameModeSpecification> GameModeSpecifications;

    /// None when the mode changes nothing.
    const GameModeSpecification* GetGameModeSpecification(Common::GameMode mode) const;

    static void Fields(auto&& f) {
        f(Extends<MapSpecification, CatalogueRecord>);
        f(Member<&MapSpecification::InitialCredits>);
        f(Member<&MapSpecification::IntervalDurationS>);
        f(Member<&MapSpecification::CreditsPerInterval>);
        f(Member<&MapSpecification::CreditsIntervalMultiplicator>);
        f(Member<&MapSpecification::SellPriceMultiplier>);
        f(Member<&MapSpecification::ImmediateSellPriceMultiplier>);
        f(Member<&MapSpecification::ResearchPointsPerS>);
        f(Member<&MapSpecification::ResearchPointsIntervalS>);
        f(Member<&MapSpecification::MaxDominationPoints>);
        f(Member<&MapSpecification::DominationPointsWarning>);
        f(Member<&MapSpecification::GlobalMaxAttackSpeed>);
        f(Member<&MapSpecification::SentryObjectTemplates>);
        f(Member<&MapSpecification::MaxNumSentries>);
        f(Member<&MapSpecification::ShopOpenModifier>);
        f(Member<&MapSpecification::MapModifier>);
        f(Member<&MapSpecification::TeamWipeModifier>);
        f(Member<&MapSpecification::TeamWipeCoolDown>);
        f(Member<&MapSpecification::BaseRepairModifier>);
        f(Member<&MapSpecification::RecommendedConsumable>);
        f(Member<&MapSpecification::BotBehaviorSkill>);
        f(Member<&MapSpecification::GameModeSpecifications>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

}  // namespace Vornholt::Game::Core
