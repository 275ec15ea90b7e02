/*
 * Measures two costs of the loader: reading a full catalogue from files and finding a record that
 * it already has. The paths are relative, so it must be started where the assets folder lies.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/assets/resources.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/shared_resources.h"

namespace Vornholt::Game::Core {

/// What a finished game has to read: 600 records, here all like its first tank.
static void LoadCatalogue(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / "catalogue_bench";
    // Remains of a run that broke off would make the recursive copy fail on existing files.
    std::filesystem::remove_all(folder);
    std::filesystem::copy("assets", folder, std::filesystem::copy_options::recursive);
    for (int i = 0; i < 600; ++i) {
        std::filesystem::copy_file("assets/GameData/MapObjects/Tank024.xml",
                                   folder / ("GameData/MapObjects/Tank" + std::to_string(i) + ".xml"),
                                   std::filesystem::copy_options::overwrite_existing);
    }
    for (auto _ : state) {
        // Setting the folder forgets what was loaded, so every round reads the files again and
        // does not measure a cache.
        Engine::Resources::SetFolder(folder);
        CachedResourceLoader loader(Engine::Resources::Load<SharedResources>("SharedResources"), nullptr);
        benchmark::DoNotOptimize(loader.Tanks());
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(LoadCatalogue)->Unit(benchmark::kMillisecond);

static void FindARecordAgain(benchmark::State& state) {
    CachedResourceLoader loader(nullptr, nullptr);
    // The other benchmark leaves the folder set to one that it has deleted.
    Engine::Resources::SetFolder("assets");
    for (auto _ : state) benchmark::DoNotOptimize(loader.GetMapObjectSpecification("Tank024"));
}
BENCHMARK(FindARecordAgain);

}  // namespace Vornholt::Game::Core
