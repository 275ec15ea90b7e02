/*
 * Shows one tank of the garage and builds the commands that lead on to its skills, parts, drone,
 * designs and story. Its values are computed from current data at each read, and activation
 * subscribes to the data whose change must refresh them. Deactivation closes the screen's own
 * pop-up and keeps it, and the next activation shows it again. Activation also checks whether the
 * tank has become locked; if so, the player gets a notice and goes back.
 */
#include "client/context/client_context.h"
#include "client/context/levels.h"
#include "net/common/tank.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/garage/garage_tank_screen.h"
#include "ui/lobby/garage/skill_upgrade.h"
#include "ui/lobby/own_pop_up.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

using Common::AbilityIndex;
using Common::ItemType;

/// One of the kinds of items for which a tank can be given better parts.
struct UpgradeCategoryViewModel final : GenericViewModel {
    explicit UpgradeCategoryViewModel(Command open) : Open(std::move(open)) {}
    Command Open;
    static void Fields(auto&& f) { f(Member<&UpgradeCategoryViewModel::Open>); }
};

/// One tank of the garage, and the ways to all that can be done with it.
class TankInventoryDetailsViewModel final : public Screen<ScreenId::TankInventoryDetailScreen, GarageTankScreen> {
public:
    using Screen::Screen;

    std::string Title() const override { return SelectedTank()->Name(); }
    bool ShowChatButton() const override { return false; }

    /// For a tank that is his for a week only.
    Command BuyCommand() const {
        // Null means that there is nothing to buy, so whoever uses the command has to allow for
        // null.
        return SelectedTank()->Owned ? nullptr : OpenPurchaseScreenCommand(Common::ShopCategory::Tanks, TankId());
    }

    // Level

    std::string LevelLabel() const { return Strings::ProfileLevelTextFormatLevel(SelectedTank()->Level + 1); }
    std::string LevelProgressLabel() const;
    /// 0 to 1; full at the highest level.
    float LevelProgressPercent() const;
    // This and DroneLevel take the level as stored, counted from 0, whereas LevelLabel adds 1: a
    // stored 4 is shown as 5.
    int32_t TechLevel() const { return TechLevelFromTankLevel(SelectedTank()->Level); }
    int32_t DroneLevel() const { return DroneLevelFromTankLevel(SelectedTank()->Level); }
    Command OpenTankProgressionCommand() const { return OpenPopUp(PopUpId::TankProgression, TankId()); }

    // Role and story

    bool ShowRoleInfo = false;
    std::string ClassDescription() const { return DescriptionOfRole(SelectedTank()->Tank->UnitRole); }
    Command ShowRoleInfoCommand();
    Command OpenStoryCommand() const { return OpenPopUp(PopUpId::Story, SelectedTank()->Description()); }

    // Skills, parts and drone

    std::vector<std::shared_ptr<TankSkillViewModel>> Skills();
    int32_t AbilityPoints() const { return AvailableAbilityPoints(TankId()); }
    Command OpenUpgradeCustomizationScreen() const { return OpenUpgrades(ItemType::None); }
    /// By item type, from the turret on.
    std::vector<std::shared_ptr<UpgradeCategoryViewModel>> UpgradeCategories() const;
    Ref<Sprite> DroneIcon() const { return Records().GetTankDroneIcon(TankId()); }
    Command OpenDroneConfigScreen() const { return OpenScreen(UI::ScreenId::DroneConfigScreen, TankId()); }
    int32_t NotificationsUnlockDrone() const { return CountBadges("ModuleSlot"); }

    /// The tank without anything before it.
    Command ChangeSkinCommand() const { return OpenScreen(UI::ScreenId::TankDesignPickingScreen, TankId()); }

    static void Fields(auto&& f) {
        using Self = TankInventoryDetailsViewModel;
        f(Extends<Self, GarageTankScreen>);
        f(Member<&Self::BuyCommand>);
        f(Member<&Self::LevelLabel>);
        f(Member<&Self::LevelProgressLabel>);
        f(Member<&Self::LevelProgressPercent>);
        f(Member<&Self::TechLevel>);
        f(Member<&Self::DroneLevel>);
        f(Member<&Self::OpenTankProgressionCommand>);
        f(Member<&Self::ShowRoleInfo>);
        f(Member<&Self::ClassDescription>);
        f(Member<&Self::ShowRoleInfoCommand>);
        f(Member<&Self::OpenStoryCommand>);
        f(Member<&Self::Skills>);
        f(Member<&Self::AbilityPoints>);
        f(Member<&Self::OpenUpgradeCustomizationScreen>);
        f(Member<&Self::UpgradeCategories>);
        f(Member<&Self::DroneIcon>);
        f(Member<&Self::OpenDroneConfigScreen>);
        f(Member<&Self::NotificationsUnlockDrone>);
        f(Member<&Self::ChangeSkinCommand>);
    }

private:
    void OnActivate() override;
    void OnDeactivate() override;
    void LeaveAfterFreeWeek();

