#include "client/context/client_context.h"
#include "client/context/levels.h"
#include "game/core/loading/cached_resource_loader.h"
#include "net/common/util.h"
#include "nls/nls_adapter.h"
#include "ui/lobby/generic_selection.h"
#include "ui/lobby/matchmaking/tank_info_screen.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"
#include "ui/lobby/workshop/recommendations.h"
#include "ui/lobby/workshop/tank_parts.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

using Common::ItemType;
using FromLobby::PaidChangeResult;

namespace {

auto& AnswerTo(const ToLobby::UpgradeComponent&) { return Data().UpgradeComponentResponse; }
auto& AnswerTo(const ToLobby::RemoveComponent&) { return Data().RemoveComponentResponse; }

/// By name, those that the tank's level allows.
std::vector<SelectionEntry> ComponentEntries(const std::string& tankId, const std::string& itemId) {
    std::vector<SelectionEntry> entries;
    const TankItem item = ItemOf(tankId, itemId);
    for (const auto* component : Context().ResourceManager().Components()) {
        if (!component || component->Level < 1 || !IsTierOpen(tankId, component->Level)) continue;
        std::string changes;
        for (const auto& figure : CompareFigures(item, ItemWith(itemId, component->Id)))
            changes += Engine::Format("{0}: {1} › {2}\n", figure->Name, figure->CurrentValue, figure->NextValue);
        entries.push_back({component->Id, component->Icon, NLS::Localize(component->Name), changes,
                           StockOf(component->Id), Common::FilterAttribute(component->Level)});
    }
    std::ranges::stable_sort(entries,
                             [](const auto& a, const auto& b) { return Engine::CompareLocal(a.Name, b.Name) < 0; });
    return entries;
}

}  // namespace

/// An item as it is in the tank.
struct UpgradeConfig final : GenericViewModel {
    explicit UpgradeConfig(TankItem item) : Specification(std::move(item)) {}

    TankItem Specification;
    bool IsSelected = false, IsRecommended = false;
    Command ClickCommand;

    std::string Name() const { return NLS::Localize(Specification->BaseName); }
    Ref<Sprite> Icon() const { return Specification->Icon(); }
    /// What its last level brings.
    std::string Description() const;
    /// For all its levels.
    std::string Price() const {
        return Engine::FormatLocal(NLS::Localize("ui.workshop.price"), Specification->Price());
    }
    /// Tutorials look for it.
    std::string RenameWorldObjectTo() const;

    const ComponentSpecification& Component() const { return Engine::Require(ComponentOf(Specification)); }
    std::string ComponentName() const { return NLS::Localize(Component().Name); }
    Ref<Sprite> ComponentIcon() const { return Component().Icon; }
    const ComponentSpecification* NextTier() const { return UpgradeExtensions::GetNextTier(&Component()); }
    /// What it gives now, and with a component of the next tier.
    std::vector<std::shared_ptr<TankSkillInfoAttribute>> ComponentFigures() const {
        const auto* next = NextTier();
        return CompareFigures(Specification, next ? ItemWith(Specification->Id, next->Id) : Specification);
    }

    static void Fields(auto&& f) {
        using Self = UpgradeConfig;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::IsSelected>);
        f(Member<&Self::IsRecommended>);
        f(Member<&Self::ClickCommand>);
        f(Member<&Self::Name>);
        f(Member<&Self::Icon>);
        f(Member<&Self::Description>);
        f(Member<&Self::Price>);
        f(Member<&Self::RenameWorldObjectTo>);
        f(Member<&Self::ComponentName>);
        f(Member<&Self::ComponentIcon>);
        f(Member<&Self::ComponentFigures>);
    }
};

/// The items that a tank can buy in a match, and the components that the player builds into them.
class UpgradeCustomizationViewModel final : public Screen<ScreenId::UpgradeCustomizationScreen> {
public:
    using ItemList = std::vector<std::shared_ptr<UpgradeConfig>>;

    UpgradeCustomizationViewModel(std::string tankId, ItemType category);

    std::string Title() const override {
        return Engine::ToUpperLocal(UserInterfaceHelper::ItemTypeToLocalizedString(category_));
    }
    bool ShowChatButton() const override { return false; }
    std::string SkinId() const { return DesignOf(tankId_); }

    ItemType Category() const { return category_; }
    void SetCategory(ItemType category);
    ItemList Upgrades();
    /// Null while none is.
    std::shared_ptr<UpgradeConfig> SelectedUpgrade() const;

