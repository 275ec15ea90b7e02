/*
 * Extends a captureable objective with two separate effects: a spotting test against box areas,
 * answered on demand, and a modifier that objects carry while they touch a trigger. Enter and exit
 * events keep a table of visitors with their contact counts, and Marks decides whether the
 * modifier applies to a visitor under a given team. A change of team goes through the same table,
 * because no trigger event tells of it.
 */
#include "game/server/objectives/server_observer_spot.h"

#include "engine/physics/collider.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/scene/callback_handlers.h"
#include "game/server/objects/server_modifiable_object.h"

namespace Vornholt::Game::Server {

namespace {
const ServerObjectEntry<ServerObserverSpot, Core::ObserverSpotSpecification> observerSpotEntry;
}

ServerObserverSpot::ServerObserverSpot(const Core::ObserverSpotSpecification& specification, const ObjectOrigin& origin)
    : ServerCaptureableObject(specification, origin), specification_(specification) {
    AddKind<ServerObserverSpot>();
}

bool ServerObserverSpot::TestSpotting(const ServerMapObject& other) const {
    if (ServerCaptureableObject::TestSpotting(other)) return true;
    // One mark inside one area is enough. An object without marks can only be spotted by the base
    // class test above.
    for (const Vector3& mark : other.SpottingMarks()) {
        for (const auto& area : specification_.ObserverAreas) {
            if (area && Core::GeometryUtil::IsInsideBoxCollider(mark, *area)) return true;
        }
    }
    return false;
}

void ServerObserverSpot::OnNetworkInstanceInitialized(IServerMapService& mapService, int32_t instanceId,
                                                      ServerMapPlayer* owner) {
    ServerCaptureableObject::OnNetworkInstanceInitialized(mapService, instanceId, owner);
    const auto listen = [this](Core::CollisionCallbackHandler::ContactEvent& event, auto react) {
        reports_.push_back(event.Subscribe([this, react](auto&, Engine::Collider& collider) {
            if (auto* object = Server::As<ServerModifiableObject>(GetServerMapObject(collider)))
                (this->*react)(*object);
        }));
    };
    for (const auto& trigger : specification_.Triggers) {
        if (!trigger) continue;
        listen(trigger->OnTriggerEnterEvent, &ServerObserverSpot::OnEnter);
        listen(trigger->OnTriggerExitEvent, &ServerObserverSpot::OnExit);
    }
}

void ServerObserverSpot::InternOnDestroyEvent() {
    // The subscriptions call back into this object, so they end before the base class takes down
    // its part.
    reports_.clear();
    ServerCaptureableObject::InternOnDestroyEvent();
}

// Also guards the callers, which dereference TriggerModifier only after this has returned true.
// While no player team holds the spot, nobody is marked.
bool ServerObserverSpot::Marks(Common::Team team, const ServerModifiableObject& object) const {
    return specification_.TriggerModifier && Common::Teams::IsPlayerTeam(team) && object.Team() != team;
}

void ServerObserverSpot::OnEnter(ServerModifiableObject& object) {
    // An object that is removed inside a trigger cannot be told from its collider any more.
    std::erase_if(visitors_, [](const auto& visitor) { return visitor.second.Object.expired(); });
    Visitor& visitor = visitors_[object.InstanceId()];
    visitor.Object = object.Shared<ServerModifiableObject>();
    // Entering trigger A and then B counts 1, 2, and leaving both counts 1, 0. Only the 1 on the
    // way in adds the modifier, and only the 0 in OnExit removes it.
    if (++visitor.Contacts == 1 && Marks(Team(), object)) object.AddModifier(*specification_.TriggerModifier, *this);
}

void ServerObserverSpot::OnExit(ServerModifiableObject& object) {
    const auto visitor = visitors_.find(object.InstanceId());
    // An exit without a recorded entry is ignored.
    if (visitor == visitors_.end() || --visitor->second.Contacts > 0) return;
    visitors_.erase(visitor);
    if (Marks(Team(), object)) object.RemoveModifier(specification_.TriggerModifier->Id, 1);
}

void ServerObserverSpot::OnTeamChange(Common::Team before, Common::Team now) {
    ServerCaptureableObject::OnTeamChange(before, now);
    // Goes through a copy, so that a modifier call which leads back to OnEnter or OnExit cannot
    // invalidate the loop. When the spot passes from team A to team B, visitors of B lose the
    // modifier and those of A gain it.
    for (const auto& [instanceId, visitor] : std::map(visitors_)) {
        const auto object = visitor.Object.lock();
        if (!object) continue;
        if (Marks(before, *object)) object->RemoveModifier(specification_.TriggerModifier->Id, 1);
        if (Marks(now, *object)) object->AddModifier(*specification_.TriggerModifier, *this);
    }
}

}  // namespace Vornholt::Game::Server
