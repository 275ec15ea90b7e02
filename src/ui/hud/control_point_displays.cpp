// How a match for control points stands.
#include <algorithm>

#include "client/context/client_statics.h"
#include "client/context/data_context_service_impl.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/client/objects/client_control_point.h"
#include "ui/hud/hud_context.h"

namespace Vornholt::UI {

using Common::Team;

/// The domination points of both sides. In another play mode it switches its object off.
class DominationScore final : public Component {
public:
    Ref<Engine::Text> OwnTeamText, EnemyTeamText;

    void OnStart() override {
        Object()->SetActive(ClientContext::Current().PlayMode == Common::GamePlayMode::Domination);
    }

    void OnFrame() override {
        const Team own = MatchClient().PlayerTeam() == Team::Team02 ? Team::Team02 : Team::Team01;
        Show(*OwnTeamText, own);
        Show(*EnemyTeamText, Common::TeamExtensions::GetEnemyTeam(own));
    }

    static void Fields(auto&& f) {
        f(Member<&DominationScore::OwnTeamText>);
        f(Member<&DominationScore::EnemyTeamText>);
    }

private:
    static void Show(Engine::Text& text, Team team) {
        text.SetContent(std::to_string(MatchClient().GetTeamDominationPoints(team)));
        text.SetColor(Game::Client::ClientStatics::GetTeamColor(team));
    }
};

/// Who holds one control point, and how much of the other's pool each side has drained there.
class ControlPointProgressControl final : public Component {
public:
    Game::Core::ControlPointLogicalName Point{};
    Ref<Engine::Image> OwnProgressImage, EnemyProgressImage, ControlPointColor;

    void OnStart() override {
        ClientContext& context = ClientContext::Current();
        context.DataContext.*Engine::At(sources, Point).Holder = Color();
        OwnProgressImage->SetColor(Configuration().MyTeamColor);
        EnemyProgressImage->SetColor(Configuration().OtherTeamColor);
        context.DataServices().ControlPointProgressDataChanged.Add(this, &ControlPointProgressControl::Show);
    }

    static void Fields(auto&& f) {
        f(Member<&ControlPointProgressControl::Point>);
        f(Member<&ControlPointProgressControl::OwnProgressImage>);
        f(Member<&ControlPointProgressControl::EnemyProgressImage>);
        f(Member<&ControlPointProgressControl::ControlPointColor>);
    }

private:
    struct Source {
        float DataContext::*Own, DataContext::*Enemy;
        Color DataContext::*Holder;
    };
    static constexpr Source sources[] = {
        {&DataContext::ControlPointOwnProgressA, &DataContext::ControlPointEnemyProgressA,
         &DataContext::ControlPointColorA},
        {&DataContext::ControlPointOwnProgressB, &DataContext::ControlPointEnemyProgressB,
         &DataContext::ControlPointColorB},
        {&DataContext::ControlPointOwnProgressC, &DataContext::ControlPointEnemyProgressC,
         &DataContext::ControlPointColorC},
    };

    static void ShowProgress(Engine::Image& image, float progress) {
        image.SetFillAmount(progress);
        if (progress >= 1) image.SetColor(Game::Client::NamedColors::Green);
    }

    void Show() {
        const DataContext& data = ClientContext::Current().DataContext;
        const Source& source = Engine::At(sources, Point);
        ShowProgress(*OwnProgressImage, data.*source.Own);
        ShowProgress(*EnemyProgressImage, data.*source.Enemy);
        ControlPointColor->SetColor(data.*source.Holder);
    }
};

/// A marker slides from the middle of a bar to the side that captures the observed point. Without one the bar fades
/// out.
class ControlPointCaptureBar final : public Component {
public:
    Ref<Engine::Rectangle> Background;
    Ref<Engine::Image> MyTeamIndicator, OtherTeamIndicator, NeutralIndicator;
    Ref<Engine::CanvasGroup> ControlPointGroup;
    float FadeRate = 1;  // alpha per second

    std::weak_ptr<Game::Client::ClientCaptureableObject> ObservedControlPoint;

    void OnFrame() override {
        const auto point = ObservedControlPoint.lock();
        const float fade = (point ? FadeRate : -FadeRate) * Engine::Time::FrameTime();
        ControlPointGroup->SetAlpha(std::clamp(ControlPointGroup->Alpha() + fade, 0.f, 1.f));
        if (!point) return;
        const bool isOurs = point->CapturingTeam() == MatchClient().PlayerTeam();
        const bool isTheirs = !isOurs && Common::Teams::IsPlayerTeam(point->CapturingTeam());
        const Ref<Engine::Image>& marker = isOurs ? MyTeamIndicator : isTheirs ? OtherTeamIndicator : NeutralIndicator;
        for (const auto& indicator : {MyTeamIndicator, OtherTeamIndicator, NeutralIndicator}) {
            indicator->SetEnabled(indicator == marker);
        }
        const Vector2 half = Background->Size() / 2;
        const float distance = std::clamp(point->CaptureLevel(), 0.f, 1.f) * half.X;
        marker->Object()->SetLocalPosition({isTheirs ? distance : -distance, -half.Y, 0});
    }

    static void Fields(auto&& f) {
        f(Member<&ControlPointCaptureBar::Background>);
        f(Member<&ControlPointCaptureBar::MyTeamIndicator>);
        f(Member<&ControlPointCaptureBar::OtherTeamIndicator>);
        f(Member<&ControlPointCaptureBar::NeutralIndicator>);
        f(Member<&ControlPointCaptureBar::ControlPointGroup>);
        f(Member<&ControlPointCaptureBar::FadeRate>);
    }
};

/// Lets the bar beside it observe the objective that is changing hands where the player's tank stands.
class CaptureObserver final : public Component {
public:
    float Reach = 12;  // metres

    void OnFixedStep() override {
        auto& bar = Engine::Require(Object()->GetComponent<ControlPointCaptureBar>());
        bar.ObservedControlPoint.reset();
        const IClientTank* tank = FindPlayerTank();
        if (!tank || !tank->IsAlive()) return;
        for (const auto& object : MatchClient().MapObjects()) {
            if (Distance(object->Position(), tank->Position()) > Reach) continue;
            const auto objective = std::dynamic_pointer_cast<Game::Client::ClientCaptureableObject>(object);
            if (objective && objective->CaptureLevel() > 0) bar.ObservedControlPoint = objective;
        }
    }

    static void Fields(auto&& f) { f(Member<&CaptureObserver::Reach>); }
    using Requires = ControlPointCaptureBar;
};

namespace {
const Engine::Register<DominationScore, ControlPointProgressControl, ControlPointCaptureBar, CaptureObserver>
    registered;
}

}  // namespace Vornholt::UI
