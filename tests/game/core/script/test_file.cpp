#include <vector>

#include "engine/core/asset.h"
#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {

/// The root of the file that a `ScriptWorld` writes.
struct TestFile final : Engine::Asset {
    std::vector<Engine::Ref<const Engine::Asset>> Records;
    static void Fields(auto&& f) { f(Engine::Member<&TestFile::Records>); }
};
static_assert(Engine::Registered<TestFile>);

}  // namespace

}  // namespace Vornholt::Game::Core
