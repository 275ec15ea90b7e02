#include "ui/framework/development_navigation.h"

#include "client/context/analytics.h"
#include "client/context/client_context.h"
#include "client/context/data_context_service_impl.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "protocol/lobby/account_information.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<NoScreen, NavigationViewModel, NavigationControl>);
}

std::shared_ptr<IScreenViewModel> NavigationViewModel::CurrentScreen() const {
    static const auto noScreen = std::make_shared<NoScreen>();
    return screens_.empty() ? noScreen : screens_.back();
}

void NavigationViewModel::SwitchToScreen(std::shared_ptr<IScreenViewModel> screen) {
    const ScreenId id = Engine::Require(screen).ScreenId();
    CurrentScreen()->Deactivate();
    screens_.push_back(screen);
    NotifyViewModelChanged();
    screen->Activate();
    Game::Client::AnalyticsEvent::ScreenVisit(Engine::NameOf(id));
}

void NavigationViewModel::Back() {
    if (screens_.size() < 2) return;
    OnBackButtonPressed.Raise();
    GoBack(1);
}

void NavigationViewModel::GoBack(size_t count) {
    if (screens_.size() > 1) {
        CurrentScreen()->Deactivate();
        screens_.resize(screens_.size() - std::min(count, screens_.size() - 1));
    }
    if (!CurrentScreen()->IsActive()) CurrentScreen()->Activate();
    NotifyViewModelChanged();
}

bool NavigationViewModel::IsScreenOnStack(const std::function<bool(const IScreenViewModel&)>& predicate) const {
    return std::ranges::any_of(screens_, [&](const auto& screen) { return predicate(*screen); });
}

std::vector<ScreenId> NavigationViewModel::GetScreenStack() const {
    std::vector<ScreenId> ids;
    for (auto screen = screens_.rbegin(); screen != screens_.rend(); ++screen) ids.push_back((*screen)->ScreenId());
    return ids;
}

Command NavigationViewModel::BackButtonCommand() {
    return MakeCommand([this] { Back(); }, [this] { return screens_.size() > 1 && CurrentScreen()->ShowBackButton(); });
}

int32_t NavigationViewModel::BattlePoints() const {
    return ClientContext::Current().DataServices().GetBattlePointsBalance();
}

int32_t NavigationViewModel::BraskPoints() const {
    return ClientContext::Current().DataServices().GetBraskPointsBalance();
}

Engine::DateTime NavigationViewModel::PremiumExpiration() const {
    const auto& account = Data().AccountInformation;
    return account ? account->PremiumExpirationDate.Utc : Engine::DateTime();
}

}  // namespace Vornholt::UI