    Command OpenUpgrades(ItemType category) const {
        return OpenScreen(UI::ScreenId::UpgradeCustomizationScreen, TankId(), category);
    }
    // For Tank004 and ModuleSlot the path is Tanks/Tank004/Upgrades/ModuleSlot. Whatever posts a
    // badge has to spell the path the same way for it to be counted here.
    int32_t CountBadges(const std::string& upgrade) const {
        return Context().NotificationManager.GetNotifications("Tanks/" + TankId() + "/Upgrades/" + upgrade);
    }

    std::shared_ptr<IPopUpViewModel> popUpToRestore_;
};

static_assert(ScreenEntry<TankInventoryDetailsViewModel, std::string>);
static_assert(Engine::Registered<UpgradeCategoryViewModel>);

/// The other screens about the tank lead back to this one, and this one to the garage, which shows the tank's price.
void TankInventoryDetailsViewModel::LeaveAfterFreeWeek() {
    // Roster changes and activation both lead here. The test for being active keeps a late call
    // from showing the notice and stepping back from some other screen.
    if (!IsActive() || !SelectedTank()->Locked()) return;
    // The notice comes before the step back, while the tank is still selected and can give its
    // name.
    Context().PopUpManager->ShowNotice(std::make_shared<RegularMessagePopUpViewModel>(
        NLS::Localize("ui.garage.over"), Engine::Format(NLS::Localize("ui.garage.over.text"), SelectedTank()->Name()),
        Strings::GenericPopUpPositiveButtonOK()));
    Screens().Back();
}

void TankInventoryDetailsViewModel::OnActivate() {
    // Covers a week that ends while the screen is open; the call at the end of this method covers
    // one that ended while another screen was in front.
    WhileActive(Data().FreeTankRoster, [this] { LeaveAfterFreeWeek(); });
    RefreshOn(Data().UserTanks, Data().UserAcquisitionClientData, Context().NotificationManager.NotificationsChanged);
    // Selects the tank's own design again, whatever was selected before the screen was left.
    SelectSkin(DesignOf(TankId()));
    // The exchange empties the member before the pop-up is shown, so the same one is not restored
    // twice.
    if (popUpToRestore_) ShowPopUp(std::exchange(popUpToRestore_, nullptr));
    LeaveAfterFreeWeek();
}

/// Its own pop-up comes back with it, as from the shop.
void TankInventoryDetailsViewModel::OnDeactivate() {
    popUpToRestore_ = CloseOwnPopUp({PopUpId::SkillUpgrade, PopUpId::Story, PopUpId::TankProgression});
}

std::string TankInventoryDetailsViewModel::LevelProgressLabel() const {
    const auto& tank = Engine::Require(Data().FindUserTankData(TankId()));
    // At the highest level there is no next one to count towards, so a text takes the place of the
    // figures. LevelProgressPercent splits on the same flag, which keeps text and bar in step.
    if (!tank.CanLevelUp) return NLS::Localize("ui.garage.highest");
    return Strings::TankInventoryProgressLabel(tank.ExperiencePointsSinceLevelUp, tank.ExperiencePointsForLevelUp);
}

float TankInventoryDetailsViewModel::LevelProgressPercent() const {
    const auto& tank = Engine::Require(Data().FindUserTankData(TankId()));
    // With 250 of 1000 points the bar stands at 0.25.
    return tank.CanLevelUp ? ShareOf(tank.ExperiencePointsSinceLevelUp, tank.ExperiencePointsForLevelUp) : 1;
}

Command TankInventoryDetailsViewModel::ShowRoleInfoCommand() {
    return MakeCommand([this] {
        // ShowRoleInfo is a plain field, so the view has to be told when it changes.
        ShowRoleInfo = !ShowRoleInfo;
        NotifyViewModelChanged();
    });
}

std::vector<std::shared_ptr<TankSkillViewModel>> TankInventoryDetailsViewModel::Skills() {
    auto skills = SelectedTankSkills();
    for (const auto& skill : skills) {
        // Number counts from 1, AbilityIndex from 0: the first skill has the badge Ability1 and
        // opens the pop-up for index 0.
        skill->Notifications = CountBadges("Ability" + std::to_string(skill->Number));
        skill->Select = OpenPopUp(PopUpId::SkillUpgrade, TankId(), AbilityIndex(skill->Number - 1));
    }
    return skills;
}

std::vector<std::shared_ptr<UpgradeCategoryViewModel>> TankInventoryDetailsViewModel::UpgradeCategories() const {
    std::vector<std::shared_ptr<UpgradeCategoryViewModel>> categories;
    // An entry holds nothing but its command, so its place tells which type it opens: 0 is the
    // turret, 5 the attachment. Reordering this list changes what each place opens.
    for (const ItemType type : {ItemType::Turret, ItemType::Hull, ItemType::Ammo, ItemType::Electronics,
                                ItemType::Engine, ItemType::Attachment})
        categories.push_back(std::make_shared<UpgradeCategoryViewModel>(OpenUpgrades(type)));
    return categories;
}

}  // namespace Vornholt::UI
