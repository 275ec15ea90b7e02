#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/event.h"

namespace Vornholt::NLS {

struct TranslationUnit;

struct LanguageInfo {
    std::string LanguageCode;           // "ru"
    std::string LanguageCultureCode;    // "ru-RU": how numbers and dates are written
    std::string LanguageDisplayString;  // its name in lists
    std::string LanguageTranslationFile, LanguageStaticTranslationFile;
};

namespace NLSDefinitions {
/// The rows of the built-in resource "Localization/AvailableLanguages".
std::vector<LanguageInfo> GetAvailableLanguages();
}  // namespace NLSDefinitions

/// The texts of all languages by resource id, and the two languages that the player chose.
class LocalizationManagerXLIFF {
public:
    LocalizationManagerXLIFF(std::string_view primaryLanguageCode, std::string_view fallbackLanguageCode);

    // A code that the language list lacks is ignored.
    const std::string& PrimaryLanguageCode() const { return primaryLanguageCode_; }
    void SetPrimaryLanguageCode(std::string_view code);
    const std::string& PrimaryGlobalChatLanguageCode() const { return primaryGlobalChatLanguageCode_; }
    void SetPrimaryGlobalChatLanguageCode(std::string_view code);
    Engine::CallbackSet<> PrimaryLanguageChanged, PrimaryGlobalChatLanguageChanged;

    std::string FallbackLanguageCode;

    // The text in the language, else in the fallback language, else the key or the default. A text names a key of the
    // keyboard as "{W}", and gets what the player's own shows there; another layout is told as a change of language.
    std::string GetLocalizedString(std::string_view key) const;
    std::string GetLocalizedString(std::string_view key, std::string_view languageCode) const;
    std::string GetLocalizedStringWithDefault(std::string_view key, std::string_view defaultValue) const;

    // Neither raises an event. Empty texts erase nothing, and a damaged file adds nothing.
    void ClearResources();
    void LoadXLiff(std::string_view xliffSource);
    /// Puts downloaded files in place of all texts and tells the listeners. False, and nothing changed, when one of
    /// them is damaged or they hold no text.
    bool ReplaceResources(std::span<const std::string> xliffSources);

    /// Changes whenever a lookup may answer differently; never 0.
    uint64_t Revision() const { return revision_; }

private:
    void Merge(const std::vector<TranslationUnit>& units);
    std::string_view Find(std::string_view key, std::string_view languageCode, std::string_view defaultValue) const;

    struct Translation {
        std::string LanguageCode, Text;
    };
    struct TextHash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, std::vector<Translation>, TextHash, std::equal_to<>> stringResources_;
    std::string primaryLanguageCode_ = "en", primaryGlobalChatLanguageCode_ = "en";
    static inline uint64_t revisions_ = 0;
    uint64_t revision_ = ++revisions_;
    Engine::Subscription labelsChanged_;
};

}  // namespace Vornholt::NLS
