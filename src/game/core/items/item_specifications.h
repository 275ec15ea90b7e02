/*
 * Declares three record types that add no fields of their own: each Fields function passes on just
 * its base, a catalogue record for configurations and a modifier for the others.
 */
#pragma once

#include "game/core/modifiers/modifier_specification.h"

namespace Vornholt::Game::Core {

struct ItemConfigurationSpecification final : CatalogueRecord {
    static void Fields(auto&& f) { f(Extends<ItemConfigurationSpecification, CatalogueRecord>); }
};

struct ComponentSpecification final : IModifierSpecification {
    static void Fields(auto&& f) { f(Extends<ComponentSpecification, IModifierSpecification>); }
};

struct ModuleSpecification final : IModifierSpecification {
    static void Fields(auto&& f) { f(Extends<ModuleSpecification, IModifierSpecification>); }
};

}  // namespace Vornholt::Game::Core
