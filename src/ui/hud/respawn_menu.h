#pragma once

#include "engine/core/event.h"
#include "game/client/client_behaviour.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct DeathRecap;
}

namespace Vornholt::UI {

/// What the player sees while his tank is dead: the time to wait, the buyback and what killed him. It lies on the
/// object "RespawnMenu".
class RespawnMenu final : public Game::Client::ClientBehaviour {
public:
    int32_t DeathRecapLineLimit = 20;
    Ref<Engine::CanvasGroup> Weapons;  // they fade while he is dead
    Ref<SceneObject> TimerBox, DeathRecapBox;
    Ref<SceneObject> Buttons;  // active while the menu is open
    Ref<Engine::Image> RespawnFill;
    Ref<Engine::Button> BuybackButton;  // with the cost
    Ref<SceneObject> BuybackButton2;    // in its place, with the cooldown
    Ref<Engine::Text> RespawnText, BuybackButtonText, BuybackButton2Text, DeathRecapText;
    Ref<Engine::ScrollView> DeathRecap;

    static RespawnMenu& Current();

    void Open();
    void SetDeathRecap(const FromServer::DeathRecap& recap);
    void Buyback();
    void ToggleDeathRecap();
    void CloseTimerBox();

    void OnStart() override;
    void OnPlayerTankCreated() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&RespawnMenu::DeathRecapLineLimit>);
        f(Member<&RespawnMenu::Weapons>);
        f(Member<&RespawnMenu::TimerBox>);
        f(Member<&RespawnMenu::DeathRecapBox>);
        f(Member<&RespawnMenu::Buttons>);
        f(Member<&RespawnMenu::RespawnFill>);
        f(Member<&RespawnMenu::BuybackButton>);
        f(Member<&RespawnMenu::BuybackButton2>);
        f(Member<&RespawnMenu::RespawnText>);
        f(Member<&RespawnMenu::BuybackButtonText>);
        f(Member<&RespawnMenu::BuybackButton2Text>);
        f(Member<&RespawnMenu::DeathRecapText>);
        f(Member<&RespawnMenu::DeathRecap>);
    }

private:
    Engine::Routine OpenDelayed();
    Engine::Routine ScrollLog();
    void Close();
    void Darken(bool isDark);
    void ShowBuyback(const ClientTank& tank);

    Engine::Subscription death_, return_;
    uint32_t deathTick_ = 0;
    float dusk_ = 0;  // 1: it is dark
};

}  // namespace Vornholt::UI
