#pragma once

#include "engine/core/component.h"

namespace Vornholt::UI {

/// A screen that code fills by hand, without a view model.
class AbstractScreen : public Engine::Component {
public:
    virtual bool DisableBackButton() const { return false; }
    virtual bool HideCurrencyBox() const { return false; }
    virtual bool HideNavigationButtons() const { return false; }

    virtual void BeforeOpen() {}
    virtual void Opened() {}
    virtual void Closed() {}
    virtual void Unhidden() {}
    virtual void Hidden() {}
};

}  // namespace Vornholt::UI
