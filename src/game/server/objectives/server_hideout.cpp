/*
 * Decides which hideout a unit is in, gives it or takes away that hideout's modifier, and leaves
 * hideouts behind where buildings die. HideoutManager::UpdateData asks the physics for a collider
 * in the hideout layer at the unit's position, so switching a hideout's collider decides whether
 * it can be found. A dying building creates the hideout and hands it the ruins in the scene, which
 * the hideout switches off when it leaves the match.
 */
#include "game/server/objectives/server_hideout.h"

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/scene/scene_map_object_spawner.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objectives/hideout_manager.h"

namespace Vornholt::Game::Server {

namespace {

const ServerObjectEntry<ServerHideout, Core::HideoutSpecification> hideoutEntry;
const ServerObjectEntry<ServerDestructibleBuilding, Core::DestructibleBuildingSpecification> buildingEntry;

void UpdateHideout(ServerModifiableObject& object) {
    ServerHideout* found = HideoutManager::FindActiveHideout(object.Position());
    // Held as a shared pointer because the unit's own reference is replaced below, while the old
    // modifier is still needed.
    const std::shared_ptr<ServerHideout> previous = object.ActiveHideout();
    if (!found && !previous) return;
    object.SetActiveHideout(found ? found->Shared<ServerHideout>() : nullptr);

    const auto* before = previous ? previous->HideOutModifier() : nullptr;
    const bool carriesIt = before && object.HasModifier(before->Id);
    const bool deservesIt = !object.AnyUnhidden();
    // Nothing is done if the unit stays in the same hideout and carries the modifier exactly when
    // it should. A unit that becomes unhidden inside carries it without deserving it, so it is
    // removed and not added again; once hidden again, it deserves it without carrying it, and gets
    // it back.
    if (found == previous.get() && carriesIt == deservesIt) return;
    if (before) object.RemoveModifier(before->Id, 1);
    if (found && found->HideOutModifier() && !object.AnyUnhidden())
        object.AddModifier(*found->HideOutModifier(), *found);
}

}  // namespace

// --- ServerHideout

ServerHideout::ServerHideout(const Core::HideoutSpecification& specification, const ObjectOrigin& origin)
    : ServerMapObject(specification, origin), specification_(specification) {
    AddKind<ServerHideout>();
}

void ServerHideout::Init() {
    ServerMapObject::Init();
    EnableSpottingCollider();  // its model may come from the pool
}

const Core::IModifierSpecification* ServerHideout::HideOutModifier() const {
    return specification_.HideOutModifier.Get();
}

Engine::Collider* ServerHideout::AreaCollider() const {
    return UnitObject() ? UnitObject()->GetComponentInChildren<Engine::Collider>() : nullptr;
}

void ServerHideout::SwitchCollider(bool enabled) {
    // Without a unit object or a collider there is nothing to switch, so the call does nothing.
    if (Engine::Collider* collider = AreaCollider()) collider->SetEnabled(enabled);
}

void ServerHideout::Destroy() {
    DisableSpottingCollider();  // it stays in the match until both teams have seen that it is gone
    ServerMapObject::Destroy();
}

void ServerHideout::InternOnDestroyEvent() {
    // Set only for a hideout made from a building's ruins; others have no separate scenery.
    if (Scenery) Scenery->SetActive(false);
    ServerMapObject::InternOnDestroyEvent();
}

// --- HideoutManager

void HideoutManager::UpdateData(IServerMapService& mapService) {
    for (const auto& object : mapService.All<ServerModifiableObject>()) {
        // Destroyed units are skipped and keep whatever hideout they had last.
        if (object->CanHideInHideout() && !object->Destroyed()) UpdateHideout(*object);
    }
}

ServerHideout* HideoutManager::FindActiveHideout(const Vector3& position) {
    std::vector<Engine::Collider*> colliders;
    // The radius of 0 makes this a test of a single point: a unit is inside when its position is,
    // however far its hull sticks out. Where hideouts overlap, only the first collider returned
    // counts.
    Engine::Physics::OverlapSphere(position, 0, Core::CommonStatics::HideoutLayerMask, colliders);
    ServerMapObject* object = colliders.empty() ? nullptr : GetServerMapObject(*colliders.front());
    if (!object) return nullptr;
    // A map object of another kind in this layer is an error in the setup and stops here with its
    // name, while a collider bound to no map object just counts as no hideout.
    if (!object->Is<ServerHideout>()) {
        throw std::logic_error(
            "a collider was placed in the hideout layer which is not bound to a hideout instance - WorldObject: " +
            colliders.front()->Object()->Name());
    }
    // A destroyed hideout can remain in the match for a while, and must not hide anyone during
    // that time.
    return object->Destroyed() ? nullptr : object->As<ServerHideout>();
}

// --- ServerDestructibleBuilding

ServerDestructibleBuilding::ServerDestructibleBuilding(const Core::DestructibleBuildingSpecification& specification,
                                                       const ObjectOrigin& origin)
    : ServerDestructibleObject(specification, origin), specification_(specification) {
    AddKind<ServerDestructibleBuilding>();
}

void ServerDestructibleBuilding::InternOnDeathEvent() {
    // The flag is set only if ruins are configured, and it keeps a repeated death event from
    // creating a second hideout.
    if (const auto& ruins = specification_.spawnedHideout; ruins && !std::exchange(hideoutSpawned_, true)) {
        SceneObject& scenery = *ruins->Object();
        scenery.SetActive(true);
        // The hideout takes the building's place and creator but is neutral, so it belongs to
        // neither team.
        const auto created = MapService().CreateObject(nullptr, ruins->ObjectSpec.Get(), scenery.Name(), Position(),
                                                       Rotation(), Common::Team::TeamNeutral, Creator());
        // The created object depends on the record named in the scene and need not be a hideout;
        // only a hideout takes over the scenery.
        if (auto* hideout = created->As<ServerHideout>()) hideout->Scenery = &scenery;
    }
    ServerDestructibleObject::InternOnDeathEvent();
}

}  // namespace Vornholt::Game::Server
