/*
 * Drives every tank of the game data over flat ground and holds its times and distances against
 * limits. Each tank gets three fresh trials: straight ahead and stopping, turning at speed, and
 * going to a point. A trial steps its match tick by tick until a condition holds and turns the
 * ticks into seconds.
 */
#include <cstdio>

#include "engine/assets/resources.h"
#include "engine/core/layers.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/test_world.h"
#include "game/core/motors/hull_motor.h"
#include "game/core/records/tank_specification.h"
#include "support/arena/arena_match.h"
#include "support/arena/arena_unit.h"

namespace Vornholt::Game::Core {

/// A tank of the catalogue on a wide plain.
class DriveTest : public Engine::TestWorld {
protected:
    struct Trial {
        ArenaMatch Match;
        std::shared_ptr<ArenaUnit> Unit;
        HullMotor* Motor = nullptr;
        float FullSpeed = 0;

        explicit Trial(const TankSpecification& tank) : FullSpeed(tank.DriveSpeed) {
            Engine::Loop::Reset();
            SceneObject* ground = SceneObject::Create();
            ground->SetLayer(Engine::Layers::EnvironmentOpaque);
            // The box is 1 high, so with its centre at -0.5 its top lies at height 0.
            ground->SetPosition({0, -0.5f, 0});
            ground->AddComponent<Engine::BoxCollider>()->SetSize({900, 1, 900});
            SceneObject* object = SceneObject::Create();
            Unit = Match.Add(*object);
            Unit->Now.DriveSpeed = tank.DriveSpeed;
            Unit->Now.TurnSpeed = tank.TurnSpeed;
            Unit->SetUpMotors(*Instantiate(*tank.Model, object), Match);
            Motor = dynamic_cast<HullMotor*>(Unit->MovementMotor());
        }

        /// Seconds until then; 9 when it takes longer.
        template <class Happens>
        float Until(Happens&& happens) {
            // Steps before it asks, so the rest before a start is not taken for an arrival, and
            // the shortest answer is 1/32. After 9 * 32 = 288 ticks it gives up with 9, which
            // breaks each time limit of the test.
            int ticks = 0;
            do {
                Match.Step();
            } while (++ticks < 9 * 32 && !happens());
            return float(ticks) / 32;
        }
        // The share of the velocity that points along yaw. Velocity counts per tick, so the
        // division makes it comparable with FullSpeed: 0.25 a tick at 32 ticks a second is 8.
        float Towards(float yaw) const {
            return Dot(Motor->Velocity(), Quaternion::Euler(0, yaw, 0) * Vector3::Forward) / Match.SecondsPerTick();
        }
        float SecondsToTurn(float yaw) {
            Motor->SetTargetDirection(Quaternion::Euler(0, yaw, 0) * Vector3::Forward);
            Match.Step();
            return Until([&] { return Towards(yaw) > FullSpeed * 0.9f; });
        }
    };
};

TEST_F(DriveTest, EveryTankGathersSpeedTurnsAndStopsWhereItIsSent) {
    const bool prints = std::getenv("DRIVES");
    for (const std::string& id : Engine::Resources::Store().Ids("GameData/MapObjects/")) {
        const auto* tank = Engine::Resources::Load<const TankSpecification>(id);
        // The folder holds other records too, for which Load gives null.
        if (!tank) continue;
        SCOPED_TRACE(id);
        Trial straight(*tank);
        ASSERT_TRUE(straight.Motor);
        straight.Motor->SetTargetDirection(Vector3::Forward);
        const float start = straight.Until([&] { return straight.Motor->IsDriving(); });
        EXPECT_LT(start, 2.5f) << "to full speed";
        const float from = straight.Unit->Position().Z;
        straight.Motor->SetTargetNone();
        straight.Match.Step();
        straight.Until([&] { return straight.Motor->State.CurrentVelocity == 0; });
        const float stop = straight.Unit->Position().Z - from;
        EXPECT_LT(stop, 8);

        Trial turning(*tank);
        // Brings the tank to speed first. Each turn then starts from the heading of the one
        // before, so 45, 135 and -45 make turns of 45, 90 and 180 degrees.
        turning.SecondsToTurn(0);
        const float slight = turning.SecondsToTurn(45), sharp = turning.SecondsToTurn(135);
        const float back = turning.SecondsToTurn(-45);
        EXPECT_LT(slight, 1);
        EXPECT_LT(sharp, 3);
        EXPECT_LT(back, 4);

        Trial sent(*tank);
        const Vector3 goal{-15, 0, 10};
        sent.Motor->SetTargetPoint(goal);
        const float arrival = sent.Until([&] { return sent.Motor->State.CurrentVelocity == 0; });
        EXPECT_LT(arrival, 5);
        EXPECT_LT(Distance(sent.Unit->Position(), goal), 0.6f);
        if (prints) {
            std::printf(
                "%-8s %4.1f m/s after %.2f s, stops in %.1f m; turns 45, 90, 180 degrees in %.2f, %.2f, %.2f s\n",
                tank->Id.c_str(), tank->DriveSpeed, start, stop, slight, sharp, back);
        }
    }
}

}  // namespace Vornholt::Game::Core
