/*
 * Turns the result of a finished match into one panel per mission and animates how far each has
 * moved. The screen view model pairs a mission's status after the match with its status from
 * before, and hands the new status and the old progress to a panel view model, which expresses
 * both as shares of one goal. The bar control takes two such numbers through its bindings and
 * moves its second bar from the first number to the second over a set time. The panels are built
 * once, in the constructor of the screen view model.
 */
#include "engine/core/log.h"
#include "engine/math/scalar.h"
#include "engine/ui/slider.h"
#include "protocol/lobby/match_result.h"
#include "ui/framework/view.h"
#include "ui/lobby/rewards/mission_summary.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using FromLobby::MissionStatus;

// Holds its own copy of the status, so the panel does not depend on the match message staying
// alive. Both bars are measured against the goal in that status: progress 2 before, 4 after and a
// goal of 5 give the shares of 2 in 5 and 4 in 5.
struct MissionProgressPanelViewModel final : GenericViewModel {
    MissionProgressPanelViewModel(const MissionStatus& postMatchStatus, int32_t progressBefore)
        : Mission(postMatchStatus), ProgressBefore(progressBefore) {}

    const MissionStatus Mission;
    const int32_t ProgressBefore;

    std::string MissionSummary() const { return MissionSummaryOf(Mission); }
    Ref<Sprite> MissionIcon() const { return IconOf(Mission); }
    std::string MissionProgresBarLabel() const { return ProgressLabelOf(Mission); }
    float MissionPreMatchBar() const { return ShareOf(ProgressBefore, Mission.Goal); }
    float MissionPostMatchBar() const { return ShareOf(Mission.Progress, Mission.Goal); }
    // Completion means that progress equals the goal exactly. The screen also orders its panels by
    // this.
    bool ShowCompleted() const { return Mission.Progress == Mission.Goal; }

    static void Fields(auto&& f) {
        using Self = MissionProgressPanelViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::MissionSummary>);
        f(Member<&Self::MissionIcon>);
        f(Member<&Self::MissionProgresBarLabel>);
        f(Member<&Self::MissionPreMatchBar>);
        f(Member<&Self::MissionPostMatchBar>);
        f(Member<&Self::ShowCompleted>);
    }
};

/// How far a match has brought the missions.
struct MissionProgressScreenViewModel final : Screen<ScreenId::MissionProgressScreen> {
    explicit MissionProgressScreenViewModel(const std::shared_ptr<FromLobby::MatchFinished>& match) {
        const auto& before = match->MissionStatusBeforeMatch;
        for (const MissionStatus& mission : match->MissionStatusAfterMatch) {
            // A mission that the earlier list lacks is logged but still gets a panel, whose first
            // bar then starts from progress 0. The iterator may thus be the end one and has to be
            // tested before it is read.
            const auto earlier = std::ranges::find(before, mission);
            if (earlier == before.end()) {
                Engine::Logger::Get("MissionProgressScreenViewModel")
                    .Error(
                        "Every mission that exists after the match must have existed before the match. "
                        "Mission not found: " +
                        mission.ToString());
            }
            const auto panel = std::make_shared<MissionProgressPanelViewModel>(
                mission, earlier == before.end() ? 0 : earlier->Progress);
            auto& panels = MissionProgressPanels;
            // Open missions go to the front and completed ones to the back, so the open ones end
            // up in reverse order. For A open, B completed, C open the list grows as A, then A B,
            // then C A B.
            panels.insert(panel->ShowCompleted() ? panels.end() : panels.begin(), panel);
        }
    }

    std::string Title() const override { return Strings::MissionScreenTitle(); }
    bool ShowBackButton() const override { return false; }
    bool ShowCurrencyPanel() const override { return false; }
    bool ShowChatButton() const override { return false; }

    /// The completed ones last.
    std::vector<std::shared_ptr<MissionProgressPanelViewModel>> MissionProgressPanels;
    Command BackToMainMenu() const { return OpenScreen(UI::ScreenId::MainScreen); }

    static void Fields(auto&& f) {
        f(Extends<MissionProgressScreenViewModel, IScreenViewModel>);
        f(Member<&MissionProgressScreenViewModel::MissionProgressPanels>);
        f(Member<&MissionProgressScreenViewModel::BackToMainMenu>);
    }
};

/// Two bars, one above the other: the second runs from the first one's value to its own.
class MissionProgressBarControl final : public ViewControl {
public:
    Ref<Engine::Slider> preMatchBar, postMatchBar;
    /// Shown when the second bar is full.
    Ref<SceneObject> completedImage;
    Bound<float> preMatchBinding, postMatchBinding;
    // OnFrame divides the elapsed time by this, so it must not be 0.
    float timeInSeconds = 2;

    void CreateBindings() override {
        // Has to be set before the bindings, because the callback of the second one calls OnFrame,
        // which measures the elapsed time from here.
        startTime_ = Engine::Time::GameTime();
        Bind(preMatchBinding, [this](float value) { preMatchBar->SetValue(value); });
        Bind(postMatchBinding, [this](float value) {
            endValue_ = value;
            OnFrame();
        });
    }

    void OnFrame() override {
        // With the default of two seconds, one second gives a share of 0.5: a bar that goes from
        // 0.4 to 0.8 then stands at 0.6.
        const float share = (Engine::Time::GameTime() - startTime_) / timeInSeconds;
        postMatchBar->SetValue(Engine::Lerp(preMatchBar->Value(), endValue_, share));
        // The tolerance allows for rounding in the interpolation, which may stop just short of the
        // maximum. The image therefore appears when the animation arrives, not when it starts.
        completedImage->SetActive(postMatchBar->Maximum() - postMatchBar->Value() < 0.001f);
    }

    static void Fields(auto&& f) {
        using Self = MissionProgressBarControl;
        f(Extends<Self, ViewControl>);
        f(Member<&Self::preMatchBar>);
        f(Member<&Self::postMatchBar>);
        f(Member<&Self::completedImage>);
        f(Member<&Self::preMatchBinding>);
        f(Member<&Self::postMatchBinding>);
        f(Member<&Self::timeInSeconds>);
    }

private:
    double startTime_ = 0;
    // Kept from the binding's callback, since later frames still need the target.
    float endValue_ = 0;
};

namespace {
static_assert(Engine::Registered<MissionProgressPanelViewModel, MissionProgressBarControl>);
static_assert(ScreenEntry<MissionProgressScreenViewModel, std::shared_ptr<FromLobby::MatchFinished>>);
}  // namespace

}  // namespace Vornholt::UI
