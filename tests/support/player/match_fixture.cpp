/*
 * Sets up a match for a test player and compares the client's picture of it with the host's. Play
 * starts the match, MakePeace takes the fighting out of it, and Put moves a tank on the host and
 * gives the client time to follow. Since both sides live in one process, OnHost and OnClient find
 * the counterpart of a tank by its instance id.
 */
#include "support/player/match_fixture.h"

#include <set>

#include "engine/core/text.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/motors/unit_targeting_motor.h"
#include "game/server/objectives/server_base.h"
#include "game/server/skills/placement.h"
#include "server/match/server_map_service.h"

namespace Vornholt::Game::Client {

using Server::ServerTank;

namespace {

// As sorted texts such as "Id x2", the modifiers of client and host can be compared whatever their
// order, and a failed test prints them readably.
std::set<std::string> ModifiersOf(const Core::IModifiableObject& object) {
    std::set<std::string> found;
    for (const auto& modifier : object.Modifiers())
        found.insert(Engine::Format("{0} x{1}", modifier->Specification.Id, modifier->CurrentStacks));
    return found;
}

}  // namespace

void MatchFixture::Play(int32_t teamSize, const std::string& tankId) {
    // The size has to be known before the match is entered.
    player.Lobby().Settings().TeamSize = teamSize;
    player.EnterMatch(tankId);
    Host().StartMatch();
    player.Wait(0.5f);
}

void MatchFixture::PlayInPeace(int32_t teamSize) {
    Play(teamSize);
    MakePeace();
}

void MatchFixture::MakePeace() {
    for (const auto& base : Host().All<Server::ServerBase>()) base->EnableMarchingCreeps = false;
    for (const auto& tank : Host().Tanks()) {
        // The AI goes first, or it could give a new order to attack after the one below has
        // cleared it.
        dynamic_cast<Server::ServerMapService&>(Host()).UninstallAI(*tank);
        tank->OrderAttack(nullptr, false);  // else the turret shoots on, as for a player who returns
    }
    Put(HostTank(), square);
    player.Wait(1.5f);  // the camera
}

void MatchFixture::Put(ServerTank& tank, const Vector3& position) {
    tank.SetPosition(position);
    // Setting the position changes only the host's tank; the announcement and the second of
    // waiting are for the client.
    Server::AnnouncePlacement(tank);
    player.Wait(1);
}

void MatchFixture::ExpectSameAsOnServer() {
    // Checks both directions: nothing on the client that the host lacks, then everything on the
    // host that the player's team should see.
    for (const auto& object : Match().MapObjects())
        EXPECT_TRUE(Host().FindMapObject(object->InstanceId())) << "a ghost: " << object->Name();
    for (const auto& original : Host().DestructibleObjects()) {
        if (!original->IsNetworkVisible(Match().PlayerTeam())) continue;
        SCOPED_TRACE(original->Name());
        const auto copy = Match().Find<ClientDestructibleObject>(original->InstanceId());
        // Ends the whole comparison at the first missing copy, since the checks below dereference
        // it.
        ASSERT_TRUE(copy);
        // At the end the client blows up the loser's towers by itself.
        if (Host().MatchResult() && original->SpecificationId() == "TowerDefense") continue;
        // Hulls are sent three times a second, and mend in between.
        EXPECT_NEAR(copy->HullPoints(), original->HullPoints(), 1 + original->HullRepair() / 2);
        EXPECT_EQ(ModifiersOf(*copy), ModifiersOf(*original));
        const auto* tank = dynamic_cast<const ServerTank*>(original.get());
        if (!tank) continue;
        for (const auto& slot : tank->Inventory().Slots) {
            // An empty slot has no item whose id could be looked up.
            if (slot.Empty()) continue;
            EXPECT_EQ(OnClient(*tank).GetItemLevel(slot.Type, slot.Item->Id), slot.Level) << slot.Item->Id;
        }
    }
}

ServerTank& MatchFixture::HostEnemy() {
    // Throws if the other team has no tank.
    return *Host().GetTanksOfTeam(Common::TeamExtensions::GetEnemyTeam(Match().PlayerTeam())).at(0);
}

ServerTank& MatchFixture::OnHost(const ClientTank& tank) {
    // An object that is missing or is not a tank stops the test here, as a reference cannot be
    // null.
    return dynamic_cast<ServerTank&>(Engine::Require(Host().FindMapObject(tank.InstanceId())));
}

ClientTank& MatchFixture::OnClient(const ServerTank& tank) {
    return Engine::Require(Match().Find<ClientTank>(tank.InstanceId()));
}

Vector2 MatchFixture::OnScreen(const Vector3& position) {
    const Vector3 point = Engine::Require(Engine::Camera::Main()).WorldToScreen(position);
    // The third coordinate is dropped, so a point behind the camera is not told apart.
    return {point.X, point.Y};
}

bool MatchFixture::HasDrawnParts(const ClientMapObject& object) {
    // One active renderer anywhere below the object is enough.
    return std::ranges::any_of(object.UnitObject()->GetComponentsInChildren<Engine::Renderer>(),
                               [](const auto* renderer) { return renderer->IsActive(); });
}

}  // namespace Vornholt::Game::Client
