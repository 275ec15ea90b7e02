// How a match for control points stands.
#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "client/context/data_context_service_impl.h"
#include "client/context/generic_view_model.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/client/objects/client_control_point.h"
#include "ui/framework/view.h"
#include "ui/hud/control_init.h"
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

/// Who holds each control point, and how much of the other's pool each side has drained there.
struct ControlPointProgressViewModel final : GenericViewModel {
    float OwnProgressValueA = 0, OwnProgressValueB = 0, OwnProgressValueC = 0;
    float EnemyProgressValueA = 0, EnemyProgressValueB = 0, EnemyProgressValueC = 0;
    Color ColorControlPointA, ColorControlPointB, ColorControlPointC;

    void Read(const DataContext& data) {
        OwnProgressValueA = std::min(data.ControlPointOwnProgressA, 1.f);
        OwnProgressValueB = std::min(data.ControlPointOwnProgressB, 1.f);
        OwnProgressValueC = std::min(data.ControlPointOwnProgressC, 1.f);
        EnemyProgressValueA = std::min(data.ControlPointEnemyProgressA, 1.f);
        EnemyProgressValueB = std::min(data.ControlPointEnemyProgressB, 1.f);
        EnemyProgressValueC = std::min(data.ControlPointEnemyProgressC, 1.f);
        ColorControlPointA = data.ControlPointColorA;
        ColorControlPointB = data.ControlPointColorB;
        ColorControlPointC = data.ControlPointColorC;
        NotifyViewModelChanged();
    }

    static void Fields(auto&& f) {
        using Self = ControlPointProgressViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::OwnProgressValueA>);
        f(Member<&Self::OwnProgressValueB>);
        f(Member<&Self::OwnProgressValueC>);
        f(Member<&Self::EnemyProgressValueA>);
        f(Member<&Self::EnemyProgressValueB>);
        f(Member<&Self::EnemyProgressValueC>);
        f(Member<&Self::ColorControlPointA>);
        f(Member<&Self::ColorControlPointB>);
        f(Member<&Self::ColorControlPointC>);
    }
};

class ControlPointProgressControl final : public ViewBehaviour<ControlPointProgressViewModel> {
public:
    std::vector<Ref<Engine::Image>> OwnProgressImages, EnemyProgressImages, ControlPointColors;  // from A to C

    void SetControlPointProgressDataService(Game::Client::DataContextServiceImpl& service) {
        auto& data = ClientContext::Current().DataContext;
        data.ControlPointColorA = data.ControlPointColorB = data.ControlPointColorC = Color();
        dataChanged_ = service.ControlPointProgressDataChanged.Subscribe([this, &data] { ViewModel()->Read(data); });
    }

    static void Fields(auto&& f) {
        f(Extends<ControlPointProgressControl, ViewBehaviour>);
        f(Member<&ControlPointProgressControl::OwnProgressImages>);
        f(Member<&ControlPointProgressControl::EnemyProgressImages>);
        f(Member<&ControlPointProgressControl::ControlPointColors>);
    }

private:
    void CreateBindings() override {
        for (size_t point = 0; const std::string letter : {"A", "B", "C"}) {
            BindProgress("OwnProgressValue" + letter, OwnProgressImages.at(point), Configuration().MyTeamColor);
            BindProgress("EnemyProgressValue" + letter, EnemyProgressImages.at(point), Configuration().OtherTeamColor);
            Bind<Color>(("ColorControlPoint" + letter).c_str(),
                        [image = ControlPointColors.at(point++)](const Color& color) { image->SetColor(color); });
        }
    }

    /// An image that has once been full stays green.
    void BindProgress(const std::string& property, const Ref<Engine::Image>& image, const Color& color) {
        image->SetColor(color);
        Bind<float>(property.c_str(), [image](float progress) {
            image->SetFillAmount(progress);
            if (progress >= 1) image->SetColor(Game::Client::NamedColors::Green);
        });
    }

    Engine::Subscription dataChanged_;
};

class ControlPointProgressControllerInit final : public Component {
public:
    Ref<GenericPlaceholder> PlaceHolder;

    void OnStart() override {
        ControlIn<ControlPointProgressControl>(
            *PlaceHolder,
            "ControlPointProgressControllerInit must contain ControlPointProgressController ObjectTemplate.")
            .SetControlPointProgressDataService(ClientContext::Current().DataServices());
    }

    static void Fields(auto&& f) { f(Member<&ControlPointProgressControllerInit::PlaceHolder>); }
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
        const ClientTank* tank = FindPlayerTank();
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
static_assert(Engine::Registered<DominationScore, ControlPointProgressViewModel, ControlPointProgressControl,
                                 ControlPointProgressControllerInit, ControlPointCaptureBar, CaptureObserver>);
}

}  // namespace Vornholt::UI
