/*
 * Offers the way back into a running match. The command sends the request and then blocks itself,
 * while two subscriptions, held as long as the pop-up is active, enter the match or close the
 * pop-up according to what the lobby reports.
 */
#include "ui/lobby/matchmaking/match_making.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

/// The way back into a match in which the player still has a tank. It closes when there is none any more.
class ReconnectMatchPopUpViewModel final : public PopUp<PopUpId::ReconnectMatch> {
public:
    bool IsInProgress = false;
    Command ReconnectCommand() {
        return MakeCommand(
            [this] {
                // Set before sending, so the command already refuses a second request when an
                // answer arrives.
                IsInProgress = true;
                SendToLobby(ToLobby::ReconnectMatch());
                NotifyViewModelChanged();
            },
            [this] { return !IsInProgress; });
    }

    static void Fields(auto&& f) {
        f(Extends<ReconnectMatchPopUpViewModel, IPopUpViewModel>);
        f(Member<&ReconnectMatchPopUpViewModel::IsInProgress>);
        f(Member<&ReconnectMatchPopUpViewModel::ReconnectCommand>);
    }

private:
    void OnActivate() override {
        WhileActive(Data().MatchMakeResponse, [this](const auto& response) {
            if (response->Status == MatchMakeStatus::SUCCESS) return EnterMatch();
            // INPROGRESS and START keep the pop-up waiting; a status other than these and SUCCESS
            // ends the attempt.
            if (response->Status != MatchMakeStatus::INPROGRESS && response->Status != MatchMakeStatus::START) Close();
        });
        WhileActive(Data().ReconnectMatchData, [this](const auto& match) {
            // A missing id and an empty one are treated alike.
            if (match->TankIdInMatch.value_or("").empty()) Close();
        });
    }
};

namespace {
static_assert(PopUpEntry<ReconnectMatchPopUpViewModel>);
}  // namespace

}  // namespace Vornholt::UI
