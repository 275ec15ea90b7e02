#pragma once

#include "engine/core/component.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// Shows the legal texts of "LegalDocuments/" in a message box. Outside the lobby it switches its object off.
class SettingsBottomBar final : public Component {
public:
    void OpenTermsOfService();
    void OpenPrivacyPolicy();
    void OpenGameRules();

    void OnStart() override;

    static void Fields(auto&&) {}
};

}  // namespace Vornholt::UI
