// Bots fight, and everything that a client of each team receives is held against what that team has in sight.
#include <gmock/gmock.h>

#include <set>

#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_specification.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/motors.h"
#include "protocol/match/server_to_client/movement.h"
#include "protocol/match/server_to_client/units.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {
namespace {

using namespace ToClient;
using Common::Team;

/// The instance of a message, if it is of one of these classes.
template <class... Messages>
std::optional<int32_t> InstanceOf(const Net::Message& message) {
    std::optional<int32_t> id;
    const auto read = [&](const auto* known) { id = known ? known->InstanceId : id; };
    (read(dynamic_cast<const Messages*>(&message)), ...);
    return id;
}

/// Where a message says that its instance is.
std::optional<Vector3> PlaceIn(const Net::Message& message) {
    if (const auto* jump = dynamic_cast<const ChangeMapObjectPositionRotation*>(&message)) return jump->Position;
    if (const auto* state = dynamic_cast<const TankMovementMotorSynchronization*>(&message)) return state->Position;
    return {};
}

/// The places in a message that are not those of its own instance.
std::vector<std::optional<Vector3>> TargetsOf(const Net::Message& message) {
    if (const auto* flight = dynamic_cast<const ProjectileSetTarget*>(&message)) return {flight->TargetPoint};
    if (const auto* force = dynamic_cast<const ApplyMovementForce*>(&message)) return {force->MovementForceTarget};
    if (const auto* effect = dynamic_cast<const AddUnitEffect*>(&message)) return {effect->PositionOffset};
    if (const auto* link = dynamic_cast<const LinkedEffectSetupLink*>(&message))
        return {link->SourcePosition, link->TargetPosition};
    if (const auto* command = dynamic_cast<const UnitTargetingMotorTarget*>(&message))
        return {command->TargetPoint, command->FinalTargetPoint};
    return {};
}

/// Reads a client's messages as a cheater would.
class Eavesdropper {
public:
    Eavesdropper(MatchHarness& match, ScriptedClient& client)
        : service_(match.Service()), client_(client), team_(client.Tank().Team()) {
        for (const auto& object : service_.MapObjects()) {
            Knowledge& known = Meet(*object);
            known.IsOwn = object->Team() == team_;
            known.Place = object->Position();
        }
    }

    /// Each kind once, with the tick of its first time.
    std::map<std::string, uint32_t> Leaks;
    /// The classes of the messages about foreign objects that were checked.
    std::set<std::string> Checked;

    /// After every step.
    void Listen() {
        // A tick begins with the spotting, so the flags are about the objects and places of the step before.
        for (const auto& [object, place] : std::exchange(objects_, {})) Watch(*object, place);
        for (const auto& object : service_.MapObjects()) {
            if (!known_.contains(object->InstanceId())) Watch(*object, object->Position());
            objects_.emplace_back(object, object->Position());
        }
        // A step late, when the spotting has judged the places to which the last tick has moved things.
        for (const auto& message : std::exchange(unchecked_, std::exchange(client_.Messages, {}))) Check(*message);
    }

private:
    /// What the team may know of an object.
    struct Knowledge {
        std::string What;
        bool IsOwn = false;
        std::optional<uint32_t> SightTick{};
        std::optional<Vector3> Place{};
    };

    Knowledge& Meet(const ServerMapObject& object) {
        const auto [entry, isNew] = known_.try_emplace(object.InstanceId(), object.SpecificationId());
        // Creeps and the guards of the map appear at places that everybody knows.
        const bool isOfTheMap = object.Is<ServerLaneUnit>() || (object.Is<ServerUnit>() && !object.Creator());
        if (isNew && isOfTheMap) entry->second.Place = object.Position();
        return entry->second;
    }

    void Watch(const ServerMapObject& object, const Vector3& place) {
        Knowledge& known = Meet(object);
        known.IsOwn = object.Team() == team_;
        if (!object.IsNetworkVisible(team_)) return;
        known.SightTick = service_.CurrentTick();
        known.Place = place;
    }

    bool IsInSight(const Knowledge& known) const {
        constexpr uint32_t ticksUnderWay = 2;
        return known.IsOwn || (known.SightTick && service_.CurrentTick() - *known.SightTick <= ticksUnderWay);
    }

    static bool IsNoNews(const Knowledge& known, const Vector3& place) {
        constexpr float metresOfAStep = 3;
        return known.Place && Distance(*known.Place, place) < metresOfAStep;
    }

