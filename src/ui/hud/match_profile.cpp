// The pop-up that shows one player of the match with all that his tank carries.
#include <set>

#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "client/context/generic_view_model.h"
#include "client/context/social/social_service.h"
#include "engine/core/field_table.h"
#include "engine/render/sprite.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "nls/nls_string_resource.h"
#include "ui/framework/view.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/match_player_data.h"
#include "ui/hud/match_summary.h"
#include "ui/hud/report_player_command.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

/// A supply, a module or one level of an item, with its tooltip; or the empty place for one.
struct EquipmentViewModel final : GenericViewModel {
    // A template, so that supplies, modules, components and abilities share one view model. Null
    // is allowed and makes the empty place, with neither record nor icon.
    template <class Specification>
    explicit EquipmentViewModel(const Specification* specification)
        : Record(specification), Icon(specification ? specification->TooltipIcon() : nullptr) {}

    Ref<const Asset> Record;
    Ref<Engine::Sprite> Icon;

    static void Fields(auto&& f) {
        f(Extends<EquipmentViewModel, GenericViewModel>);
        f(Member<&EquipmentViewModel::Record>);
        f(Member<&EquipmentViewModel::Icon>);
    }
};
using EquipmentList = std::vector<std::shared_ptr<EquipmentViewModel>>;

/// An item with the three components and the ability that its level has unlocked.
struct ProfileItemViewModel final : GenericViewModel {
    explicit ProfileItemViewModel(const MatchPlayerData::Item& item) {
        constexpr int32_t abilityLevel = 3;
        if (item.Specification) {
            Icon = item.Specification->Icon();
            Name = NLS::Localize(item.Specification->BaseName);
        } else {
            // An empty slot has no item to name, so it shows the name of its slot type in the
            // attribute colour.
            Name = Game::Client::AddColorTags(UserInterfaceHelper::ItemTypeToLocalizedString(item.Slot),
                                              Configuration().AttributeValue);
        }
        // Makes four entries whatever the item has: 0 to 2 for the components, 3 for the ability.
        // An item of level 1 fills entries 0 and 1 and leaves 2 and 3 empty; an empty slot, at
        // level -1, leaves all four empty.
        for (int32_t i = 0; i <= abilityLevel; ++i) {
            const Game::Core::PermanentModifierSpecification* unlocked = nullptr;
            // The last test guards against an item whose table of levels is shorter than four.
            if (item.Specification && i <= item.Level && i < std::ssize(item.Specification->Levels)) {
                const auto& level = Engine::At(item.Specification->Levels, i);
                unlocked = level.ComponentSpecification.Get();
                // The last entry shows the ability in place of that level's component, even if the
                // ability is null.
                if (i == abilityLevel) unlocked = level.ItemSpecification.Get();
            }
            Levels.push_back(std::make_shared<EquipmentViewModel>(unlocked));
        }
    }

    Ref<Engine::Sprite> Icon;
    std::string Name;
    EquipmentList Levels;

    static void Fields(auto&& f) {
        f(Extends<ProfileItemViewModel, GenericViewModel>);
        f(Member<&ProfileItemViewModel::Icon>);
        f(Member<&ProfileItemViewModel::Name>);
        f(Member<&ProfileItemViewModel::Levels>);
    }
};

class MatchProfileViewModel final : public GenericViewModel {
public:
    EquipmentList Supply, Modules;
    std::vector<std::shared_ptr<ProfileItemViewModel>> Items;

    void FillData() {
        // The HUD manager must have been given the player before the pop-up is enabled. The record
        // is copied, so the pop-up keeps showing him until the next FillData.
        player_ = Engine::Require(HudManager::Current().CurrentProfileMatchPlayerData);
        Supply = {std::make_shared<EquipmentViewModel>(player_.Supply)};
        // Brings the list to three places: a tank with one module gets two empty ones, and
        // anything past the third is cut off.
        player_.Modules.resize(3);
        Modules.clear();
        for (const auto* module : player_.Modules) Modules.push_back(std::make_shared<EquipmentViewModel>(module));
        Items.clear();
        for (const auto& item : player_.Items) Items.push_back(std::make_shared<ProfileItemViewModel>(item));
        NotifyViewModelChanged();
    }

    // Shortened for display only. Invitations and reports take the full name from player_.
    std::string PlayerName() const { return Game::Client::ClientStatics::ShrinkSuffix(player_.PlayerName); }
    const MatchPlayerData& Player() const { return player_; }
    // Relies on the order of the phases: InMatch and all that come before it count as running.
    bool IsMatchRunning() const { return ClientContext::Current().Phase <= Common::ServerMapState::InMatch; }