    // The component of the selected item

    bool UpgradesUnlocked() const {
        return Data().GetPlayerProfileLevel() >= ItemCustomizationProfileLevelRequirement();
    }
    std::string UpgradesUnlockHint() const {
        return Strings::TooltipAvailableAtProfileLevel(ItemCustomizationProfileLevelRequirement() + 1);
    }
    bool ComponentIsMaxLevel() const { return SelectedUpgrade() && !NextTier(); }
    /// Empty when the tank's level allows the next tier.
    std::string ComponentUpgradeRequirementText() const;
    /// Builds any component from the stock into an item that has its default one.
    Command ComponentAddCommand();
    Command ComponentUpgradeCommand();
    Command ComponentRemoveCommand();

    // Recommended items

    ItemList RecommendedUpgrades();
    /// While it is on, a tap on a slot puts the selected item there.
    bool ShowRecommendedSlotSelector = false;
    Command SetAsRecommendedCommand() { return SwitchSlotSelectorCommand(true); }
    Command CancelSetAsRecommendedCommand() { return SwitchSlotSelectorCommand(false); }
    Command ResetRecommendationCommand() const;

    static void Fields(auto&& f) {
        using Self = UpgradeCustomizationViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::SkinId>);
        f(Member<&Self::Category>, &Self::SetCategory);
        f(Member<&Self::Upgrades>);
        f(Member<&Self::SelectedUpgrade>);
        f(Member<&Self::UpgradesUnlocked>);
        f(Member<&Self::UpgradesUnlockHint>);
        f(Member<&Self::ComponentIsMaxLevel>);
        f(Member<&Self::ComponentUpgradeRequirementText>);
        f(Member<&Self::ComponentAddCommand>);
        f(Member<&Self::ComponentUpgradeCommand>);
        f(Member<&Self::ComponentRemoveCommand>);
        f(Member<&Self::RecommendedUpgrades>);
        f(Member<&Self::ShowRecommendedSlotSelector>);
        f(Member<&Self::SetAsRecommendedCommand>);
        f(Member<&Self::CancelSetAsRecommendedCommand>);
        f(Member<&Self::ResetRecommendationCommand>);
    }

private:
    void OnActivate() override;
    void OnDeactivate() override;

    void Select(const std::string& itemId);
    const ComponentSpecification* NextTier() const {
        const auto selected = SelectedUpgrade();
        return selected ? selected->NextTier() : nullptr;
    }

    void OpenStock();
    void Upgrade();
    void Remove();
    template <class Request>
    Request ForSelectedUpgrade() const;
    template <class Request>
    void Ask(const Request& request, UI::PopUpId popUp, const ComponentChange& change);
    void ShowQuestion(UI::PopUpId popUp, const ComponentChange& change);

    Command SwitchSlotSelectorCommand(bool on);
    void OnSlotTapped(size_t slot, const Game::Core::ItemConfigurationSpecification& recommended);

    const std::string tankId_;
    ItemType category_;
    std::string itemId_;

    /// One at a time: what comes next depends on its answer.
    PendingRequest request_{*this};
    std::shared_ptr<IPopUpViewModel> question_;
    /// The player has left to buy what an upgrade needs.
    bool asksAgain_ = false;
};

static_assert(ScreenEntry<UpgradeCustomizationViewModel, std::string, ItemType>);
static_assert(Engine::Registered<UpgradeConfig>);

std::string UpgradeConfig::Description() const {
    const auto& levels = Specification->Levels;
    if (levels.empty() || !levels.back().ItemSpecification) return {};
    std::string lines = levels.back().ItemSpecification->DescriptionString();
    while (lines.ends_with('\n')) lines.pop_back();
    return lines;
}

std::string UpgradeConfig::RenameWorldObjectTo() const {
    return Common::Extensions::RemoveWhitespace(Name()) + "WorldObject";
}

UpgradeCustomizationViewModel::UpgradeCustomizationViewModel(std::string tankId, ItemType category)
    : tankId_(std::move(tankId)), category_(category == ItemType::None ? ItemType::Turret : category) {
    if (tankId_.empty()) throw std::invalid_argument("Tried to open UpgradeCustomizeScreen with invalid view model");
}

