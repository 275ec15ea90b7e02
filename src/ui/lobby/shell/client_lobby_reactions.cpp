// What the lobby's root does when the lobby or a friend speaks.

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/lobby_shell.h"
#include "client/context/social/social_service.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/rewards.h"
#include "ui/framework/screen_table.h"
#include "ui/lobby/shell/client_lobby_view_model.h"

namespace Vornholt::UI {

namespace {

bool IsRealMatch(const FromLobby::MatchFinished& match) { return match.GameMode > Common::GameMode::Tutorial3; }

bool EarnsRewards(const FromLobby::MatchFinished& match) {
    using enum FromLobby::MatchFinishedResult;
    return IsRealMatch(match) && (match.Result == Victory || match.Result == Defeat);
}

}  // namespace

void ClientLobbyViewModel::ListenToLobby() {
    ClientContext& context = ClientContext::Current();
    auto& data = context.DataContext;
    auto& social = data.SocialService();
    WhileActive(data.RewardStatus, [this] { OfferGifts(); });
    WhileActive(data.MatchFinished, [this](const auto& result) {
        if (!gaveUpOnMatchResult_) OnMatchFinished(result);
        TellOfLostMatch(result);
    });
    WhileActive(data.ReconnectMatchData, [this](const auto& match) {
        if (match->TankIdInMatch.value_or("").empty()) return;
        if (const auto popUp = PopUpTable::Make(PopUpId::ReconnectMatch)) ShowPopUp(popUp);
    });
    RefreshOn(context.HighlightManager.CurrentHighlightChanged, context.NotificationManager.NotificationsChanged,
              data.UserAcquisitionClientData, data.UserCurrency, data.ShopData, data.UserPremiumData,
              data.LobbyPingResponse, social.OnGroupStatusChanged);
}

void ClientLobbyViewModel::HandleWhatWaited() {
    Game::Client::DataContext& data = Data();
    if (data.AccountInformation && data.AccountInformation->PendingFinishedMatch) {
        data.MatchFinished.Set(std::exchange(data.AccountInformation->PendingFinishedMatch, nullptr));
    } else {
        OfferGifts();
    }
}

Engine::Routine ClientLobbyViewModel::PushMainScreenTimeout(Ref<ClientLobbyViewModel> root) {
    co_await Engine::Seconds(Configuration().MaxWaitingTimeForMatchResult);
    if (!root) co_return;
    root->gaveUpOnMatchResult_ = true;
    root->PushMainScreen();
}

void ClientLobbyViewModel::OnMatchFinished(const std::shared_ptr<FromLobby::MatchFinished>& result) {
    timeoutRoutine_.Stop();
    const auto rewards =
        result && EarnsRewards(*result) ? ScreenTable::Make(UI::ScreenId::MatchReward, result) : nullptr;
    rewards ? SwitchToScreen(rewards) : PushMainScreen();
}

void ClientLobbyViewModel::TellOfLostMatch(const std::shared_ptr<FromLobby::MatchFinished>& result) {
    // The lobby had given it up, and has heard of it after all.
    if (const auto notice = lostMatchNotice_.lock()) notice->Close();
    if (!result || !IsRealMatch(*result) || result->Result != FromLobby::MatchFinishedResult::Invalid) return;
    const auto notice = Game::Client::LobbyShell::Current().MessagePopUp(NLS::Localize("ui.lost.match.title"),
                                                                         NLS::Localize("ui.lost.match"), false);
    lostMatchNotice_ = notice;
    ShowNotice(notice);
}

/// The rewards of newcomers are claimed for them, behind a pop-up that shows what came.
void ClientLobbyViewModel::OfferGifts() {
    const auto status = Data().RewardStatus.Latest();
    if (!status || screens_.empty() || ScreenId() == UI::ScreenId::RewardsScreen) return;
    if (currentPopUp_ && currentPopUp_->PopUpId() == PopUpId::SupplyDrop) return;
    std::vector<int64_t> claimable;
    for (const auto& reward : status->AccountRewards) {
        const bool isForRookies = reward.Class == Common::RewardClass::RookieBonus;
        if (isForRookies && reward.Unlocked && !reward.Claimed) claimable.push_back(reward.Id);
    }
    if (claimable.empty()) return;
    if (const auto popUp = PopUpTable::Make(PopUpId::SupplyDrop, status)) ShowNotice(popUp);
    for (const int64_t id : claimable) {
        ToLobby::ClaimReward claim;
        claim.RewardId = id;
        lobby_->Send(claim);
    }
}

}  // namespace Vornholt::UI