    void Check(const Net::Message& message) {
        const auto id = InstanceOf<CreateUnit, UnitTargetingMotorTarget, UnitTargetingMotorSynchronization,
                                   MapObjectPosition, ChangeMapObjectPositionRotation, ApplyMovementForce,
                                   UnitMovementState, UnitForcedMovement, UnitMoveToPosition, UnitMoveInDirection,
                                   ProjectileSetTarget, LinkedEffectSetupLink, AddUnitEffect>(message);
        if (!id) return;
        const std::string name = Net::ShortName(&typeid(message));
        Knowledge& subject = known_[*id];
        const auto* creation = dynamic_cast<const CreateUnit*>(&message);
        if (creation && subject.What.empty()) subject = {*creation->UnitId, creation->Team == int32_t(team_)};
        if (!subject.IsOwn) Checked.insert(name);
        const std::optional<Vector3> place = creation ? creation->Position : PlaceIn(message);
        const bool isStillSeen = subject.IsOwn || subject.SightTick == service_.CurrentTick();
        if (place ? !isStillSeen && !IsNoNews(subject, *place) : !IsInSight(subject))
            Leaks.emplace(name + " of " + subject.What, service_.CurrentTick());

        for (const auto& target : TargetsOf(message)) {
            for (const auto& tank : service_.Tanks()) {
                const Knowledge& known = known_[tank->InstanceId()];
                if (!target || IsInSight(known) || IsNoNews(known, *target)) continue;
                if (Distance(target->Flat(), tank->Position().Flat()) > 0.01f) continue;
                Leaks.emplace(name + " of " + subject.What + " points at a hidden tank", service_.CurrentTick());
            }
        }
    }

    IServerMapService& service_;
    ScriptedClient& client_;
    const Team team_;
    std::vector<std::pair<std::shared_ptr<ServerMapObject>, Vector3>> objects_;
    std::vector<std::shared_ptr<const Net::Message>> unchecked_;
    std::map<int32_t, Knowledge> known_;
};

class SecrecyTest : public testing::Test {
protected:
    /// Every tank of the game takes part, and both clients log in again three times a minute.
    void Fight(int minutes) {
        std::map<Team, ScriptedClient*> clients;
        for (const auto* tank : ServerContext::Current().ResourceManager()->Tanks()) {
            if (!tank->BotTank) continue;
            const Team team = Common::Teams::PlayerTeams[match.Setup.Players.size() % 2];
            if (clients.contains(team)) {
                match.AddBot(team, tank->Id, Common::BotMode::UtilityAI);
            } else {
                clients[team] = &match.AddPlayer(team, tank->Id);
                match.Setup.Players.back().SimulateAsBot = true;
            }
        }
        match.Prepare();

        std::vector<Eavesdropper> listeners;
        for (const auto& [team, client] : clients) listeners.emplace_back(match, *client);
        match.AfterStep = [&] { std::ranges::for_each(listeners, &Eavesdropper::Listen); };
        match.Service().StartMatch();
        for (int third = 0; third < 3 * minutes && !match.RunUntil([&] { return HasEnded(); }, 20); ++third) {
            for (const auto& [team, client] : clients) client->Login();
        }
        match.Step(2);
        match.AfterStep = nullptr;

        for (Eavesdropper& listener : listeners) {
            EXPECT_THAT(listener.Leaks, testing::IsEmpty());
            checked.merge(listener.Checked);
        }
    }

    bool HasEnded() const { return match.Service().MatchResult() != nullptr; }

    MatchHarness match;
    std::set<std::string> checked;
};

TEST_F(SecrecyTest, TheFirstMinutesTellNoPlaceOfAnEnemyOutOfSight) {
    Fight(2);
    EXPECT_THAT(checked, testing::IsSupersetOf({"CreateUnit", "TankMovementMotorSynchronization"}));
}

using LongSecrecyTest = SecrecyTest;

TEST_F(LongSecrecyTest, AWholeMatchTellsNoPlaceOfAnEnemyOutOfSight) {
    Fight(60);
    ASSERT_TRUE(HasEnded());
    EXPECT_EQ(match.Service().MatchResult()->EndReason, Common::MatchEndReason::EndMatch);
    EXPECT_THAT(checked, testing::IsSupersetOf({"CreateUnit", "TankMovementMotorSynchronization", "ProjectileSetTarget",
                                                "LinkedEffectSetupLink", "AddUnitEffect", "ApplyMovementForce"}));
}

}  // namespace
}  // namespace Vornholt::Game::Server
