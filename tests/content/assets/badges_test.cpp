/*
 * Compares the amounts that badge descriptions promise with the server's reward rules. For each
 * counted reward the count climbs from 1 to its cap, and whenever the badge changes, its text must
 * name the amount reached.
 */
#include <gmock/gmock.h>

#include "engine/assets/resources.h"
#include "engine/core/text.h"
#include "game/server/server_configuration.h"
#include "ui/lobby/rewards/badge_view_model.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {
namespace {

TEST(Badges, TellHowMuchTheyTake) {
    const auto* configuration = Engine::Resources::Load<Game::Server::ServerConfiguration>("ServerConfigurationFixed");
    const auto& rules = configuration->MatchRewardData;
    using enum Common::RewardTitle;
    const std::pair<Common::RewardTitle, Game::Server::RewardStacks> counted[] = {
        {TankKills, {1, 1, rules.PerKillCap}},
        {KillAssists, {1, 1, rules.PerAssistCap}},
        {Killstreak, {1, 1, rules.PerKillStreakCap}},
        {TowersDestroyed, {1, 1, 3}},
        {PlayerCleansed, {1, 1, rules.PerPlayerCleansedCap}},
        {PlayerRepairedSummedHitpoints, rules.DamageRepairedStacks},
        {DamageTaken, rules.DamageTakenStacks},
    };
    for (const auto& [title, stacks] : counted) {
        auto best = MatchReward::BadgeType::None;
        for (int32_t count = 1; count <= stacks.StackCap; ++count) {
            const auto badge = BadgeFor({.RewardTitleId = title, .GenericCounter = count}, {});
            // The first stack takes BaseValue and each further one AmountPerStack: with 1 and 1, a
            // count of 3 stands for 1 + 2 * 1 = 3.
            const int32_t amount = stacks.BaseValue + (count - 1) * stacks.AmountPerStack;
            if (std::exchange(best, badge) == badge || amount == 1) continue;
            // The blanks around the number keep an amount of 5 from being found in 15.
            EXPECT_THAT(UserInterfaceHelper::GetBadgeDescription(badge),
                        testing::HasSubstr(Engine::FormatLocal(" {0:N0} ", amount)));
        }
        EXPECT_NE(best, MatchReward::BadgeType::None) << Engine::NameOf(title);
    }
}

}  // namespace
}  // namespace Vornholt::UI
