#pragma once

#include <any>

#include "engine/core/component.h"

namespace Vornholt::UI {

/// A row that a list view fills by hand.
class AbstractListItem : public Engine::Component {
public:
    virtual void SetSelected(bool selected) = 0;
    virtual void PopulateUI(const std::any& data) = 0;
};

}  // namespace Vornholt::UI