    bool ShowAddFriendButton() const {
        // The command is asked last, and only for another human player who has not been invited
        // from here.
        return !player_.IsBot && !player_.Mine && !invitedNames_.contains(player_.PlayerName) &&
               PostMatchInviteFriendCommmand(player_.PlayerName).CanExecute();
    }

    Command AddFriendCommand() {
        return MakeCommand(
            [this] {
                // The name is noted and the view told before the invitation is sent, so the button
                // goes at once instead of waiting for the answer. ShowAddFriendButton also decides
                // whether this command can run, so a second press finds it unavailable.
                invitedNames_.insert(player_.PlayerName);
                NotifyViewModelChanged();
                ClientContext::Current().DataContext.SocialService().InviteUserByName(player_.PlayerName);
            },
            [this] { return ShowAddFriendButton(); });
    }

    // Asks the very command that the button would run, so that what is shown and what is possible
    // agree.
    bool ShowReportButton() const { return ReportPlayerCommand()->CanExecute(); }

    Command ReportPlayerCommand() const {
        if (player_.IsBot || player_.Mine) return std::make_shared<NotAvailableCommand>();
        // The qualifier is needed because inside this class the plain name means the method. Each
        // call makes a new command for the player now shown.
        return std::make_shared<UI::ReportPlayerCommand>(player_.PlayerName);
    }

    Command ClosePopupCommand() const {
        return MakeCommand([this] {
            HudManager::Current().CloseLastPopUp();
            // During the match only the pop-up closes. Afterwards, closing it also finishes the
            // map. The phase is read when the command runs, not when it is made, so a match that
            // ends while the profile is open is treated as over.
            if (!IsMatchRunning()) MatchClient().FinishMap();
        });
    }

    /// To the scoreboard, or to the summary.
    Command BackToProfileCommand() const {
        return MakeCommand([this] {
            HudManager& hud = HudManager::Current();
            // The profile must be closed before the next pop-up opens, since CloseLastPopUp would
            // otherwise take away the new one.
            hud.CloseLastPopUp();
            IsMatchRunning() ? hud.OpenMatchStatsPopUp() : hud.OpenPopUp(*MatchSummary::Current().Object());
        });
    }

    static void Fields(auto&& f) {
        f(Extends<MatchProfileViewModel, GenericViewModel>);
        f(Member<&MatchProfileViewModel::Supply>);
        f(Member<&MatchProfileViewModel::Modules>);
        f(Member<&MatchProfileViewModel::Items>);
        f(Member<&MatchProfileViewModel::PlayerName>);
        f(Member<&MatchProfileViewModel::Player>);
        f(Member<&MatchProfileViewModel::IsMatchRunning>);
        f(Member<&MatchProfileViewModel::ShowAddFriendButton>);
        f(Member<&MatchProfileViewModel::AddFriendCommand>);
        f(Member<&MatchProfileViewModel::ShowReportButton>);
        f(Member<&MatchProfileViewModel::ReportPlayerCommand>);
        f(Member<&MatchProfileViewModel::ClosePopupCommand>);
        f(Member<&MatchProfileViewModel::BackToProfileCommand>);
    }

private:
    MatchPlayerData player_;
    // FillData leaves this set alone, so a player who was invited stays without the button when
    // his profile is filled in again. It holds full names, as they are in player_.
    std::set<std::string> invitedNames_;  // during this match
};

class MatchProfileControl final : public ViewBehaviour<MatchProfileViewModel> {
public:
    // Fills the view model anew each time the pop-up is enabled, since the chosen player may be
    // another one. The subscriptions last only from here to OnDisable, so a hidden pop-up is not
    // refreshed.
    void OnEnable() override {
        ViewModel()->FillData();
        // A new friend, and the answer to a report, take buttons away.
        const auto refresh = [this](auto&&...) { ViewModel()->NotifyViewModelChanged(); };
        ClientContext& context = ClientContext::Current();
        friendsChanged_ = context.DataContext.UserDataUpdate.Subscribe(refresh);
        reportAnswered_ = context.DataContext.ReportNameViolationResponse.Subscribe(refresh);
    }

    void OnDisable() override {
        // The callbacks hold a pointer to this control, so both subscriptions have to end with its
        // use.
        friendsChanged_.Reset();
        reportAnswered_.Reset();
    }

    static void Fields(auto&& f) { f(Extends<MatchProfileControl, ViewBehaviour>); }

private:
    Engine::Subscription friendsChanged_, reportAnswered_;
};

namespace {
static_assert(Engine::Registered<EquipmentViewModel, ProfileItemViewModel, MatchProfileViewModel, MatchProfileControl>);
}

}  // namespace Vornholt::UI
