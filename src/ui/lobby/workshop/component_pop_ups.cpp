/*
 * Shows a ComponentChange to the player and carries it out on confirmation. The pop-up turns the
 * change's ingredients and refunds into rows, and takes names, icons and figures from the items
 * before and after. Rows keep the amount but read the stock anew on each call, so they follow
 * purchases made while the pop-up is open. Confirming is possible only when the stock covers each
 * ingredient; the change's own command then does the work. The concrete pop-ups differ only in
 * their id.
 */
#include "client/context/client_context.h"
#include "game/core/loading/cached_resource_loader.h"
#include "nls/nls_adapter.h"
#include "ui/lobby/matchmaking/tank_info_screen.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"
#include "ui/lobby/workshop/tank_parts.h"

namespace Vornholt::UI {

/// Components that a change takes from the stock, or gives back to it.
class IngredientViewModel final : public GenericViewModel {
public:
    // The lookup may yield null, so the members below test record_ before using it. An unknown
    // component then has an empty name and a stock of 0 instead of failing.
    explicit IngredientViewModel(const FromLobby::IngredientData& data)
        : record_(Context().ResourceManager().GetComponentSpecification(data.ComponentId.value_or(""))),
          amount_(data.Amount) {}

    std::string NameLabel() const { return record_ ? NLS::Localize(record_->Name) : ""; }
    Ref<Sprite> IngredientIcon() const { return record_ ? record_->Icon : Ref<Sprite>(); }
    bool IngredientsOwned() const { return NumOwned() >= amount_; }
    // Owned comes first, then needed: with 3 in stock and an amount of 5 this gives "3 / 5", and
    // IngredientsOwned is false.
    std::string IngredientLabel() const { return Engine::Format("{0} / {1}", NumOwned(), amount_); }
    std::string RefundLabel() const { return std::to_string(amount_); }
    /// Opens the smallest pack that brings what is missing.
    Command BuyIngredientCommand() const;

    static void Fields(auto&& f) {
        using Self = IngredientViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::NameLabel>);
        f(Member<&Self::IngredientIcon>);
        f(Member<&Self::IngredientsOwned>);
        f(Member<&Self::IngredientLabel>);
        f(Member<&Self::RefundLabel>);
        f(Member<&Self::BuyIngredientCommand>);
    }

private:
    int32_t NumOwned() const { return record_ ? StockOf(record_->Id) : 0; }

    const ComponentSpecification* record_;
    int32_t amount_;
};

using IngredientList = std::vector<std::shared_ptr<IngredientViewModel>>;

Command IngredientViewModel::BuyIngredientCommand() const {
    // Only the shortfall is asked for: with 3 of 5 in stock, the offer has to cover 2. The command
    // is null when nothing is missing, when the component is unknown or when no offer is found.
    const int32_t missing = amount_ - NumOwned();
    if (!record_ || missing <= 0) return nullptr;
    std::optional<ShopItem> pack = OfferOf(Common::ShopCategory::Components, record_->Id, missing);
    return pack ? OpenPurchaseScreenCommand(*pack) : nullptr;
}

/// Asks before the component of an item changes, and shows all that the change does.
class ComponentPopUp : public IPopUpViewModel {
public:
    // Members are initialised in the order of their declaration, so both lists are built from the
    // parameter before change_ takes it over. Declaring change_ above Ingredients would make them
    // read an object that has already been moved from.
    explicit ComponentPopUp(ComponentChange change)
        : Ingredients(ListOf(change.Ingredients)), Refund(ListOf(change.Refund)), change_(std::move(change)) {}

    std::string CurrentName() const { return NameOf(change_.Current); }
    std::string NextName() const { return NameOf(change_.Next); }
    Ref<Sprite> CurrentIcon() const { return IconOf(change_.Current); }
    Ref<Sprite> NextIcon() const { return IconOf(change_.Next); }
    std::vector<std::shared_ptr<TankSkillInfoAttribute>> Figures() const {
        return CompareFigures(change_.Current, change_.Next);
    }
    // Built once from the change. Their amounts stay fixed while the pop-up lives; only the stock
    // they are compared with can vary.
    IngredientList Ingredients, Refund;
    int32_t UpgradePrice() const { return change_.BattlePointCost; }
    /// It acts only while the pop-up is shown, so two taps confirm once.
    Command ConfirmCommand() {
        // The second function decides whether the command may run. An empty ingredient list passes
        // all_of, so a change that costs no components can be confirmed at once. Confirm is
        // executed without a null test, so whoever fills the ComponentChange has to set it.
        return MakeCommand(
            [this] {
                Close();
                change_.Confirm->Execute();
            },
            [this] { return IsActive() && std::ranges::all_of(Ingredients, &IngredientViewModel::IngredientsOwned); });
    }

    static void Fields(auto&& f) {
        using Self = ComponentPopUp;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::CurrentName>);
        f(Member<&Self::NextName>);
        f(Member<&Self::CurrentIcon>);
        f(Member<&Self::NextIcon>);
        f(Member<&Self::Figures>);
        f(Member<&Self::Ingredients>);
        f(Member<&Self::Refund>);
        f(Member<&Self::UpgradePrice>);
        f(Member<&Self::ConfirmCommand>);
    }

private:
    // Stock figures and the confirm condition depend on the acquisition data, so a change there
    // has to refresh the pop-up.
    void OnActivate() override { RefreshOn(Data().UserAcquisitionClientData); }

    static std::string NameOf(const TankItem& item) {
        const auto* component = ComponentOf(item);
        return component ? NLS::Localize(component->Name) : "";
    }
    static Ref<Sprite> IconOf(const TankItem& item) {
        const auto* component = ComponentOf(item);
        return component ? component->Icon : Ref<Sprite>();
    }
    static IngredientList ListOf(const std::vector<FromLobby::IngredientData>& data) {
        IngredientList list;
        for (const auto& ingredient : data) list.push_back(std::make_shared<IngredientViewModel>(ingredient));
        return list;
    }

    const ComponentChange change_;
};

/// To the next tier, by one of the lobby's recipes.
struct UpgradeComponentPopUpViewModel final : PopUp<PopUpId::UpgradeComponent, ComponentPopUp> {
    using PopUp::PopUp;
    static void Fields(auto&& f) { f(Extends<UpgradeComponentPopUpViewModel, ComponentPopUp>); }
};

/// To the next tier where there is no recipe: with a component from the stock.
struct InitialUpgradeComponentPopUpViewModel final : PopUp<PopUpId::InitialUpgradeComponent, ComponentPopUp> {
    using PopUp::PopUp;
    static void Fields(auto&& f) { f(Extends<InitialUpgradeComponentPopUpViewModel, ComponentPopUp>); }
};

// What is removed and what comes back lies wholly in the ComponentChange, so nothing has to be
// added to the shared base here.
struct RemoveComponentPopUpViewModel final : PopUp<PopUpId::RemoveComponent, ComponentPopUp> {
    using PopUp::PopUp;
    static void Fields(auto&& f) { f(Extends<RemoveComponentPopUpViewModel, ComponentPopUp>); }
};

static_assert(PopUpEntry<UpgradeComponentPopUpViewModel, ComponentChange>);
static_assert(PopUpEntry<InitialUpgradeComponentPopUpViewModel, ComponentChange>);
static_assert(PopUpEntry<RemoveComponentPopUpViewModel, ComponentChange>);
static_assert(Engine::Registered<IngredientViewModel>);

}  // namespace Vornholt::UI
