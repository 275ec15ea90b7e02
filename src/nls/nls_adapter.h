#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "nls/localization_manager.h"

namespace Vornholt::NLS {

/// Holds the one translation store of the process.
class NLSAdapter {
public:
    /// Made and filled at the first call. Throws when a listed language lacks one of its files.
    static LocalizationManagerXLIFF& LocalizationManager();
    /// A new store with the texts of all listed languages, in the language that suits the player best.
    static std::unique_ptr<LocalizationManagerXLIFF> SpawnLocalizationMananger();
    static std::string_view GetSystemLanguageCode();
    /// The listed language for a player who has chosen none: that of his device, else English.
    static std::string DeviceLanguageCode();

    /// The player's own choice, where it is known before the store is made; it wins over the device's language.
    static inline std::string StoredLanguageCode;
};

/// The text in the player's language, else in English, else the id.
std::string Localize(std::string_view resourceId);

}  // namespace Vornholt::NLS
