// What a player has set up in the lobby becomes his tank's skills, modifiers and items.
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/catalogue.h"
#include "game/core/scene/i_map.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/server_to_client/tank_setup.h"

namespace Vornholt::Game::Server {

using ToClient::TankConfiguration;

namespace {

// SetTankConfiguration drives everything here: it keeps its own copy of the configuration, then
// brings skills, modules, supply and customised items in line with it. Skills, supply and items
// are touched only where something differs, whereas modules are taken off and put on again at each
// call. The tank level must be stored before the items are customised, because AllowedComponent
// measures components against it. Records are looked up through FindOrWarn, so an unknown id
// arrives as a null pointer that the callers have to handle.
const Logger configurationLog = Logger::Get("ServerTank");

/// An id that names nothing costs the player that entry and no more.
template <class Find>
auto FindOrWarn(const ServerTank& tank, Find find) -> decltype(find()) {
    // Only a missing record is turned into null; other exceptions pass through to the caller.
    try {
        return find();
    } catch (const Core::MissingRecordError& error) {
        configurationLog.Warn("The configuration of " + tank.Name() + " is applied in part: " + error.what());
        return nullptr;
    }
}

// The order counts too: the same upgrades in another sequence are taken as a change, and the
// inventory is then cleared.
bool HaveSameUpgrades(const TankConfiguration& one, const TankConfiguration& other) {
    return std::ranges::equal(one.UpgradeConfigs, other.UpgradeConfigs, [](const auto& a, const auto& b) {
        return a.ItemId == b.ItemId && a.ComponentId == b.ComponentId;
    });
}

}  // namespace

void ServerTank::SetTankConfiguration(const TankConfiguration& configuration) {
    // The instance id is written into the copy, so the caller's configuration stays as it was. The
    // copy is both kept and sent.
    auto own = std::make_shared<TankConfiguration>(configuration);
    own->InstanceId = InstanceId();
    const auto previous = std::exchange(configuration_, own);
    if (Owner()) MapService().SendToAll(own);

    level_ = own->Level;
    playerCountryCode_ = own->PlayerCountryCode;
    InstallSkills(*own);
    InstallModules(*own);
    // The choice of a drone brings a new configuration: it neither refills the supply nor costs what was bought.
    if (!previous || previous->Supply != own->Supply) InstallSupply(own->Supply);
    if (!previous || !HaveSameUpgrades(*previous, *own)) {
        // The slots point at the customised items that CustomizeItems releases, so they have to be
        // emptied first.
        ClearInventory();
        CustomizeItems(*own);
    }
}

void ServerTank::InstallSkills(const TankConfiguration& configuration) {
    for (size_t index = 0; index < Skills().size(); ++index) {
        UnitSkillSlot& slot = Skills()[index];
        // A slot for which the configuration has no level gets level 0, and levels beyond the last
        // slot are ignored. A skill that already has the right level is left in place.
        const int32_t level = index < configuration.SkillLevels.size() ? configuration.SkillLevels[index] : 0;
        if (!slot.Skill() || slot.Skill()->Level() != level) slot.Replace(SkillSpecificationOfSlot(index), level);
    }
}

void ServerTank::InstallModules(const TankConfiguration& configuration) {
    // The exchange empties the list before the loop runs, so that afterwards it names just the
    // modules added below.
    for (const std::string& id : std::exchange(installedModules_, {})) RemoveModifier(id, 1);
    int32_t freeSlots = configuration.ModuleSlotCount;
    for (const std::string& id : configuration.Modules) {
        if (id.empty()) continue;
        if (freeSlots <= 0) break;
        // The place is used up before the lookup. With two places and the modules A, B and C, an
        // unknown A leaves room for B only. Empty ids take no place.
        --freeSlots;
        const auto* module = FindOrWarn(*this, [&] { return MapService().Map().GetModuleSpecification(id); });
        if (!module) continue;
        AddModifier(*module, *this);
        installedModules_.push_back(id);
    }
}

void ServerTank::InstallSupply(const std::string& supplyId) {
    const auto* supply = FindOrWarn(*this, [&] { return MapService().Map().GetSupplySpecification(supplyId); });
    // An unknown id leaves the present supply in its slot.
    if (supply) supply_.Replace(supply, 0);
}

void ServerTank::CustomizeItems(const TankConfiguration& configuration) {
    customItemConfigurations_.clear();
    for (const TankConfiguration::UpgradeConfig& upgrade : configuration.UpgradeConfigs) {
        const std::string itemId = upgrade.ItemId.value_or("");
        const Item* item = FindOrWarn(*this, [&] { return MapService().Map().GetItemConfiguration(itemId); });
        if (!item) continue;
        const Core::ComponentSpecification* component = AllowedComponent(itemId, upgrade.ComponentId.value_or(""));
        // The item is customised even when its component was refused; the array then holds three
        // null pointers. If an item id occurs twice, the later entry wins.
        customItemConfigurations_[itemId] = item->Customize(std::array{component, component, component});
    }
}

const Core::ComponentSpecification* ServerTank::AllowedComponent(std::string_view itemId,
                                                                 std::string_view componentId) const {
    const auto* component =
        FindOrWarn(*this, [&] { return MapService().Map().GetComponentSpecification(componentId); });
    if (!component) return nullptr;
    const std::vector<int32_t>& requirements = MapService().BeginMatch().ComponentTankLevelRequirements;
    // A negative tier becomes a huge number in this cast, so the range check below catches it as
    // well.
    const auto tier = static_cast<size_t>(component->Level);
    if (tier >= requirements.size()) {
        configurationLog.Warn(
            Engine::Format("The match names no tank level for the tier of {0}; it is left out.", componentId));
        return nullptr;
    }
    // With requirements of 1, 5 and 10, a component of tier 1 needs tank level 5: level 4 is
    // refused, level 5 passes.
    if (level_ >= requirements[tier]) return component;
    configurationLog.Warn(Engine::Format(
        "Player tried to install a component with insufficient tank level. Player: {0} Item: {1} Component: {2} "
        "Tank: {3}. This might be caused by a manipulated client because the lobby core cannot check the component "
        "tier against the tank level.",
        Owner() ? Owner()->PlayerName : Name(), itemId, componentId, TankId()));
    return nullptr;
}

}  // namespace Vornholt::Game::Server
