/*
 * Shows legal texts from the settings, in the lobby only. An animation reaches the three
 * operations by name, and each passes a document and its heading to Open, which shows them in the
 * shared GenericPopUp.
 */
#include "ui/hud/settings_bottom_bar.h"

#include "engine/animation/animation_operation.h"
#include "engine/assets/resources.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/core/scene/in_lobby.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<SettingsBottomBar>);
// The names are what an animation refers to, so renaming one here breaks the animations that use
// it.
const Engine::AnimationOperation bottomBarOperations[] = {
    {"OpenTermsOfService", &SettingsBottomBar::OpenTermsOfService},
    {"OpenPrivacyPolicy", &SettingsBottomBar::OpenPrivacyPolicy},
    {"OpenGameRules", &SettingsBottomBar::OpenGameRules}};

void Open(std::string_view document, const std::string& heading) {
    const auto* words = Engine::Resources::Load<Engine::TextAsset>(document);
    // If the document cannot be loaded, no pop-up opens and the click has no effect.
    if (!words) return;
    const auto close = [](bool) { GenericPopUp::Current().Close(); };
    GenericPopUp::Current().OpenText(heading, words->Text, PositiveButton::OK, NegativeButton::None, close, true);
}

}  // namespace

// Checked once at the start; the bar does not follow a later change by itself.
void SettingsBottomBar::OnStart() { Object()->SetActive(Game::Core::IsInLobby()); }

void SettingsBottomBar::OpenTermsOfService() { Open("LegalDocuments/TermsOfService", "TERMS OF SERVICE"); }
void SettingsBottomBar::OpenPrivacyPolicy() { Open("LegalDocuments/PrivacyPolicy", "PRIVACY POLICY"); }
void SettingsBottomBar::OpenGameRules() { Open("LegalDocuments/GameRules", "GAME RULES"); }

}  // namespace Vornholt::UI
