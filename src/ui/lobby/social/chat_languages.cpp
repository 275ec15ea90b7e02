// Each language has a global chat of its own, which the player chooses apart from the language of his screens.
#include <algorithm>

#include "client/context/cached_prefs.h"
#include "client/context/flags.h"
#include "nls/nls_adapter.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/social/chat_overlay.h"

namespace Vornholt::UI {

using NLS::LanguageInfo;
using NLS::NLSDefinitions::GetAvailableLanguages;

namespace {

static_assert(Engine::Registered<GlobalChatLanguageButtonViewModel>);

const std::string& ChatLanguage() { return NLS::NLSAdapter::LocalizationManager().PrimaryGlobalChatLanguageCode(); }

/// "Русский" of "Русский (Russian)".
std::string NameOfLanguage(const std::string& code) {
    const auto languages = GetAvailableLanguages();
    const auto language = std::ranges::find(languages, code, &LanguageInfo::LanguageCode);
    if (language == languages.end()) return code;
    const std::string name = language->LanguageDisplayString.substr(0, language->LanguageDisplayString.find('('));
    return name.substr(0, name.find_last_not_of(' ') + 1);
}

}  // namespace

std::vector<std::shared_ptr<GlobalChatLanguageButtonViewModel>> ChatOverlayViewModel::AvailableLanguages() {
    std::vector<std::shared_ptr<GlobalChatLanguageButtonViewModel>> buttons;
    if (!ShowGlobalChatLanguageSelection) return buttons;
    for (const LanguageInfo& language : GetAvailableLanguages()) {
        const std::string code = language.LanguageCode;
        const auto& button = buttons.emplace_back(std::make_shared<GlobalChatLanguageButtonViewModel>());
        button->ButtonText = language.LanguageDisplayString;
        button->LanguageIcon = GetFlagForLanguageCode(code);
        button->IsActiveLanguage = code == ChatLanguage();
        button->SwitchGlobalChatLanguageSelectionCommand =
            MakeCommand([this, code] { SetGlobalChatLanguage(code); }, [code] { return code != ChatLanguage(); });
    }
    return buttons;
}

void ChatOverlayViewModel::SetGlobalChatLanguage(const std::string& code) {
    CachedPrefs::Language::SelectedGlobalChatLanguageCode.Set(code);  // which changes the language
    CachedPrefs::Save();
    SetActiveChatArea(ChatAreaType::Global);
}

Command ChatOverlayViewModel::ShowChatLanguageSelection() {
    return MakeCommand([this] {
        ShowGlobalChatLanguageSelection = !ShowGlobalChatLanguageSelection;
        NotifyViewModelChanged();
    });
}

std::string ChatOverlayViewModel::GlobalChatLanguageCode() const { return NameOfLanguage(ChatLanguage()); }

Ref<Sprite> ChatOverlayViewModel::GlobalChatLanguageIcon() const { return GetFlagForLanguageCode(ChatLanguage()); }

}  // namespace Vornholt::UI
