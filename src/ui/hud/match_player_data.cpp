/*
 * Turns a tank of the running match into a MatchPlayerData record for the HUD. FromTank resolves
 * names and icons and copies the numbers, so later changes of the tank do not reach the record.
 * NameOf supplies the player's name, and IsTarget sets apart the tanks without an owner. Names and
 * the supply are looked up through MatchClient(), so a match must be present. The specifications
 * remain pointers that the record does not own.
 */
#include "ui/hud/match_player_data.h"

#include "client/context/flags.h"
#include "client/context/levels.h"
#include "engine/math/scalar.h"
#include "engine/render/sprite.h"
#include "game/core/records/tank_equipment.h"
#include "nls/english_names.h"
#include "nls/nls_string_resource.h"
#include "ui/hud/hud_context.h"

namespace Vornholt::UI {

namespace {

/// A tutorial puts tanks on the map that belong to nobody. The server counts nothing for them, and they do not return.
bool IsTarget(const ClientTank& tank) { return tank.Owner() == 0; }

std::string NameOf(const ClientTank& tank) {
    // Owner 0 has no player to look up, so the name is built from the tank's own.
    if (IsTarget(tank)) return Engine::Format(NLS::Localize("hud.botname"), NLS::Localize(tank.Specification().Name));
    return NLS::LocalizePlayerName(MatchClient().GetPlayerNameById(tank.Owner()));
}

}  // namespace

MatchPlayerData MatchPlayerData::FromTank(const ClientTank& tank) {
    // A target's Deaths come from IsDead() and are therefore 0 or 1.
    MatchPlayerData data{
        .PlayerName = NameOf(tank),
        .TankName = NLS::Localize(tank.Specification().Name),
        .TankIcon = tank.IconTexture(),
        .DroneIcon = tank.TankDroneSpecification() ? tank.TankDroneSpecification()->Icon() : nullptr,
        .PlayerFlag = GetPlayerFlag(tank.IsBot() ? "WB" : tank.PlayerCountryCode()),
        .PlayerTankLevel = GetTankLevelIcon(tank.Level()),
        .Credits = Engine::ToInt(tank.AccumulatedCredits()),
        .CurrentCredits = Engine::ToInt(tank.Credits()),
        .Kills = tank.Kills(),
        .Deaths = IsTarget(tank) ? tank.IsDead() : tank.Deaths(),
        .Assists = tank.Assists(),
        .PlayerTeam = tank.Team(),
        .Connected = tank.PlayerIsConnected(),
        .Mine = tank.Mine(),
        .IsBot = tank.IsBot(),
        .Supply = MatchClient().Map().GetSupplySpecification(tank.SupplyName),
        .Modules = tank.Modules(),
        .Items = {},
    };
    for (const auto& [type, slots] : tank.Inventory()) {
        if (type == Common::ItemType::None || type == Common::ItemType::Consumable) continue;
        // Only the first entry of a slot is read. An empty slot still gets an item, with no
        // specification and level -1, so that its place can be shown.
        data.Items.push_back(slots.empty() ? Item{type}
                                           : Item{type, slots[0]->ItemConfigurationSpecification, slots[0]->Level});
    }
    return data;
}

}  // namespace Vornholt::UI
