#pragma once

#include <string>
#include <string_view>

#include "engine/core/component.h"
#include "engine/core/fields.h"

namespace Engine {
class Text;
}

namespace Vornholt::NLS {

/// Makes the `Text` on its object show a resource id in the player's language: `<NLSText Id="ui.shop.buy"/>`.
class NLSText final : public Engine::Component {
public:
    const std::string& ResourceId() const { return resourceId_; }
    /// Shows it at once. With an empty id the widget keeps what it shows.
    void SetResourceId(std::string_view resourceId);
    /// Shows these words instead, whatever the language, until an id is set again.
    void OverrideText(const std::string& text);
    void UpdateDisplay();

    /// The widget; throws when the object has none.
    Engine::Text& Text() const;

    void OnWake() override;
    void OnDestroy() override;

    static void Fields(auto&& f) { f("Id", &NLSText::resourceId_); }

private:
    std::string resourceId_;
};

}  // namespace Vornholt::NLS
