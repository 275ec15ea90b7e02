/*
 * Three constants at namespace scope enter the item configuration, component and module records in
 * the engine's register.
 */
#include "game/core/items/item_specifications.h"

#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {
const Engine::Register<ItemConfigurationSpecification> itemConfiguration;
const Engine::Register<ComponentSpecification> component;
const Engine::Register<ModuleSpecification> module;
}  // namespace

}  // namespace Vornholt::Game::Core
