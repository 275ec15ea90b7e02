/*
 * Answers what a tank's drone in a given slot is called, looks like and carries, by looking up the
 * lobby's record at each call. Where the record or a value in it is absent, the tank's default
 * model, a numbered name or an empty module id takes its place. Save sends a request and leaves
 * the local record as it is, so a change shows after the lobby has told of it.
 */
#include "ui/lobby/garage/tank_drone.h"

#include "client/context/client_context.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "protocol/lobby/acquisitions.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

const FromLobby::UserDrone* TankDrone::Record() const {
    const auto& drones = Data().UserDrones;
    if (!drones) return nullptr;
    const auto found = std::ranges::find_if(
        drones->Drones, [this](const auto& drone) { return drone.TankId == TankId && drone.DroneSlot == Slot; });
    // Points into the lobby's list, so it must not be kept once that list changes.
    return found == drones->Drones.end() ? nullptr : &*found;
}

bool TankDrone::IsOwned() const {
    return Slot == 0 ||
           std::ranges::any_of(Data().UserAcquisitionClientData->AdditionalDroneSlots, [this](const auto& slot) {
               // Acquisitions name the slot by text, so the number is turned into its enum name
               // first.
               return slot.TankId == TankId && slot.DroneSlotId == Engine::NameOf(Common::DroneSlotIndex(Slot));
           });
}

std::string TankDrone::ModelId() const {
    const auto* record = Record();
    const std::string chosen = record ? record->DroneModelId.value_or("") : "";
    return chosen.empty() ? DefaultDroneOf(TankId) : chosen;
}

std::string TankDrone::OwnName() const {
    const auto* record = Record();
    return record ? record->DroneName.value_or("") : "";
}

std::string TankDrone::Name() const {
    const std::string own = OwnName();
    // Slot 0 is labelled 1.
    return own.empty() ? Strings::TankInventoryDroneLabel(Slot + 1) : own;
}

std::string TankDrone::ModuleId(int32_t moduleSlot) const {
    const auto* record = Record();
    if (!record) return {};
    // moduleSlot runs from 0 to 2.
    return Engine::At(std::array{record->Module1Id, record->Module2Id, record->Module3Id}, moduleSlot).value_or("");
}

void TankDrone::Save(const std::string& modelId, const std::string& name) const {
    ToLobby::SaveTankDrone request;
    request.TankId = TankId;
    request.DroneSlot = Slot;
    request.DroneModelId = modelId;
    // To change the model alone, pass OwnName here; Name would store the numbered label as a fixed
    // name.
    request.DroneName = name;
    SendToLobby(request);
}

std::string DefaultDroneOf(std::string_view tankId) {
    const auto* tank = Records().GetTankSpecification(tankId);
    return tank && tank->Drone ? tank->Drone->Id : "";
}

Ref<Sprite> IconOfDroneModel(std::string_view modelId) {
    const auto* model = Context().ResourceManager().GetTankDroneSpecification(modelId);
    return model ? model->Icon() : nullptr;
}

}  // namespace Vornholt::UI
