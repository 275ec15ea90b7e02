#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer_event.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Client {

/// A tap on its unit selects that, and attacks an enemy. While a skill button aims, taps and drags go to the button. It
/// stands on a collider of the layer "Interactive" below the model; `UnitMarks` gives every unit one.
class SelectionController final : public Component,
                                  public Engine::PointerClickHandler,
                                  public Engine::BeginDragHandler,
                                  public Engine::DragHandler,
                                  public Engine::EndDragHandler {
public:
    void OnPointerClick(Engine::PointerEvent& event) override;
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
};

}  // namespace Vornholt::Game::Client
