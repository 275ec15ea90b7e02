/*
 * Checks how a targeting motor hands itself from one controller to the next, and what it tells
 * them about its commands. Each Driver appends its name and a sign to one shared string, so a
 * single comparison covers who was told, what, and in which order. Further tests follow a command
 * from the setter to the units it names and to its end. MotorCommandCheck needs no motor and asks
 * only which commands may be carried out at all.
 */
#include "game/core/motors/unit_targeting_motor.h"

#include "engine/test_world.h"
#include "game/core/motors/driving_ground.h"
#include "game/core/motors/motor_command_check.h"

namespace Vornholt::Game::Core {

using Common::TargetingSystem;
using Common::TargetingType;

namespace {

/// Notes all that a motor tells it: + acquired, - lost, f failed, ! finished.
class Driver final : public IUnitTargetingController {
public:
    // Keeps a reference, so the string has to outlive the driver.
    explicit Driver(std::string& heard, char name) : heard_(heard), name_(name) {}

    void OnTargetingMotorAcquired(UnitTargetingMotor&) override { Hear('+'); }
    void OnTargetingMotorLost(UnitTargetingMotor&) override { Hear('-'); }
    void OnTargetingMotorTargetingFailed(UnitTargetingMotor&) override { Hear('f'); }
    void OnTargetingMotorTargetingFinished(UnitTargetingMotor&) override { Hear('!'); }

private:
    void Hear(char what) { (heard_ += name_) += what; }

    std::string& heard_;
    char name_;
};

class TargetingMotorTest : public Engine::TestWorld {
protected:
    // Empties the log as it reads it, so each check sees only what was heard since the last one.
    std::string Heard() { return std::exchange(heard_, ""); }

