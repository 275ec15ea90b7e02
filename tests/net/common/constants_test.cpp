/*
 * Pins down the small helper functions around the shared enums, mainly at their edges: values just
 * outside a range, empty sets and texts that almost match.
 */
#include <gtest/gtest.h>

#include "net/common/combat.h"
#include "net/common/development_rights.h"
#include "net/common/global_statics.h"
#include "net/common/match.h"
#include "net/common/movement.h"
#include "net/common/rewards.h"
#include "net/common/shop.h"
#include "net/common/skeleton_point_type.h"
#include "net/common/social.h"
#include "net/common/tank.h"
#include "net/common/team.h"

namespace Vornholt::Common {
namespace {

TEST(Teams, OnlyTheTwoPlayerTeamsAreEnemies) {
    EXPECT_EQ(TeamExtensions::GetEnemyTeam(Team::Team01), Team::Team02);
    // The AI team has no opposing team, so the answer is TeamInvalid and not one of the player
    // teams.
    EXPECT_EQ(TeamExtensions::GetEnemyTeam(Team::TeamAI), Team::TeamInvalid);
    EXPECT_TRUE(TeamExtensions::IsEnemyPlayerTeam(Team::Team02, Team::Team01));
    EXPECT_FALSE(TeamExtensions::IsEnemyPlayerTeam(Team::Team01, Team::Team01));
    EXPECT_FALSE(TeamExtensions::IsEnemyPlayerTeam(Team::Team01, Team::TeamAI));
}

TEST(GameModeExtensions, OnlyTheFirstThreeModesAreTutorials) {
    EXPECT_TRUE(GameModeExtensions::IsTutorial(GameMode::Tutorial3));
    // Tries a value below the range, the first one after the tutorials and a higher one, so both
    // ends of the range are covered.
    for (int mode : {-1, 3, 11}) EXPECT_FALSE(GameModeExtensions::IsTutorial(GameMode(mode))) << mode;
}

TEST(DevelopmentRightsExtension, ContainsWhatIsShared) {
    constexpr auto rights = DevelopmentRights::EnableLog | DevelopmentRights::EnableDevelopmentItems;
    EXPECT_TRUE(DevelopmentRightsExtension::Contains(rights, DevelopmentRights::EnableLog));
    EXPECT_FALSE(DevelopmentRightsExtension::Contains(rights, DevelopmentRights::EnableDevelopmentTanks));
    // Containing means having a bit in common, so None does not even contain itself.
    EXPECT_FALSE(DevelopmentRightsExtension::Contains(DevelopmentRights::None, DevelopmentRights::None));
}

TEST(GlobalStatics, ClientTypeNeedsTheExactPlatformText) {
    EXPECT_EQ(GlobalStatics::GetClientType("ios"), ClientType::ClientTypeIOS);
    EXPECT_EQ(GlobalStatics::GetClientType("stand-alone linux"), ClientType::ClientTypeStandAloneLinux);
    // Upper and lower case count: "ios" is known, "iOS" is not. Unmatched or absent text gives
    // Unknown instead of an error.
    EXPECT_EQ(GlobalStatics::GetClientType("iOS"), ClientType::Unknown);
    EXPECT_EQ(GlobalStatics::GetClientType(""), ClientType::Unknown);
    EXPECT_EQ(GlobalStatics::GetClientType(std::nullopt), ClientType::Unknown);
}

}  // namespace
}  // namespace Vornholt::Common
