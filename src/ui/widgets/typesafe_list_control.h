#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "ui/widgets/row_list.h"

namespace Vornholt::UI {

/// A row of a `TypesafeListControl`.
template <class Item>
class TypesafeListItem : public Component {
public:
    const std::shared_ptr<Item>& ItemData() const { return itemData_; }
    virtual void SetItemData(std::shared_ptr<Item> item) { itemData_ = std::move(item); }
    bool Selected() const { return selected_; }
    virtual void SetSelected(bool selected) { selected_ = selected; }

private:
    std::shared_ptr<Item> itemData_;
    bool selected_ = false;
};

/// A list of items of one type with a filter and one selection. Its template carries a `TypesafeListItem<Item>`; rows
/// are refilled in place. A list for layouts derives from it and names `RowList` as the base of its fields.
template <class Item>
class TypesafeListControl : public RowList {
public:
    using ItemPointer = std::shared_ptr<Item>;
    using Row = TypesafeListItem<Item>;

    /// Before the row shows it; also when the same item is selected again, never for a cleared selection.
    Engine::Event<const ItemPointer&> ItemSelected;

    /// The items that pass the filter.
    const std::vector<ItemPointer>& ListItems() const { return shown_; }
    const ItemPointer& GetItemAt(int index) const { return Engine::At(shown_, index); }

    /// The selection stays, even when it is not among the items.
    void SetListItems(std::vector<ItemPointer> items) {
        shown_ = all_ = std::move(items);
        Rebuild();
    }

    void ClearItems() {
        SetItemSelected(-1);
        SetListItems({});
    }

    /// Selects the first item when the selected one does not pass.
    void FilterItems(const std::function<bool(const Item&)>& filter) {
        shown_.clear();
        std::ranges::copy_if(all_, std::back_inserter(shown_), [&](const ItemPointer& item) { return filter(*item); });
        Rebuild();
        ScrollToTop();
        SetItemSelected(std::max(IndexOf(selected_), 0));
    }

    const ItemPointer& SelectedItem() const { return selected_; }
    void SetSelectedItem(const ItemPointer& item) {
        if (item != selected_) SetItemSelected(IndexOf(item));
    }
    /// Null when no row shows the selected item.
    Row* SelectedItemElement() const {
        const int index = IndexOf(selected_);
        return index < 0 ? nullptr : &RowAt(static_cast<size_t>(index));
    }

private:
    size_t ShownCount() const override { return shown_.size(); }
    Row& RowAt(size_t index) const { return Engine::Require(rows_[index]->template GetComponent<Row>()); }

    int IndexOf(const ItemPointer& item) const {
        const auto found = std::ranges::find(shown_, item);
        return found == shown_.end() ? -1 : static_cast<int>(found - shown_.begin());
    }

    void Rebuild() {
        ResizeRows(shown_.size());
        for (size_t i = 0; i < shown_.size(); ++i) RowAt(i).SetItemData(shown_[i]);
        ShowSelection();
    }

    void ShowSelection() {
        for (size_t i = 0; i < shown_.size(); ++i) RowAt(i).SetSelected(shown_[i] == selected_);
    }

    void SetItemSelected(int index) override {
        selected_ = static_cast<size_t>(index) < shown_.size() ? shown_[static_cast<size_t>(index)] : nullptr;
        // A copy, since a listener may change the list and the selection.
        if (const ItemPointer item = selected_) ItemSelected.Raise(item);
        ShowSelection();
    }

    std::vector<ItemPointer> all_, shown_;
    ItemPointer selected_;
};

}  // namespace Vornholt::UI
