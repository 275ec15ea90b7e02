/*
 * Looks up the fixed interface texts and keeps a copy per row, fetched again only when the store's
 * revision has changed.
 */
#include "nls/static_string_resource.h"

#include <array>

#include "nls/nls_adapter.h"

namespace Vornholt::NLS {

namespace {

// Three rows expand to 0 +1 +1 +1, so 3.
constexpr size_t rowCount = 0
#define ROW(name) +1
#include "nls/static_strings.def"
#undef ROW
    ;

struct KnownText {
    uint64_t Revision = 0;  // of the store when the text was looked up
    std::string Text;
};

}  // namespace

const std::string& StaticString::operator()() const {
    // Never destroyed, so returned references stay valid during static destruction.
    static auto& texts = *new std::array<KnownText, rowCount>;
    const LocalizationManagerXLIFF& store = NLSAdapter::LocalizationManager();
    KnownText& known = texts[row_];
    if (known.Revision != store.Revision()) known = {store.Revision(), store.GetLocalizedString(resourceId_)};
    return known.Text;
}

}  // namespace Vornholt::NLS
