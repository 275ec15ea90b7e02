// The ways to screens that are not built yet: hidden for now, and tried with fakes in their place.
#include <gmock/gmock.h>

#include "client/context/cached_prefs.h"
#include "client/context/social/social_service.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/skill/skill_specification.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/match_making.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/generic_selection.h"
#include "ui/lobby/matchmaking/tank_picking_view_model.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shell/client_lobby_view_model.h"

namespace Vornholt::UI {
namespace {

using testing::ElementsAre;

template <ScreenId id, class... Arguments>
struct FakeScreen final : Screen<id> {
    using Entry = ScreenTable::Entry<FakeScreen, Arguments...>;

    explicit FakeScreen(Arguments... arguments) : OpenedWith(std::move(arguments)...) {}

    std::tuple<Arguments...> OpenedWith;

    static void Fields(auto&& f) { f(Extends<FakeScreen, IScreenViewModel>); }
};

struct FakeTeamSelection final : PopUp<PopUpId::TeamSelection> {
    static void Fields(auto&& f) { f(Extends<FakeTeamSelection, IPopUpViewModel>); }
};

class Neighbours : public testing::Test {
protected:
    ~Neighbours() override { ShellCommands::Current() = commands_; }

    template <ScreenId id, class... Arguments>
    void ExpectButtonOnlyWithItsScreen(const char* button) {
        player.WaitFor("MainScreen");
        EXPECT_FALSE(player.Sees(button));
        const typename FakeScreen<id, Arguments...>::Entry entry;
        Screens().CurrentScreen()->NotifyViewModelChanged();
        player.Tap(button);
        EXPECT_EQ(player.Screen(), id);
        player.Tap("NavigationBackButton");
    }

    LobbyPlayer player;

private:
    const ShellCommands commands_ = ShellCommands::Current();
};

TEST_F(Neighbours, TheMainScreenOffersAScreenOnceThereIsOne) {
    ExpectButtonOnlyWithItsScreen<ScreenId::TankInventoryScreen>("GarageButton");
    ExpectButtonOnlyWithItsScreen<ScreenId::FriendsManagementScreen>("FriendsButton");
    ExpectButtonOnlyWithItsScreen<ScreenId::ProfileScreen, std::string>("ProfileButton");
}

TEST_F(Neighbours, TheSuppliesInStockAreOfferedByNameAndClosingKeepsTheOldOne) {
    using Selection = FakeScreen<ScreenId::GenericSelectionScreen, GenericSelection>;
    player.Account().Supplies.Add("Supply001", 1);
    auto& supplies = Data().UserAcquisitionClientData->Supplys;
    supplies = {{.SupplyId = "Supply002", .Stock = 5},
                {.SupplyId = "Unknown", .Stock = 1},
                {.SupplyId = "Supply001", .Stock = 1}};
    player.Tap("PlayPvpButton");
    player.Tap("Tanks/Tank002");
    EXPECT_FALSE(player.Sees("SupplyButton"));

    const Selection::Entry entry;
    const auto open = [&] {
        Screens().CurrentScreen()->NotifyViewModelChanged();
        player.Tap("SupplyButton");
        return std::get<0>(dynamic_cast<Selection&>(*Screens().CurrentScreen()).OpenedWith);
    };
    GenericSelection selection = open();
    EXPECT_EQ(NLS::Localize(selection.CategoryTitle), "Supplies");
    const std::vector<SelectionEntry> entries = selection.MakeEntries();
    ASSERT_EQ(entries.size(), 2);
    EXPECT_EQ(entries[0].Name, "Emergency Shield");
    EXPECT_THAT(entries[0].DescriptionText, testing::HasSubstr("less damage"));
    EXPECT_EQ(entries[1].NumInStock, 5);

    const auto picking = selection.TankPicking.lock();
    const auto* shield = Context().ResourceManager().GetSupplySpecification(entries[0].Id);
    picking->SelectedSupply = shield;
    selection.CloseButtonPressed();
    selection.CloseButtonPressed();
    EXPECT_EQ(player.Screen(), ScreenId::TankPickingScreen);
    EXPECT_EQ(picking->SelectedSupply->Id, "Supply002");

    player.Wait(0.3f);
    supplies[0].Stock = 0;
    EXPECT_EQ(open().MakeEntries().size(), 1);
    picking->SelectedSupply = shield;
    Screens().Back();
    player.Wait(0.3f);
    player.Picture("picking_supply");
    player.Tap("StartButton");
    player.WaitFor("WaitForMatch");
    EXPECT_EQ(Context().MatchMakeRequest->SelelectedSupply, "Supply001");
}

TEST_F(Neighbours, AGroupsPlacesShowItsMembersAndTheEmptyOnesOnlyWhereFriendsCanBeInvited) {
    const auto group = std::make_shared<FromLobby::GroupStatus>();
    group->GroupId.Bytes = {1};
    group->Bossname = Data().FullUsername();
    group->GroupMembers = {"Ada.7", Data().FullUsername()};
    group->BossGameMode = Common::GameMode::NormalPvp;
    Social().UpdateUserData({.Username = "Ada.7", .ActiveGroupId = group->GroupId, .ActiveTankId = "Tank002"});
    Social().HandleGroupStatusChanged(group);
    player.Tap("PlayPvpButton");
    player.WaitFor("Group/Member");
    EXPECT_FALSE(player.Sees("Group/Invite"));

    const PopUpTable::Entry<FakeTeamSelection> entry;
    Social().UpdateUserData({.Username = "Bob.8", .IsFriend = true, .ActiveTankId = "Tank001"});
    FromLobby::InviteToGroupResponse invited;
    invited.Username = "Bob.8";
    invited.Result = FromLobby::InviteToGroupResponseResult::Success;
    Social().HandleInviteToGroupResponse(invited);
    Social().OnGroupStatusChanged.Raise();
    player.WaitFor("Group/Invite");
    player.Picture("group_slots");
    EXPECT_EQ(player.TextOf("Group"), "Ada Bob Leave group");

    const auto slots = dynamic_cast<TankPickingViewModel&>(*Screens().CurrentScreen()).TeamMembers();
    const auto resources = UserInterfaceResources::Instance();
    EXPECT_EQ(slots[0]->TankIcon, slots[0]->Tank->IconTexture);
    EXPECT_EQ(slots[1]->TankIcon, resources->GenericAvatarSprite);
    EXPECT_EQ(slots[1]->Material, resources->Interface.GrayscaleMaterial);

    player.Tap("Group/Invite");
    EXPECT_EQ(Context().PopUpManager->GetActivePopup()->PopUpId(), PopUpId::TeamSelection);
    Context().PopUpManager->GetActivePopup()->Close();
    player.Wait(0.3f);
    player.Tap("Group/Member");
    player.WaitForText("Remove Ada.7 from the squad?");
    player.Tap("OkButton");
    EXPECT_EQ(Social().GetUserByName("Ada.7")->ActiveGroupId(), Net::Guid());
}

}  // namespace
}  // namespace Vornholt::UI
