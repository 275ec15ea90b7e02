#pragma once

#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/core/scene_object.h"

namespace Engine {

/// What a layout lets an event do.
struct LayoutCalls {
    /// An operation of the components on an object, named as for animation events. Without a text it gets the new
    /// value.
    struct Call {
        Ref<SceneObject> Target;
        std::string Operation;
        std::string Text;

        static void Fields(auto&& f) {
            f(Member<&Call::Target>);
            f(Member<&Call::Operation>);
            f(Member<&Call::Text>);
        }
    };
    std::vector<Call> Calls;

    void Run(const std::string& value) const;

    static void Fields(auto&& f) { f(Member<&LayoutCalls::Calls>); }
};

/// The event of a widget: first the calls of the layout, then the listeners added by code, which `Clear` removes alone.
/// What fails is logged and does not reach the widget.
template <class... Args>
class WidgetEvent final : public Event<Args...>, public LayoutCalls {
public:
    void Raise(Args... args) const;

    static void Fields(auto&& f) { f(Extends<WidgetEvent, LayoutCalls>); }
};

extern template class WidgetEvent<>;
extern template class WidgetEvent<bool>;
extern template class WidgetEvent<int>;
extern template class WidgetEvent<float>;
extern template class WidgetEvent<float, float>;
extern template class WidgetEvent<const std::string&>;

}  // namespace Engine
