#pragma once

#include "game/core/records/catalogue_record.h"
#include "game/core/records/links.h"

namespace Vornholt::Game::Core {

/// Everything that changes the attributes of a map object while it is there.
struct IModifierSpecification : CatalogueRecord {
    static void Fields(auto&& f) { f(Extends<IModifierSpecification, CatalogueRecord>); }
};

struct ModifierSpecification final : IModifierSpecification {
    static void Fields(auto&& f) { f(Extends<ModifierSpecification, IModifierSpecification>); }
};

}  // namespace Vornholt::Game::Core
