// Small parts of the HUD that only layouts name.
#include "client/context/client_context.h"
#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/services/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "ui/hud/game_time_display.h"
#include "ui/hud/hud_context.h"

namespace Vornholt::UI {

using Engine::Time;

/// The kills of both teams.
class GameKillDisplay final : public Game::Client::ClientBehaviour {
public:
    Ref<Engine::Text> PlayerTeamKillsText, EnemyTeamKillsText;

    void OnFrame() override {
        int32_t own = 0, enemy = 0;
        // The sums start from zero on each frame, so nothing has to be reset. Every tank outside
        // the player's team counts for the enemy: with 2 and 1 kills on his side and 4 on the
        // other, the texts read 3 and 4.
        for (const auto& tank : AllTanks()) (tank->Team() == PlayerTeam() ? own : enemy) += tank->Kills();
        PlayerTeamKillsText->SetContent(std::to_string(own));
        EnemyTeamKillsText->SetContent(std::to_string(enemy));
    }

    static void Fields(auto&& f) {
        f(Member<&GameKillDisplay::PlayerTeamKillsText>);
        f(Member<&GameKillDisplay::EnemyTeamKillsText>);
    }
};

/// The last seconds of the preparation, in large. It destroys its object when the match begins.
class MatchCountdown final : public Component {
public:
    float SecondsToCountDown = 10;
    Ref<Engine::CanvasGroup> CanvasGroup;
    Ref<Engine::Text> CountdownText;
    Ref<Engine::Animator> TextAnimator;

    // Hidden through its alpha and not by deactivating the object, whose OnFrame has to bring it
    // back.
    void OnWake() override { CanvasGroup->SetAlpha(0); }

    void OnFrame() override {
        const ClientContext& context = ClientContext::Current();
        if (context.Phase == Common::ServerMapState::InMatch) return Engine::Destroy(Object());
        if (context.Phase != Common::ServerMapState::PreparationPhase) return;
        const float remaining = context.PhaseDurationSec - context.CurrentPhaseTimeSec;
        // With the default of 10 it shows while more than 1 and at most 11 seconds remain. The
        // upper bound is one second higher because the number below is cut to whole seconds, so 10
        // stands for 10.0 up to just under 11.
        const bool isShown = 1 < remaining && remaining <= SecondsToCountDown + 1;
        CanvasGroup->SetAlpha(isShown ? 1 : 0);
        // Game time is negative before the match, hence the sign. A count of -10400 gives 10400,
        // then 10. The remainder keeps only the seconds within a minute.
        const std::string number = std::to_string(-GameTimeDisplay::GetGameTime().count() / 1000 % 60);
        // The text on display serves as the memory of the last number, so the animation is
        // triggered once per number and not on each frame.
        if (!isShown || number == CountdownText->Content()) return;
        CountdownText->SetContent(number);
        TextAnimator->SetTrigger("PlayAnimation");
    }

    static void Fields(auto&& f) {
        f(Member<&MatchCountdown::SecondsToCountDown>);
        f(Member<&MatchCountdown::CanvasGroup>);
        f(Member<&MatchCountdown::CountdownText>);
        f(Member<&MatchCountdown::TextAnimator>);
    }
};

/// The menu of a match. Only a solo match can be surrendered; in the others the remaining buttons close the gap.
class MenuDrawer final : public Component {
public:
    Vector2 Offset;
    Ref<Engine::Rectangle> MatchStatsButton, AttributesButton, SettingsButton;
    Ref<SceneObject> SurrenderButton;

    void OnStart() override {
        // The layout has its places for the surrender button being shown. The shift is relative,
        // so each move by Offset needs exactly one move back: a button at 100 with an offset of 40
        // goes to 140, and in a solo match returns to 100.
        MoveButtons(Offset);
        SurrenderButton->SetActive(false);
        // The game mode is known once the first object comes.
        firstObject_ = MatchClient().OnTankInstantiateNotification.Subscribe([this](auto&&...) {
            // Unsubscribing at the first tank keeps later ones from moving the buttons again.
            firstObject_.Reset();
            if (MatchClient().GameMode() != Common::GameMode::Solo) return;
            MoveButtons(-Offset);
            SurrenderButton->SetActive(true);
        });
    }

    static void Fields(auto&& f) {
        f(Member<&MenuDrawer::Offset>);
        f(Member<&MenuDrawer::MatchStatsButton>);
        f(Member<&MenuDrawer::AttributesButton>);
        f(Member<&MenuDrawer::SettingsButton>);
        f(Member<&MenuDrawer::SurrenderButton>);
    }

private:
    void MoveButtons(Vector2 offset) const {
        for (const auto& button : {MatchStatsButton, AttributesButton, SettingsButton}) {
            button->SetAnchoredPosition(button->AnchoredPosition() + offset);
        }
    }

    Engine::Subscription firstObject_;
};

class MarkerRotator final : public Component {
public:
    float Speed = 1;  // degrees per second

    void OnFrame() override {
        // Scaling by the frame time makes the turn independent of the frame rate. At a Speed of
        // 90, a frame of 0.02 seconds turns the marker by 1.8 degrees about its z axis.
        Object()->SetLocalRotation(Object()->LocalRotation() * Quaternion::Euler(0, 0, Speed * Time::FrameTime()));
    }

    static void Fields(auto&& f) { f(Member<&MarkerRotator::Speed>); }
};

/// Shows the key that its text names as the player's keyboard does. A phone has none, and no hints.
class KeyHint final : public Component {
public:
    void OnStart() override {
        const Engine::RuntimePlatform platform = Engine::Device::Current().Platform;
        Object()->SetActive(platform != Engine::RuntimePlatform::Android && platform != Engine::RuntimePlatform::IOS);
        // The key must be read before ShowLabel overwrites the text with its label. Later changes
        // of the labels start from key_ again, not from what is displayed.
        key_ = Text().Content();
        ShowLabel();
        Engine::Input::OnLabelsChanged.Add(this, &KeyHint::ShowLabel);
    }

    static void Fields(auto&&) {}

private:
    Engine::Text& Text() const {
        // Inactive objects are included because OnStart may just have switched this one off, and
        // the text is still read and written after that.
        return Engine::Require(Object()->GetComponentInChildren<Engine::Text>(Engine::Include::Inactive));
    }
    void ShowLabel() { Text().SetContent(std::string(Engine::Input::LabelOf(key_))); }

    std::string key_;
};

namespace {
static_assert(Engine::Registered<GameKillDisplay, MatchCountdown, MenuDrawer, MarkerRotator, KeyHint>);
}

}  // namespace Vornholt::UI