void UpgradeCustomizationViewModel::OnActivate() {
    RefreshOn(Data().UserConfigs, Data().UserAcquisitionClientData, Data().UserTanks, Data().UserRecommendations);
    if (!Data().UserRecommendations) request_.Send(ToLobby::RequestUserRecommendations(), Data().UserRecommendations);
    if (std::exchange(asksAgain_, false)) Upgrade();
    WhileActive(Data().FreeTankRoster, [this] { LeaveLockedTank(*this, tankId_); });
    LeaveLockedTank(*this, tankId_);
}

void UpgradeCustomizationViewModel::OnDeactivate() {
    if (!question_ || !question_->IsActive()) return;
    asksAgain_ = question_->PopUpId() != PopUpId::RemoveComponent;
    question_->Close();
}

// ---- Items ----

void UpgradeCustomizationViewModel::SetCategory(ItemType category) {
    category_ = category;
    Select("");
}

void UpgradeCustomizationViewModel::Select(const std::string& itemId) {
    itemId_ = itemId;
    NotifyViewModelChanged();
}

UpgradeCustomizationViewModel::ItemList UpgradeCustomizationViewModel::Upgrades() {
    ItemList items;
    for (const auto* record : Context().ResourceManager().DefaultItemConfigurations()) {
        if (!record || record->DevConfiguration || record->Type != category_) continue;
        UpgradeConfig& item = *items.emplace_back(std::make_shared<UpgradeConfig>(ItemOf(tankId_, record->Id)));
        item.IsSelected = record->Id == itemId_;
        item.IsRecommended = IsRecommended(tankId_, record->Id);
        item.ClickCommand = MakeCommand([this, id = record->Id] { Select(id); });
    }
    return items;
}

std::shared_ptr<UpgradeConfig> UpgradeCustomizationViewModel::SelectedUpgrade() const {
    const TankItem item = itemId_.empty() ? nullptr : ItemOf(tankId_, itemId_);
    return item ? std::make_shared<UpgradeConfig>(item) : nullptr;
}

// ---- Components ----

std::string UpgradeCustomizationViewModel::ComponentUpgradeRequirementText() const {
    const auto* next = NextTier();
    return next && !IsTierOpen(tankId_, next->Level) ? Strings::ComponentUpgradeRequirementFormat(next->Level) : "";
}

Command UpgradeCustomizationViewModel::ComponentAddCommand() {
    return MakeCommand([this] { OpenStock(); },
                       [this] {
                           return !itemId_.empty() && !HasBuiltIn(tankId_, itemId_) && IsTierOpen(tankId_, 1) &&
                                  ScreenTable::Has(UI::ScreenId::GenericSelectionScreen);
                       });
}

Command UpgradeCustomizationViewModel::ComponentUpgradeCommand() {
    return MakeCommand([this] { Upgrade(); },
                       [this] {
                           const auto* next = NextTier();
                           return next && IsTierOpen(tankId_, next->Level);
                       });
}

Command UpgradeCustomizationViewModel::ComponentRemoveCommand() {
    return MakeCommand([this] { Remove(); }, [this] { return HasBuiltIn(tankId_, itemId_); });
}

template <class Request>
Request UpgradeCustomizationViewModel::ForSelectedUpgrade() const {
    Request request;
    request.TankId = tankId_;
    request.UpgradeId = itemId_;
    return request;
}

void UpgradeCustomizationViewModel::ShowQuestion(UI::PopUpId popUp, const ComponentChange& change) {
    question_ = PopUpTable::Make(popUp, change);
    ShowPopUp(question_);
}

/// By a recipe, or with a component from the stock.
void UpgradeCustomizationViewModel::Upgrade() {
    const auto* next = NextTier();
    if (!next) return;
    ComponentChange change{.Current = ItemOf(tankId_, itemId_), .Next = ItemWith(itemId_, next->Id)};
    if (const auto* recipe = UpgradeExtensions::GetRecipe(next)) {
        change.Ingredients = recipe->Input;
        if (!change.Ingredients.empty()) change.Ingredients.erase(change.Ingredients.begin());  // what is built in
        auto request = ForSelectedUpgrade<ToLobby::UpgradeComponent>();
        request.RecipeId = recipe->Id;
        return Ask(request, PopUpId::UpgradeComponent, change);
    }
    auto request = ForSelectedUpgrade<ToLobby::InstallComponents>();
    request.ComponentId = next->Id;
    request.IsConfirmed = true;
    change.Ingredients = {{next->Id, 1}};
    change.Confirm = MakeCommand([request] { Lobby().Send(request); });
    ShowQuestion(PopUpId::InitialUpgradeComponent, change);
}

