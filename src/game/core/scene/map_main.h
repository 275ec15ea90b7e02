#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "game/core/scene/i_map.h"

namespace Engine {
struct Material;
}

namespace Vornholt::Game::Core {

struct IMapService;
struct MatchSide;
class TextureFinder;

/// The map, on the object "_Main" of its scene. It brings in the match: the scenes "ServerMap" and "ClientMap", as this
/// program needs them.
class MapMain final : public Component, public IMap {
public:
    static constexpr int Order = -100;

    std::string MapSpecificationId;
    /// What a cloaked unit looks like to its own side.
    Ref<Engine::Material> CloakedMaterial;
    std::vector<Ref<TextureFinder>> BundledTextures;

    /// Fails when no map is loaded.
    static MapMain& Current();
    /// The server's where the match runs in this process.
    static IMapService& MapService();

    const Core::MapSpecification& MapSpecification() const override;

    // Records that stand in the scene come before those of the catalogue.
    void* Find(RecordKind kind, std::string_view id) override;
    std::shared_ptr<LoadState> FindAsync(RecordKind kind, std::string_view id) override;
    const Core::SharedResources& SharedResources() const override;

    void OnWake() override;
    void OnStart() override;

    static void Fields(auto&& f) {
        f(Member<&MapMain::MapSpecificationId>);
        f(Member<&MapMain::CloakedMaterial>);
        f(Member<&MapMain::BundledTextures>);
    }

private:
    static const MatchSide& Side();
    void ReplaceTextures();

    IResourceLoader* loader_ = nullptr;
    MapSpecificationLink mapSpecification_;
    std::map<std::string, MapObjectSpecificationLink, std::less<>> placeholders_;
};

}  // namespace Vornholt::Game::Core
