#pragma once

#include <functional>

#include "game/server/objects/server_tank.h"
#include "support/match/match_harness.h"

// What a person does with a tank, in orders that a plan gives a few times a second:
//
//     ScriptedPerson anna(match.AddPlayer(Team::Team01));
//     match.Play();
//     match.AfterStep = [&] {
//         if (match.Service().CurrentTick() % ScriptedPerson::ThoughtTicks != 0) return;
//         anna.FightNearBy();
//         anna.DriveTo({250, 0, 242});
//     };
//     match.Run(60);
namespace Vornholt::Game::Server {

/// Acts only through the messages that a player's client sends, and sees only what the team sees. An order that changes
/// nothing is not sent again, and the dead do nothing.
class ScriptedPerson {
public:
    /// People give no more than four orders a second.
    static constexpr uint32_t ThoughtTicks = 8;

    explicit ScriptedPerson(ScriptedClient& client) : client_(client) {}

    ScriptedClient& Client() const { return client_; }
    ServerTank& Tank() const { return client_.Tank(); }

    // Seeing

    /// The nearest living thing of the enemy's that can be shot at, of any class or of one, whose edge is within so
    /// many metres; none when the team sees none.
    template <class Kind = ServerDestructibleObject>
    std::shared_ptr<ServerDestructibleObject> NearestEnemy(float distance) const {
        return NearestEnemy(distance, [](const auto& enemy) { return enemy.template Is<Kind>(); });
    }
    std::shared_ptr<ServerDestructibleObject> NearestEnemy(
        float distance, const std::function<bool(const ServerDestructibleObject&)>& counts) const;

    // Driving, with the joystick

    /// By the shortest path, around what stands in the way. Halts when so near.
    void DriveTo(const Vector3& place, float nearEnough = 3);
    void Halt();
    /// To the place where the tank is repaired.
    void DriveHome();

    // Fighting

    /// The gun fires whenever the target is in its range, until there is another one.
    void Attack(const ServerDestructibleObject& target);
    /// Casts the first skill that is ready and in range: at this enemy, or on the weakest friend if it is for friends.
    void UseSkills(const ServerDestructibleObject& enemy);
    /// Attacks the nearest enemy in range of the gun, tanks first, and returns it. Null when there is none.
    std::shared_ptr<ServerDestructibleObject> AttackNearBy();
    /// The same with all skills that are ready. False when there is none.
    bool FightNearBy();

    /// The shop buys what it recommends, as soon as there are credits.
    void BuyAsRecommended();

private:
    void Steer(const Vector3& heading);

    ScriptedClient& client_;
    std::vector<Vector3> corners_;
    Vector3 goal_, heading_, lastPlace_;
    double planAgainAt_ = 0, hasMovedAt_ = 0, evadesUntil_ = 0;  // fixed-step time
};

}  // namespace Vornholt::Game::Server
