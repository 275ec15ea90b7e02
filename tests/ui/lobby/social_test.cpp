#include "client/context/social/social_service.h"
#include "protocol/lobby/group.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

void InviteToGroup(LobbyPlayer& player) {
    FromLobby::GroupInviteNotification invitation;
    invitation.User = {.Username = "Ann.2", .IsFriend = true};
    Social().HandleGroupInviteNotification(invitation);
    player.WaitForText("Ann.2 invites you to a squad.");
    player.Wait(0.3f);
}

TEST(GroupInvitation, IsAcceptedByItsButtonAndDeclinedByEverythingElse) {
    LobbyPlayer player;
    InviteToGroup(player);
    player.Picture("group_invitation");
    player.Tap("CancelButton");
    EXPECT_TRUE(Social().GroupInviters().empty());

    InviteToGroup(player);
    ShowPopUp(std::make_shared<PleaseWaitPopUpViewModel>());
    EXPECT_TRUE(Social().GroupInviters().empty());
    Context().PopUpManager->GetActivePopup()->Close();

    InviteToGroup(player);
    player.Tap("OkButton");
    player.WaitForText("The invitation has expired.");
    EXPECT_TRUE(Social().GroupInviters().empty());
}

}  // namespace
}  // namespace Vornholt::UI
