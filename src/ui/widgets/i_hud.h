#pragma once

#include <optional>

#include "game/core/engine_names.h"

namespace Vornholt::UI {

/// What widgets need of the HUD of a match, which lies in a layer above them.
struct IHud {
    virtual ~IHud() = default;

    /// Null outside a match.
    static IHud* Find();
    /// Fails outside a match.
    static IHud& Current();

    virtual void OpenPopUp(SceneObject& popUp, bool hideHud = true) = 0;
    /// Wherever it stands on the stack.
    virtual void ClosePopUp(const SceneObject& popUp) = 0;
    virtual SceneObject* TooltipParent() const = 0;
    /// None while the player has no tank.
    virtual std::optional<float> PlayerHullPoints() const = 0;
};

}  // namespace Vornholt::UI
