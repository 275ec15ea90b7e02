/*
 * Runs the shop screen, which keeps a view model for each department and has one of them active.
 * New data or a change of department leads to ListEntries, which filters, sorts and wraps the
 * items from ItemsOnSale and then tells the layout. The constructor only picks the department and
 * its filter; SwitchTo, first called on activation, marks it as selected and fills it. Filter and
 * page live in the department's view model, so they outlast a visit to another department.
 */
#include <algorithm>

#include "nls/nls_string_resource.h"
#include "ui/framework/list_controls.h"
#include "ui/framework/loading_indicator.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/shop_entry_view_model.h"

namespace Vornholt::UI {

using Common::FilterAttribute;
using Common::ShopCategory;

/// A department of the shop, with the filter and the page at which the player has left it.
class ShopCategoryViewModel final : public GenericViewModel {
public:
    explicit ShopCategoryViewModel(const ShopCategoryData& record) : Record(record) {}

    // Refers to the record in the shared resources without a copy, so those must outlive this
    // object.
    const ShopCategoryData& Record;
    Command IconClickCommand;
    bool Selected = false;
    int32_t PaginationPage = 0;

    Common::ShopCategory ShopCategory() const { return Record.ShopCategory; }
    std::string Name() const { return std::string(Engine::NameOf(ShopCategory())); }
    std::string Title() const { return Record.titleStringResource.Localized(); }
    Ref<Sprite> Icon() const { return Selected ? Record.selectedIcon : Record.icon; }

    Common::FilterAttribute FilterAttribute() const { return filter_; }
    void SetFilterAttribute(Common::FilterAttribute filter) {
        // The exchange gives back the old filter, so setting the same one again neither turns the
        // page back nor lists anew.
        if (std::exchange(filter_, filter) == filter) return;
        // The old page may not exist in the new list.
        PaginationPage = 0;
        ListEntries();
    }

    void ListEntries() {
        std::vector<std::pair<ShopOrder, ShopItem>> items;
        for (ShopItem& item : ItemsOnSale(ShopCategory())) {
            // Owned things drop out here, which is why the screen lists anew when tanks or
            // acquisitions change.
            if (!IsWanted(item) || !item.Kind().IsKnown(item.Id()) || item.Kind().IsOwned(item.Id())) continue;
            // Worked out before the item is moved away, and only once, so that sorting need not
            // look up texts for each comparison.
            ShopOrder order = item.Kind().Order(item);
            items.emplace_back(std::move(order), std::move(item));
        }
        // The text counts only between equal places. Modules, for one, have no order in their row,
        // so all of them compare as equal and only a stable sort leaves them in place.
        std::ranges::stable_sort(items, [](const auto& a, const auto& b) {
            const auto &first = a.first, &second = b.first;
            if (first.Place != second.Place) return first.Place < second.Place;
            return Engine::CompareLocal(first.Text, second.Text) < 0;
        });
        Entries.clear();
        for (auto& [order, item] : items) Entries.push_back(std::make_shared<ShopEntryViewModel>(std::move(item)));
        NotifyViewModelChanged();
    }

    static void Fields(auto&& f) {
        using Self = ShopCategoryViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::IconClickCommand>);
        f(Member<&Self::Selected>);
        f(Member<&Self::PaginationPage>);
        f(Member<&Self::Name>);
        f(Member<&Self::Title>);
        f(Member<&Self::Icon>);
        f(Member<&Self::FilterAttribute>, &Self::SetFilterAttribute);
    }

private:
    // A kind without a filter shows everything even if one is set, as when the screen is opened
    // for drones with a filter.
    bool IsWanted(const ShopItem& item) const {
        return filter_ == Common::FilterAttribute::None || !item.Kind().HasFilter ||
               item.Entry->FilterAttribute == filter_;
    }

    Common::FilterAttribute filter_ = Common::FilterAttribute::None;
};

class VornholtShopViewModel final : public Screen<ScreenId::VornholtShop> {
public:
    using CategoryList = std::vector<std::shared_ptr<ShopCategoryViewModel>>;

