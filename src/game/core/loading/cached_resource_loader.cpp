/*
 * Keeps one map of load states per record kind, keyed by id, in front of the Catalogue. Find loads
 * on the spot and returns the record; FindAsync hands out the shared state, which may still be
 * pending. Both use the same entries, so a direct Find can also finish a request that others wait
 * for.
 */
#include "game/core/loading/cached_resource_loader.h"

#include "engine/bundles/bundle.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/core/loading/catalogue.h"
#include "game/core/loading/shared_resources.h"

namespace Vornholt::Game::Core {

void CachedResourceLoader::LogMiss(RecordKind kind, std::string_view id) const {
    if (!LoggingEnabled) return;
    static const Engine::Logger log = Engine::Logger::Get("CachedResourceLoader");
    log.Debug(std::string(Catalogue::OperationOf(kind)) + " " + std::string(id) + " not cached");
}

void* CachedResourceLoader::Find(RecordKind kind, std::string_view id) {
    if (id.empty()) return nullptr;
    Cache& cache = caches_[static_cast<size_t>(kind)];
    // A pending entry does not count as a hit: the caller needs the record now, so it is loaded
    // directly.
    if (const auto known = cache.find(id); known != cache.end() && known->second->Loaded()) return known->second->Get();

    LogMiss(kind, id);
    // Throws for a missing record before the cache is touched, so a failure adds no entry.
    const LoadState::Result found = Catalogue::Load(assetBundle_.Get(), kind, id);
    std::shared_ptr<LoadState>& entry = cache[std::string(id)];
    if (!entry) entry = std::make_shared<LoadState>();
    // There is one already when the record was on its way. Whoever waits for it may do anything, also clear the cache.
    const std::shared_ptr<LoadState> state = entry;
    state->Complete(found);
    return state->Get();
}

std::shared_ptr<LoadState> CachedResourceLoader::FindAsync(RecordKind kind, std::string_view id) {
    if (id.empty()) return nullptr;
    Cache& cache = caches_[static_cast<size_t>(kind)];
    if (const auto known = cache.find(id); known != cache.end()) return known->second;
    // Only map objects are loaded in the background. Other kinds go through Find at once, so a
    // missing one throws here instead of giving a state.
    if (kind == RecordKind::MapObject) {
        LogMiss(kind, id);
        return cache.emplace(id, Catalogue::LoadAsync(assetBundle_.Get(), kind, id)).first->second;
    }
    Find(kind, id);
    return cache.find(id)->second;
}

void CachedResourceLoader::ClearCache(ClearFlags flags) {
    // The old maps live until the function ends, so tank entries can be picked from them after
    // caches_ is already empty.
    const auto old = std::exchange(caches_, {});
    if (flags != ClearFlags::DontClearTanks) return;
    constexpr auto mapObjects = static_cast<size_t>(RecordKind::MapObject);
    for (const std::string& id : SharedResources().TankIds) {
        const auto known = old[mapObjects].find(id);
        // Copies the shared pointer, so a tank still loading keeps the state its waiters hold;
        // tanks that were never requested are passed over.
        if (known != old[mapObjects].end()) caches_[mapObjects].insert(*known);
    }
}

const SharedResources& CachedResourceLoader::SharedResources() const {
    if (!sharedResources_) throw std::runtime_error("The shared resources are missing");
    return *sharedResources_;
}

}  // namespace Vornholt::Game::Core
