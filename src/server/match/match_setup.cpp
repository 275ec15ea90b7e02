#include <algorithm>

#include "engine/core/scene_object.h"
#include "engine/render/quality.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/map_object_specification.h"
#include "game/core/records/preload_pass.h"
#include "game/core/scene/i_map.h"
#include "game/core/scene/scene_map_object_spawner.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/objectives/server_base.h"
#include "game/server/server_context.h"
#include "game/server/skills/server_event_triggered_skill.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "server/match/server_map_service.h"

namespace Vornholt::Game::Server {

using Core::CommonStatics;

namespace {

/// Hands out the team's points with this tag one after another, and begins anew when all were used.
SceneObject* NextSpawnPoint(std::deque<Ref<SceneObject>>& unused, const char* tag, Common::Team team) {
    if (unused.empty()) {
        for (SceneObject* object : SceneObject::FindWithTag(tag)) {
            const auto* location = object->GetComponent<Core::SpawnLocation>();
            if (location && location->team == team) unused.push_back(object);
        }
    }
    if (unused.empty()) return nullptr;
    SceneObject* next = unused.front().Get();
    unused.pop_front();
    return next;
}

}  // namespace

SceneObject* ServerMapService::GetSpawnLocationForTeam(Team team) {
    return NextSpawnPoint(spawnLocations_[team], CommonStatics::SpawnLocationTag, team);
}

SceneObject* ServerMapService::GetSpawnLocationForCreeps(Team team) {
    return NextSpawnPoint(creepSpawnLocations_[team], CommonStatics::SpawnLocationCreepTag, team);
}

void ServerMapService::InitGameMode() {
    if (gameMode_ && gameMode_->Behavior) {
        const auto behavior = std::dynamic_pointer_cast<ServerEventTriggeredSkill>(
            gameMode_->Behavior->CreateServerSkillManager(nullptr));
        gameModeBehavior_ = behavior;
        if (behavior) behavior->AttachToMatch();
    }

    using enum Common::GameMode;
    if (Common::GameModeExtensions::IsTutorial(GameMode())) {
        if (!gameMode_ || gameMode_->ForcedTankId.empty()) return;
        for (Entry& entry : beginMatch_.Players) entry.TankId = gameMode_->ForcedTankId;
    } else if (GameMode() == Solo || GameMode() == Coop || GameMode() == Custom || GameMode() == TestMatch) {
        FillTeamsWithBots();
    }
}

void ServerMapService::SpawnSceneObjects() {
    for (const auto* spawner : SceneObject::FindComponents<Core::SceneMapObjectSpawner>()) {
        if (std::ranges::count(spawner->ExcludedGameModes, GameMode()) > 0) continue;
        const SceneObject& place = *spawner->Object();
        CreateObject(nullptr, spawner->ObjectSpec.Get(), place.Name(), place.Position(), place.Rotation(),
                     spawner->Team);
    }
    const auto baseTargets = All<ServerBaseTarget>();
    baseTargets_.assign(baseTargets.begin(), baseTargets.end());
}

void ServerMapService::Preload() {
    Core::PreloadPass pass{map_, *pool_, true,
                           static_cast<CommonStatics::QualitySettingsLevel>(Engine::Quality::Level()),
                           context_.MapObjectObjectTemplate()};
    const auto preload = [&](const auto& record) {
        if (record) record->Preload(pass);
    };
    if (gameMode_) {
        preload(gameMode_->Behavior);
        preload(gameMode_->GuidedMatchModifier);
        std::ranges::for_each(gameMode_->HumanPlayerModifiers, preload);
    }
    map_.MapSpecification().Preload(pass);

    const auto message = std::make_shared<ToClient::Preload>();
    const auto announce = [&](const Core::MapObjectSpecification* record) {
        preload(record);
        if (record) message->MapObjects.push_back(record->Id);
    };
    for (const auto& object : MapObjects()) announce(&object->Specification());
    for (const Entry& entry : beginMatch_.Players) {
        // An unknown tank costs its player the login, not everybody the match.
        if (!entry.IsBot())
            Engine::Guarded([&] { announce(map_.GetMapObjectSpecification(entry.TankId.value_or(""))); });
    }
    std::ranges::for_each(map_.Components(), preload);
    std::ranges::for_each(map_.DefaultItemConfigurations(), preload);
    preloadMessage_ = message;
}

}  // namespace Vornholt::Game::Server
