/*
 * Shows either all objects or a filtered copy of them in reusable rows, and keeps one selection.
 * The selection is stored as an object, not as an index, so it can be found again after the filter
 * changes. `SetItemSelected` marks the rows, stores the object and raises the event.
 */
#include "ui/widgets/list_view.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/ui/scroll_view.h"
#include "ui/framework/abstract_list_item.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<ListView>);

AbstractListItem* ItemOf(const Ref<SceneObject>& row) { return row ? row->GetComponent<AbstractListItem>() : nullptr; }

}  // namespace

void ListView::OnWake() {
    if (!ScrollRect) ScrollRect = Object()->GetComponentInChildren<Engine::ScrollView>();
}

void ListView::SetObjects(std::vector<ListObject> objects) {
    all_ = std::move(objects);
    filtered_.reset();
    UpdateList(true);
}

const ListObject& ListView::GetItemAt(int index) { return Engine::At(Objects(), index); }

void ListView::UpdateList(bool resetScroll) {
    const std::vector<ListObject>& objects = Objects();
    // With 10 rows, a cache size of 4 and 2 objects, 4 rows remain and the last 2 are hidden. A
    // negative cache size counts as 0.
    const size_t kept = std::min(rows_.size(), static_cast<size_t>(std::max(ListElementCacheSize, 0)));
    ResizeRows(std::max(objects.size(), kept));
    for (size_t i = 0; i < rows_.size(); ++i) {
        if (rows_[i]) rows_[i]->SetActive(i < objects.size());
        AbstractListItem* item = ItemOf(rows_[i]);
        if (!item || i >= objects.size()) continue;
        item->PopulateUI(objects[i].Data);
        item->SetSelected(objects[i] == selected_);
    }
    if (ScrollRect && resetScroll) ScrollRect->SetNormalizedPosition({0, 1});
}

void ListView::FilterObjects(const std::function<bool(const ListObject&)>& filter) {
    // Filters from `all_` into a fresh vector, so a new filter replaces the former one instead of
    // narrowing it.
    std::ranges::copy_if(all_, std::back_inserter(filtered_.emplace()), filter);
    UpdateList(true);
    // A selected object that was filtered out gives -1, which becomes 0. If nothing passes, 0 is
    // out of range too and the selection is cleared.
    SetItemSelected(std::max(IndexOf(selected_), 0));
}

void ListView::SetSelectedItem(const ListObject& object) {
    if (object != selected_) SetItemSelected(IndexOf(object));
}

int ListView::IndexOf(const ListObject& object) {
    const auto found = std::ranges::find(Objects(), object);
    return found == Objects().end() ? -1 : static_cast<int>(found - Objects().begin());
}

void ListView::SetItemSelected(int index) {
    // The cast turns a negative index into a huge number, so one test covers both ends.
    if (static_cast<size_t>(index) >= ShownCount()) index = -1;
    for (size_t i = 0; i < rows_.size(); ++i) {
        if (AbstractListItem* item = ItemOf(rows_[i])) item->SetSelected(static_cast<int>(i) == index);
    }
    selected_ = index < 0 ? ListObject() : GetItemAt(index);
    OnItemSelected.Raise(index);
}

}  // namespace Vornholt::UI
