// What each team knows of an object, and what its clients are told about that.
#include <algorithm>

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objectives/server_hideout.h"
#include "game/server/objects/server_map_object.h"
#include "protocol/match/server_to_client/appearance.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::Game::Server {

using Common::Teams;

namespace {

const SceneObject* SceneObjectOf(const ServerMapObject* object) { return object ? object->UnitObject() : nullptr; }

}  // namespace

// --- Lines of sight

bool ServerMapObject::AnyUncovered() const {
    return std::ranges::any_of(Teams::AllTeams, [this](auto team) { return IsUncovered(team); });
}

bool ServerMapObject::AnyUnhidden() const {
    return std::ranges::any_of(Teams::AllTeams, [this](auto team) { return IsUnhidden(team); });
}

std::vector<Vector3> ServerMapObject::SpottingMarks() const {
    // An object without marks of its own is tested at one point above its position. If it has
    // marks and all of them are gone, the list is empty, and TestSpotting finds no line from or to
    // it.
    if (!hasSpottingMarks_) return {Position() + Vector3::Up};
    std::vector<Vector3> marks;
    for (const auto& mark : spottingMarks_) {
        if (mark) marks.push_back(mark->Position());
    }
    return marks;
}

bool ServerMapObject::TestSpotting(const ServerMapObject& other) const {
    const float radius = SightRadius();
    // Squares are compared to spare the root; an object exactly at the sight radius is still in
    // range.
    if ((other.Position() - Position()).SqrMagnitude() > radius * radius) return false;

    // Three roots let a ray through: the hideout of this object, that of the other one if it is
    // already unhidden for this team, and the other object itself if it is a hideout.
    const std::array seenThrough{SceneObjectOf(activeHideout_.get()),
                                 other.IsUnhidden(Team()) ? SceneObjectOf(other.activeHideout_.get()) : nullptr,
                                 SceneObjectOf(other.As<ServerHideout>())};
    const auto blocks = [&](Engine::Collider& collider) {
        return std::ranges::find(seenThrough, collider.Object()->Root()) == seenThrough.end();
    };
    constexpr uint32_t layers = Core::CommonStatics::EnvironmentOpaqueLayerMask | Core::CommonStatics::HideoutLayerMask;

    const std::vector<Vector3> targets = other.SpottingMarks();
    for (const Vector3& from : SpottingMarks()) {
        for (const Vector3& to : targets) {
            // One free line is enough. With 2 marks here and 3 there, up to 6 rays are cast; each
            // ends at its target mark, so a wall behind it blocks nothing.
            if (!Engine::Physics::RayNearest(from, to - from, Distance(from, to), layers, blocks)) return true;
        }
    }
    return false;
}

// --- The flags

const ServerMapObject::TeamKnowledge ServerMapObject::NoKnowledge;

ServerMapObject::TeamKnowledge& ServerMapObject::WritableKnowledge(Common::Team team) {
    if (team == Common::Team::TeamInvalid) throw std::invalid_argument("teamIn must not be InvalidTeam");
    return knowledge_[static_cast<size_t>(team)];
}

void ServerMapObject::SetVisibleByTeam(Common::Team team) {
    TeamKnowledge& known = WritableKnowledge(team);
    known.Visible = known.NetworkVisible = true;
}

// Visible is left as it is: network sight alone does not make the object seen, while
// SetVisibleByTeam grants both.
void ServerMapObject::SetNetworkVisibleByTeam(Common::Team team) { WritableKnowledge(team).NetworkVisible = true; }

void ServerMapObject::SetHiddenByTeam(Common::Team team) {
    TeamKnowledge& known = WritableKnowledge(team);
    known.Visible = known.NetworkVisible = false;
}

void ServerMapObject::SetVisible() {
    for (const auto team : Teams::AllTeams) SetVisibleByTeam(team);
}

// A round starts here: the flags move to their Was twins, the Set methods fill them anew, and
// UpdateNetworkVisibility reports the differences. An object that was seen last round and is not
// set again ends with WasVisible true and Visible false. A second call before the update would
// wipe out that difference.
void ServerMapObject::ClearVisibilityFlags() {
    for (TeamKnowledge& known : knowledge_) {
        known.WasVisible = std::exchange(known.Visible, false);
        known.WasNetworkVisible = std::exchange(known.NetworkVisible, false);
    }
}

void ServerMapObject::UpdateNetworkVisibility() {
    if (destroyed_) {
        SendPendingDestruction();
        return;
    }
    // The other two teams have no clients.
    for (const auto team : Teams::PlayerTeams) {
        TeamKnowledge& known = WritableKnowledge(team);
        if (known.NetworkVisible) {
            // Once sight is lost these stay at the last place seen, which CreateMapObjectMessage
            // then gives out.
            known.Position = Position();
            known.Rotation = Rotation();
        }
        // Network visibility goes first, since its handler sends the creation; SendToCreated would
        // hold back the news about Visible from a team that has not got the object yet.
        if (known.NetworkVisible != known.WasNetworkVisible) {
            OnNetworkVisibilityChanged(mapService_.GetClientsOfTeam(team), known.NetworkVisible);
        }
        if (known.Visible != known.WasVisible) OnVisibilityChanged(mapService_.GetClientsOfTeam(team), known.Visible);
    }
}

