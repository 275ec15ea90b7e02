/*
 * Makes the process's translation store at its first use and fills it with the files of the listed
 * languages. The starting language is the stored code or, without one, the device's language,
 * which passes through a table of codes, a table of substitutes and the list of available
 * languages. `StoredLanguageCode` is read only while a store is being made, so it must be set
 * before the first lookup; later changes go through the store's own setter.
 */
#include "nls/nls_adapter.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/services/device.h"

namespace Vornholt::NLS {

using Engine::Format;

namespace {

using enum Engine::SystemLanguage;

// The codes are those of the translation files, which is why Belarusian and Hebrew have their old ones.
// clang-format off
constexpr std::pair<Engine::SystemLanguage, std::string_view> languageCodes[] = {
    {Afrikaans, "af"}, {Arabic, "ar"},     {Basque, "eu"},        {Belarusian, "by"}, {Bulgarian, "bg"},
    {Catalan, "ca"},   {Chinese, "zh"},    {Czech, "cs"},         {Danish, "da"},     {Dutch, "nl"},
    {English, "en"},   {Estonian, "et"},   {Faroese, "fo"},       {Finnish, "fi"},    {French, "fr"},
    {German, "de"},    {Greek, "el"},      {Hebrew, "iw"},        {Hungarian, "hu"},  {Icelandic, "is"},
    {Indonesian, "id"}, {Italian, "it"},   {Japanese, "ja"},      {Korean, "ko"},     {Latvian, "lv"},
    {Lithuanian, "lt"}, {Norwegian, "no"}, {Polish, "pl"},        {Portuguese, "pt"}, {Romanian, "ro"},
    {Russian, "ru"},   {SerboCroatian, "sh"}, {Slovak, "sk"},     {Slovenian, "sl"},  {Spanish, "es"},
    {Swedish, "sv"},   {Thai, "th"},       {Turkish, "tr"},       {Ukrainian, "uk"},  {Vietnamese, "vi"},
};
// clang-format on

/// Languages whose speakers are better served by a neighbouring one than by English.
constexpr std::pair<std::string_view, std::string_view> substitutes[] = {{"eu", "es"}, {"id", "ms"}, {"ca", "es"}};

const Engine::Logger& LanguageLog() {
    static const Engine::Logger log = Engine::Logger::Get("NLSAdapter");
    return log;
}

// The stored code isn't compared with the list here; the store's constructor does that and stays
// with "en" when it is unlisted.
std::string ChooseLanguage() {
    const std::string& stored = NLSAdapter::StoredLanguageCode;
    if (stored.empty()) return NLSAdapter::DeviceLanguageCode();
    LanguageLog().Info(
        Format("primary language determined by CachedPrefs.Language.SelectedLanguageCode: {0} ", stored));
    return stored;
}

}  // namespace

LocalizationManagerXLIFF& NLSAdapter::LocalizationManager() {
    // Released on purpose from its owner: the store is never destroyed, so objects that
    // unsubscribe during shutdown still find it. If the making throws, the static stays unset and
    // the next call tries again.
    static LocalizationManagerXLIFF& store = *SpawnLocalizationMananger().release();
    return store;
}

std::unique_ptr<LocalizationManagerXLIFF> NLSAdapter::SpawnLocalizationMananger() {
    const std::vector<LanguageInfo> languages = NLSDefinitions::GetAvailableLanguages();
    const std::string chosen = ChooseLanguage();
    LanguageLog().Info(Format("Instanciating LocalizationManagerXLIFF using primary language {0} ", chosen));
    auto store = std::make_unique<LocalizationManagerXLIFF>(chosen, "en");

    for (const LanguageInfo& language : languages) {
        const auto* strings = Engine::Resources::Load<Engine::TextAsset>(language.LanguageTranslationFile);
        const auto* staticStrings = Engine::Resources::Load<Engine::TextAsset>(language.LanguageStaticTranslationFile);
        // Both files are required, even for a language that the player doesn't use, since all
        // languages are loaded up front.
        if (!strings || !staticStrings) {
            throw std::logic_error(Format("Missing language files for language {0}", language.LanguageCode));
        }
        LanguageLog().Debug(Format("LocalizationManagerXLIFF: Importing translation units from {0} and {1}",
                                   language.LanguageTranslationFile, language.LanguageStaticTranslationFile));
        store->LoadXLiff(strings->Text);
        // Loaded second, so its text wins where both files have the same id and language.
        store->LoadXLiff(staticStrings->Text);
    }
    return store;
}

std::string NLSAdapter::DeviceLanguageCode() {
    std::string_view code = GetSystemLanguageCode();
    LanguageLog().Info(Format("InstalledUICulture Language Code is {0}", code));
    // Substitution comes before the look at the list: a Catalan device asks for "es", and an
    // Indonesian one asks for "ms" and ends with "en" if that isn't listed.
    const auto substitute = std::ranges::find(substitutes, code, &std::pair<std::string_view, std::string_view>::first);
    if (substitute != std::end(substitutes)) {
        LanguageLog().Info(Format("Language Code switched from {0} to {1}.", code, substitute->second));
        code = substitute->second;
    }
    // Case is ignored here, but the list's own spelling is returned, because the store compares
    // codes exactly.
    for (const LanguageInfo& language : NLSDefinitions::GetAvailableLanguages())
        if (Engine::EqualIgnoringCase(language.LanguageCode, code)) return language.LanguageCode;
    LanguageLog().Info("InstalledUICulture Language Code is notmatching an available language. Defaulting to 'en'");
    return "en";
}

// The views point to literals and stay valid. A device language without a row counts as English.
std::string_view NLSAdapter::GetSystemLanguageCode() {
    for (const auto& [language, code] : languageCodes) {
        if (language == Engine::Device::Current().Language) return code;
    }
    return "en";
}

std::string Localize(std::string_view resourceId) {
    return NLSAdapter::LocalizationManager().GetLocalizedString(resourceId);
}

}  // namespace Vornholt::NLS
