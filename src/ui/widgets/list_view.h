#pragma once

#include <any>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/ui/widget_event.h"
#include "ui/widgets/row_list.h"

namespace Vornholt::UI {

/// Anything that a `ListView` shows. Its row gets `Data`: a `const T*` or a `std::shared_ptr<const T>`.
struct ListObject {
    ListObject() = default;
    template <class T>
    ListObject(const T* object) : Data(object), Identity(object) {}
    template <class T>
    ListObject(const std::shared_ptr<T>& object) : Data(std::shared_ptr<const T>(object)), Identity(object.get()) {}

    bool operator==(const ListObject& other) const { return Identity == other.Identity; }

    std::any Data;
    const void* Identity = nullptr;  // null for no object
};

/// A list of objects of any type with a filter and one selection. Its template carries an `AbstractListItem`.
class ListView final : public RowList {
public:
    /// How many rows are hidden instead of destroyed when the list shrinks.
    int32_t ListElementCacheSize = 0;
    /// The index, at every selection; -1 for a cleared one.
    Engine::WidgetEvent<int> OnItemSelected;

    /// The objects that pass the filter. After changing them in place, call `UpdateList`.
    std::vector<ListObject>& Objects() { return filtered_ ? *filtered_ : all_; }
    void SetObjects(std::vector<ListObject> objects);
    const ListObject& GetItemAt(int index);
    void UpdateList(bool resetScroll);
    /// Selects the first object when the selected one does not pass.
    void FilterObjects(const std::function<bool(const ListObject&)>& filter);

    const ListObject& SelectedItem() const { return selected_; }
    void SetSelectedItem(const ListObject& object);

    void OnWake() override;

    static void Fields(auto&& f) {
        f(Extends<ListView, RowList>);
        f(Member<&ListView::ListElementCacheSize>);
        f(Member<&ListView::OnItemSelected>);
    }

private:
    void SetItemSelected(int index) override;
    size_t ShownCount() const override { return filtered_ ? filtered_->size() : all_.size(); }
    int IndexOf(const ListObject& object);

    std::vector<ListObject> all_;
    std::optional<std::vector<ListObject>> filtered_;
    ListObject selected_;
};

}  // namespace Vornholt::UI
