/*
 * Lets the player pick a tank from a filtered list and ask the lobby for a match with it. On
 * activation the list is built from the account data and the shared tank ids, and each tank's
 * specification is then loaded asynchronously; an entry counts as shown or selected only once its
 * specification is there. A choice is marked on the entries themselves and told to the lobby when
 * a group or invitation is involved. Play sends the request and blocks further ones until an
 * answer comes, which either keeps this screen or opens the wait screen. The view beside it only
 * scrolls the list back when the filter changes.
 */
#include "ui/lobby/matchmaking/tank_picking_view_model.h"

#include "client/context/client_context.h"
#include "client/context/levels.h"
#include "engine/render/material.h"
#include "engine/ui/scroll_view.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/shared_resources.h"
#include "game/core/skill/skill_specification.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"
#include "ui/framework/loading_indicator.h"
#include "ui/framework/view.h"
#include "ui/lobby/matchmaking/match_making.h"
#include "ui/lobby/own_pop_up.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

using Common::GameMode;

/// Scrolls the list to its top when the filter changes.
class TankPickingView final : public View {
public:
    static void Fields(auto&& f) { f(Extends<TankPickingView, View>); }

private:
    void OnDataContextChanged() override {
        // The old subscription goes first, since the new data context may be another screen or
        // none, and the old filter must no longer move this list.
        filterChanged_.Reset();
        auto* screen = DataContext().As<TankPickingViewModel>();
        if (!screen) return;
        filterChanged_ = screen->FilterChanged.Subscribe([this] {
            // Position 1 is the top of the vertical axis, not the bottom.
            if (auto* list = Object()->GetComponentInChildren<Engine::ScrollView>())
                list->SetPositionAlong(Engine::Axis::Vertical, 1);
        });
    }

    Engine::Subscription filterChanged_;
};

namespace {

static_assert(Engine::Registered<RoleFilterViewModel, TeamMemberViewModel, TankPickingView>);
static_assert(ScreenEntry<TankPickingViewModel, GameMode, Role>);

}  // namespace

std::string TankPickingViewModel::Title() const {
    switch (SelectedGameMode) {
        case GameMode::Solo:
            return Strings::TankPickingTitleSolo();
        case GameMode::Coop:
            return Strings::TankPickingTitleBot();
        case GameMode::RankedPvp:
            return Strings::TankPickingTitleRanked();
        case GameMode::NormalPvp:
            return Strings::TankPickingTitlePvP();
        default:
            return Strings::TankPickingTitle();
    }
}

Ref<Sprite> TankPickingViewModel::SelectedGameModeIcon() const {
    return MetaGameInterfaceResources::Instance()->GetGameModeIcon(SelectedGameMode);
}

// A playTank_ that is set means that Play has run since the last activation, so the mode is taken
// from that request; the exchange clears it, so this happens once. The mode must be settled before
// it is sent to the lobby, and the list must exist before FollowGroup looks for the group's tank
// in it.
void TankPickingViewModel::OnActivate() {
    // The wait screen has told him of a new mode already.
    if (std::exchange(playTank_, nullptr) && Context().MatchMakeRequest)
        SelectedGameMode = Context().MatchMakeRequest->SelectedGameMode;
    WhileActive(Data().FreeTankRoster, [this](const auto&) { UpdateUserTanks(); });
    WhileActive(Data().MatchMakeResponse, [this](const auto& response) { OnAnswer(*response); });
    WhileActive(Data().UserTanks, [this] { UpdateUserTanks(); });
    RefreshOn(Data().ShopData);
    UpdateUserTanks();
    UpdateSupply();
    ToLobby::ChangeDesiredGameMode wish;
    wish.SelectedGameMode = SelectedGameMode;
    SendToLobby(wish);
    FollowGroup();
}

void TankPickingViewModel::OnDeactivate() {
    CloseOwnPopUp({PopUpId::TeamSelection});
    // Leaving with an unanswered request withdraws it. OnAnswer clears the flag before it opens
    // the wait screen, so that change of screen does not abort the search.
    if (std::exchange(requestPending_, false)) SendToLobby(ToLobby::AbortMatchMaking());
}

// ---- The list ----

