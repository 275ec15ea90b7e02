#include "client/context/cached_prefs.h"
#include "engine/animation/animation_operation.h"
#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "nls/static_string_resource.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/message_controller.h"

// Small things that a layout lets a part of the HUD do.
namespace Vornholt::UI {

namespace {

/// Covers a control while the player's tank is away from its base.
class DisableOutsideBase final : public Component {
public:
    Ref<SceneObject> onlyAvailableInBaseOverlay;

    void ShowOnlyAvailableInBaseMessage() {
        MessageController::Current().ShowMessage(StaticStringResource::OnlyAvailableInBase());
    }
    void OnFrame() override {
        if (const ClientTank* tank = FindPlayerTank())
            onlyAvailableInBaseOverlay->SetActive(tank->IsAlive() && !tank->IsInBase());
    }

    static void Fields(auto&& f) { f(Member<&DisableOutsideBase::onlyAvailableInBaseOverlay>); }
};
const Engine::AnimationOperation onlyInBase("ShowOnlyAvailableInBaseMessage",
                                            &DisableOutsideBase::ShowOnlyAvailableInBaseMessage);

/// Plays the animation of its object for a player who has not played two matches yet.
class ActivateAnimationOnFirstOrSecondMatch final : public Component {
public:
    void OnStart() override { Apply(); }
    void OnEnable() override {
        settingsLoaded_ = CachedPrefs::ServerSettingsLoaded.Subscribe([this] { Apply(); });
    }
    void OnDisable() override { settingsLoaded_.Reset(); }

private:
    void Apply() {
        auto* animation = Object()->GetComponent<Engine::SimpleAnimation>();
        const bool isBeginner = CachedPrefs::Lobby::IsFirstMatch() || CachedPrefs::Lobby::IsSecondMatch();
        if (!animation || animation->IsPlaying() == isBeginner) return;
        if (isBeginner) return animation->Play();
        animation->Rewind();
        animation->Stop();
    }

    Engine::Subscription settingsLoaded_;
};

/// Shows its content while the player's settings ask for the developers' figures.
class DebugOutput final : public Component {
public:
    Ref<SceneObject> content;

    void OnFrame() override { content->SetActive(CachedPrefs::Game::ShowDebugOutput()); }

    static void Fields(auto&& f) { f(Member<&DebugOutput::content>); }
};

static_assert(Engine::Registered<DisableOutsideBase, ActivateAnimationOnFirstOrSecondMatch, DebugOutput>);

}  // namespace

}  // namespace Vornholt::UI
