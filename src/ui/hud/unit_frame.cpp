#include "ui/hud/unit_frame.h"

#include <algorithm>

#include "client/context/audio_controller.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/client/control/track_unit_controller.h"
#include "ui/framework/interface_resources.h"
#include "ui/hud/double_tap.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/scene_singleton.h"
#include "ui/widgets/show_icon.h"

namespace Vornholt::UI {

void UnitFrame::SetUnit(std::shared_ptr<ClientDestructibleObject> unit) {
    unit_ = std::move(unit);
    ShowRespawnCountdown(false);
    ShowIcon(*Icon, unit_ && unit_->IconTexture() ? unit_->IconTexture() : Configuration().PlaceholderTankIcon.Get());
}

bool UnitFrame::IsVisible() const { return unit_ && (unit_->Mine() || unit_->Visible()); }

void UnitFrame::OnPointerDown(Engine::PointerEvent&) { PushedImage->SetActive(true); }

void UnitFrame::OnPointerUp(Engine::PointerEvent&) { PushedImage->SetActive(false); }

void UnitFrame::ShowRespawnCountdown(bool show) {
    RespawnBox->SetActive(show);
    Icon->SetMaterial(show ? UserInterfaceResources::Instance()->Interface.GrayscaleMaterial : nullptr);
}

void UnitFrame::OnFrame() {
    if (!unit_) return;
    const bool waitsForRespawn = MatchClient().EstimatedTick() < unit_->RespawnTick();
    if (waitsForRespawn != RespawnBox->ActiveSelf()) {
        ShowRespawnCountdown(waitsForRespawn);
        // The server clears the tick when the tank is bought back.
        if (unit_->RespawnTick() == 0) buybackShownUntil_ = Engine::Time::GameTime() + BuybackDuration;
    }
    if (waitsForRespawn) RespawnText->SetContent(CountdownText(SecondsUntil(unit_->RespawnTick())));
    BuybackBox->SetActive(Engine::Time::GameTime() < buybackShownUntil_);
    NotVisibleImage->SetActive(!waitsForRespawn && !IsVisible());
    const Game::Core::ITank* tank = unit_->AsTank();
    DisconnectedBox->SetActive(tank && !tank->IsBot() && !tank->PlayerIsConnected());
    if (HullBar) HullBar->SetValue(IsVisible() ? unit_->HullPoints() / unit_->MaxHullPoints() : 0);
}

UnitFrameManager& UnitFrameManager::Current() {
    return RequireSceneSingleton(FindSceneSingleton<UnitFrameManager>("UnitFrames"), "No UnitFrames found");
}

void UnitFrameManager::OnStart() {
    objectCreated_ = MatchClient().OnTankInstantiateNotification.Subscribe([this](auto& object, int32_t) {
        // The player's own tank tells that the sides are known.
        if (!object.AsTank() || !FindPlayerTank()) return;
        for (const auto& tank : MatchClient().AllTanks()) AddUnit(tank);
    });
    for (const auto* side : {&BlueTeam, &RedTeam}) {
        for (const auto& frame : *side) frame->Object()->SetActive(false);
    }
}

void UnitFrameManager::AddUnit(const std::shared_ptr<ClientTank>& tank) {
    if (tank->Mine()) return;
    for (const auto& frame : tank->Team() == MatchClient().PlayerTeam() ? BlueTeam : RedTeam) {
        if (frame->Unit() && frame->Unit()->InstanceId() != tank->InstanceId()) continue;
        frame->Object()->SetActive(true);
        return frame->SetUnit(tank);
    }
}

/// A tap on the frame beside it lets the camera follow that tank; a double tap only looks there.
class UnitFramePointerClickHandler final : public Component, public Engine::PointerClickHandler {
public:
    Ref<SceneObject> CameraIcon;  // shown while the camera follows

    void OnStart() override {
        trackedUnitChanged_ = Camera().TrackedUnitChanged.Subscribe([this](ClientMapObject* unit, bool sticks) {
            CameraIcon->SetActive(unit && sticks && unit == Frame().Unit().get());
        });
    }

    void OnPointerClick(Engine::PointerEvent&) override {
        taps_.Tap(
            *this, [this] { LookAtUnit(true); }, [this] { LookAtUnit(false); });
    }

    static void Fields(auto&& f) { f(Member<&UnitFramePointerClickHandler::CameraIcon>); }
    using Requires = UnitFrame;

private:
    static Game::Client::TrackUnitController& Camera() { return Game::Client::TrackUnitController::Current(); }
    UnitFrame& Frame() const { return Engine::Require(Object()->GetComponent<UnitFrame>()); }

    void LookAtUnit(bool follow) const {
        const auto& unit = Frame().Unit();
        if (!unit || !unit->Visible() || !Common::Teams::IsPlayerTeam(MatchClient().PlayerTeam())) return;
        PlayClickSound();
        Camera().SetTrackedUnit(unit, follow);
    }

    DoubleTapDetector taps_;
    Engine::Subscription trackedUnitChanged_;
};

namespace {
static_assert(Engine::Registered<UnitFrame, UnitFrameManager, UnitFramePointerClickHandler>);
}

}  // namespace Vornholt::UI
