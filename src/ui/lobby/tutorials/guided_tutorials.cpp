// The guided tutorials of the lobby: what each one says and points at, when it is due, and how it runs.
#include "ui/lobby/tutorials/guided_tutorials.h"

#include <algorithm>
#include <optional>
#include <span>

#include "client/context/analytics.h"
#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/levels.h"
#include "client/context/lobby_shell.h"
#include "client/context/user_tank.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_specification.h"
#include "net/common/util.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/missions.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/garage/skill_upgrade.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

using Events = Game::Client::AnalyticsEventExtensions;
using Game::Client::AnalyticsEvent;
using Game::Client::AttributionTrackingEvents;
using Game::Client::ServerSettings;
using Game::Client::UserTank;
using Game::Core::TankSpecification;
using Prefs = CachedPrefs::Lobby;
using Role = Game::Core::UnitSpecification::Role;
using Gift = ToLobby::TutorialGiftType;

namespace {

/// Where arrow and message stand beside the object.
enum class Side : uint8_t { Top, Bottom, Left, Right };

/// What a step is shown above.
enum class Above : uint8_t {
    Screen,
    PopUp,
    /// One that may open only when the lobby has answered.
    LatePopUp,
};

struct TutorialStep {
    NLS::StaticString Text;
    /// The name of the object that is to be tapped, in which `TargetOf` puts what depends on the tank. Empty where the
    /// narrator speaks.
    const char* Target = "";
    Side At = Side::Top;
    Above Layer = Above::Screen;
    /// What the lobby gives when the step begins, so that the player can afford what the tutorial teaches.
    std::optional<Gift> Gives;
};

constexpr TutorialStep playerLevel2Steps[] = {
    {Strings::PlayerLevel2TutorialStep1},
    {Strings::PlayerLevel2TutorialStep2},
    {Strings::PlayerLevel2TutorialStep3, "PlayMatchButtonHighlightTarget", Side::Top},
};

constexpr TutorialStep tankLevel2Steps[] = {
    {Strings::TankLevel2TutorialStep1},
    {Strings::TankLevel2TutorialStep2},
    {Strings::TankLevel2TutorialStep3},
    {Strings::TankLevel2TutorialStep4, "TanksButtonHighlightTarget", Side::Left},
    {Strings::TankLevel2TutorialStep5, "{0}ButtonSkin", Side::Bottom},
    {Strings::TankLevel2TutorialStep6, "{1}EntryWorldObject", Side::Bottom},
    {Strings::TankLevel2TutorialStep7},
    {Strings::TankLevel2TutorialStep8, "SkillsHighlightTarget", Side::Left, Above::Screen, Gift::SkillUpgradeGift},
    {Strings::TankLevel2TutorialStep9, "SkillUpgradeButton", Side::Bottom, Above::LatePopUp},
    {Strings::TankLevel2TutorialStep10, "", {}, Above::PopUp},
    {Strings::TankLevel2TutorialStep11, "CloseButtonHighlightArea", Side::Left, Above::PopUp},
    {Strings::TankLevel2TutorialStep12, "NavigationBackButton", Side::Right},
    {Strings::TankLevel2TutorialStep13, "NavigationBackButton", Side::Right},
};

constexpr TutorialStep playerLevel4Steps[] = {
    {Strings::PlayerLevel4TutorialStep1},
    {Strings::PlayerLevel4TutorialStep2},
    {Strings::PlayerLevel4TutorialStep3},
    {Strings::PlayerLevel4TutorialStep4, "TanksButtonHighlightTarget", Side::Left},
    {Strings::PlayerLevel4TutorialStep5, "{0}ButtonSkin", Side::Bottom},
    {Strings::PlayerLevel4TutorialStep6, "{1}EntryWorldObject", Side::Bottom},
    {Strings::PlayerLevel4TutorialStep7, "CombatSetupButton", Side::Left},
    {Strings::PlayerLevel4TutorialStep8},
    {Strings::PlayerLevel4TutorialStep9},
    {Strings::PlayerLevel4TutorialStep10},
    {Strings::PlayerLevel4TutorialStep11, "{2}WorldObject", Side::Right, Above::Screen, Gift::ItemUpgradeGift},
    {Strings::PlayerLevel4TutorialStep12, "UpgradeButton", Side::Left},
    {Strings::PlayerLevel4TutorialStep13, "UpgradeComponentButton", Side::Bottom, Above::LatePopUp},
    {Strings::PlayerLevel4TutorialStep14},
    {Strings::PlayerLevel4TutorialStep15},
};

constexpr TutorialStep tankLevel6Steps[] = {
    {Strings::TankLevel6TutorialStep1},
    {Strings::TankLevel6TutorialStep2},
    {Strings::TankLevel6TutorialStep3},
    {Strings::TankLevel6TutorialStep4, "TanksButtonHighlightTarget", Side::Left},
    {Strings::TankLevel6TutorialStep5, "{0}ButtonSkin", Side::Bottom},
    {Strings::TankLevel6TutorialStep6, "{1}EntryWorldObject", Side::Bottom},
    {Strings::TankLevel6TutorialStep7, "DroneSetupButton", Side::Left},
    {Strings::TankLevel6TutorialStep8},
    {Strings::TankLevel6TutorialStep9},
    {Strings::TankLevel6TutorialStep10},
    {Strings::TankLevel6TutorialStep11, "DroneSlot1WorldObject", Side::Right},
    {Strings::TankLevel6TutorialStep12, "InstallModule1Button", Side::Bottom, Above::Screen, Gift::ModuleGift},
    {Strings::TankLevel6TutorialStep13, "Positive{3}", Side::Bottom, Above::PopUp},
    {Strings::TankLevel6TutorialStep14, "PositiveNextButton", Side::Bottom, Above::PopUp},
    {Strings::TankLevel6TutorialStep15, "Negative{4}", Side::Bottom, Above::PopUp},
    {Strings::TankLevel6TutorialStep16, "NegativeNextButton", Side::Bottom, Above::PopUp},
    {Strings::TankLevel6TutorialStep17, "InstallConfirmButton", Side::Left, Above::LatePopUp},
};

/// What the first module of a tank should raise and lower.
struct FirstModule {
    Role Of;
    const char *Raised, *Lowered;
};
constexpr FirstModule firstModules[] = {
    {Role::Predator, "AttackDamage", "HullRepair"},
    {Role::HighTech, "HullPoints", "AttackDamage"},
    {Role::Support, "HullPoints", "AttackDamage"},
    {Role::Titan, "Armor", "CooldownReduction"},
};

/// The tank of the first matches, and the item that gets the first component.
constexpr std::string_view firstTank = "Tank024", firstItem = "MaterialExtractor";

/// Rows of lists bear the names that the player reads, so these follow his language.
std::string TargetOf(const TutorialStep& step, const TankSpecification& tank) {
    const auto nameOf = [](const auto& name) { return Common::Extensions::RemoveWhitespace(NLS::Localize(name)); };
    const auto& item = Engine::Require(Context().ResourceManager().GetItemConfiguration(firstItem));
    const auto* module = std::ranges::find(firstModules, tank.UnitRole, &FirstModule::Of);
    const auto [role, raised, lowered] = module != std::end(firstModules) ? *module : FirstModule{{}, "", ""};
    return Engine::Format(step.Target, tank.UnitRole, nameOf(tank.Name), nameOf(item.BaseName), raised, lowered);
}

// ---- When they are due ----

int32_t ProfileLevel() {
    const auto& record = Data().ProfileLevel;
    return record ? record->Level : 0;
}

bool CheckIfAnyComponentsAreLeveled() {
    const auto& configs = Data().UserConfigs;
    return configs && !configs->Configs.empty();
}

bool HasAnyModule() {
    const auto& drones = Data().UserDrones;
    return drones && std::ranges::any_of(drones->Drones, [](const FromLobby::UserDrone& drone) {
               return !drone.Module1Id.value_or("").empty() || !drone.Module2Id.value_or("").empty() ||
                      !drone.Module3Id.value_or("").empty();
           });
}

std::optional<UserTank> TankForFirstMatch() {
    return Prefs::TriggerPlayerLevel2Tutorial() ? Data().GetUserTank(firstTank) : std::nullopt;
}

bool CanPayFirstSkill() {
    const auto price = PriceOfSkillLevel(Common::AbilityIndex::Ability01, Common::AbilityLevelIndex::AbilityLevel01);
    return price && CanAfford(*price, Common::ShopCurrency::BattlePoints);
}

/// The lobby does not give the same again on the same day. So who has spent the gift otherwise would be led into the
/// shop, and who has only closed the pop-up is left alone until the next start.
std::optional<UserTank> TankForFirstSkill() {
    const auto tank = Data().GetUserTank(firstTank);
    const bool isDue = tank && tank->TankLevel >= 1 && !Data().TutorialGiftResponse &&
                       std::ranges::all_of(tank->SkillLevels, [](auto level) { return int32_t(level) == 0; }) &&
                       CanPayFirstSkill();
    return isDue ? tank : std::nullopt;
}

std::optional<UserTank> TankForFirstComponent() {
    const auto tank = Data().GetUserTank(firstTank);
    const bool isDue = tank && TechLevelFromTankLevel(tank->TankLevel) == 1 && Data().ProfileLevel &&
                       ProfileLevel() >= ItemCustomizationProfileLevelRequirement() &&
                       !CheckIfAnyComponentsAreLeveled();
    return isDue ? tank : std::nullopt;
}

/// The highest one that has a place for a module and that the player can take into a match.
std::optional<UserTank> TankForFirstModule() {
    std::optional<UserTank> highest;
    if (!Data().UserTanks || !Data().UserDrones) return highest;
    for (const FromLobby::UserTankData& data : Data().UserTanks->Tanks) {
        const UserTank tank(data);
        const bool isDue = tank.TankLevel >= 3 && (tank.IsOwned || tank.IsFreeToPlay());
        if (isDue && (!highest || tank.TankLevel > highest->TankLevel)) highest = tank;
    }
    return highest;
}

// ---- The tutorials ----

struct GuidedTutorial {
    using Flag = Game::Client::Setting<ServerSettings, bool>;

