#include "ui/hud/match_summary.h"

#include "client/context/audio_controller.h"
#include "engine/animation/animation_operation.h"
#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "ui/framework/view.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/match_stats_view_model.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

/// How the summary shows one outcome of a match.
struct MatchOutcomeLook {
    Ref<Engine::Sprite> Sprite;
    std::string TextId;
    Engine::Color Color;
    Ref<SceneObject> Animation;  // plays while it is active; none for an aborted match

    static void Fields(auto&& f) {
        f(Member<&MatchOutcomeLook::Sprite>);
        f(Member<&MatchOutcomeLook::TextId>);
        f(Member<&MatchOutcomeLook::Color>);
        f(Member<&MatchOutcomeLook::Animation>);
    }
};

/// The view of the summary. The first time it celebrates or mourns before it shows the teams.
class MatchSummaryControl final : public ViewBehaviour<MatchStatsViewModel> {
public:
    Ref<SceneObject> Teams;
    MatchOutcomeLook Victory, Defeat, Abort;

    void OnEnable() override {
        const MatchSummary& summary = MatchSummary::Current();
        const bool hasWon = summary.WinningTeam() == MatchClient().PlayerTeam();
        const MatchOutcomeLook& look = summary.MatchAborted() ? Abort : hasWon ? Victory : Defeat;
        ViewModel()->ResultSprite = look.Sprite;
        ViewModel()->ResultTextId = look.TextId;
        ViewModel()->ResultColor = look.Color;
        if (summary.MatchAborted() || summary.ResultShown()) return EndAnimationFinished();

        ViewModel()->NotifyViewModelChanged();
        look.Animation->SetActive(true);
        StartRoutine(ShowTeamsAfterAnimation());
        if (auto* audio = Game::Client::AudioController::Current()) {
            hasWon ? audio->PlayMatchVictorySound() : audio->PlayMatchDefeatSound();
        }
    }

    void EndAnimationFinished() {
        StopRoutines();
        Victory.Animation->SetActive(false);
        Defeat.Animation->SetActive(false);
        ShowTeams();
    }

    static void Fields(auto&& f) {
        f(Extends<MatchSummaryControl, ViewBehaviour>);
        f(Member<&MatchSummaryControl::Teams>);
        f(Member<&MatchSummaryControl::Victory>);
        f(Member<&MatchSummaryControl::Defeat>);
        f(Member<&MatchSummaryControl::Abort>);
    }

private:
    void ShowTeams() const {
        Teams->SetActive(true);
        ViewModel()->SetPlayers();
    }

    /// In case the animation never reports its end.
    Engine::Routine ShowTeamsAfterAnimation() const {
        co_await Engine::Seconds(3);
        ShowTeams();
    }
};

namespace {

static_assert(Engine::Registered<MatchSummary, MatchSummaryControl>);
const Engine::AnimationOperation endAnimation("EndAnimationFinished", &MatchSummaryControl::EndAnimationFinished);

}  // namespace

MatchSummary& MatchSummary::Current() {
    return RequireSceneSingleton(FindSceneSingleton<MatchSummary>("MatchSummary"), "No MatchSummary found");
}

void MatchSummary::Show() {
    Background->SetActive(true);
    View::StartAllBelow(*Background);
    const bool skipsAnimation = std::exchange(resultShown_, true) || matchAborted_;
    if (skipsAnimation && ResultAnimator) ResultAnimator->Play("MatchSummaryResultAnimClip", 0, 1);
}

void MatchSummary::Hide() { Background->SetActive(false); }

void MatchSummary::Finish() { MatchClient().FinishMap(); }

}  // namespace Vornholt::UI
