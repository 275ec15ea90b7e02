#pragma once

#include <string>

#include "engine/core/fields.h"
#include "game/core/records/nls_resource.h"

namespace Vornholt::NLS {

/// The text of a record in the player's language; the English one of the record where the store has none.
std::string Localize(const Game::Core::NLSStaticStringResource& resource);

/// A text in the data of the user interface: `<Title Id="Shop.Tanks" Text="Tanks"/>`.
struct NLSStringResource : Game::Core::NLSStaticStringResource {
    std::string Localized() const { return Localize(*this); }

    static void Fields(auto&& f) { f(Engine::Extends<NLSStringResource, NLSStaticStringResource>); }
};

}  // namespace Vornholt::NLS