    std::span<const TutorialStep> Steps;
    /// Empty: the analytics service is not told.
    std::string_view AnalyticsId;
    bool ClientContext::*Running;
    const Flag& Completed;
    /// It counts as completed from its gift on, not only at its end.
    bool EndsWithGift;
    /// The player has found out by himself.
    bool (*IsOutgrown)();
    /// The tank that it leads to; none while it is not due.
    std::optional<UserTank> (*FindTank)();
    /// What made it due, where that is stored.
    const Flag* Trigger = nullptr;
};

/// The first one that is due begins.
constexpr GuidedTutorial tutorials[] = {
    {playerLevel2Steps, Events::PlayerLevel2TutorialId, &ClientContext::PlayerLevel2TutorialRunning,
     Prefs::CompletedPlayerLevel2Tutorial, false, [] { return ProfileLevel() >= 2; }, TankForFirstMatch,
     &Prefs::TriggerPlayerLevel2Tutorial},
    {tankLevel2Steps, Events::TankLevel2TutorialId, &ClientContext::TankLevel2TutorialRunning,
     Prefs::CompletedTankLevel2Tutorial, false, [] { return ProfileLevel() >= 9; }, TankForFirstSkill},
    {playerLevel4Steps, Events::PlayerLevel4TutorialId, &ClientContext::PlayerLevel4TutorialRunning,
     Prefs::CompletedPlayerLevel4Tutorial, true, CheckIfAnyComponentsAreLeveled, TankForFirstComponent},
    {tankLevel6Steps, "", &ClientContext::TankLevel6TutorialRunning, Prefs::CompletedTankLevel6Tutorial, true,
     HasAnyModule, TankForFirstModule},
};

void Complete(const GuidedTutorial& tutorial) {
    if (tutorial.Completed()) return;
    tutorial.Completed.Set(true);
    if (tutorial.Trigger) tutorial.Trigger->Set(false);
    CachedPrefs::Save();
}

void BeginStep(const GuidedTutorial& tutorial, const TutorialStep& step) {
    if (!step.Gives) return;
    if (tutorial.EndsWithGift) Complete(tutorial);
    ShowPopUp(PopUpTable::Make(PopUpId::TutorialGiftPopUp, *step.Gives, std::optional<UserTank>()));
}

void EndStep(const GuidedTutorial& tutorial, size_t index) {
    const bool isLast = index + 1 == tutorial.Steps.size();
    if (!tutorial.AnalyticsId.empty())
        isLast ? AnalyticsEvent::TutorialComplete(tutorial.AnalyticsId)
               : AnalyticsEvent::TutorialStep(int32_t(index), tutorial.AnalyticsId);
    if (!isLast) return;
    Context().*tutorial.Running = false;
    Complete(tutorial);
}

std::shared_ptr<IHighlightViewModel> MakeStep(const TutorialStep& step, const TankSpecification& tank) {
    if (!*step.Target) return std::make_shared<TutorialNarrationViewModel>();
    const auto highlight = step.Layer == Above::LatePopUp ? std::make_shared<TutorialFreeHighlightViewModel>()
                                                          : std::make_shared<TutorialHighlightViewModel>();
    highlight->ClickableWorldObjectName = TargetOf(step, tank);
    highlight->ShowTopArrow = highlight->ShowTopMessageBox = step.At == Side::Top;
    highlight->ShowBottomArrow = highlight->ShowBottomMessageBox = step.At == Side::Bottom;
    highlight->ShowLeftArrow = highlight->ShowLeftMessageBox = step.At == Side::Left;
    highlight->ShowRightArrow = highlight->ShowRightMessageBox = step.At == Side::Right;
    return highlight;
}

void Start(const GuidedTutorial& tutorial, const TankSpecification& tank) {
    Context().*tutorial.Running = true;
    if (!tutorial.AnalyticsId.empty()) AnalyticsEvent::TutorialStart(tutorial.AnalyticsId);
    for (size_t index = 0; index < tutorial.Steps.size(); ++index) {
        const TutorialStep& step = tutorial.Steps[index];
        const auto highlight = MakeStep(step, tank);
        highlight->TutorialMessageResourceId = step.Text();
        highlight->OverPopUp = step.Layer != Above::Screen;
        highlight->OnEnable = [&] { BeginStep(tutorial, step); };
        highlight->OnDisable = [&tutorial, index] { EndStep(tutorial, index); };
        Context().HighlightManager.PushHighlight(highlight);
    }
}

/// Starts what is due when the player enters the lobby; one at a time, since each fills the queue of highlights.
Engine::Routine StartTutorials() {
    // The main screen fills the bar before it shows a new level in a pop-up. Until then the record has the old level.
    const auto isLevelUpShown = [levelUp = Data().ProfileLevelUp.Latest()] {
        return !Data().ProfileLevelUp && (!levelUp || ProfileLevel() >= levelUp->NewProfileLevel);
    };
    co_await Engine::Until(isLevelUpShown);
    for (const GuidedTutorial& tutorial : tutorials)
        if (tutorial.IsOutgrown()) Complete(tutorial);

    const auto isMainScreenFree = [] {
        if (Social().IsInGroup()) return false;  // his friends would wait for the end of it
        const auto screen = Context().ScreenSwitcher ? Context().ScreenSwitcher->CurrentScreen() : nullptr;
        return screen && screen->ScreenId() == ScreenId::MainScreen && Context().PopUpManager->IsPopUpQueueEmpty();
    };
    co_await Engine::Until(isMainScreenFree);
    for (const GuidedTutorial& tutorial : tutorials) {
        const auto tank = tutorial.Completed() ? std::nullopt : tutorial.FindTank();
        const TankSpecification* record = tank ? tank->Specification() : nullptr;
        if (!record || !Context().HighlightManager.IsHighlightQueueEmpty()) continue;
        // The service wants to know how many come back from their first victory.
        if (tutorial.Trigger) LogAttributionTrackingEvent(AttributionTrackingEvents::LobbyEntered);
        Start(tutorial, *record);
    }
}

const bool areStartedByLobby = [] {
    Game::Client::LobbyShell::Current().StartTutorials = StartTutorials;
    return true;
}();

}  // namespace

std::set<std::string> TargetsOfGuidedTutorials(const TankSpecification& tank) {
    std::set<std::string> targets;
    for (const GuidedTutorial& tutorial : tutorials)
        for (const TutorialStep& step : tutorial.Steps)
            if (*step.Target) targets.insert(TargetOf(step, tank));
    return targets;
}

}  // namespace Vornholt::UI