void TankPickingViewModel::UpdateUserTanks() {
    // Without account data there is nothing to list yet; the subscription to UserTanks runs this
    // again when it comes.
    if (!Data().UserTanks) return;
    // Must be read before the list is cleared, because it is found by searching the old entries.
    const std::string selectedId = SelectedTankId();
    // The callbacks below can outlive the screen. They hold it weakly and do nothing to it once it
    // is gone.
    const std::weak_ptr weak = Shared(this);

    tanks_.clear();
    for (const std::string& id : Context().SharedResources()->TankIds) {
        const auto entry = tanks_.emplace_back(std::make_shared<TankEntryViewModel>());
        entry->Selected = id == selectedId;
        entry->ReadAccount(id);
        // The hangar loads the model, which may hold up a frame.
        entry->SelectCallback = [weak](const auto& chosen) {
            LoadingIndicator::Current().ShowLoadingIndicator([weak, chosen] {
                if (const auto self = weak.lock()) self->OnTankSelection(*chosen);
            });
        };
        // Counted before the request is made, so that a continuation that runs at once finds its
        // own count. If each one does, the counter is back at 0 after the loop and no loading
        // begins.
        ++pendingTanks_;
        const auto request = Context().ResourceManager().GetMapObjectSpecificationAsync(id);
        // The continuation owns the entry, so a list rebuilt in the meantime does no harm. A
        // resource that is not a tank leaves Tank null, and such an entry is neither shown nor
        // selectable as the current tank.
        request.ContinueWith([weak, entry, request] {
            entry->Tank = dynamic_cast<const Game::Core::TankSpecification*>(request.Resource());
            if (const auto self = weak.lock()) self->OnTankLoaded();
        });
    }
    if (pendingTanks_ > 0) loading_.Begin();
    NotifyViewModelChanged();
}

void TankPickingViewModel::OnTankLoaded() {
    // Requests of an earlier list still count: with 3 of them open and 10 new ones the counter
    // stands at 13, and loading ends with the last of the 13. Without a loading that has begun
    // there is nothing to end.
    if (--pendingTanks_ > 0 || !loading_.IsPending()) return;
    loading_.End();
    OnGroupStatusChanged();  // the tank that the player has picked for his group can be found only now
}

// The exchange stores the new role and yields the old one, so choosing the same role again changes
// nothing. The view model is announced before the event that scrolls the list.
void TankPickingViewModel::SetFilter(Role filter) {
    if (std::exchange(filter_, filter) == filter) return;
    NotifyViewModelChanged();
    FilterChanged.Raise();
}

std::string TankPickingViewModel::FilterString() const { return Engine::ToUpperLocal(NameOfRole(filter_)); }

std::vector<std::shared_ptr<RoleFilterViewModel>> TankPickingViewModel::Filters() {
    std::vector<std::shared_ptr<RoleFilterViewModel>> filters;
    for (const Engine::EnumMember& member : Engine::MembersOf<Role>) {
        RoleFilterViewModel& filter = *filters.emplace_back(std::make_shared<RoleFilterViewModel>());
        filter.Role = Role(member.Value);
        filter.Selected = filter.Role == filter_;
        filter.Select = MakeCommand([this, role = filter.Role] { SetFilter(role); });
    }
    return filters;
}

// Role::None lets each role through. A locked tank is shown only if it is a reward or on sale; one
// that is neither is left out, as the player could not get it. Entries still loading are skipped,
// since the tests and the sorting need the specification.
TankPickingViewModel::TankList TankPickingViewModel::FilteredTanks() const {
    TankList shown;
    for (const auto& entry : tanks_) {
        if (!entry->Tank || (filter_ != Role::None && entry->Tank->UnitRole != filter_)) continue;
        if (!entry->Locked() || entry->Tank->RewardTank || IsTankOnSale(entry->Tank->Id)) shown.push_back(entry);
    }
    std::ranges::stable_sort(shown, TankPickingComparer());
    return shown;
}

// ---- The choice ----

std::shared_ptr<TankEntryViewModel> TankPickingViewModel::SelectedTank() const {
    // An entry without its specification is not reported, even if it is marked. Callers can
    // therefore read Tank from a result that is not null, as Play does.
    const auto found = std::ranges::find_if(tanks_, [](const auto& entry) { return entry->Selected && entry->Tank; });
    return found == tanks_.end() ? nullptr : *found;
}

// An id that is not in the list leaves the old choice as it is. Otherwise the mark is cleared on
// the other entries, and each entry is announced because its mark may have changed.
void TankPickingViewModel::SelectTankById(std::string_view tankId) {
    if (!std::ranges::count(tanks_, tankId, &TankEntryViewModel::TankId)) return;
    for (const auto& entry : tanks_) {
        entry->Selected = entry->TankId() == tankId;
        entry->NotifyViewModelChanged();
    }
}

