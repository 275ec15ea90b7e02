/*
 * Raises a widget's event: the calls set in the layout get the arguments as one text, then the
 * listeners in code get them with their types.
 */
#include "engine/ui/widget_event.h"

#include "engine/animation/animation_operation.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"

namespace Engine {

void LayoutCalls::Run(const std::string& value) const {
    const std::vector<Call> calls = Calls;  // one may destroy the widget
    for (const Call& call : calls) {
        if (!call.Target) continue;
        AnimationOperation::Run(*call.Target, call.Operation, call.Text.empty() ? value : call.Text);
    }
}

template <class... Args>
void WidgetEvent<Args...>::Raise(Args... args) const {
    if (!Calls.empty()) Run(Join(" ", std::vector<std::string>{ToText(args)...}));
    Guarded([&] { Event<Args...>::Raise(args...); });
}

// Raise is defined only in this file, so each list of arguments needs a line here and its extern
// twin in the header.
template class WidgetEvent<>;
template class WidgetEvent<bool>;
template class WidgetEvent<int>;
template class WidgetEvent<float>;
template class WidgetEvent<float, float>;
template class WidgetEvent<const std::string&>;

}  // namespace Engine
