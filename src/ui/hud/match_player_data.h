#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "net/common/tank.h"
#include "net/common/team.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::Game::Core {
struct ModuleSpecification;
struct SupplySpecification;
}  // namespace Vornholt::Game::Core

namespace Vornholt::UI {

/// A tank and its player at one moment of the match.
struct MatchPlayerData {
    struct Item {
        Common::ItemType Slot{};
        const Game::Core::ItemConfigurationSpecification* Specification = nullptr;  // null for an empty slot
        int32_t Level = -1;
    };

    std::string PlayerName;  // in full
    std::string TankName;
    Ref<Engine::Sprite> TankIcon, DroneIcon, PlayerFlag, PlayerTankLevel;
    int32_t Credits = 0;         // earned in the whole match
    int32_t CurrentCredits = 0;  // held now
    int32_t Kills = 0, Deaths = 0, Assists = 0;
    Common::Team PlayerTeam{};
    bool Connected = false, Mine = false, IsBot = false;
    const Game::Core::SupplySpecification* Supply = nullptr;
    std::vector<const Game::Core::ModuleSpecification*> Modules;  // null for an empty slot
    std::vector<Item> Items;                                      // from the turret to the attachment

    static MatchPlayerData FromTank(const ClientTank& tank);

    /// What layouts show as it is.
    static void Fields(auto&& f) {
        f(Member<&MatchPlayerData::TankName>);
        f(Member<&MatchPlayerData::TankIcon>);
        f(Member<&MatchPlayerData::DroneIcon>);
        f(Member<&MatchPlayerData::PlayerFlag>);
        f(Member<&MatchPlayerData::PlayerTankLevel>);
        f(Member<&MatchPlayerData::Credits>);
        f(Member<&MatchPlayerData::Kills>);
        f(Member<&MatchPlayerData::Deaths>);
        f(Member<&MatchPlayerData::Assists>);
        f(Member<&MatchPlayerData::Mine>);
    }
};

}  // namespace Vornholt::UI
