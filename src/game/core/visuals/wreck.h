#pragma once

#include "engine/core/component.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Core {

/// In the effect of a death: shows a charred copy of the model that has died, until the effect ends.
class Wreck final : public Component {
public:
    /// The copy stands where the model does. An animation of this object may tilt and sink it.
    void CopyFrom(const SceneObject& model);

    void OnDisable() override;

    static void Fields(auto&&) {}

private:
    Ref<SceneObject> copy_;
};

}  // namespace Vornholt::Game::Core
