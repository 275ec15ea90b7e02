// The screen on which the player picks one thing of a list and equips it.

#include "ui/lobby/generic_selection.h"

#include <algorithm>
#include <stdexcept>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/skill/skill_specification.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/garage.h"
#include "ui/lobby/matchmaking/tank_picking_view_model.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

// One row of the list. Its entry is fixed at construction, so new stock figures arrive by
// replacing the row; only the command and the selection flag are added to it.
class SelectionEntryViewModel final : public GenericViewModel {
public:
    SelectionEntryViewModel(SelectionEntry entry, Command click)
        : Entry(std::move(entry)), ClickCommand(std::move(click)) {}

    const SelectionEntry Entry;
    Command ClickCommand;
    // The sole record of the selection: ChangeSelection writes it and SelectedEntry searches for
    // it, so there is no second pointer to keep in step.
    bool IsSelected = false;

    const std::string& Name() const { return Entry.Name; }
    Ref<Sprite> Icon() const { return Entry.Icon; }
    std::string InStockLabel() const { return std::to_string(Entry.NumInStock) + "×"; }
    std::string RenameWorldObjectTo() const { return Entry.Id + "WorldObject"; }

    static void Fields(auto&& f) {
        using Self = SelectionEntryViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::ClickCommand>);
        f(Member<&Self::IsSelected>);
        f(Member<&Self::Name>);
        f(Member<&Self::Icon>);
        f(Member<&Self::InStockLabel>);
        f(Member<&Self::RenameWorldObjectTo>);
    }
};

class GenericSelectionScreenControlViewModel final : public Screen<ScreenId::GenericSelectionScreen> {
public:
    explicit GenericSelectionScreenControlViewModel(GenericSelection selection) : selection_(std::move(selection)) {
        // IsForComponents treats whatever is not Components as a supply, so None would otherwise
        // pass for one.
        if (selection_.SelectionCategory == GenericSelectionCategory::None)
            throw std::invalid_argument("Not supported: None");
    }

    bool ShowBackButton() const override { return false; }
    bool CanBeLeft() const override { return true; }
    bool ShowTitle() const override { return false; }
    bool ShowCurrencyPanel() const override { return false; }
    bool ShowChatButton() const override { return false; }
    bool Fullscreen() const override { return true; }

    const std::string& CategoryTitle() const { return selection_.CategoryTitle; }
    bool IsForComponents() const { return selection_.SelectionCategory == GenericSelectionCategory::Components; }
    std::string EmptyListText() const { return IsForComponents() ? "ui.selection.notier" : "ui.selection.nosupply"; }

    Common::FilterAttribute FilterAttribute() const { return selection_.FilterAttribute; }
    // The filter is stored first because ApplyFilter reads it back. The selection is then dropped
    // even if its entry passes the new filter, and that last call also sends the notification for
    // the changed list.
    void SetFilterAttribute(Common::FilterAttribute filter) {
        selection_.FilterAttribute = filter;
        ApplyFilter();
        ChangeSelection({});
    }

    // The selected entry

    /// Null when there is none. At first it may be one that the filter hides.
    std::shared_ptr<SelectionEntryViewModel> SelectedEntry() const {
        const auto selected = std::ranges::find(all_, true, &SelectionEntryViewModel::IsSelected);
        return selected != all_.end() ? *selected : nullptr;
    }
    std::string DescriptionHeadline() const {
        if (const auto selected = SelectedEntry()) return selected->Name();
        return IsForComponents() ? Strings::GenericSelectionNoComponentSelection()
                                 : Strings::GenericSelectionNoSupplySelection();
    }
    std::string DescriptionText() const {
        const auto selected = SelectedEntry();
        return selected ? selected->Entry.DescriptionText : "";
    }
    bool HasEquipmentInStock() const {
        const auto selected = SelectedEntry();
        // True without a selection, so that IsForSale and IsMissing are both false then. Code that
        // needs a real item must test SelectedEntry as well, as EquipCommand does.
        return !selected || selected->Entry.NumInStock > 0;
    }
    // For a selected entry with stock 0 exactly one of these two holds: a component with an offer
    // is for sale, one without is missing, and a supply is missing because Offer gives it none.
    // With stock 1 both are false.
    bool IsForSale() const { return !HasEquipmentInStock() && Offer(); }
    bool IsMissing() const { return !HasEquipmentInStock() && !Offer(); }
    int32_t Price() const {
        const auto offer = Offer();
        // 0 stands for no offer, so IsForSale and not the price tells whether the item can be
        // bought.
        return offer ? offer->Offer.PriceValue : 0;
    }

    Command EquipCommand() {
        // Equip dereferences the selected entry, so the condition below has to demand one.
        return MakeCommand([this] { Equip(); },
                           [this] { return IsActive() && SelectedEntry() && HasEquipmentInStock(); });
    }
    Command BuyAndEquipCommand() {
        const auto offer = Offer();
        if (!offer) return nullptr;
        // The offer is fixed when the command is made, and both lambdas share it, so the purchase
        // that is tested is the one that is executed. Equip reads the selection only when the
        // command runs.
        const auto purchase = std::make_shared<PurchaseOfferCommand>(*offer);
        return MakeCommand(
            [this, purchase] {
                purchase->Execute();
                // Else the player lacks the Battle Points, and was told so.
                if (Lobby().IsPurchasePending()) Equip();
            },
            [this, purchase] { return IsActive() && purchase->CanExecute(); });
    }
    Command OnCloseCommand() const {
        return MakeCommand([] { Screens().Back(); }, [this] { return IsActive(); });
    }

