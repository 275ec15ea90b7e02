/*
 * Builds a group with its members in a social service owned by the component, then shows them in a
 * team panel. OnWake fills the service before OnStart instantiates the panel and passes it the
 * service's address. OnDestroy takes that address back, because the service ends with this
 * component.
 */
#include "client/context/social/social_service.h"
#include "dev/devlobby/protocols.h"
#include "dev/devlobby/tokens.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "lobby/social/team_panel.h"
#include "protocol/lobby/group.h"

namespace Vornholt::Dev {

using Game::Client::TeamPanel;

/// Shows the panel of a group with a social service of its own, in which the player has three companions.
class TeamPanelDevelopmentMain final : public Component {
public:
    Ref<SceneObject> teamPanelObjectTemplate, teamPanelSpawn;

    void OnWake() override {
        ToClient::GroupStatus group;
        group.GroupId = NewGuid();
        socialService_.HandleGroupStatusChanged(Share(group));
        const struct {
            const char *Name, *TankId;
            bool IsReady;
        } members[] = {
            {"Ada.1001", "Tank002", true}, {"Bruno.1002", "Tank005"}, {"MaximumOfLetters.1003", "Tank007", true}};
        // Bruno's entry leaves out IsReady, which aggregate initialization makes false, so the
        // panel gets both ready and unready members.
        for (const auto& [name, tankId, isReady] : members) {
            ToClient::UserData member;
            member.Username = name;
            // The id of the group sent above is what ties the member to it.
            member.ActiveGroupId = group.GroupId;
            member.ActiveTankId = tankId;
            member.IsReadyForMatch = isReady;
            member.OnlineStatus = Common::UserOnlineStatus::Online;
            socialService_.UpdateUserData(member);
        }
    }
    void OnStart() override {
        SceneObject* panel = Engine::Instantiate(*teamPanelObjectTemplate, teamPanelSpawn.Get());
        teamPanel_ = panel->GetComponent<TeamPanel>();
        teamPanel_->SetSocialService(&socialService_);
    }
    void OnDestroy() override {
        // There is no panel to detach if OnStart never ran.
        if (teamPanel_) teamPanel_->SetSocialService(nullptr);
    }

    static void Fields(auto&& f) {
        f(Engine::Member<&TeamPanelDevelopmentMain::teamPanelObjectTemplate>);
        f(Engine::Member<&TeamPanelDevelopmentMain::teamPanelSpawn>);
    }

private:
    // Held by value, so the pointer given to the panel is good only as long as this component
    // lives.
    Game::Client::SocialServiceClientContext socialService_;
    Ref<TeamPanel> teamPanel_;
};

namespace {
static_assert(Engine::Registered<TeamPanelDevelopmentMain>);
}

}  // namespace Vornholt::Dev