void UpgradeCustomizationViewModel::Remove() {
    const auto* component = ComponentOf(ItemOf(tankId_, itemId_));
    const auto* recipe = UpgradeExtensions::GetRecipe(component);
    ComponentChange change{.Current = ItemOf(tankId_, itemId_), .Next = ItemWith(itemId_, "")};
    if (recipe) {
        change.Refund = recipe->RefundRemove;
    } else if (component) {
        change.Refund = {{component->Id, 1}};
    }
    Ask(ForSelectedUpgrade<ToLobby::RemoveComponent>(), PopUpId::RemoveComponent, change);
}

/// The lobby answers with the price. Once the player has agreed to it, the same request goes out as confirmed.
template <class Request>
void UpgradeCustomizationViewModel::Ask(const Request& request, UI::PopUpId popUp, const ComponentChange& change) {
    const auto isMine = [request](const auto& answer) { return IsAbout(request, answer); };
    const auto then = [=, this](const auto& answer) {
        PaidChangeResult result = answer->Result;
        // The pop-up leads to the shop.
        if (popUp == PopUpId::UpgradeComponent && result == PaidChangeResult::InsufficientBattlePoints)
            result = PaidChangeResult::ConfirmationRequired;
        AnswerPaidChange(
            result, [this] { NotifyViewModelChanged(); },
            [&] {
                ComponentChange question = change;
                question.BattlePointCost = answer->BattlePointCost;
                question.Confirm = MakeCommand([=, this, price = answer->BattlePointCost] {
                    const Command comeBack = MakeCommand([this] { asksAgain_ = true; });
                    const auto leaving = [comeBack] { comeBack->Execute(); };
                    if (!CheckBalance(price, Common::ShopCurrency::BattlePoints, leaving)) return;
                    Request confirmed = request;
                    confirmed.IsConfirmed = true;
                    Ask(confirmed, popUp, change);
                });
                ShowQuestion(popUp, question);
            });
    };
    request_.Send(request, AnswerTo(request), then, isMine);
}

void UpgradeCustomizationViewModel::OpenStock() {
    const GenericSelection selection{
        .SelectionCategory = GenericSelectionCategory::Components,
        .CategoryTitle = Strings::GenericSelectionTitleComponent.ResourceId(),
        .MakeEntries = [tankId = tankId_, itemId = itemId_] { return ComponentEntries(tankId, itemId); },
        .FilterAttribute = Common::FilterAttribute::Tier01,
        .TankId = tankId_,
        .UpgradeId = itemId_};
    OpenScreen(UI::ScreenId::GenericSelectionScreen, selection)->Execute();
}

// ---- Recommended items ----

UpgradeCustomizationViewModel::ItemList UpgradeCustomizationViewModel::RecommendedUpgrades() {
    ItemList items;
    const RecommendedIds ids = RecommendedIdsOf(tankId_);
    for (size_t slot = 0; slot < ids.size(); ++slot) {
        const TankItem item = ItemOf(tankId_, ids[slot]);
        if (!item) continue;
        items.push_back(std::make_shared<UpgradeConfig>(item));
        items.back()->IsSelected = item->Id == itemId_;
        items.back()->ClickCommand = MakeCommand([this, slot, item] { OnSlotTapped(slot, *item); });
    }
    return items;
}

void UpgradeCustomizationViewModel::OnSlotTapped(size_t slot,
                                                 const Game::Core::ItemConfigurationSpecification& recommended) {
    if (std::exchange(ShowRecommendedSlotSelector, false)) {
        if (const auto selected = SelectedUpgrade()) Recommend(tankId_, *selected->Specification, slot);
        return NotifyViewModelChanged();
    }
    category_ = recommended.Type;
    Select(recommended.Id);
}

Command UpgradeCustomizationViewModel::SwitchSlotSelectorCommand(bool on) {
    return MakeCommand(
        [this, on] {
            ShowRecommendedSlotSelector = on;
            NotifyViewModelChanged();
        },
        [this, on] { return ShowRecommendedSlotSelector != on; });
}

Command UpgradeCustomizationViewModel::ResetRecommendationCommand() const {
    return MakeCommand([tankId = tankId_] {
        ToLobby::ResetUserRecommendation request;
        request.TankId = tankId;
        Lobby().Send(request);
    });
}

}  // namespace Vornholt::UI
