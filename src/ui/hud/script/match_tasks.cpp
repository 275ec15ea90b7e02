/*
 * Connects a tutorial script with the camera, the lobby and the game server. Metrics and tutorial
 * responses are sent in a single instant step. Moving the camera takes a task that lives until the
 * camera reports its arrival. Requests from the server come in through a task that listens to a
 * tank and turns them into skill events for the script; it does not complete by itself after an
 * event but goes on until interrupted.
 */
#include <algorithm>

#include "client/context/cached_prefs.h"
#include "client/context/i_lobby.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "game/client/control/track_unit_controller.h"
#include "game/client/objects/client_tank.h"
#include "game/core/map_service.h"
#include "game/core/script/skill_event.h"
#include "protocol/lobby/connection.h"
#include "ui/hud/hud_manager.h"

// The tasks by which a tutorial moves the camera and talks to the servers.
namespace Vornholt::UI {

namespace Core = Game::Core;
using Core::InstantTaskSpecification;
using Core::SkillTask;
using Core::TaskPlace;
using Core::Variable;
using Engine::Extends;
using Game::Client::ClientMapObject;
using Game::Client::ClientTank;
using Game::Client::TrackUnitController;

namespace {

/// Moves the camera to an object and leaves it attached there.
struct MoveCameraTaskSpecification final : Core::AbstractNextTaskSpecification {
    Variable<ClientMapObject> MapObject;
    float MovementSpeed = 30;  // metres per second

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        f(Extends<MoveCameraTaskSpecification, AbstractNextTaskSpecification>);
        f(Member<&MoveCameraTaskSpecification::MapObject>);
        f(Member<&MoveCameraTaskSpecification::MovementSpeed>);
    }
};

class MoveCameraTask final : public Core::TaskOf<MoveCameraTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;

    /// An order of the player brings the camera back to his tank; the task completes when it arrives there instead.
    void OnStart() override {
        // There is no fallback here, and Require below demands an object, so the script must have
        // set MapObject before the flight starts.
        const std::shared_ptr<ClientMapObject> object = GetVariableValue(specification.MapObject);
        HudManager::Current().CloseAllPopUps();  // they would hide the flight
        TrackUnitController& camera = TrackUnitController::Current();
        // Measured from what the camera follows now, not from the player's tank, so flights can be
        // chained from object to object.
        const float distance =
            Distance(Engine::Require(object).Position(), camera.trackingCameraTarget->Object()->Position());
        // The last argument is the duration, which keeps the speed the same over any distance: 90
        // metres at 30 metres per second take 3 seconds. MovementSpeed is the divisor and must
        // therefore be above zero.
        camera.SetTrackedUnit(object, true, distance / specification.MovementSpeed);
        Listen(camera.OnTrackedUnitReached, [this](auto&) { CompleteTask(); });
    }
};

std::shared_ptr<SkillTask> MoveCameraTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<MoveCameraTask>(*this, std::move(place));
}

/// Tells the lobby how far the player has come.
struct SendMetricsTaskSpecification final : InstantTaskSpecification {
    std::string Metric;
    Variable<float> MetricValue;
    float MetricValueDefault = 0;

    void Run(SkillTask& task) const override {
        // The lobby gets a whole number, while script variables hold floats, so a fraction in the
        // value does not reach it.
        const int32_t value = Engine::ToInt(task.GetVariableValue(MetricValue, MetricValueDefault));
        // The group is read at the moment of sending. It is the number stored by the choice of
        // controls, 1 for Thumb and 2 for Touch.
        SendToLobby(ToLobby::GameMetrics(Metric, value, 0, CachedPrefs::Lobby::TutorialGroup()));
    }

    static void Fields(auto&& f) {
        f(Extends<SendMetricsTaskSpecification, InstantTaskSpecification>);
        f(Member<&SendMetricsTaskSpecification::Metric>);
        f(Member<&SendMetricsTaskSpecification::MetricValue>);
        f(Member<&SendMetricsTaskSpecification::MetricValueDefault>);
    }
};

