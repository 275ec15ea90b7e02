/*
 * Plays one long fight between three clients, from shopping through two deaths to a respawn and a
 * buyback. The helpers send a command and then run the match until its effect shows, so a step of
 * the story begins only when the one before has ended. The order matters: the credits lost on the
 * sale at the start are part of the sum checked at the end.
 */
#include "game/core/items/item_configuration_specification.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/objects/battle_fixture.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/death_recap.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::Game::Server {

/// Nothing here touches the match: the clients send, and the results are read from what they receive.
class DuelTest : public BattleTest {
protected:
    // Fixed rewards, and multipliers of zero, keep the respawn time at 6 seconds and the buyback
    // at 150 credits however long the drives take.
    DuelTest() {
        ServerConfiguration& rules = match.Configuration;
        rules.KillReward = {.FirstStrikeReward = 70, .KillTankBaseReward = 300, .KillTimeMaxBonus = 0};
        rules.AssistTimeSpanSec = 60;
        rules.BaseRespawnTime = 6;
        rules.BaseBuybackCost = 150;
        rules.RespawnPenaltyTimeMultiplier = rules.BuybackCostMultiplier = 0;
        match.Play();
    }

    // The next point is sent once the tank is within 2 of the last. A failed ASSERT leaves only
    // this helper, not the test that called it.
    void Drive(ScriptedClient& player, std::initializer_list<Vector3> waypoints) {
        for (const Vector3& point : waypoints) {
            player.Command(DriveTo(point));
            ASSERT_TRUE(match.RunUntil([&] { return Distance(player.Tank().Position(), point) < 2; }, 60))
                << player.Token << " stands at " << player.Tank().Position().X << ", " << player.Tank().Position().Z;
        }
    }
    void Trade(ScriptedClient& player, const std::string& itemId, bool buy) {
        FromClient::BuySellItem request;
        request.ItemId = itemId;
        request.Buy = buy;
        player.Command(request);
    }
    void ShootBert(std::initializer_list<ScriptedClient*> hunters) {
        for (ScriptedClient* hunter : hunters) hunter->Command(Attack(bert.Tank()));
        // Waits for the hull that Bert's client was told, then gives the messages that follow the
        // death 12 more ticks.
        ASSERT_TRUE(match.RunUntil([&] { return BertsHull() == 0; }, 60));
        match.Step(12);
    }

    float BertsHull() const { return bert.Last<ToClient::DestructibleObjectState>(bert.TankId()).HullPoints; }
    /// What the player has earned and no longer has.
    float Spent(const ScriptedClient& player) {
        // Income raises both numbers alike and cancels out, so the moment of reading does not
        // matter.
        match.Step(12);
        return Score(player).AccumulatedCredits - player.Last<ToClient::TankAttributes>().Credits;
    }
    static const ToClient::GlobalTankAttributes& Score(const ScriptedClient& player) {
        return player.Last<ToClient::GlobalTankAttributes>(player.TankId());
    }

    // Initialised before the body of the constructor runs, so Carl has joined when the match
    // begins to play.
    ScriptedClient& carl = match.AddPlayer(Team::Team01);
};

TEST_F(DuelTest, ClientsBuySellDriveKillRespawnAndBuyBack) {
    const auto& plating = *match.Service().Map().GetItemConfiguration("LayeredPlating");
    const Core::TankSpecification& tank = bert.Tank().Specification();  // all three drive the same
    const float price = plating.Levels[0].Price;
    Trade(bert, plating.Id, true);
    EXPECT_NEAR(Spent(bert), price, 0.01);
    EXPECT_GT(BertsHull(), tank.MaxHullPoints);
    Trade(bert, plating.Id, false);
    // A sale gives back credits without counting them as earned. With a multiplier of 0.5, a price
    // of 100 would leave 50 as spent.
    const float loss = price * (1 - match.Service().Map().MapSpecification().SellPriceMultiplier);
    EXPECT_NEAR(Spent(bert), loss, 0.01);
    EXPECT_EQ(BertsHull(), tank.MaxHullPoints);

    const auto bertComes = [&] { Drive(bert, {{250, 0, 370}, {250, 0, 270}, {236, 0, 256}, {236, 0, 234}}); };
    Drive(anna, {{250, 0, 114}, {250, 0, 214}, {232, 0, 222}});
    Drive(carl, {{250, 0, 114}, {250, 0, 214}, {243, 0, 222}});
    bertComes();
    ShootBert({&anna, &carl});

    const auto& recap = bert.Last<ToClient::DeathRecap>().CombatHistory;
    ASSERT_GT(recap.size(), 2u);
    for (const auto& entry : recap) {
        // The cast to a reference throws on an entry of another kind, so the history must consist
        // of damage alone.
        const auto& hit = dynamic_cast<const ToClient::DeathRecap::DeathRecapDamageEntry&>(*entry);
        const float damage = tank.Damage * (hit.IsCritical ? 1 + tank.CriticalDamage : 1) * 150 /
                             (150 + std::max(0.f, tank.Armor - tank.ArmorPenetration));
        EXPECT_EQ(hit.SourceTeam, Team::Team01);
        EXPECT_LT(hit.Amount, damage + 0.01);
        EXPECT_TRUE(entry == recap.back() || hit.Amount > damage - 0.01) << "only the last takes less: what is left";
    }
    // Two hunters fire at once and either may land the last shot, so the roles are taken from the
    // recap.
    const bool annaHasIt = recap.back()->SourceName == anna.Player().PlayerName;
    const ScriptedClient &killer = annaHasIt ? anna : carl, &helper = annaHasIt ? carl : anna;
    EXPECT_EQ(bert.Last<ToClient::PlayerKilled>().KillerId, killer.TankId());
    EXPECT_EQ(Score(killer).Kills, 1);
    EXPECT_EQ(Score(helper).Assists, 1);
    // Bert has had the income that everybody gets, and nothing else.
    EXPECT_NEAR(Score(killer).AccumulatedCredits - Score(bert).AccumulatedCredits, 300 + 70, 0.01);
    // Half the base reward of 300; the first strike bonus goes to the killer alone.
    EXPECT_NEAR(Score(helper).AccumulatedCredits - Score(bert).AccumulatedCredits, 150, 0.01);

    // ShootBert has already used 12 ticks, 0.375 seconds, after the death. That makes about 5.9 of
    // the 6 seconds here and 6.2 after the next run.
    match.Run(5.5);
    EXPECT_EQ(BertsHull(), 0);
    match.Run(0.3);
    EXPECT_EQ(BertsHull(), tank.MaxHullPoints);

    bertComes();
    ShootBert({&anna});
    bert.Command(FromClient::Buyback{});
    // Less than a second has passed since the second death, so a full hull can only come from the
    // buyback.
    EXPECT_NEAR(Spent(bert), loss + 150, 0.01);
    EXPECT_EQ(BertsHull(), tank.MaxHullPoints);
    EXPECT_EQ(Score(bert).Deaths, 2);
}

}  // namespace Vornholt::Game::Server
