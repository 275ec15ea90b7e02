/*
 * Passes the record's own text as the lookup's default, so an id without translation still shows
 * readable words.
 */
#include "nls/nls_string_resource.h"

#include "nls/nls_adapter.h"

namespace Vornholt::NLS {

std::string Localize(const Game::Core::NLSStaticStringResource& resource) {
    return NLSAdapter::LocalizationManager().GetLocalizedStringWithDefault(resource.ResourceId,
                                                                           resource.ResourceString);
}

}  // namespace Vornholt::NLS
