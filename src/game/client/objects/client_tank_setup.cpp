/*
 * Applies the set-up that a player brings into the match, and the items that he buys there. A
 * configuration message sets modules, drone, skill levels, customized items and design, and a
 * change of design swaps the model. Item messages then fill the inventory slots, preferring the
 * customized items, so these have to be known first. Tank and drone share one material manager:
 * the drone's renderers are taken out before a model or drone goes and put back once the new one
 * is there.
 */
#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/render/renderer.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_tank.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/models/unit_material_manager.h"
#include "game/core/pool/poolable_world_object.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/visuals/unit_behaviours.h"
#include "protocol/match/server_to_client/tank_setup.h"

// What a player brings into the match, and what he buys there.
namespace Vornholt::Game::Client {

namespace {

const Logger tankLog = Logger::Get("ClientTank");

constexpr size_t moduleSlots = 3, levelsWithComponent = 3;

}  // namespace

void ClientTank::OnTankConfiguration(const FromServer::TankConfiguration& message) {
    if (Mine()) tankLog.Debug("got own tank configuration " + message.ToString());
    level_ = message.Level;
    playerCountryCode_ = message.PlayerCountryCode;
    SupplyName = message.Supply;

    // The first list that is not empty stays for the whole match. Of five ids the first three are
    // used; of two, both.
    if (modules_.empty()) {
        for (size_t slot = 0; slot < std::min(message.Modules.size(), moduleSlots); ++slot) {
            modules_.push_back(mapService_.Map().GetModuleSpecification(message.Modules[slot]));
        }
    }
    // A message without a drone model leaves the present drone and its name alone.
    if (!message.DroneModelId.empty()) {
        tankDroneName_ = message.DroneName.value_or("");
        SetDrone(mapService_.FindTankDroneSpecificationLink(message.DroneModelId));
    }
    SetSkillLevels(message.SkillLevels);
    CustomizeItems(message);

    // The same design again, as after a reconnect, would only cost the motors their state.
    const auto* design = mapService_.FindTankDesignSpecificationLink(message.TankDesignId);
    if (design && std::exchange(tankDesign_, design) != design) {
        // tankDesign_ already holds the new design here, as InternChangeModel reads its material
        // replacements. A design without a model of its own is shown on the standard one.
        ChangeModel((design->ReplacementModel ? design->ReplacementModel : specification_.Model).Get());
    }

    customRecommendations_.clear();
    for (const std::string& id : message.RecommendedUpgrades) {
        // An id without a default item is left out, so the list holds no null.
        if (const Item* item = mapService_.FindDefaultItemConfiguration(id)) customRecommendations_.push_back(item);
    }
    OnConfigurationChanged.Raise(*this);
}

void ClientTank::SetSkillLevels(const std::vector<int32_t>& levels) {
    for (size_t index = 0; index < Skills().size(); ++index) {
        ClientUnitSkillSlot& slot = *Skills()[index];
        // Skills() and skillSpecs_ run in parallel, so one index serves both. Levels that the
        // message lacks count as 0: {2, 1} for four slots gives 2, 1, 0, 0.
        const int32_t level = index < levels.size() ? levels[index] : 0;
        // A skill whose level stays the same is kept, because a new mirror would start without the
        // state and cooldown received so far.
        if (!slot.Skill() || slot.Skill()->Level != level) slot.SetSkill(CreateSkill(skillSpecs_[index], level));
    }
}

void ClientTank::CustomizeItems(const FromServer::TankConfiguration& message) {
    // This drops the pointers, not the items: inventory slots may still point to earlier copies,
    // which customizedCopies_ keeps alive.
    customItems_.clear();
    for (const auto& upgrade : message.UpgradeConfigs) {
        std::array<const Core::ComponentSpecification*, levelsWithComponent> components;
        // The one component of an upgrade is used at each of the levels that take one.
        components.fill(mapService_.FindComponentSpecification(upgrade.ComponentId.value_or("")));
        const Item& item = Engine::Require(mapService_.FindDefaultItemConfiguration(upgrade.ItemId.value_or("")));
        // The map points at the item, not at the unique_ptr, so it stays valid when the vector
        // grows. If an item is named twice, the later upgrade wins.
        customItems_[item.Id] = customizedCopies_.emplace_back(item.Customize(components)).get();
    }
}

// --- Design and drone

void ClientTank::InternChangeModel(SceneObject* modelTemplate) {
    ClientUnit::InternChangeModel(modelTemplate);
    if (!materialManager_) return;
    // The cloak comes off before the paint is replaced. ShareLooksWithDrone(true) below puts it
    // back if the tank still looks cloaked.
    SwitchCloakedMaterial(false);
    if (tankDesign_ && !tankDesign_->MaterialReplacements.empty()) {
        for (const auto& entry : tankDesign_->MaterialReplacements) {
            materialManager_->ReplaceMaterial(*entry.OriginalMaterial, *entry.ReplacementMaterial);
        }
        modelObject_->GetComponent<Core::PoolableWorldObject>()->UsePool = false;  // no other tank may get this paint
    }
    // The drone outlives a change of model, so its renderers must join the material manager again.
    ShareLooksWithDrone(true);
}

void ClientTank::ReleaseModel() {
    // Must come before the base class releases the model, while the material manager can still let
    // go of the drone's renderers.
    ShareLooksWithDrone(false);
    ClientUnit::ReleaseModel();
}

void ClientTank::InternOnDestroyEvent() {
    // The drone is an object of its own, made without a parent, so it has to be destroyed
    // explicitly.
    SetDrone(nullptr);
    ClientUnit::InternOnDestroyEvent();
}

void ClientTank::SetDrone(const Core::TankDroneSpecification* drone) {
    if (std::exchange(droneSpecification_, drone) == drone) return;
    // Takes the old drone's renderers out of the material manager before the drone is destroyed;
    // otherwise the manager would be left with renderers of a dead object.
    ShareLooksWithDrone(false);
    Engine::Destroy(drone_.Get());
    if (drone && drone->Model) {
        // The model's own offset is added along the world axes, not turned with the spawn point: a
        // spawn point at (10, 0, 5) and an offset of (0, 2, 0) give (10, 2, 5). The rotations are
        // combined.
        const SceneObject& spawnPoint = *GetEffectParent(Common::SkeletonPointType::DroneSpawnPoint);
        drone_ = Engine::Instantiate(*drone->Model, spawnPoint.Position() + drone->Model->LocalPosition(),
                                     spawnPoint.Rotation() * drone->Model->LocalRotation());
        drone_->SetName("Drone(" + Name() + ")");
        // A model may bring its own behaviour, perhaps on an inactive child or none at all; one is
        // added where the search finds nothing.
        auto* behaviour = drone_->GetComponentInChildren<Core::TankDrone>();
        (behaviour ? behaviour : drone_->AddComponent<Core::TankDrone>())->Follow(Shared(*this), *drone);
    }
    ShareLooksWithDrone(true);
}

/// The drone is cloaked with its tank.
void ClientTank::ShareLooksWithDrone(bool share) {
    if (!materialManager_) return;
    // Renderers join and leave while the cloak is off, so the switch back to normal materials
    // still reaches a drone that leaves. After a call with false the tank stays uncloaked until a
    // later call restores its look.
    SwitchCloakedMaterial(false);
    if (drone_) {
        const auto found = drone_->GetComponentsInChildren<Engine::Renderer>(Engine::Include::Inactive);
        const std::vector<Ref<Engine::Renderer>> renderers(found.begin(), found.end());
        share ? materialManager_->AddRenderer(renderers) : materialManager_->RemoveRenderer(renderers);
    }
    if (share) SwitchCloakedMaterial(LooksCloaked());
}

// --- Items

void ClientTank::OnTankItems(const FromServer::TankItems& message) {
    credits_ = message.Credits;
    // The loop follows the client's slots, so the server's inventory must cover each type and
    // index among them. Further entries are not read.
    for (const auto& [type, slots] : inventory_) {
        const auto& onServer = message.Inventory.at(type);
        for (size_t index = 0; index < slots.size(); ++index) UpdateSlot(*slots[index], onServer.at(index));
    }
    OnInventoryChanged.Raise(*this);
}

void ClientTank::UpdateSlot(ClientTankInventorySlot& slot, const FromServer::InventorySlot& onServer) {
    const std::string id = onServer.ItemId.value_or("");
    if (id.empty() || onServer.Level < 0) return slot.Clear();

    const auto custom = customItems_.find(id);
    // The player's customized copy goes before the default item of the same id.
    const Item* item = custom != customItems_.end() ? custom->second : mapService_.FindDefaultItemConfiguration(id);
    // Levels count from 0, so an item with three levels allows 0 to 2, and 3 throws. The slot has
    // not been changed yet at this point.
    if (onServer.Level >= std::ssize(Engine::Require(item).Levels))
        throw std::out_of_range("The item " + id + " has no such level");
    // Compared before the slot is overwritten. For the same item and level the skill stays, with
    // its cooldown, while the item pointer is still renewed, since a new configuration may have
    // made another copy.
    const bool isSame = !slot.Empty() && slot.ItemConfigurationSpecification->Id == id && slot.Level == onServer.Level;
    slot.ItemConfigurationSpecification = item;
    slot.Level = onServer.Level;
    // The slot's level chooses which skill the item gives; the skill itself is made at level 0.
    if (!isSame) slot.SetSkill(CreateSkill(item->GetActivateableSkill(slot.Level), 0));
    slot.SetQuantity(onServer.Quantity);
}

const ClientTankInventorySlot* ClientTank::FindSlot(Common::ItemType type, std::string_view itemId) const {
    const auto slots = inventory_.find(type);
    // Item types for which the tank has no slots are missing from the map.
    if (slots == inventory_.end()) return nullptr;
    for (const auto& slot : slots->second) {
        if (!slot->Empty() && slot->ItemConfigurationSpecification->Id == itemId) return slot.get();
    }
    return nullptr;
}

int32_t ClientTank::GetItemLevel(Common::ItemType type, std::string_view itemId) const {
    // The item must be in the inventory, whereas GetItemQuantity answers 0 for one that is not.
    return Engine::Require(FindSlot(type, itemId)).Level;
}

int32_t ClientTank::GetItemQuantity(Common::ItemType type, std::string_view itemId) const {
    const ClientTankInventorySlot* slot = FindSlot(type, itemId);
    return slot ? slot->Quantity() : 0;
}

}  // namespace Vornholt::Game::Client
