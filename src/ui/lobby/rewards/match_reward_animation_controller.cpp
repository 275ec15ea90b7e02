/*
 * Plays the reward screen as a routine that the player can skip. StartAnimations works out the
 * bar's positions and starts MainSequence, which waits for the animators of both lists and then
 * plays badges, bar and components in turn. Fill moves the bar in small steps and pauses at each
 * new level until the overlay is closed. The position on display, shown_, is shared by both
 * sliders, so the boost goes on from where the match's own experience ended.
 */
#include "ui/lobby/rewards/match_reward_animation_controller.h"

#include "client/context/audio_controller.h"
#include "client/context/client_context.h"
#include "client/context/levels.h"
#include "engine/animation/animation_operation.h"
#include "engine/animation/animator.h"
#include "engine/math/scalar.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "net/common/global_statics.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/match_result.h"
#include "ui/framework/display_controls.h"
#include "ui/framework/list_controls.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Engine::Routine;
using Controller = MatchRewardAnimationController;

/// Shows a number in the text on its object, and counts up to it: from 0 when it first shows, then from the last one.
class CountUpControl final : public ViewControl {
public:
    Bound<int64_t> Value;
    float Seconds = 0.8f;

    void CreateBindings() override {
        Bind(Value, [this](int64_t value) {
            // The same value again must not restart the count. A new one counts on from the
            // previous target, even if that had not been reached on screen yet.
            if (value == to_) return;
            from_ = std::exchange(to_, value);
            elapsed_ = 0;
        });
    }

    void OnFrame() override {
        elapsed_ += Engine::Time::FrameTime();
        // The part of the way still to go, eased at both ends. Counting from 100 to 300, the text
        // shows 200 at half of Seconds. Once nothing is left, the target itself is shown, free of
        // rounding.
        const double left = 1 - Engine::SmoothStep(0, 1, elapsed_ / Seconds);
        const int64_t shown = left > 0 ? int64_t(double(to_) * (1 - left) + double(from_) * left) : to_;
        Engine::Require(Object()->GetComponent<Engine::Text>()).SetContent(Engine::FormatLocal("+{0:N0}", shown));
    }

    static void Fields(auto&& f) {
        f(Extends<CountUpControl, ViewControl>);
        f(Member<&CountUpControl::Value>);
        f(Member<&CountUpControl::Seconds>);
    }

private:
    int64_t from_ = 0, to_ = 0;
    float elapsed_ = 0;
};

namespace {

static_assert(Engine::Registered<Controller, CountUpControl>);
const Engine::AnimationOperation finishAnimations("FinishAnimations", &Controller::FinishAnimations);
const Engine::AnimationOperation closeOverlay("CloseLevelUpOverlay", &Controller::CloseLevelUpOverlay);

constexpr int32_t maxLevel = Common::GlobalStatics::MaxTankLevel;

// Takes the animators by value: the routine sleeps between frames, and a list may hand over new
// ones meanwhile, which would replace the vector being walked.
Routine Play(Controller::Animators animators) {
    for (const auto& animator : animators) {
        // An inactive animator would not get to "Idle", and the wait below would hold up the whole
        // sequence.
        if (!animator || !animator->IsActive()) continue;
        animator->SetTrigger("StartAnimation");
        while (animator && !animator->IsInState("Idle")) co_await Engine::EndOfFrame();
    }
}

void Finish(const Controller::Animators& animators) {
    for (const auto& animator : animators) {
        if (!animator) continue;
        // A start that is still pending is taken back first, so that it cannot play the entrance
        // after the finish.
        animator->ResetTrigger("StartAnimation");
        animator->SetTrigger("FinishAnimation");
    }
}

}  // namespace

