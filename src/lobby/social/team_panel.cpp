/*
 * Keeps an overlay of group members in step with the social service. The watch dog creates the
 * panel when the player enters a group and destroys it when the group is left; the panel itself
 * redraws its portraits on each relevant event. Both hold a plain pointer to the service, and drop
 * it and their subscriptions when they are destroyed.
 */
#include "lobby/social/team_panel.h"

#include <stdexcept>

#include "client/context/social/social_service.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/render/sprite.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Vornholt::Game::Client {

namespace {
static_assert(Engine::Registered<TeamPanelPortrait, TeamPanel, TeamPanelWatchDog>);
}

const std::string& TeamPanelPortrait::Username() const { return username->Content(); }
void TeamPanelPortrait::SetUsername(const std::string& name) { username->SetContent(name); }
void TeamPanelPortrait::SetTankIcon(const Ref<Engine::Sprite>& icon) { tankIcon->SetSprite(icon); }
void TeamPanelPortrait::ShowReadyIcon(bool show) { readyIcon->SetEnabled(show); }

Ref<Engine::Sprite> TeamPanel::GetTankIcon(std::string_view tankId) const {
    const Ref<Engine::Sprite> icon = SocialServiceClientContext::Instance().GetTankIcon(tankId);
    return icon ? icon : noTankSprite;
}

void TeamPanel::SetSocialService(SocialServiceClientContext* service) {
    // The same service again changes nothing, so handlers are not subscribed anew. `exchange` has
    // stored the new pointer by the time the first update reads it.
    if (std::exchange(socialService_, service) == service) return;
    groupChanged_.Reset();
    userChanged_.Reset();
    if (!service) return;
    groupChanged_ = service->OnGroupStatusChanged.Subscribe([this] { UpdateGroupMembers(); });
    userChanged_ = service->OnUserDataChanged.Subscribe([this](const SocialServiceClientContext::User& user) {
        // A null user leads to a full refresh. Otherwise only users whose group id equals that of
        // the player's group matter, which spares a redraw for every other friend.
        if (!user || user->ActiveGroupId() == socialService_->ActiveGroupId()) UpdateGroupMembers();
    });
    // Events report later changes only; this fills the panel with the present state.
    UpdateGroupMembers();
}

void TeamPanel::UpdateGroupMembers() {
    // A destroyed panel listens until the end of the frame, when its portraits are long gone.
    if (!Ref<TeamPanel>(this)) return;
    constexpr size_t mostMembers = 3;
    // Works on its own list, so dropping those outside the group leaves the service's users
    // untouched.
    SocialServiceClientContext::UserList members = socialService_->Users();
    std::erase_if(members, [](const auto& user) { return !user->IsInOwnGroup(); });
    if (members.size() > mostMembers) throw std::logic_error("There must never be more than 3 group members.");

    // Runs over the portraits, not the members. With one member and three portraits, slot 0 is
    // filled and slots 1 and 2 are switched off, keeping their old contents unseen.
    for (size_t slot = 0; slot < teamMembers.size(); ++slot) {
        TeamPanelPortrait& portrait = *teamMembers[slot];
        portrait.Object()->SetActive(slot < members.size());
        if (slot >= members.size()) continue;
        const UserDataItem& member = *members[slot];
        portrait.SetUsername(member.Username());
        portrait.SetTankIcon(GetTankIcon(member.ActiveTankId()));
        portrait.ShowReadyIcon(member.IsReadyForMatch());
    }
}

void TeamPanelWatchDog::SetSocialService(SocialServiceClientContext* service) {
    socialService_ = service;
    groupChanged_ =
        service ? service->OnGroupStatusChanged.Subscribe([this] { UpdateTeamPanel(); }) : Engine::Subscription();
}

void TeamPanelWatchDog::UpdateTeamPanel() {
    // Runs on every fixed step as well as on group events, so it returns at once when the panel's
    // presence already matches the group: both there or both absent.
    if (!socialService_ || socialService_->IsInGroup() == (teamPanel_ != nullptr)) return;
    if (teamPanel_) return Engine::Destroy(teamPanel_.Get());
    // The copy has no service yet and stays idle until it is handed one below, which also fills it
    // for the first time.
    teamPanel_ = Engine::Instantiate(*teamPanelTemplate->Object(), teamPanelSpawn.Get());
    teamPanel_->SetActive(true);
    Engine::Require(teamPanel_->GetComponent<TeamPanel>()).SetSocialService(socialService_);
}

}  // namespace Vornholt::Game::Client
