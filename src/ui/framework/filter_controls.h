#pragma once

#include <vector>

#include "engine/core/enum.h"
#include "engine/math/color.h"
#include "net/common/shop.h"
#include "ui/framework/view.h"

namespace Vornholt::UI {

ENUM(FriendsFilterType, int32_t, All, Online, Busy, Requests, Blacklist);

/// One of a row of buttons that narrow a list; UserInterface/Filters/ has the rows. It stands for one member of an
/// enum, and writes that into the property when it is clicked. While the property has that value the button is marked
/// and cannot be pressed.
class FilterButtonControl final : public ViewControl {
public:
    Bound<int32_t> Filter;
    int32_t Value = 0;
    Ref<SceneObject> Mark;  // optional

    static void Fields(auto&& f) {
        f(Extends<FilterButtonControl, ViewControl>);
        f(Member<&FilterButtonControl::Filter>);
        f(Member<&FilterButtonControl::Value>);
        f(Member<&FilterButtonControl::Mark>);
    }

private:
    void CreateBindings() override;
    void ShowChoice(int32_t chosen);
};

/// What a filter panel of the shop filters.
struct IFilterable {
    virtual ~IFilterable() = default;

    Engine::Event<> FilterChanged;
    virtual void NotifyFilterChanged() { FilterChanged.Raise(); }

    virtual Common::FilterAttribute FilterAttribute() const = 0;
    virtual void SetFilterAttribute(Common::FilterAttribute attribute) = 0;
};

/// The base of filter panels that work on their data context by code.
class FilterControl : public ViewControl {
public:
    /// Null while the context is none.
    IFilterable* FilterableInstance() const { return DataContext().As<IFilterable>(); }

    static void Fields(auto&& f) { f(Extends<FilterControl, ViewControl>); }
};

}  // namespace Vornholt::UI
