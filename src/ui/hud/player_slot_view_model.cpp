/*
 * Turns what the lobby says about one player into the texts and icons of a team slot, and sets how
 * many slots a side shows. Fill overwrites name, tank, flag and level, with missing texts taken as
 * empty, but leaves Ready and Show as they were.
 */
#include "ui/hud/player_slot_view_model.h"

#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "client/context/data_context_service_impl.h"
#include "client/context/flags.h"
#include "client/context/levels.h"
#include "engine/core/field_table.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "game/core/records/tank_specification.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/match_making.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<PlayerSlotViewModel>);
}

void PlayerSlotViewModel::Fill(const FromLobby::MatchMakePlayer& player) {
    Name = player.PlayerName.value_or("");
    SetTank(player.TankId.value_or(""));
    Flag = GetPlayerFlag(player.CountryCode.value_or(""));
    TankLevel = GetTankLevelIcon(player.TankLevel);
}

void PlayerSlotViewModel::SetTank(std::string_view tankId) {
    const auto* tank = ClientContext::Current().DataServices().GetTankSpecification(tankId);
    // Both fields are written also for an unknown id, so nothing of the slot's former tank stays
    // behind.
    TankName = tank ? NLS::Localize(tank->Name) : "";
    TankIcon = tank ? tank->Icon() : nullptr;
}

std::string PlayerSlotViewModel::FormattedName() const { return Game::Client::ClientStatics::ShrinkSuffix(Name); }

Ref<Engine::Material> PlayerSlotViewModel::TankIconMaterial() const {
    return Ready ? Ref<Engine::Material>() : UserInterfaceResources::Instance()->Interface.GrayscaleMaterial;
}

PlayerSlots MakeTeamSlots() {
    PlayerSlots slots(4);
    // The vector starts with null pointers, and ShowSlotsFor dereferences each one.
    for (auto& slot : slots) slot = std::make_shared<PlayerSlotViewModel>();
    return slots;
}

void ShowSlotsFor(int32_t neededPlayers, const PlayerSlots& slots) {
    // For 6 players the limits 2, 4, 6 and 8 show three slots; for 5 they show two.
    for (int32_t place = 1; const auto& slot : slots) slot->Show = neededPlayers >= 2 * place++;
}

}  // namespace Vornholt::UI
