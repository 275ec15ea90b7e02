/*
 * Checks that a panel with portraits follows the player's group and that the social service hands
 * out the interface's colours. The first test builds a template panel from scene objects, gives it
 * to a watchdog and from then on changes only the social service, looking for the outcome in the
 * scene. The second compares colour functions with the interface settings one by one.
 */
#include "lobby/social/team_panel.h"

#include "client/context/context_fixture.h"
#include "client/context/social/social_service.h"
#include "engine/core/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "protocol/lobby/group.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::Game::Client {

using TeamPanelTest = ContextTest;

TEST_F(TeamPanelTest, ShowsTheOtherMembersWhileThePlayerIsInAGroup) {
    // Creates the widget on a child object of its own and stores it in the field passed in. The
    // type of widget is deduced from that field, so one helper serves texts and images.
    const auto part = []<class Widget>(Ref<Widget>& widget, SceneObject* parent) {
        SceneObject* object = SceneObject::Create({}, parent);
        Engine::Rectangle::Of(*object);
        widget = object->AddComponent<Widget>();
    };
    auto* original = SceneObject::Create()->AddComponent<TeamPanel>();
    // The template offers three slots although one member will be shown, so the search below also
    // proves that unused slots stay out of sight.
    for (int slot = 0; slot < 3; ++slot) {
        auto* portrait = SceneObject::Create({}, original->Object())->AddComponent<TeamPanelPortrait>();
        part(portrait->username, portrait->Object());
        part(portrait->tankIcon, portrait->Object());
        part(portrait->readyIcon, portrait->Object());
        original->teamMembers.push_back(portrait);
    }
    // An inactive template keeps itself and its three portraits out of the searches below, which
    // must find only what the watchdog has made.
    original->Object()->SetActive(false);
    auto* watchDog = SceneObject::Create()->AddComponent<TeamPanelWatchDog>();
    watchDog->teamPanelTemplate = original;
    SocialServiceClientContext& social = data.SocialService();
    watchDog->SetSocialService(&social);

    const auto status = std::make_shared<FromLobby::GroupStatus>();
    status->GroupId = {{1}};
    // The group has to be known first, as users are matched to it by their active group id.
    social.HandleGroupStatusChanged(status);
    // Stranger.2 is in group 2 and the player in group 1, so no portrait may appear for him.
    social.UpdateUserData({.Username = "Stranger.2", .ActiveGroupId = {{2}}});
    social.UpdateUserData({.Username = "Ann.3", .ActiveGroupId = status->GroupId});
    const auto shown = SceneObject::FindComponents<TeamPanelPortrait>();
    // Stops the test on a wrong count, because the next lines read the first element.
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0]->Username(), "Ann.3");
    EXPECT_FALSE(shown[0]->readyIcon->Enabled());

    // A null status means that the player is in no group any more. The panel has to disappear, and
    // the inactive template must not be found in its place.
    social.HandleGroupStatusChanged(nullptr);
    EXPECT_EQ(SceneObject::FindComponent<TeamPanel>(), nullptr);
}

TEST_F(TeamPanelTest, TheSocialServiceHasTheColoursOfTheInterface) {
    const InterfaceSettings& colors = UI::UserInterfaceResources::Instance()->Interface;
    // The functions are kept as pointers and called in the loop. Border and icon share one colour
    // for active and disabled tabs, but an idle tab uses Idle for the border and InactiveTabColor
    // for the icon.
    const std::pair<Color (*)(), Color> cases[] = {
        {SocialServiceClientContext::ActiveTabBorderColor, colors.Pushed},
        {SocialServiceClientContext::ActiveTabIconColor, colors.Pushed},
        {SocialServiceClientContext::IdleTabBorderColor, colors.Idle},
        {SocialServiceClientContext::IdleTabIconColor, colors.InactiveTabColor},
        {SocialServiceClientContext::DisabledBorderColor, colors.Disabled},
        {SocialServiceClientContext::DisabledIconColor, colors.Disabled},
        {SocialServiceClientContext::OfflineUsernameColor, colors.OfflineUsernameColor},
        {SocialServiceClientContext::OnlineUsernameColor, colors.OnlineUsernameColor},
        {SocialServiceClientContext::SelfUsernameColor, colors.SelfUsernameColor},
        {SocialServiceClientContext::OnlineFriendUsernameColor, colors.OnlineFriendUsernameColor}};
    for (const auto& [color, expected] : cases) EXPECT_EQ(color(), expected);
}

}  // namespace Vornholt::Game::Client
