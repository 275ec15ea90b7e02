/*
 * Runs over the game data instead of chosen examples, so new records are covered without a change
 * here. One test fills the descriptions of skills and modifiers with the variables of their
 * records and looks for leftover placeholders. The other plays a match with each tank, activates
 * its skills on the server, takes pictures of the client, and at the end compares the client with
 * the server.
 */
#include <gmock/gmock.h>

#include "engine/assets/asset_store.h"
#include "engine/assets/resources.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/skill/skill_specification.h"
#include "game/core/skill/tool_tip_skill_values.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "nls/nls_string_resource.h"
#include "support/player/match_fixture.h"
#include "ui/widgets/tooltip_formatter.h"

namespace Vornholt::Game::Client {
namespace {

using namespace Core;
using Engine::Resources;
using UI::TooltipFormatter;

TEST(Descriptions, OfSkillsAndModifiersNameOnlyNumbersThatTheirRecordsHave) {
    TestPlayer player;
    player.EnterLobby();
    int filled = 0;
    for (const std::string& id : Resources::Store().Ids("GameData/")) {
        const auto* skill = Resources::Load<UserTriggeredSkillSpecification>(id);
        const auto* modifier = Resources::Load<ModifierSpecification>(id);
        // A record that is neither a skill nor a modifier leaves both pointers null and is passed
        // over without a single round.
        for (int32_t level = 0; level < 4 && (skill || modifier); ++level) {
            const auto variables = skill ? TooltipFormatter::GetVariables(level, skill)
                                         : TooltipFormatter::GetVariables(level, modifier, 1);
            std::string text = NLS::Localize(skill ? skill->GetDescription(level) : modifier->GetDescription(level));
            // Null for modifiers, and for skills whose values are of another type. Those have only
            // their description to check.
            if (const auto* rows =
                    skill ? dynamic_cast<const ToolTipSkillValues*>(skill->SkillValues.Get()) : nullptr) {
                for (const SkillDescriptionData& row : rows->skillValues) text += "\n" + row.value;
            }
            // Counted before the text is filled in. Without the final check on this count, the
            // test would also pass if no text had a placeholder.
            filled += text.find('{') != text.npos;
            EXPECT_THAT(TooltipFormatter::Describe(text, variables), testing::Not(testing::HasSubstr("{"))) << id;
        }
    }
    EXPECT_GT(filled, 0);
}

class LongSkillsOnTheClient : public MatchFixture, public testing::WithParamInterface<std::string> {};

TEST_P(LongSkillsOnTheClient, AreShownWithoutErrorsAndLeaveNoGhosts) {
    // The name is what follows the last slash. Without a slash, rfind gives npos, adding 1 wraps
    // to 0, and the whole id is used.
    Play(1, GetParam().substr(GetParam().rfind('/') + 1));
    MakePeace();
    const Vector3 aim = square + Vector3{9, 0, 3};
    for (size_t slot = 0; slot < 4; ++slot) {
        // Set anew for each slot, because the skill before may have moved a tank, done damage or
        // used up energy and tokens.
        HostTank().SetPosition(square);
        Put(HostEnemy(), aim);
        HostEnemy().SetHullPoints(1e6);
        HostTank().SetEnergyPoints(1e6);
        HostTank().SetTokens(100);
        const auto skill = HostTank().Skills()[slot].Skill();
        const std::string id = skill->Specification().Id;
        if (skill->Specification().TargetingType == SkillTargetingType::Passive) continue;

        bool started = false;
        // Declared after the flag that it writes to, so it is destroyed first at the end of the
        // round.
        const auto watch = skill->OnActivation.Subscribe([&](auto&) { started = true; });
        for (Server::ServerTank* target : {&HostEnemy(), &HostTank()}) {  // some are for friends
            if (started) break;
            skill->Activate({aim, (aim - square).Normalized(), target->Shared()});
            // Each target gets up to 15 waits of 0.1, so 1.5 seconds, before the next is tried or
            // the skill counts as not started.
            for (int i = 0; i < 15 && !started; ++i) player.Wait(0.1f);
        }
        EXPECT_TRUE(started) << id;
        player.Wait(0.4f);
        player.Picture(id + "-early");
        player.Wait(0.9f);
        player.Picture(id + "-late");
        player.Wait(4);
    }
    // Without a target the tank starts no new attacks, so the following wait lets what is left of
    // the skills run out before the two sides are compared.
    HostTank().AutoAttack()->SetTarget(nullptr);
    player.Wait(20);
    ExpectSameAsOnServer();
}

// Test names may not contain slashes, so the last part of the id serves as the name. Two ids with
// the same last part would collide.
INSTANTIATE_TEST_SUITE_P(, LongSkillsOnTheClient, testing::ValuesIn(Resources::Store().Ids("GameData/MapObjects/Tank")),
                         [](const auto& tank) { return tank.param.substr(tank.param.rfind('/') + 1); });

}  // namespace
}  // namespace Vornholt::Game::Client