    static void Fields(auto&& f) {
        using Self = GenericSelectionScreenControlViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::CategoryTitle>);
        f(Member<&Self::IsForComponents>);
        f(Member<&Self::EmptyListText>);
        f(Member<&Self::FilterAttribute>, &Self::SetFilterAttribute);
        f(Member<&Self::SelectedEntry>);
        f(Member<&Self::DescriptionHeadline>);
        f(Member<&Self::DescriptionText>);
        f(Member<&Self::HasEquipmentInStock>);
        f(Member<&Self::IsForSale>);
        f(Member<&Self::IsMissing>);
        f(Member<&Self::Price>);
        f(Member<&Self::EquipCommand>);
        f(Member<&Self::BuyAndEquipCommand>);
        f(Member<&Self::OnCloseCommand>);
    }

private:
    void OnActivate() override {
        // New stock needs a new list because the rows hold fixed entries. New shop data does not,
        // since Offer looks the item up at each read.
        WhileActive(Data().UserAcquisitionClientData, [this](auto&&...) { ListEntries(); });
        RefreshOn(Data().ShopData);
        ListEntries();
    }

    void ListEntries() {
        // Holding the old row keeps its id past the clear, for the reselection at the end. If the
        // new list lacks that id, nothing matches and no entry is selected.
        const auto selected = SelectedEntry();
        all_.clear();
        for (SelectionEntry& entry : selection_.MakeEntries()) {
            // The command copies the id before the next line moves the entry away; in the other
            // order it could capture an emptied string.
            const Command click = MakeCommand([this, id = entry.Id] { ChangeSelection(id); });
            all_.push_back(std::make_shared<SelectionEntryViewModel>(std::move(entry), click));
        }
        // The filter goes first because ChangeSelection notifies, and the visible list must be
        // complete by then.
        ApplyFilter();
        ChangeSelection(selected ? selected->Entry.Id : "");
    }

    void ApplyFilter() {
        // The visible rows are the same objects as in all_, so a flag set there shows here too.
        // Callers have to notify.
        Entries.clear();
        for (const auto& entry : all_) {
            const bool isWanted =
                FilterAttribute() == Common::FilterAttribute::None || entry->Entry.FilterAttribute == FilterAttribute();
            if (isWanted) Entries.push_back(entry);
        }
    }

    /// To none with the empty id.
    void ChangeSelection(std::string_view id) {
        // One pass sets the new flag and clears the old one. With rows "a" and "b", choosing "b"
        // gives false and true; an unknown id clears both. Ids have to be unique, or several rows
        // would be marked and SelectedEntry would return the first.
        for (const auto& entry : all_) entry->IsSelected = entry->Entry.Id == id;
        NotifyViewModelChanged();
    }

    /// What sells the selected component; supplies are chosen from the stock alone.
    std::optional<ShopItem> Offer() const {
        const auto selected = SelectedEntry();
        if (!selected || !IsForComponents()) return std::nullopt;
        return OfferOf(Common::ShopCategory::Components, selected->Entry.Id);
    }

    void Equip() {
        // Needs a selected entry. The copy makes the id independent of the rows while the screen
        // is being left.
        const std::string id = SelectedEntry()->Entry.Id;
        IsForComponents() ? InstallComponent(id) : TakeSupply(id);
    }

    /// The lobby handles requests in their order, so one that was just bought is there.
    void InstallComponent(const std::string& id) {
        Screens().Back();
        // Only the component is the player's choice here; the place it goes to was fixed when the
        // screen was opened.
        ToLobby::InstallComponents request;
        request.TankId = selection_.TankId;
        request.UpgradeId = selection_.UpgradeId;
        request.ComponentId = id;
        request.IsConfirmed = true;
        Lobby().Send(request);
    }

    void TakeSupply(const std::string& id) {
        // The lock shares ownership until the method ends, so the view model outlives the change
        // of screen and can be notified after it. The choice is set there and remembered in the
        // preferences; no request goes to the lobby here.
        const auto picking = selection_.TankPicking.lock();
        Engine::Require(picking).SelectedSupply = Context().ResourceManager().GetSupplySpecification(id);
        CachedPrefs::Lobby::MostRecentSelectedSupply.Set(id);
        CachedPrefs::Save();
        Screens().Back();
        picking->NotifyViewModelChanged();
    }

    GenericSelection selection_;
    std::vector<std::shared_ptr<SelectionEntryViewModel>> all_;
};

static_assert(Engine::Registered<SelectionEntryViewModel>);
static_assert(ScreenEntry<GenericSelectionScreenControlViewModel, GenericSelection>);

}  // namespace Vornholt::UI
