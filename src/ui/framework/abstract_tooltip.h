#pragma once

#include <any>

#include "engine/core/component.h"

namespace Vornholt::UI {

/// The panel that a tooltip anchor opens.
class AbstractTooltip : public Engine::Component {
public:
    virtual void PopulateUI(const std::any& data) = 0;
};

}  // namespace Vornholt::UI
