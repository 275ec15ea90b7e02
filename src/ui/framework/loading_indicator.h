#pragma once

#include <deque>
#include <functional>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Vornholt::UI {

/// A spinner that covers slow work of the lobby: it shows itself, runs one waiting callback per frame, and hides when
/// none is left.
class LoadingIndicator final : public Component {
public:
    Ref<SceneObject> WorldObject;  // the spinner; not the object of this component

    /// Fails when no loaded scene has one.
    static LoadingIndicator& Current();

    void ShowLoadingIndicator(std::function<void()> callback);

    void OnFrame() override;

    static void Fields(auto&& f) { f(Member<&LoadingIndicator::WorldObject>); }

private:
    std::deque<std::function<void()>> callbacks_;
};

}  // namespace Vornholt::UI
