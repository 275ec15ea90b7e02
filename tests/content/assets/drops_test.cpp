/*
 * Holds the rewards of a local match against the dev lobby's check of plausible results. For each
 * of three game modes it gathers one drop from every reward container into a single result, which
 * the lobby must accept, so a change to either side shows here.
 */
#include <gtest/gtest.h>

#include "dev/devlobby/catalogue.h"
#include "dev/devlobby/results.h"
#include "engine/assets/resources.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/server/server_configuration.h"
#include "server/match/match_rewards.h"
#include "ui/framework/layout_world.h"

namespace Vornholt::UI {
namespace {

using DropsTest = LayoutWorld;

TEST_F(DropsTest, TheLobbyBelievesTheBestThatALocalMatchCanDrop) {
    using enum Common::GameMode;
    const Dev::Catalogue catalogue = Dev::Catalogue::Load();
    const auto configuration = Engine::Resources::Load<Game::Server::ServerConfiguration>("ServerConfigurationFixed");
    for (const Common::GameMode mode : {Solo, Coop, Simulated}) {
        Dev::FromServer::PlayerResult best;
        const auto rewards = Game::Server::RewardsOfGameMode(configuration->MatchRewardData, mode, 1);
        for (const auto& container : rewards->RewardContainers) {
            // Takes the last entry for the best, so the lists must end with their greatest drop.
            // Containers that give the same component add up under its id.
            const auto& list = container.Container->RewardList.back();
            best.GainedComponentIds[list.Components.front()->Id] += list.Amount;
        }
        EXPECT_FALSE(best.GainedComponentIds.empty());
        EXPECT_TRUE(Dev::IsPlausible(best, mode, 10, catalogue)) << Engine::NameOf(mode);
    }
}

}  // namespace
}  // namespace Vornholt::UI