// Works backwards and forwards from the tank as it stands after the match. Without an updated tank
// all three positions are level 0 with an empty bar.
ExperienceBar ExperienceBar::Of(const FromLobby::MatchFinished& match) {
    if (!match.UpdatedTank) return {};
    const FromLobby::UpdateTankData& tank = *match.UpdatedTank;
    const auto needed = [&](int32_t level) {
        return size_t(level) < tank.TankLevelThresholds.size() ? tank.TankLevelThresholds[level] : 0;
    };
    /// The level and its share that lie this much experience before or after those of today.
    const auto moved = [&](int64_t experience) {
        // Going back, each level entered adds its own threshold. At level 3 with 50 points, 200
        // gained points lead to -150; if level 2 needs 300, that gives level 2 with 150 points, a
        // share of 0.5.
        int32_t level = std::clamp(tank.TankLevel, 0, maxLevel);
        int64_t points = tank.ExperiencePointsSinceTankLevelUp + experience;
        while (points < 0 && level > 0) points += needed(--level);
        // Climbs only for added experience, so that today's level stays as the lobby told it. A
        // level whose threshold is missing or 0 ends the climb.
        while (experience > 0 && level < maxLevel && needed(level) > 0 && points >= needed(level))
            points -= needed(level++);
        return BarPosition{level, level == maxLevel ? 1 : std::clamp(ShareOf(points, needed(level)), 0.f, 1.f)};
    };
    // The premium extra counts as part of the match only if the account had premium. The boost
    // that can be bought later is left out here and added in Boosted alone.
    const int64_t gained = match.GainedExperiencePoints + (match.WasPremium ? match.BoostExperiencePoints : 0);
    return {moved(-gained), moved(0), moved(match.PostBoostExperiencePoints)};
}

void TankLevelUpOverlay::Show(const std::string& tankId, int32_t level) const {
    const auto* tank = Records().GetTankSpecification(tankId);
    const auto* calculator = Context().AbilityPointsCalculator();
    Adapters::Sprite(tankIcon)(GetTankLevelIcon(level));
    tankLevelUpText->SetContent(Strings::TankLevelUpOverlayTextFormatTankNameTankLevel(
        tank ? NLS::Localize(tank->Name) : "", Common::GlobalStatics::DisplayedTankLevel(level)));
    abilityPointsText->SetContent(Strings::TankLevelUpOverlayAbilityPointsFormatNumberAbilityPointsPerLevel(
        calculator ? calculator->AbilityPointsPerTankLevel : 0));
    ShowUnlocked(level);

    tankDesignPanel->SetActive(level >= maxLevel);
    if (level >= maxLevel) {
        const auto* design = Records().GetTankDesignSpecification(tankId + "Tier01Design01");
        Adapters::Sprite(tankDesignImage)(design ? design->Icon : Ref<Sprite>());
        tankDesignText->SetContent(Strings::TankLevelUpOverlayTextTankDesign());
    }
    // The panel is switched on last, when all its texts and images are set. Fill then waits until
    // it is switched off again.
    Adapters::Active(Object)(true);
    if (auto* audio = Game::Client::AudioController::Current()) audio->PlayLevelUpSound();
}

void TankLevelUpOverlay::ShowUnlocked(int32_t level) const {
    const auto show = [&](int32_t number, NLS::StaticString format, const Ref<Sprite>& icon) {
        techDroneLevelPanel->SetActive(true);
        techDroneLevelNumber->SetContent(std::to_string(number));
        techDroneLevelText->SetContent(format(number));
        Adapters::Sprite(techDroneImage)(icon);
    };
    // Hidden first, so that a level that unlocks nothing does not show what an earlier level left
    // in the panel.
    techDroneLevelPanel->SetActive(false);
    const auto& rules = Data().GlobalServerData;
    const auto* calculator = Context().AbilityPointsCalculator();
    if (rules && std::ranges::count(rules->ComponentTankLevelRequirements, level)) {
        show(TechLevelFromTankLevel(level), Strings::TankLevelUpOverlayTextFormatTechLevelUnlockedFormatTextLevel,
             techLevelIcon);
    } else if (calculator && std::ranges::count(calculator->DroneLevelThresholds, level)) {
        const auto& thresholds = calculator->DroneLevelThresholds;
        // The drone's level is the place of the threshold, counted from 1: with thresholds 2, 5
        // and 9, tank level 5 unlocks drone level 2.
        show(int32_t(std::ranges::find(thresholds, level) - thresholds.begin()) + 1,
             Strings::TankLevelUpOverlayTextFormatDroneLevelUnlockedFormatTextLevel, droneLevelIcon);
    }
}

Controller& Controller::Current() {
    if (auto* controller = SceneObject::FindComponent<Controller>()) return *controller;
    throw Engine::NullReferenceError("MatchRewardAnimationController not found!");
}

