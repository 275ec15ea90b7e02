/*
 * Keeps the translations under their resource id, one for a language, and fills them from XLIFF
 * sources. A lookup tries the wanted language, then the fallback, then a default, and finally puts
 * keyboard labels into the text it found. Loading, clearing, a new primary language and new
 * keyboard labels each take a fresh revision from a counter that all stores share, so two stores
 * never show the same number. Where listeners are told as well, the revision changes first.
 */
#include "nls/localization_manager.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/failure_context.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "nls/xliff_importer.h"

namespace Vornholt::NLS {

namespace {

const Engine::Logger& TextLog() {
    static const Engine::Logger log = Engine::Logger::Get("LocalizationManagerXLIFF");
    return log;
}

/// Cuts the text at every separator and trims the pieces.
std::vector<std::string> Split(std::string_view text, char separator) {
    constexpr std::string_view blanks = " \t\r\n";
    std::vector<std::string> pieces;
    // With `<=` an empty text still gives one empty piece, and "a;" gives "a" and an empty one.
    for (size_t begin = 0; begin <= text.size();) {
        // Without another separator the length is huge, and `substr` cuts it down to the rest of
        // the text.
        std::string_view piece = text.substr(begin, text.find(separator, begin) - begin);
        begin += piece.size() + 1;
        piece.remove_prefix(std::min(piece.find_first_not_of(blanks), piece.size()));
        // For a blank piece `find_last_not_of` gives npos, and adding 1 wraps it to length 0.
        pieces.emplace_back(piece.substr(0, piece.find_last_not_of(blanks) + 1));
    }
    return pieces;
}

/// False when the code is in force already or not listed.
bool ChangeLanguage(std::string& current, std::string_view code, std::string_view property) {
    if (code == current) return false;
    const auto languages = NLSDefinitions::GetAvailableLanguages();
    // Codes must match exactly: "RU" is refused where the list says "ru".
    if (std::ranges::find(languages, code, &LanguageInfo::LanguageCode) == languages.end()) return false;
    current = code;
    TextLog().Info(Engine::Format("{0} set to {1}", property, current));
    return true;
}

// Only one capital from A to Z in braces counts as a key, so "{0}" stays in place for a later
// `Format`.
std::string LabelKeys(std::string text) {
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1)) {
        const bool isKey = at + 2 < text.size() && text[at + 2] == '}' && text[at + 1] >= 'A' && text[at + 1] <= 'Z';
        if (isKey) text.replace(at, 3, Engine::Input::LabelOf(text.substr(at + 1, 1)));
    }
    return text;
}

void Tell(Engine::CallbackSet<>& listeners) {
    const Engine::FailureContext context("exception in primary language changed");
    listeners.Run();
}

}  // namespace

std::vector<LanguageInfo> NLSDefinitions::GetAvailableLanguages() {
    std::vector<LanguageInfo> languages;
    const auto* list = Engine::Resources::Load<Engine::TextAsset>("Localization/AvailableLanguages");
    if (!list) return languages;
    for (const std::string& row : Split(list->Text, ';')) {
        const auto fields = Split(row, ',');
        // Drops short rows, among them the empty one behind a closing ';'. Fields after the fifth
        // are ignored.
        if (fields.size() >= 5) languages.push_back({fields[0], fields[1], fields[2], fields[3], fields[4]});
    }
    return languages;
}

LocalizationManagerXLIFF::LocalizationManagerXLIFF(std::string_view primaryLanguageCode,
                                                   std::string_view fallbackLanguageCode)
    : FallbackLanguageCode(fallbackLanguageCode) {
    // The member starts as "en", so an unlisted code leaves the store in English.
    SetPrimaryLanguageCode(primaryLanguageCode);
    // The callback holds `this`, so the store must stay at its address while subscribed.
    labelsChanged_ = Engine::Input::OnLabelsChanged.Subscribe([this] {
        revision_ = ++revisions_;
        Tell(PrimaryLanguageChanged);
    });
}

