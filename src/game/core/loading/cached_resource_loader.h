#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>

#include "engine/core/ref.h"
#include "game/core/loading/i_resource_loader.h"

namespace Engine {
class Bundle;
}

namespace Vornholt::Game::Core {

/// The loader of a client or a server: looks each record up once, until its cache is cleared. What fails is tried again
/// the next time.
class CachedResourceLoader final : public IResourceLoader {
public:
    enum class ClearFlags { None, DontClearTanks };

    /// Takes the records from the bundle while that is open, else from the built-in resources.
    CachedResourceLoader(Engine::Ref<const Core::SharedResources> sharedResources,
                         Engine::Ref<Engine::Bundle> assetBundle)
        : sharedResources_(std::move(sharedResources)), assetBundle_(std::move(assetBundle)) {}

    /// Writes a line for each record that had to be looked up.
    bool LoggingEnabled = false;

    /// Requests that are out stay good for those who have them.
    void ClearCache(ClearFlags flags = ClearFlags::None);

    void* Find(RecordKind kind, std::string_view id) override;
    std::shared_ptr<LoadState> FindAsync(RecordKind kind, std::string_view id) override;
    const Core::SharedResources& SharedResources() const override;

private:
    using Cache = std::map<std::string, std::shared_ptr<LoadState>, std::less<>>;

    void LogMiss(RecordKind kind, std::string_view id) const;

    const Engine::Ref<const Core::SharedResources> sharedResources_;
    const Engine::Ref<Engine::Bundle> assetBundle_;
    std::array<Cache, Engine::MembersOf<RecordKind>.size()> caches_;
};

}  // namespace Vornholt::Game::Core
