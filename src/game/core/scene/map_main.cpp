/*
 * Connects a loaded map scene to the side whose match runs on it, then answers lookups of records
 * for that map. Waking picks the side, keeps a pointer to its loader and indexes the records that
 * stand on spawners; starting adds the match scenes and has the bundled textures replaced. The
 * lookups go through the loader pointer, so they need the wake step first. The side is worked out
 * anew at each request from the start mode and the local-run hook.
 */
#include "game/core/scene/map_main.h"

#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/render/material.h"
#include "game/core/loading/common_context.h"
#include "game/core/records/map_object_specification.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/match_side.h"
#include "game/core/scene/scene_map_object_spawner.h"
#include "game/core/scene/texture_finder.h"

namespace Vornholt::Game::Core {

namespace {

static_assert(Engine::Registered<MapMain>);

const Engine::Logger& MapLog() {
    static const Engine::Logger log = Engine::Logger::Get("MapMain");
    return log;
}

bool IsServer() { return CommonContext::RuntimeStartMode == EditorAppMode::Server; }

// A scene that is already loaded is left alone, so a second request adds no copy. Additive mode
// keeps the scenes that are open, among them the map's own.
void LoadOnce(const std::string& scene) {
    if (Engine::Scenes::IsLoaded(scene)) return;
    MapLog().Debug("loading " + scene);
    Engine::Scenes::Load(scene, Engine::LoadMode::Additive);
}

}  // namespace

MapMain& MapMain::Current() {
    static Ref<MapMain> current;
    // A failed search is not remembered: the reference stays empty, and the next call looks again.
    if (!current) {
        if (const SceneObject* main = SceneObject::Find("_Main")) current = main->GetComponent<MapMain>();
    }
    if (!current) throw std::runtime_error("no game map component found");
    return *current;
}

// The two conditions bind before the question mark, so a client that runs the match itself also
// gets the server's side.
const MatchSide& MapMain::Side() { return IsServer() || MatchSide::RunLocal() ? MatchSide::Server : MatchSide::Client; }

IMapService& MapMain::MapService() { return Side().MapService(); }

void MapMain::OnWake() {
    loader_ = &Side().ResourceManager();
    // Needs the loader from the line above.
    mapSpecification_ = loader_->GetMapSpecification(MapSpecificationId);

    // Some spawners are inactive until their time comes, and one inside another is switched off by that one.
    for (const auto* spawner : SceneObject::FindComponents<SceneMapObjectSpawner>(Engine::Include::Inactive)) {
        const MapObjectSpecificationLink& record = spawner->ObjectSpec;
        if (!record) continue;
        // The first record under an ID stays. Several spawners that share one record pass quietly;
        // only a different record under the same ID is reported.
        const auto [known, isNew] = placeholders_.emplace(record->Id, record);
        if (!isNew && known->second != record) MapLog().Error("Duplicate ID in map placeholders: " + record->Id);
    }
}

void MapMain::OnStart() {
    if (IsServer()) {
        LoadOnce("ServerMap");
    } else {
        // The server's objects wake and step before the client's.
        if (MatchSide::RunLocal()) {
            // Preparation comes before the server's scene is loaded.
            MatchSide::PrepareLocalServer();
            LoadOnce("ServerMap");
        }
        LoadOnce("ClientMap");
    }
    // Bundles that are already there are used at once; otherwise the same method waits for the
    // event.
    if (CommonContext::Current().AssetBundlesLoaded()) {
        ReplaceTextures();
    } else {
        CommonContext::Current().OnAssetBundlesLoaded.Add(this, &MapMain::ReplaceTextures);
    }
}

void MapMain::ReplaceTextures() {
    for (const Ref<TextureFinder>& finder : BundledTextures) {
        // Empty entries in the list are skipped.
        if (!finder) continue;
        for (const Ref<Engine::Material>& material : finder->GetMaterials()) {
            CommonContext::Current().ReplaceTextures(*material, {"_MainTex", "_DetailTex"});
        }
    }
}

const MapSpecification& MapMain::MapSpecification() const {
    if (!mapSpecification_) throw std::runtime_error("The map has no specification");
    return *mapSpecification_;
}

void* MapMain::Find(RecordKind kind, std::string_view id) {
    if (kind == RecordKind::MapObject) {
        // The map's transparent comparison accepts the view directly, without building a string.
        // An ID that is not found here falls through to the loader.
        const auto found = placeholders_.find(id);
        if (found != placeholders_.end()) return const_cast<MapObjectSpecification*>(found->second.Get());
    }
    return loader_->Find(kind, id);
}

std::shared_ptr<LoadState> MapMain::FindAsync(RecordKind kind, std::string_view id) {
    return loader_->FindAsync(kind, id);
}

const SharedResources& MapMain::SharedResources() const { return loader_->SharedResources(); }

}  // namespace Vornholt::Game::Core