// --- Telling the clients

void ServerMapObject::OnNetworkVisibilityChanged(Clients clients, bool networkVisible) {
    if (destroyed_) return;
    for (const auto team : Teams::PlayerTeams) {
        if (IsNetworkVisible(team) && !IsCreated(team)) SendCreation(team);
    }
    auto message = NewMessage<ToClient::ContactBroken>();
    message->NetworkVisible = networkVisible;
    SendToCreated(clients, message);
}

void ServerMapObject::OnVisibilityChanged(Clients clients, bool visible) {
    if (destroyed_) return;
    auto message = NewMessage<ToClient::MapObjectState>();
    message->Visible = visible;
    SendToCreated(clients, message);
}

void ServerMapObject::OnNetworkInstanceReconnect(ServerMapClient& client) {
    const Common::Team team = client.Team();
    // Created is noted for a team, not for a single client, so one who returns needs the creation
    // again before the two handlers tell him the present state.
    if (IsCreated(team)) mapService_.SendTo(&client, CreateMapObjectMessage(team));
    const std::array clients{&client};
    OnNetworkVisibilityChanged(clients, IsNetworkVisible(team));
    OnVisibilityChanged(clients, IsVisible(team));
}

MessageToClient ServerMapObject::CreateMapObjectMessage(Common::Team team) const {
    auto message = NewMessage<ToClient::CreateUnit>();
    message->UnitId = SpecificationId();
    message->Name = name_;
    message->Team = static_cast<int32_t>(Team());
    message->OwnerId = owner_ ? owner_->ClientId : 0;
    message->PlayerName = owner_ ? owner_->PlayerName : "";
    // Logging in again must not tell a player where his enemies have gone.
    const TeamKnowledge& known = Knowledge(team);
    // If an enemy was last seen at x = 10 and has since gone to x = 50, a client who logs in again
    // gets 10. The object's own team gets the true place in any case.
    const bool upToDate = known.NetworkVisible || team == Team();
    message->Position = upToDate ? Position() : known.Position;
    message->Rotation = upToDate ? Rotation() : known.Rotation;
    return message;
}

void ServerMapObject::SendCreation(Common::Team team) {
    TeamKnowledge& known = WritableKnowledge(team);
    // Written before the message is built, because CreateMapObjectMessage reads them for an enemy
    // team without network sight.
    known.Position = Position();
    known.Rotation = Rotation();
    known.Created = true;
    mapService_.SendTo(team, CreateMapObjectMessage(team));
}

void ServerMapObject::SendDestruction(Common::Team team) {
    WritableKnowledge(team).Created = false;
    mapService_.SendTo(team, std::make_shared<ToClient::DestroyUnit>(InstanceId()));
}

/// To the teams that can tell now. The object leaves the match when no team has it any more.
void ServerMapObject::SendPendingDestruction() {
    bool pending = false;
    for (const auto team : Teams::PlayerTeams) {
        const TeamKnowledge& known = Knowledge(team);
        if (!known.Created) continue;
        // A team is told when it sees the object or has just got it into network sight. If one
        // team looks on and the other lost contact earlier, the first is told now, and the object
        // stays in the match until the second has it in sight again.
        if (known.Visible || (known.NetworkVisible && !known.WasNetworkVisible)) {
            SendDestruction(team);
        } else {
            pending = true;
        }
    }
    // RemoveObject may end this object, so nothing may follow it.
    if (!pending) mapService_.RemoveObject(this);
}

void ServerMapObject::SendToCreated(Clients clients, const MessageToClient& message) const {
    for (const ServerMapClient* client : clients) {
        if (IsCreated(client->Team())) mapService_.SendTo(client, message);
    }
}

void ServerMapObject::SendTo(ServerPlayerPredicate receivers, const MessageToClient& message) const {
    mapService_.SendToAllIf(message, [this, receivers](const ServerMapClient& client) {
        const TeamKnowledge& known = Knowledge(client.Team());
        // This holds for the owner too: IsNetworkVisibleOrOwner reaches him out of sight, but only
        // if his team has had the creation.
        if (!known.Created) return false;
        switch (receivers) {
            case ServerPlayerPredicate::IsNetworkVisible:
                return known.NetworkVisible;
            case ServerPlayerPredicate::IsNetworkVisibleOrOwner:
                return known.NetworkVisible || &client == owner_;
            case ServerPlayerPredicate::IsVisible:
                return known.Visible;
            case ServerPlayerPredicate::IsVisibleAndNotSameTeam:
                return known.Visible && client.Team() != Team();
        }
        return false;
    });
}

// Neither Created nor sight is asked for here, unlike in SendTo.
void ServerMapObject::SendToOwner(const MessageToClient& message) const { mapService_.SendTo(owner_, message); }

}  // namespace Vornholt::Game::Server