void LocalizationManagerXLIFF::SetPrimaryLanguageCode(std::string_view code) {
    if (!ChangeLanguage(primaryLanguageCode_, code, "PrimaryLanguageCode")) return;
    revision_ = ++revisions_;
    Tell(PrimaryLanguageChanged);
}

void LocalizationManagerXLIFF::SetPrimaryGlobalChatLanguageCode(std::string_view code) {
    if (!ChangeLanguage(primaryGlobalChatLanguageCode_, code, "PrimaryGlobalChatLanguageCode")) return;
    // Lookups don't use the chat language, so the revision stays as it is.
    Tell(PrimaryGlobalChatLanguageChanged);
}

// ---- Looking up ----

std::string LocalizationManagerXLIFF::GetLocalizedString(std::string_view key) const {
    return GetLocalizedString(key, primaryLanguageCode_);
}

std::string LocalizationManagerXLIFF::GetLocalizedString(std::string_view key, std::string_view languageCode) const {
    return LabelKeys(std::string(Find(key, languageCode, key)));
}

std::string LocalizationManagerXLIFF::GetLocalizedStringWithDefault(std::string_view key,
                                                                    std::string_view defaultValue) const {
    return LabelKeys(std::string(Find(key, primaryLanguageCode_, defaultValue)));
}

// The result points into the store or into `defaultValue`. Callers copy it at once, because a
// later merge or clearing may free the text behind it.
std::string_view LocalizationManagerXLIFF::Find(std::string_view key, std::string_view languageCode,
                                                std::string_view defaultValue) const {
    const auto entry = stringResources_.find(key);
    if (entry == stringResources_.end()) return defaultValue;
    for (const std::string_view code : {languageCode, std::string_view(FallbackLanguageCode)}) {
        const auto found = std::ranges::find(entry->second, code, &Translation::LanguageCode);
        if (found != entry->second.end()) return found->Text;
    }
    return defaultValue;
}

// ---- Loading ----

void LocalizationManagerXLIFF::ClearResources() {
    stringResources_.clear();
    revision_ = ++revisions_;
}

void LocalizationManagerXLIFF::LoadXLiff(std::string_view xliffSource) {
    // A damaged source merges as an empty list: the texts stay, but the revision still moves on.
    Merge(ImportXliff(xliffSource).value_or(std::vector<TranslationUnit>()));
}

bool LocalizationManagerXLIFF::ReplaceResources(std::span<const std::string> xliffSources) {
    std::vector<std::vector<TranslationUnit>> files;
    for (const std::string& source : xliffSources) {
        auto units = ImportXliff(source);
        // All sources are parsed before the old texts go, so a damaged third file leaves the store
        // as it was.
        if (!units) return false;
        if (!units->empty()) files.push_back(std::move(*units));
    }
    if (files.empty()) return false;
    ClearResources();
    // Files merge in the given order; for the same id and language the later one wins.
    for (const auto& units : files) Merge(units);
    Tell(PrimaryLanguageChanged);
    return true;
}

void LocalizationManagerXLIFF::Merge(const std::vector<TranslationUnit>& units) {
    TextLog().Debug(Engine::Format("{0} translation unit(s) found.", units.size()));
    for (const TranslationUnit& unit : units) {
        // Skipped before `operator[]`, which would otherwise create an entry without translations.
        if (unit.ResourceString.empty()) continue;
        std::vector<Translation>& translations = stringResources_[unit.ResourceId];
        // Removing the known text first keeps one translation for a language, so `Find` can stop
        // at its first match.
        std::erase_if(translations, [&](const Translation& known) { return known.LanguageCode == unit.LanguageCode; });
        translations.push_back({unit.LanguageCode, unit.ResourceString});
    }
    revision_ = ++revisions_;
}

}  // namespace Vornholt::NLS