/// Answers the game server in the name of a tank.
struct SendTutorialResponseEventTaskSpecification final : InstantTaskSpecification {
    Variable<ClientMapObject> MapObject;
    Common::TutorialResponseEventType EventType = Common::TutorialResponseEventType::None;

    void Run(SkillTask& task) const override {
        // The variable can hold any map object, but only a ClientTank can answer. For anything
        // else the cast gives null, which Require does not accept.
        Engine::Require(std::dynamic_pointer_cast<ClientTank>(task.GetVariableValue(MapObject)))
            .SendTutorialResponse(EventType);
    }

    static void Fields(auto&& f) {
        f(Extends<SendTutorialResponseEventTaskSpecification, InstantTaskSpecification>);
        f(Member<&SendTutorialResponseEventTaskSpecification::MapObject>);
        f(Member<&SendTutorialResponseEventTaskSpecification::EventType>);
    }
};

/// Fires a skill event whenever the server sends a tank an interaction request, until it is interrupted.
struct WaitForClientMapObjectEventsTaskSpecification final : Core::InterruptableTaskSpecification {
    CLASS_ENUM(EventType, int32_t, Never, InteractionRequest);

    Variable<ClientMapObject> MapObject;
    Variable<Core::SkillEvent> EventSignal;
    float EventCooldownSec = 0;  // what comes within it is dropped
    std::vector<EventType> WaitEvents;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using S = WaitForClientMapObjectEventsTaskSpecification;
        f(Extends<S, InterruptableTaskSpecification>);
        f(Member<&S::MapObject>);
        f(Member<&S::EventSignal>);
        f(Member<&S::EventCooldownSec>);
        f(Member<&S::WaitEvents>);
    }
};

class WaitForClientMapObjectEventsTask final : public Core::TaskOf<WaitForClientMapObjectEventsTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        // The signal is optional: without one the requests are still received and start the
        // cooldown, but nothing is fired.
        signal_ = GetVariableValue(specification.EventSignal, nullptr);
        const std::shared_ptr<ClientMapObject> object = GetVariableValue(specification.MapObject, nullptr);
        // Without an object there is nothing to wait for, and the task completes at once so that
        // the script is not held up.
        if (!object) return CompleteTask();
        auto* tank = dynamic_cast<ClientTank*>(object.get());
        constexpr auto request = WaitForClientMapObjectEventsTaskSpecification::EventType::InteractionRequest;
        // An object that is not a tank, or a list without InteractionRequest, does not complete
        // the task. It then hears nothing and stays until it is interrupted.
        if (tank && std::ranges::count(specification.WaitEvents, request) > 0) {
            Listen(tank->OnInteractionRequest, [this](auto&&...) { Signal(); });
        }
    }

    void Signal() {
        // The end starts at 0, so the first request passes. With a cooldown of 2 seconds, a
        // request after 1 second is dropped and does not prolong the wait, while one on the very
        // tick at which the cooldown ends passes and starts a new one.
        if (MapService().CurrentTick() < cooldownEnd_) return;
        // Set before the event is fired, so a request that arrives while the event is being
        // handled already falls within the cooldown.
        cooldownEnd_ = MapService().TickIn(specification.EventCooldownSec);
        if (signal_) signal_->FireSkillEvent({Shared(), Context()});
    }

    // The only way to end the task once it has found its object.
    void OnInterruptEvent(const Core::SkillEventArgs&) override { CompleteTask(); }

    std::shared_ptr<Core::SkillEvent> signal_;
    uint32_t cooldownEnd_ = 0;  // tick
};

std::shared_ptr<SkillTask> WaitForClientMapObjectEventsTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<WaitForClientMapObjectEventsTask>(*this, std::move(place));
}

// Lists the specifications, which have a Fields table; the task classes have none and are made by
// CreateSkillTask.
static_assert(
    Engine::Registered<MoveCameraTaskSpecification, SendMetricsTaskSpecification,
                       SendTutorialResponseEventTaskSpecification, WaitForClientMapObjectEventsTaskSpecification>);

}  // namespace

}  // namespace Vornholt::UI