void Controller::OnWake() {
    // Any list other than the badges is taken for the components. An empty list counts as handed
    // over too, which MainSequence needs to get past its wait.
    listsChanged_ = AnimatedListControl::AnimatorsChanged().Subscribe([this](auto list, const Animators& animators) {
        (list == AnimatedListControl::AnimationAction::MatchRewardBadges ? badgeAnimators_ : componentAnimators_) =
            animators;
    });
}

void Controller::StartAnimations() {
    if (sequence_.IsRunning()) return;
    const FromLobby::MatchFinished& match = Engine::Require(Data().MatchFinished);
    tankId_ = match.UpdatedTank ? match.UpdatedTank->TankId.value_or("") : "";
    bar_ = ExperienceBar::Of(match);
    // Puts the bar back to before the match at once, while the sequence may still be waiting for
    // the lists.
    ShowBar(*ExperienceSlider, bar_.Before);
    CancelOverlay->SetActive(true);
    sequence_ = StartRoutine(MainSequence());
}

Routine Controller::MainSequence() {
    while (!badgeAnimators_ || !componentAnimators_) co_await Engine::EndOfFrame();
    co_await Play(*badgeAnimators_);
    co_await Play(Animators(1, ExperienceGroup));
    co_await Fill(ExperienceSlider, bar_.After);
    co_await Play(Animators(1, ComponentGroup));
    co_await Play(*componentAnimators_);
    CancelOverlay->SetActive(false);
}

// Positions compare by level first, then by share. From level 2 at 0.99 to level 3 at 0.01, with a
// step of 0.02, the bar shows 1, then level 3 at 0, then the overlay, then 0.01. The step size has
// to be above 0, or the target is never reached.
Routine Controller::Fill(Ref<Engine::Slider> slider, BarPosition target) {
    while (shown_ < target) {
        co_await Engine::Seconds(SliderAnimtionWaitTimeSeconds);
        if (shown_.Share < 1) {
            const BarPosition next{shown_.Level, std::min(shown_.Share + SliderAnimationStepSize, 1.f)};
            // The last step is cut short, so that the bar ends exactly on the target and the loop
            // stops.
            ShowBar(*slider, std::min(next, target));
            continue;
        }
        // The highest level has no further one to fill towards, so its bar starts full.
        ShowBar(*slider, {shown_.Level + 1, shown_.Level + 1 == maxLevel ? 1.f : 0.f});
        LevelUpOverlay.Show(tankId_, shown_.Level);
        while (LevelUpOverlay.Object->ActiveSelf()) co_await Engine::EndOfFrame();
    }
}

void Controller::ShowBar(Engine::Slider& slider, BarPosition position) {
    // In a level that the boost has brought, nothing is the match's own.
    if (position.Level != shown_.Level) ExperienceSlider->SetValue(0);
    shown_ = position;
    slider.SetValue(position.Share);
    TankLevelText->SetContent(std::to_string(Common::GlobalStatics::DisplayedTankLevel(position.Level)));
}

void Controller::FinishAnimations() {
    if (!sequence_.IsRunning()) return;
    // Stopped before anything is set, so that Fill cannot move the bar again afterwards.
    sequence_.Stop();
    Finish(badgeAnimators_.value_or(Animators()));
    Finish({ExperienceGroup, ComponentGroup});
    Finish(componentAnimators_.value_or(Animators()));
    // Compares with the level still on display, so it has to come before ShowBar overwrites
    // shown_. However many levels were skipped, only the last one gets an overlay; one already
    // shown for that level stays open.
    if (shown_.Level != bar_.After.Level) LevelUpOverlay.Show(tankId_, bar_.After.Level);
    ShowBar(*ExperienceSlider, bar_.After);
    CancelOverlay->SetActive(false);
}

// Runs apart from sequence_, so FinishAnimations does not cut it short. It needs bar_ and shown_
// as StartAnimations and the match's fill have left them.
void Controller::StartBoostAnimation() { StartRoutine(Fill(BoostSlider, bar_.Boosted)); }

// Switching the panel off is also what lets a waiting Fill go on.
void Controller::CloseLevelUpOverlay() { LevelUpOverlay.Object->SetActive(false); }

}  // namespace Vornholt::UI
