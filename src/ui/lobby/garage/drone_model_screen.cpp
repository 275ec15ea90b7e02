/*
 * Lists the models that one drone of a tank can wear and saves the one the player puts on.
 * MakeLooks gathers the entries, LookScreen finds the selected one among them and calls Equip for
 * it, and Equip stores the model and returns to the screen before.
 */
#include "client/context/client_context.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_equipment.h"
#include "protocol/lobby/acquisitions.h"
#include "ui/lobby/garage/look_screen.h"
#include "ui/lobby/garage/tank_drone.h"

namespace Vornholt::UI {

using Common::ShopCategory;

/// The looks for one drone of a tank: its default one, and those that the lobby knows of.
class DroneSkinPickingViewModel final
    : public Screen<ScreenId::DroneModelPickingScreen, LookScreen<ShopCategory::Drones, IScreenViewModel>> {
public:
    explicit DroneSkinPickingViewModel(TankDrone drone) : drone_(std::move(drone)) {}

    std::string Title() const override { return Strings::DroneModelPickingScreenTitle(); }
    bool ShowChatButton() const override { return false; }

    static void Fields(auto&& f) { f(Extends<DroneSkinPickingViewModel, LookScreen>); }

private:
    void OnActivate() override {
        RefreshOn(Data().UserAcquisitionClientData, Data().UserDrones, Data().ShopData);
        // Opens on the model that the drone wears now.
        SelectSkin(drone_.ModelId());
    }
    void Equip(const std::string& modelId) override {
        // Save takes model and name together, so the drone's own name is passed along to survive
        // the change of looks.
        drone_.Save(modelId, drone_.OwnName());
        Screens().Back();
    }
    LookList MakeLooks() const override;

    const TankDrone drone_;
};

static_assert(ScreenEntry<DroneSkinPickingViewModel, TankDrone>);

LookList DroneSkinPickingViewModel::MakeLooks() const {
    // The default model leads because SelectedSkin falls back to the first entry. The loop leaves
    // it out if the lobby lists it as well.
    std::vector<std::string> ids{DefaultDroneOf(drone_.TankId)};
    for (const auto& drone : Data().UserAcquisitionClientData->Drones)
        if (drone.DroneId && drone.DroneId != ids.front()) ids.push_back(*drone.DroneId);

    LookList looks;
    for (const std::string& id : ids) {
        const auto* record = Context().ResourceManager().GetTankDroneSpecification(id);
        // Without a record there is no icon or unlock text to show, so the id is skipped.
        if (!record) continue;
        const auto look = looks.emplace_back(std::make_shared<LookEntryViewModel>());
        look->SkinId = id;
        look->Name = Records().GetDroneName(id);
        look->Icon = record->Icon();
        // The default model counts as owned without any acquisition.
        look->Owned = id == ids.front() || IsOwned(ShopCategory::Drones, id);
        look->Equipped = id == drone_.ModelId();
        look->UnlockMessage = NLS::Localize(record->UnlockMessage);
    }
    return looks;
}

}  // namespace Vornholt::UI