    VornholtShopViewModel(ShopCategory category, FilterAttribute filter) {
        for (const ShopCategoryData& record : MetaGameInterfaceResources::Instance()->shopCategories) {
            categories_.push_back(std::make_shared<ShopCategoryViewModel>(record));
            if (record.ShopCategory == category) active_ = categories_.back();
        }
        // A category without a record falls back to the first department. With no records at all,
        // `at` throws.
        if (!active_) active_ = categories_.at(0);
        // `None` is what a department starts with and changes nothing; another filter already
        // lists the entries here.
        active_->SetFilterAttribute(filter);
    }

    std::string Title() const override { return Strings::VornholtShopTitle(); }
    bool ShowChatButton() const override { return false; }

    /// The categories in which the lobby sells something.
    CategoryList Categories() {
        CategoryList shown;
        for (const auto& category : categories_) {
            const auto kind = category->ShopCategory();
            // The active department stays even when its last offer is gone, so that the player
            // still sees where he is.
            if (category != active_ && Records().GetShopOffers(kind).empty()) continue;
            category->IconClickCommand = SelectShopCategoryCommand(kind);
            shown.push_back(category);
        }
        return shown;
    }
    /// As a list of one, which shows it with the layout of its kind.
    CategoryList ActiveCategory() const { return {active_}; }

    static void Fields(auto&& f) {
        using Self = VornholtShopViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::Categories>);
        f(Member<&Self::ActiveCategory>);
    }

private:
    void OnActivate() override {
        // Takes whatever arguments a source passes, so that one function serves all four.
        const auto listAnew = [this](auto&&...) {
            active_->ListEntries();
            NotifyViewModelChanged();
        };
        WhileActive(Data().ShopData, listAnew);
        WhileActive(Data().UserTanks, listAnew);
        WhileActive(Data().UserAcquisitionClientData, listAnew);
        WhileActive(Data().FreeTankRoster, listAnew);
        // Switches to the department that is already active, to mark it, apply its first filter
        // and list it.
        SwitchTo(active_->ShopCategory());
    }

    /// The layout of a department takes a moment to make.
    Command SelectShopCategoryCommand(ShopCategory kind) {
        return MakeCommand(
            [this, kind] {
                // The callback shares ownership of the screen, which keeps it alive until then.
                // The player may have left it in the meantime, hence the test.
                LoadingIndicator::Current().ShowLoadingIndicator([self = Shared(this), kind] {
                    if (self->IsActive()) self->SwitchTo(kind);
                });
            },
            [this, kind] { return kind != active_->ShopCategory(); });
    }

    void SwitchTo(ShopCategory kind) {
        // The kind must have a department, since the result of the search is dereferenced at once.
        // Both callers take it from an existing one.
        const auto left =
            std::exchange(active_, *std::ranges::find(categories_, kind, &ShopCategoryViewModel::ShopCategory));
        // This order matters: on activation both are the same object, which must end up selected.
        left->Selected = false;
        active_->Selected = true;
        const FilterAttribute first = KindOf(active_->ShopCategory()).FirstFilter;
        // The first filter replaces only `None`, so a choice made earlier survives a return to the
        // department. SetFilterAttribute lists the entries itself, so only the other branch has
        // to.
        if (first != FilterAttribute::None && active_->FilterAttribute() == FilterAttribute::None) {
            active_->SetFilterAttribute(first);
        } else {
            active_->ListEntries();
        }
        // ListEntries has told the layout about the new department only; the one left behind must
        // change its icon too.
        left->NotifyViewModelChanged();
        NotifyViewModelChanged();
    }

    CategoryList categories_;
    std::shared_ptr<ShopCategoryViewModel> active_;
};

/// Shows each department with the layout that its record names.
class ShopCategoryControl final : public ListControl {
public:
    static void Fields(auto&& f) { f(Extends<ShopCategoryControl, ListControl>); }

private:
    SceneObject& TemplateOf(const BindingSource& element) const override {
        const auto& category = Engine::Require(element.As<ShopCategoryViewModel>());
        return *category.Record.ShopCategoryEntriesControlObjectTemplate;
    }
};

static_assert(Engine::Registered<ShopCategoryViewModel, ShopCategoryControl>);
static_assert(ScreenEntry<VornholtShopViewModel, ShopCategory, FilterAttribute>);

}  // namespace Vornholt::UI
