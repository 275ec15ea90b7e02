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
#include "protocol/lobby/match_making.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/generic_selection.h"
#include "ui/lobby/matchmaking/tank_picking_view_model.h"
#include "ui/lobby/screen_helpers.h"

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

class Neighbours : public testing::Test {
protected:
    LobbyPlayer player;
};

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

}  // namespace
}  // namespace Vornholt::UI