    ArenaMatch match;
    std::shared_ptr<ArenaUnit> unit = PutUnit(match, {}), other = PutUnit(match, {0, 0, 20});
    UnitTargetingMotor& motor = *unit->MovementMotor();
    // Declared before the drivers because they bind to it, and therefore destroyed after them.
    std::string heard_;
    Driver a{heard_, 'a'}, b{heard_, 'b'}, c{heard_, 'c'};
};

TEST_F(TargetingMotorTest, PassesFromControllerToController) {
    // With false a controller queues even when nobody is active; the release is what moves it up.
    motor.TryToActivateController(a, false);
    EXPECT_EQ(motor.ActiveController(), nullptr) << "only waits";
    motor.ReleaseActiveController();
    EXPECT_EQ(Heard(), "a+");
    // A controller that is active already and asks again is told so again, without losing the
    // motor in between.
    motor.TryToActivateController(a, false);
    EXPECT_EQ(Heard(), "a+");

    motor.TryToActivateController(b, false);
    // c takes the waiting place from b, which hears that it lost although it was never active.
    motor.TryToActivateController(c, false);
    EXPECT_EQ(Heard(), "b-") << "one waits at most";
    motor.ReleaseActiveController();
    EXPECT_EQ(Heard(), "a-c+");

    motor.LockActiveController(true);
    // Even true does not break the lock: a is put in the waiting place, which shows when c is
    // removed.
    motor.TryToActivateController(a, true);
    EXPECT_EQ(Heard(), "");
    motor.RemoveController(c);
    EXPECT_EQ(Heard(), "a+") << "who removes himself hears nothing";
    motor.TryToActivateController(b, true);
    EXPECT_EQ(Heard(), "a-b+") << "the lock ended with the controller that had it";

    motor.RemoveController(b);
    EXPECT_EQ(motor.ActiveController(), nullptr);
}

TEST_F(TargetingMotorTest, ForgetsControllersThatDie) {
    auto guest = std::make_unique<Driver>(heard_, 'g');
    motor.TryToActivateController(*guest, true);
    motor.LockActiveController(true);
    guest.reset();
    EXPECT_EQ(motor.ActiveController(), nullptr);
    // Both calls come after the active controller's death and must not reach for it. The log at
    // the end holds nothing between g+ and a+, and the lock did not keep a out either.
    motor.SetTargetNone();
    motor.FinishCommand();
    motor.TryToActivateController(a, true);
    EXPECT_EQ(Heard(), "g+a+");
}

TEST_F(TargetingMotorTest, ResolvesTheUnitsThatACommandNames) {
    // The last argument names the final target only, so the motor has no target object for the
    // point itself.
    motor.SetTargetPoint({1, 2, 3}, {}, {}, false, {}, other.get());
    EXPECT_EQ(motor.TargetObject(), nullptr);
    EXPECT_EQ(motor.FinalTargetObject(), other);

    // Finishing stamps the command with the match's current tick; the next SetTarget call brings a
    // new command that is open again.
    motor.FinishCommand();
    const MotorCommandPtr finished = motor.CurrentCommand();
    EXPECT_EQ(finished->FinishedTick, match.CurrentTick());
    motor.SetTargetUnit(*other);
    EXPECT_FALSE(motor.Finished());
    EXPECT_EQ(motor.TargetObject(), other);

    auto stranger = std::make_shared<MotorCommand>(*motor.CurrentCommand());
    // An id that the match cannot resolve leaves the motor without a target object instead of
    // failing.
    stranger->TargetUnit = 77;
    motor.SetTarget(stranger);
    EXPECT_EQ(motor.TargetObject(), nullptr);
}

TEST_F(TargetingMotorTest, TellsNobodyWhileTicksAreReplayed) {
    motor.TryToActivateController(a, true);
    motor.SetTargetDirection(Vector3::Right);
    // The command does end, only the controller is not told. Interrupting it once more with events
    // on is reported, although it had finished before.
    motor.TriggerEvents = false;
    motor.InterruptCommand();
    EXPECT_TRUE(motor.Finished());
    EXPECT_EQ(Heard(), "a+");
    motor.TriggerEvents = true;
    motor.InterruptCommand();
    EXPECT_EQ(Heard(), "af");
}

TEST(MotorCommandCheck, LetsOnlyCompleteAndFiniteCommandsThrough) {
    // Sets the type on an otherwise default command and then applies the change, so each line
    // shows the effect of one field.
    const auto passes = [](TargetingType type, auto&& change) {
        MotorCommand command;
        command.TargetingType = type;
        change(command);
        return CanBeCarriedOut(command);
    };
    const auto nothing = [](MotorCommand&) {};
    EXPECT_TRUE(passes(TargetingType::None, nothing));
    EXPECT_FALSE(passes(TargetingType::Direction, nothing));
    EXPECT_FALSE(passes(TargetingType::Point, nothing));
    EXPECT_FALSE(passes(TargetingType::Unit, nothing));
    // A value outside the enum can be made by a cast and has to be refused too.
    EXPECT_FALSE(passes(TargetingType(9), nothing));
    // A direction does not make up for the missing point: each type asks for its own field.
    EXPECT_FALSE(passes(TargetingType::Point, [](MotorCommand& c) { c.TargetDirection = Vector3::Up; }));
    EXPECT_TRUE(passes(TargetingType::Unit, [](MotorCommand& c) { c.TargetUnit = 4; }));
    EXPECT_TRUE(passes(TargetingType::Direction, [](MotorCommand& c) { c.TargetDirection = Vector3::Up; }));

    for (const float bad : {NAN, INFINITY, -INFINITY}) {
        EXPECT_FALSE(passes(TargetingType::Point, [&](MotorCommand& c) { c.TargetPoint = Vector3{0, bad, 0}; }));
        // Also what this kind of target does not need: it goes on to others.
        EXPECT_FALSE(passes(TargetingType::None, [&](MotorCommand& c) { c.TargetDirection = Vector3{bad, 0, 0}; }));
        EXPECT_FALSE(passes(TargetingType::None, [&](MotorCommand& c) { c.FinalTargetPoint = Vector3{0, 0, bad}; }));
        EXPECT_FALSE(passes(TargetingType::None, [&](MotorCommand& c) { c.Range = bad; }));
        EXPECT_FALSE(passes(TargetingType::None, [&](MotorCommand& c) { c.TraverseSpeed = bad; }));
    }
}

TEST_F(TargetingMotorTest, TheWaitingControllerFollowsOneThatDiesWithTheLock) {
    auto guest = std::make_unique<Driver>(heard_, 'g');
    motor.TryToActivateController(*guest, true);
    motor.LockActiveController(true);
    motor.TryToActivateController(a, true);
    guest = nullptr;
    // No call to the motor follows the death here, so the match's step alone has to notice it and
    // move a up.
    match.Step();
    EXPECT_EQ(Heard(), "g+a+");
}

}  // namespace

}  // namespace Vornholt::Game::Core
