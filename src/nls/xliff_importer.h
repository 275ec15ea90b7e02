#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Vornholt::NLS {

/// One text in one language, with what translators are told about it.
struct TranslationUnit {
    std::string ResourceId, LanguageCode, ResourceString;
    std::string TranslationHint;
    int32_t MaxCharacters = 0;
    bool DoTranslate = false;
};

/// The units of an XLIFF 1.2 document in its order. None, with a line in the log, when it is not well-formed. A unit
/// without id, text element or language is left out.
std::optional<std::vector<TranslationUnit>> ImportXliff(std::string_view document);

}  // namespace Vornholt::NLS
