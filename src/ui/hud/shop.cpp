#include "ui/hud/shop.h"

#include "client/context/cached_prefs.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/math/scalar.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "game/client/client_map_main.h"
#include "game/client/control/tank_player_controller.h"
#include "game/core/modifiers/modifier_specification.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/shop_interface.h"
#include "ui/hud/unit_frame.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

/// The toggle that lets the server buy the recommended items by itself. It shows, and sends, the player's setting.
class AutobuyShopItems final : public Game::Client::ClientBehaviour {
public:
    Ref<Engine::Toggle> Toggle;

    void OnStart() override {
        ClientBehaviour::OnStart();
        Toggle->Changed.Add(this, &AutobuyShopItems::ToggleAutoBuy);
        UpdateToggleState();
    }

    void OnPlayerTankCreated() override { UpdateToggleState(); }

    static void Fields(auto&& f) { f(Member<&AutobuyShopItems::Toggle>); }

private:
    void ToggleAutoBuy(bool on) {
        CachedPrefs::Game::AutobuyShopItems.Set(on);
        CachedPrefs::Save();
        UpdateToggleState();
    }

    void UpdateToggleState() const {
        ToServer::SetAutobuyShopItems setting;
        setting.Autobuy = CachedPrefs::Game::AutobuyShopItems();
        Toggle->SetSilently(setting.Autobuy);
        if (PlayerTank()) SendForPlayerTank(setting);
    }
};

namespace {

static_assert(Engine::Registered<Shop, AutobuyShopItems>);

const Game::Core::IModifierSpecification& ShopOpenModifier() {
    return *MatchClient().Map().MapSpecification().ShopOpenModifier;
}

void SendShopStatus(bool isOpen) {
    ToServer::ShopStatus status;
    status.IsOpen = isOpen;
    SendForPlayerTank(status);
}

}  // namespace

Shop& Shop::Current() { return RequireSceneSingleton(FindSceneSingleton<Shop>("Shop"), "No Shop found"); }

void Shop::OnStart() {
    loginFinished_ = MatchClient().OnReconnectFinished.Subscribe([this](auto&) { OnLoginFinished(); });
}

/// A connection that is retried logs in again with the same tank.
void Shop::OnLoginFinished() {
    const std::shared_ptr<ClientTank> tank = MatchClient().PlayerTank();
    if (!tank) return;
    if (std::exchange(boundTank_, tank).lock() != tank) {
        RespawnFrame->SetUnit(tank);
        Interface->Init(*tank);
        modifierAdded_ = tank->OnModifierAdded.Subscribe([this](auto&, const auto& modifier) {
            if (&modifier.Specification == &ShopOpenModifier()) Open();
        });
        modifierRemoved_ = tank->OnModifierRemoved.Subscribe([this](auto&, const auto& modifier) {
            if (&modifier.Specification == &ShopOpenModifier()) HudManager::Current().ClosePopUp(*Object());
        });
    }
    if (tank->HasModifier(ShopOpenModifier().Id)) Open();
}

void Shop::ShowShopRequest() {
    if (!Game::Client::ClientMapMain::FindService()) {
        return Logger::Get("Shop").Error("Tried to open match shop while mapService was null");
    }
    if (boundTank_.expired()) return Logger::Get("Shop").Error("Tried to open match shop while playerTank was null");
    SendShopStatus(true);
}

bool Shop::IsOpen() const { return Background->ActiveSelf(); }

void Shop::Open() {
    if (!IsOpen()) HudManager::Current().OpenPopUp(*Object());
}

void Shop::Show() {
    if (boundTank_.expired()) {
        Logger::Get("Shop").Error("Shop couldn't find player tank oder map service.");
        return HudManager::Current().ClosePopUp(*Object());
    }
    if (RequirePlayerTank().IsAlive()) Game::Client::TankPlayerController::Current().StopMovement();
    Background->SetActive(true);
    Interface->Opened();
}

void Shop::Hide() {
    Background->SetActive(false);
    if (!FindPlayerTank()) return;
    SendShopStatus(false);
    Game::Client::TankPlayerController::Current().ObeyHeldStick();
}

void Shop::OnFrame() {
    if (IsOpen()) CreditsText->SetContent(std::to_string(Engine::ToInt(RequirePlayerTank().Credits())));
}

}  // namespace Vornholt::UI