void TankPickingViewModel::OnTankSelection(const TankEntryViewModel& entry) {
    const std::string tankId = entry.TankId();
    // Checked before anything is changed, so a refused tank leaves both the mark and the group's
    // record as they were.
    if (Social().IsTankAlreadySelectedInGroup(tankId))
        return ShowError(Strings::FailureHeader, Strings::TankAlreadyUsedInGroup);
    SelectTankById(tankId);
    Social().ActiveTankId = tankId;
    // Others see the choice only if there is a group, or an invitation sent or received; without
    // one, the lobby learns of the tank from the match request.
    if (IsGroupBossOrHasPendingInvitations() || HasTeam() || !Social().GroupInviters().empty()) {
        ToLobby::ChangeGroupTankSelection change;
        change.SelectedTankId = tankId;
        SendToLobby(change);
    }
    NotifyViewModelChanged();
}

std::string TankPickingViewModel::SelectedTankId() const { return HasSelectedTank() ? SelectedTank()->TankId() : ""; }

std::string TankPickingViewModel::SelectedTankName() const {
    return HasSelectedTank() ? Engine::ToUpper(SelectedTank()->Name()) : "";
}

int32_t TankPickingViewModel::SelectedTankLevel() const { return HasSelectedTank() ? SelectedTank()->Level : 0; }

// Levels count from 0 but are shown from 1, so level 0 reads as 1. Without a tank the text is
// empty, although SelectedTankLevel gives 0 then as well.
std::string TankPickingViewModel::SelectedTankLevelString() const {
    return HasSelectedTank() ? Engine::ToUpperLocal(Strings::ProfileLevelTextFormatLevel(SelectedTankLevel() + 1)) : "";
}

// Without a selected tank this is the icon of level 0.
Ref<Sprite> TankPickingViewModel::LevelIcon() const { return GetTankLevelIcon(SelectedTankLevel()); }

std::string TankPickingViewModel::SelectedTankDesignId() const { return DesignOf(SelectedTankId()); }

// Null unless the selected tank is locked and has an offer in the shop.
Command TankPickingViewModel::BuyTankCommand() const {
    if (!ShowLockedTankInfoBox() || !OfferOf(Common::ShopCategory::Tanks, SelectedTankId())) return nullptr;
    return OpenPurchaseScreenCommand(Common::ShopCategory::Tanks, SelectedTankId());
}

// A result of 0 can also mean that there is no offer.
int32_t TankPickingViewModel::TankPrice() const {
    const auto item = OfferOf(Common::ShopCategory::Tanks, SelectedTankId());
    return item ? item->Offer.PriceValue : 0;
}

Common::ShopCurrency TankPickingViewModel::TankCurrency() const {
    const auto item = OfferOf(Common::ShopCategory::Tanks, SelectedTankId());
    return item ? item->Offer.PriceCurrency : Common::ShopCurrency();
}

bool TankPickingViewModel::ShowLockedTankInfoBox() const { return HasSelectedTank() && SelectedTank()->Locked(); }

// ---- The request ----

Command TankPickingViewModel::OnPlay() {
    return MakeCommand([this] { Play(); },
                       [this] {
                           // A second press is barred by requestPending_ until OnAnswer clears it.
                           // Pending invitations bar it too: they have to be answered or withdrawn
                           // first.
                           return IsActive() && HasSelectedTank() && !SelectedTank()->Locked() && !requestPending_ &&
                                  CanGroupPlayActiveGameMode() && !Social().HasPendingGroupInvitations();
                       });
}

// Relies on the condition in OnPlay: it dereferences the selected tank without a check. The tank
// is kept in playTank_ because the wait screen must get the one that was asked for, whatever is
// selected when the answer comes.
void TankPickingViewModel::Play() {
    playTank_ = SelectedTank();
    ToLobby::RequestMatch request(playTank_->TankId(), Context().DesiredTeam);
    if (SelectedSupply) request.SelelectedSupply = SelectedSupply->Id;
    request.SelelectedTankDesign = ChosenDesignOf(playTank_->TankId());
    request.TankRole = Engine::NameOf(playTank_->Tank->UnitRole);
    request.SelectedGameMode = SelectedGameMode;
    RequestMatch(std::move(request));
    requestPending_ = true;
    NotifyViewModelChanged();
}

// An unknown status is ignored and leaves the request pending. A cancelled one is not passed to
// ShowRefusal, so the player gets no message and can press Play again; a status that is no refusal
// goes on to the wait screen.
void TankPickingViewModel::OnAnswer(const FromLobby::MatchMakeResponse& response) {
    if (!Engine::IsDeclared(response.Status)) return;
    requestPending_ = false;
    if (response.Status == MatchMakeStatus::CANCELLED || ShowRefusal(response.Status)) return NotifyViewModelChanged();
    OpenScreen(UI::ScreenId::WaitForMatch, playTank_)->Execute();
}

}  // namespace Vornholt::UI
