#pragma once

#include <chrono>

#include "net/common/team.h"
#include "ui/framework/abstract_pop_up.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// The pop-up that closes a match with its result and the scoreboard; on the object "MatchSummary".
class MatchSummary final : public AbstractPopUp {
public:
    Ref<SceneObject> Background;  // holds the view
    Ref<Engine::Animator> ResultAnimator;

    static MatchSummary& Current();

    Common::Team WinningTeam() const { return winningTeam_; }
    void SetWinningTeam(Common::Team team) { winningTeam_ = team; }
    /// The summary does not show it.
    void SetMatchDuration(std::chrono::milliseconds) {}
    bool MatchAborted() const { return matchAborted_; }
    void SetMatchAborted() { matchAborted_ = true; }
    void SetMissingPlayers() { matchAborted_ = true; }
    /// False while the view is enabled for the first time.
    bool ResultShown() const { return resultShown_; }

    /// Leaves for the lobby.
    void Finish();

    void Show() override;
    void Hide() override;

    static void Fields(auto&& f) {
        f(Member<&MatchSummary::Background>);
        f(Member<&MatchSummary::ResultAnimator>);
    }

private:
    Common::Team winningTeam_ = Common::Team::TeamNeutral;
    bool matchAborted_ = false, resultShown_ = false;
};

}  // namespace Vornholt::UI
