/*
 * Animates the profile level on the main screen. A new record from the lobby, or one already
 * present at the start, runs one routine whose handle is kept in animation_, so that a newer
 * record or the end of the view can stop it. Without a level-up the bar moves from the points last
 * seen to the present ones; with one it fills up, announces the new level and fills again from
 * zero. What has been shown is noted in the shared record itself.
 */
#include "client/context/client_context.h"
#include "client/context/profile_level_progress_percentage.h"
#include "engine/animation/animator.h"
#include "engine/math/scalar.h"
#include "engine/ui/slider.h"
#include "protocol/lobby/profile.h"
#include "ui/framework/view.h"
#include "ui/lobby/main/main_screen_view_model.h"
#include "ui/lobby/rewards/account_rewards.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Engine::Routine;

/// The view of the main screen. It pings the lobby, and fills the bar of the profile level with what the player has
/// gained since he last saw it.
class MainScreenControl final : public ViewBehaviour<MainScreenViewModel> {
public:
    Ref<Engine::Animator> profileLevelAnimator;
    Ref<Engine::Slider> profileLevelProgressSlider;  // 0 to 100
    float profileLevelFillupIntervalSec = 0.5f;

    void OnStart() override;
    void OnDestroy() override;

    static void Fields(auto&& f) {
        f(Extends<MainScreenControl, ViewBehaviour>);
        f(Member<&MainScreenControl::profileLevelAnimator>);
        f(Member<&MainScreenControl::profileLevelProgressSlider>);
        f(Member<&MainScreenControl::profileLevelFillupIntervalSec>);
    }

private:
    // Routines take their arguments by value, because they outlast the call that started them and
    // a reference could dangle after the first wait.
    Routine AnimateProfileProgress(std::shared_ptr<FromLobby::ProfileLevel> record);
    Routine AnimateProfileLevelUp(std::shared_ptr<FromLobby::ProfileLevel> record, FromLobby::ProfileLevelUp levelUp);
    /// Between two shares of the level.
    Routine Fill(float from, float to);
    void StopProfileLevelUpAnimation();
    void ShowPercentage();

    Engine::RoutineHandle animation_;
};

namespace {

static_assert(Engine::Registered<MainScreenControl>);

/// Puts the old level into the record, which all screens read, and the new one when it dies, however that comes.
class OldLevelShown {
public:
    // Keeps a reference into the record, so the record has to outlive this object. The routine
    // that creates it holds a shared pointer to the record for that time.
    OldLevelShown(FromLobby::ProfileLevel& record, const FromLobby::ProfileLevelUp& levelUp)
        : level_(record.Level), newLevel_(levelUp.NewProfileLevel) {
        level_ = levelUp.OldProfileLevel;
    }
    ~OldLevelShown() { level_ = newLevel_; }

private:
    int32_t& level_;
    const int32_t newLevel_;
};

// Since the record is shared, the next animation of it begins where this one ended, also in
// another view.
void NoteAsSeen(FromLobby::ProfileLevel& record) {
    record.LastProfilePointsSinceLastProfileLevelUp = record.NewProfilePointsSinceLastProfileLevelUp;
}

}  // namespace

void MainScreenControl::OnStart() {
    ViewBehaviour::OnStart();
    StartRoutine(PingLobby());
    Keep(Data().ProfileLevel.Subscribe([this](const auto& record) {
        StopProfileLevelUpAnimation();
        animation_ = StartRoutine(AnimateProfileProgress(record));
    }));
    if (const auto record = Data().ProfileLevel.Latest()) {
        // Taken only when there is a record, because the level-up animation writes into it.
        const auto levelUp = Data().ProfileLevelUp.Take();
        animation_ = StartRoutine(levelUp ? AnimateProfileLevelUp(record, *levelUp) : AnimateProfileProgress(record));
    }
    ShowPercentage();
}

void MainScreenControl::OnDestroy() {
    // The routine works on this view's slider and view model, so it is stopped before the base
    // class cleans up.
    StopProfileLevelUpAnimation();
    ViewBehaviour::OnDestroy();
}

Routine MainScreenControl::Fill(float from, float to) {
    // Time is added before the bar is set, so the first frame already moves it. From 0.2 to 0.8,
    // half the interval gives 100 * 0.5 = 50. With an interval of 0 the loop is skipped and the
    // bar stays where it is.
    for (float elapsed = 0; elapsed < profileLevelFillupIntervalSec;) {
        elapsed += Engine::Time::FrameTime();
        profileLevelProgressSlider->SetValue(100 * Engine::Lerp(from, to, elapsed / profileLevelFillupIntervalSec));
        co_await Engine::NextFrame();
    }
}

Routine MainScreenControl::AnimateProfileProgress(std::shared_ptr<FromLobby::ProfileLevel> record) {
    ShowPercentage();
    const int64_t needed = record->ProfilePointsForNextProfileLevelUp;
    // At the highest level, or without a target to divide by, the bar is simply full.
    if (record->IsMaxLevel || needed <= 0) {
        profileLevelProgressSlider->SetValue(100);
        co_return;
    }
    // With 200 points needed, 50 last seen and 150 now, the bar runs from 25 to 75.
    co_await Fill(ShareOf(record->LastProfilePointsSinceLastProfileLevelUp, needed),
                  ShareOf(record->NewProfilePointsSinceLastProfileLevelUp, needed));
    NoteAsSeen(*record);
    if (FindLevelUpReward()) profileLevelAnimator->SetTrigger("LevelUpRewardAvailable");
}

Routine MainScreenControl::AnimateProfileLevelUp(std::shared_ptr<FromLobby::ProfileLevel> record,
                                                 FromLobby::ProfileLevelUp levelUp) {
    {
        // The block ends the old level's display. ShowPercentage and the second Fill come after
        // it, so that they work with the new level.
        const OldLevelShown shown(*record, levelUp);
        co_await Fill(
            ShareOf(levelUp.OldProfileProfilePointsSinceLastProfileLevelUp, levelUp.OldProfilePointsForProfileLevelUp),
            1);
        profileLevelAnimator->SetTrigger("LevelUp");
        co_await Engine::Seconds(profileLevelFillupIntervalSec);
    }
    ShowPercentage();
    Context().PopUpManager->ShowNotice(PopUpTable::Make(PopUpId::PlayerLevelUp, levelUp.NewProfileLevel));
    co_await Fill(0, Game::Client::CalculateProfileLevelPercentage() / 100);
    NoteAsSeen(*record);
}

void MainScreenControl::StopProfileLevelUpAnimation() {
    animation_.Stop();
    // Data belongs to the context, so once that is gone there is nothing to note and stopping is
    // enough.
    if (!ClientContext::IsAvailable()) return;
    if (const auto& record = Data().ProfileLevel) NoteAsSeen(*record);
}

void MainScreenControl::ShowPercentage() {
    if (!ViewModel()) return;
    ViewModel()->ProfileLevelProgressPercentage = Game::Client::CalculateProfileLevelPercentage();
    ViewModel()->NotifyViewModelChanged();
}

}  // namespace Vornholt::UI
