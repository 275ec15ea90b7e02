#pragma once

#include "engine/core/component.h"

namespace Vornholt::UI {

/// A pop-up of the match, which the HUD's pop-up stack shows and hides.
class AbstractPopUp : public Engine::Component {
public:
    virtual void Show() = 0;
    virtual void Hide() = 0;
    /// It waits for the player's answer, so the back key does not close it.
    virtual bool NeedsAnswer() const { return false; }
};

}  // namespace Vornholt::UI
