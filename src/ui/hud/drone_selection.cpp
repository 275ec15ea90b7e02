#include "ui/hud/drone_selection.h"

#include "client/context/client_context.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/math/scalar.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/tank_equipment.h"
#include "nls/static_string_resource.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/widgets/list_items.h"
#include "ui/widgets/list_view.h"
#include "ui/widgets/scene_singleton.h"
#include "ui/widgets/show_icon.h"

namespace Vornholt::UI {

/// Shows a `const DroneSelection::Drone*`.
class DroneListItem final : public AbstractListItem {
public:
    Ref<Engine::Image> Icon;
    Ref<SceneObject> SelectionBorder;

    void PopulateUI(const std::any& data) override {
        modelId_ = std::any_cast<const DroneSelection::Drone*>(data)->DroneModelId.value_or("");
        // A drone without a model looks like the one of the tank, which may come later.
        if (!FindPlayerTank()) {
            tankCreated_ = MatchClient().OnPlayerTankCreated.Subscribe([this](auto&, auto&) {
                tankCreated_.Reset();
                ShowDrone();
            });
        }
        ShowDrone();
    }

    void OnDestroy() override { tankCreated_.Reset(); }
    void SetSelected(bool selected) override { SelectionBorder->SetActive(selected); }

    static void Fields(auto&& f) {
        f(Member<&DroneListItem::Icon>);
        f(Member<&DroneListItem::SelectionBorder>);
    }

private:
    void ShowDrone() {
        const Game::Core::TankDroneSpecification* drone = MatchClient().Map().GetTankDroneSpecification(modelId_);
        if (!drone && FindPlayerTank()) drone = FindPlayerTank()->Specification().Drone.Get();
        if (drone && drone->Icon()) ShowIcon(*Icon, drone->Icon());
    }

    std::string modelId_;
    Engine::Subscription tankCreated_;
};

namespace {
static_assert(Engine::Registered<DroneSelection, DroneListItem>);
const Engine::AnimationOperation confirm("OnConfirm", &DroneSelection::OnConfirm);
}  // namespace

DroneSelection& DroneSelection::Current() {
    return RequireSceneSingleton(FindSceneSingleton<DroneSelection>("DroneSelection"), "No DroneSelection found");
}

void DroneSelection::OnStart() {
    MatchClient().OnMessage<FromServer::LoginResult>().Add(this, &DroneSelection::OnLogin);
}

/// A player with only one drone is not asked.
void DroneSelection::OnLogin(const FromServer::LoginResult& login) {
    if (!login.Result || login.DroneAlreadySelected || Common::GameModeExtensions::IsTutorial(login.GameMode)) return;
    if (login.AvailableDrones.size() > 1) Open(login.AvailableDrones);
    if (login.AvailableDrones.size() == 1) Choose(0);
}

void DroneSelection::Open(std::vector<Drone> drones) {
    DroneList->SetObjects({});  // its rows point into the old offer
    DroneList->SetSelectedItem({});
    drones_ = std::move(drones);
    Background->ActiveSelf() ? Show() : HudManager::Current().OpenPopUp(*Object(), false);
}

void DroneSelection::Show() {
    Background->SetActive(true);
    std::vector<ListObject> objects;
    for (const Drone& drone : drones_) objects.emplace_back(&drone);
    DroneList->SetObjects(objects);
    selection_ = DroneList->OnItemSelected.Subscribe([this](int index) { OnDroneSelected(index); });
    if (!objects.empty()) DroneList->SetSelectedItem(objects.front());
}

void DroneSelection::Hide() { Background->SetActive(false); }

void DroneSelection::OnDroneSelected(int index) {
    if (index < 0) return;
    selectedDrone_ = index;
    const Drone& drone = Engine::At(drones_, index);
    const std::string name = drone.DroneName.value_or("");
    DroneName->SetContent(name.empty() ? Engine::Format("{0} {1}", StaticStringResource::Drone(), index + 1) : name);
    for (size_t i = 0; i < ModuleSlots.size(); ++i) {
        const std::string id = i < drone.ModuleIds.size() ? drone.ModuleIds[i] : "";
        ModuleSlots[i]->SetData(MatchClient().Map().GetModuleSpecification(id));
    }
}

void DroneSelection::Choose(int32_t drone) {
    ToServer::PlayerSelectDrone choice;
    choice.Drone = drone;
    SendToServer(choice);
}

void DroneSelection::OnConfirm() {
    Choose(selectedDrone_);
    HudManager::Current().ClosePopUp(*Object());
}

void DroneSelection::OnFrame() {
    if (!Background->ActiveSelf()) return;
    const ClientContext& context = ClientContext::Current();
    const bool isPreparing = context.Phase == Common::ServerMapState::PreparationPhase;
    const int32_t seconds = isPreparing ? Engine::ToInt(context.PhaseDurationSec - context.CurrentPhaseTimeSec) : 0;
    MatchTimer->SetContent(Engine::Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60));
    MatchTimerProgress->SetFillAmount(isPreparing ? context.CurrentPhaseTimeSec / context.PhaseDurationSec : 1);
}

}  // namespace Vornholt::UI
