#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_specification.h"
#include "game/server/server_context.h"
#include "net/common/global_statics.h"
#include "support/match/scripted_person.h"

namespace Vornholt::Game::Server {
namespace {

using Common::Team;

/// Two of the same tank with all their items shoot at each other until one is dead. The first has the component in each
/// item, the second what the items come with. By how much more of its hull the second has lost.
float AdvantageInDuel(int32_t seed, const std::string& tankId, const std::string& componentId) {
    constexpr uint32_t thoughtsPerSkill = 20;  // a `MiddlingPlayer`, whom shorter cooldowns and more energy hardly help
    MatchHarness match(seed);
    match.KeepOnlyMapObjects();
    ScriptedPerson duellists[]{ScriptedPerson(match.AddPlayer(Team::Team01, tankId)),
                               ScriptedPerson(match.AddPlayer(Team::Team02, tankId))};
    match.Setup.ComponentTankLevelRequirements.assign(Common::GlobalStatics::MaxComponentLevel + 1, 0);
    for (const auto* item : ServerContext::Current().ResourceManager()->DefaultItemConfigurations())
        match.Setup.Players[0].UpgradeConfigs.push_back({item->Id, componentId});
    match.Play();
    float side = seed % 2 ? 8 : -8;
    for (const ScriptedPerson& duellist : duellists) {
        duellist.Tank().SetCredits(100'000);
        for (const auto& item : duellist.Tank().Specification().RecommendedItems)
            EXPECT_TRUE(duellist.Tank().BuySellItem(item->Id, 3, true));
        duellist.Tank().SetPosition({235 + side, 0.05f, 225});
        side = -side;
    }

    uint32_t thoughts = 0;
    const auto fightToTheEnd = [&] {
        if (match.Service().CurrentTick() % ScriptedPerson::ThoughtTicks != 0) return false;
        const bool usesSkills = ++thoughts % thoughtsPerSkill == 0;
        for (ScriptedPerson& duellist : duellists) {
            const auto enemy = duellist.AttackNearBy();
            if (enemy && usesSkills) duellist.UseSkills(*enemy);
        }
        return duellists[0].Tank().IsDead() || duellists[1].Tank().IsDead();
    };
    EXPECT_TRUE(match.RunUntil(fightToTheEnd, 300));
    return duellists[0].Tank().NormHullPoints() - duellists[1].Tank().NormHullPoints();
}

TEST(Components, TheDearestMakeNoTankWorseThanItCame) {
    std::vector<std::string> tanks, dearest;
    {
        const MatchHarness match;  // opens the catalogue
        Core::CachedResourceLoader& records = *ServerContext::Current().ResourceManager();
        for (const auto* tank : records.Tanks()) tanks.push_back(tank->Id);
        for (const auto* component : records.Components())
            if (component->Level == Common::GlobalStatics::MaxComponentLevel) dearest.push_back(component->Id);
    }
    ASSERT_FALSE(tanks.empty() || dearest.empty());
    for (const std::string& tank : tanks) {
        for (const std::string& component : dearest) {
            const float advantage = AdvantageInDuel(1, tank, component) + AdvantageInDuel(2, tank, component);
            EXPECT_GT(advantage, 0) << tank << " with " << component;
        }
    }
}

}  // namespace
}  // namespace Vornholt::Game::Server
