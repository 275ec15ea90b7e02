#pragma once

#include <vector>

#include "engine/core/event.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "ui/framework/abstract_pop_up.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

class GenericSlot;
class ListView;

/// The choice of a drone at the start of a match, on the object "DroneSelection".
class DroneSelection final : public AbstractPopUp {
public:
    using Drone = FromServer::LoginResult::Drone;

    Ref<SceneObject> Background;
    Ref<ListView> DroneList;
    Ref<Engine::Text> DroneName, MatchTimer;
    std::vector<Ref<GenericSlot>> ModuleSlots;
    Ref<Engine::Image> MatchTimerProgress;

    static DroneSelection& Current();

    /// Opens the pop-up over the visible HUD; when it is open already, it only shows the new offer.
    void Open(std::vector<Drone> drones);
    void OnConfirm();

    void Show() override;
    void Hide() override;
    void OnStart() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&DroneSelection::Background>);
        f(Member<&DroneSelection::DroneList>);
        f(Member<&DroneSelection::DroneName>);
        f(Member<&DroneSelection::MatchTimer>);
        f(Member<&DroneSelection::ModuleSlots>);
        f(Member<&DroneSelection::MatchTimerProgress>);
    }

private:
    void OnLogin(const FromServer::LoginResult& login);
    void OnDroneSelected(int index);
    static void Choose(int32_t drone);

    std::vector<Drone> drones_;
    int32_t selectedDrone_ = 0;
    Engine::Subscription selection_;
};

}  // namespace Vornholt::UI
