#pragma once

#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/ui/pointer_event.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// The portrait of a unit, with marks while it is dead, unseen, bought back or without its player.
class UnitFrame final : public Component, public Engine::PointerDownHandler, public Engine::PointerUpHandler {
public:
    float BuybackDuration = 3;  // seconds for which a buyback is shown
    Ref<Engine::Image> Icon;
    Ref<SceneObject> NotVisibleImage, PushedImage, RespawnBox, BuybackBox, DisconnectedBox;
    Ref<Engine::Text> RespawnText;
    Ref<Engine::Slider> HullBar;  // optional

    const std::shared_ptr<ClientDestructibleObject>& Unit() const { return unit_; }
    void SetUnit(std::shared_ptr<ClientDestructibleObject> unit);
    bool IsVisible() const;

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&UnitFrame::BuybackDuration>);
        f(Member<&UnitFrame::Icon>);
        f(Member<&UnitFrame::NotVisibleImage>);
        f(Member<&UnitFrame::PushedImage>);
        f(Member<&UnitFrame::RespawnBox>);
        f(Member<&UnitFrame::BuybackBox>);
        f(Member<&UnitFrame::DisconnectedBox>);
        f(Member<&UnitFrame::RespawnText>);
        f(Member<&UnitFrame::HullBar>);
    }

private:
    void ShowRespawnCountdown(bool show);

    std::shared_ptr<ClientDestructibleObject> unit_;
    double buybackShownUntil_ = 0;  // game time
};

/// Gives each other tank a frame, as long as its side has one left; on the object "UnitFrames".
class UnitFrameManager final : public Component {
public:
    std::vector<Ref<UnitFrame>> BlueTeam, RedTeam;  // allies and enemies

    static UnitFrameManager& Current();

    void AddUnit(const std::shared_ptr<ClientTank>& tank);
    void OnStart() override;

    static void Fields(auto&& f) {
        f(Member<&UnitFrameManager::BlueTeam>);
        f(Member<&UnitFrameManager::RedTeam>);
    }

private:
    Engine::Subscription objectCreated_;
};

}  // namespace Vornholt::UI
