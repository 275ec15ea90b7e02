/*
 * Flies a squadron of small craft around an anchor, as an effect without physics.
 * SquadronMovementEffect launches the craft one by one and steers each in every frame through its
 * phases: along the start points, round the way points, then down the end points, after which its
 * object is destroyed. Enter makes every change of phase and passes it on to the craft's
 * AttackEffect, if it has one, which fires only during the circuit. The craft share one end time,
 * and the list of craft is emptied only when the effect is disabled.
 */
#include <algorithm>
#include <limits>
#include <numbers>

#include "engine/core/field_table.h"
#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Core {

using Engine::Time;

namespace {

// A craft goes through these in this order and never back.
enum class FlightPhase { TakeOff, Flying, Landing, Landed };

/// On a craft of a squadron: fires while the craft flies its circuit. The shots end by themselves.
class AttackEffect final : public Component {
public:
    Ref<SceneObject> effectObjectTemplate, projectileSpawnPoint;
    float attackSpeed = 1;  // seconds between two shots
    // Written by SquadronMovementEffect::Enter; this class only reads it.
    FlightPhase Phase = FlightPhase::TakeOff;

    // The first wait already runs during take-off. A craft that takes longer than attackSpeed to
    // reach its circuit fires as soon as it is there.
    void OnStart() override { nextAttackTime_ = Time::GameTime() + attackSpeed; }
    void OnFrame() override {
        if (Phase != FlightPhase::Flying || Time::GameTime() < nextAttackTime_) return;
        // Counted from now and not from the time that was due, so a long frame costs shots instead
        // of causing a burst.
        nextAttackTime_ = Time::GameTime() + attackSpeed;
        Engine::Instantiate(*effectObjectTemplate, projectileSpawnPoint->Position(), projectileSpawnPoint->Rotation())
            ->SetParent(Object());
    }

    static void Fields(auto&& f) {
        f(Member<&AttackEffect::effectObjectTemplate>);
        f(Member<&AttackEffect::projectileSpawnPoint>);
        f(Member<&AttackEffect::attackSpeed>);
    }

private:
    double nextAttackTime_ = 0;
};

/// Small craft take off one after another from the anchor, which is the parent of this object, circle it, and land.
class SquadronMovementEffect final : public Component {
public:
    Ref<SceneObject> unitObjectTemplate;
    int32_t unitAmount = 1;
    float delay = 0;            // seconds between two launches
    float StartAngleRange = 0;  // degrees over which the circuits are spread
    /// Seconds from when the last craft has begun its circuit until all land.
    float duration = std::numeric_limits<float>::infinity();
    float velocityMin = 10, velocityMax = 10;  // of the cruise
    // Shares of the cruise speed; the last two per second.
    float startVelocityFactor = 0.25f, endVelocityFactor = 0.25f, accelerationFactor = 0.25f,
          deccelerationFactor = 0.25f;
    float turnSpeedFactor = 0.5f;  // radians per metre
    float minApproximation = 1;    // squared distance at which a point is reached
    // From the anchor. The circuit does not turn with it.
    Vector3 spawnPointOffset;
    std::vector<Vector3> defaultStartPoints, defaultWayPoints, defaultEndPoints;

    void OnFrame() override {
        // Anchor() dereferences the parent, so nothing below may run without one.
        if (!Object()->Parent()) return;
        // At most one launch per frame, and before the loop, because adding to the vector may move
        // the craft that the loop refers to. Landed craft stay in the list and count here, so they
        // are not replaced.
        if (unitObjectTemplate && std::ssize(crafts_) < unitAmount && Time::GameTime() >= nextSpawnTime_) Launch();
        for (Craft& craft : crafts_) {
            // Tested in the order of the phases, so that a craft that ends one phase begins the
            // next in the same frame. A landed craft matches none of them, and its destroyed
            // object is not touched.
            if (craft.Phase == FlightPhase::TakeOff) TakeOff(craft);
            if (craft.Phase == FlightPhase::Flying) Circle(craft);
            if (craft.Phase == FlightPhase::Landing) Land(craft);
        }
    }

    /// The next use of a pooled effect begins with a new squadron.
    void OnDisable() override {
        // With the list empty, Launch counts from the first craft again.
        for (const Craft& craft : std::exchange(crafts_, {})) Engine::Destroy(craft.Object.Get());
    }

    static void Fields(auto&& f) {
        f(Member<&SquadronMovementEffect::unitObjectTemplate>);
        f(Member<&SquadronMovementEffect::unitAmount>);
        f(Member<&SquadronMovementEffect::delay>);
        f(Member<&SquadronMovementEffect::StartAngleRange>);
        f(Member<&SquadronMovementEffect::duration>);
        f(Member<&SquadronMovementEffect::velocityMin>);
        f(Member<&SquadronMovementEffect::velocityMax>);
        f(Member<&SquadronMovementEffect::startVelocityFactor>);
        f(Member<&SquadronMovementEffect::endVelocityFactor>);
        f(Member<&SquadronMovementEffect::accelerationFactor>);
        f(Member<&SquadronMovementEffect::deccelerationFactor>);
        f(Member<&SquadronMovementEffect::turnSpeedFactor>);
        f(Member<&SquadronMovementEffect::minApproximation>);
        f(Member<&SquadronMovementEffect::spawnPointOffset>);
        f(Member<&SquadronMovementEffect::defaultStartPoints>);
        f(Member<&SquadronMovementEffect::defaultWayPoints>);
        f(Member<&SquadronMovementEffect::defaultEndPoints>);
    }

private:
    // Speed is the present speed in metres per second and CruiseSpeed the one it is measured
    // against. NextPoint is an index into the points of the current phase.
    struct Craft {
        Ref<SceneObject> Object;
        Quaternion CircuitTurn;
        float CruiseSpeed, Speed;
        FlightPhase Phase = FlightPhase::TakeOff;
        size_t NextPoint = 0;
    };

    const SceneObject& Anchor() const { return *Object()->Parent(); }
    Vector3 BesideAnchor(const Vector3& point) const { return Anchor().Position() + Anchor().Rotation() * point; }

    void Launch() {
        SceneObject* object =
            Engine::Instantiate(*unitObjectTemplate, BesideAnchor(spawnPointOffset), Anchor().Rotation());
        object->SetParent(Object());
        // Four craft over 360 degrees get 0, 90, 180 and 270. The last stays one share short of
        // the range, so that on a full circle it does not coincide with the first. The division is
        // sound because a launch needs unitAmount to be at least 1.
        const float angle = StartAngleRange / static_cast<float>(unitAmount) * static_cast<float>(crafts_.size());
        const float speed = Engine::Random::Effects().Range(velocityMin, velocityMax);
        crafts_.push_back({object, Quaternion::AngleAxis(angle, Vector3::Up), speed, speed * startVelocityFactor});
        nextSpawnTime_ = Time::GameTime() + delay;
    }

    // NextPoint goes back to 0 because each phase has its own list of points.
    void Enter(Craft& craft, FlightPhase phase) {
        craft.Phase = phase;
        craft.NextPoint = 0;
        if (auto* guns = craft.Object->GetComponent<AttackEffect>()) guns->Phase = phase;
        // Every craft that joins the circuit moves the common end back, so those still circling
        // then leave it together. An infinite duration keeps them up until the effect is disabled.
        if (phase == FlightPhase::Flying) endTime_ = Time::GameTime() + duration;
        if (phase == FlightPhase::Landed) Engine::Destroy(craft.Object.Get());
    }

    /// One frame towards the target, the craft's next point; counts on when that is reached.
    void FlyTowards(Craft& craft, const Vector3& target, float radiansPerMetre) const {
        SceneObject& object = *craft.Object;
        const Vector3 toTarget = target - object.Position();
        if (toTarget.SqrMagnitude() <= minApproximation) ++craft.NextPoint;
        const float step = craft.Speed * Time::FrameTime();
        // The turn is limited by the distance flown, so the tightest curve is the same at any
        // speed and frame rate. At 10 metres per second and a frame of 0.02 s the step is 0.2 m;
        // with 0.5 radians per metre that allows 0.1 radians, about 5.7 degrees, on a circle of 2
        // m radius.
        const Quaternion turn = RotateTowards({}, Quaternion::FromTo(object.Forward(), toTarget),
                                              step * radiansPerMetre * 180 / std::numbers::pi_v<float>);
        object.SetRotation(Quaternion::LookRotation(turn * object.Forward()));
        object.SetPosition(object.Position() + object.Forward() * step);
    }

    void TakeOff(Craft& craft) {
        if (defaultStartPoints.empty()) return Enter(craft, FlightPhase::Flying);
        FlyTowards(craft, BesideAnchor(defaultStartPoints[craft.NextPoint]), turnSpeedFactor);
        // With the default factors the speed rises from a quarter of the cruise to the whole in
        // three seconds.
        craft.Speed =
            std::min(craft.Speed + Time::FrameTime() * accelerationFactor * craft.CruiseSpeed, craft.CruiseSpeed);
        if (craft.NextPoint < defaultStartPoints.size()) return;
        // The last start point may be reached before the acceleration is complete.
        craft.Speed = craft.CruiseSpeed;
        Enter(craft, FlightPhase::Flying);
    }

    void Circle(Craft& craft) {
        if (defaultWayPoints.empty() || Time::GameTime() >= endTime_) return Enter(craft, FlightPhase::Landing);
        FlyTowards(craft, Anchor().Position() + craft.CircuitTurn * defaultWayPoints[craft.NextPoint], turnSpeedFactor);
        // Closes the circuit: with three points, index 2 is followed by 0.
        craft.NextPoint %= defaultWayPoints.size();
    }

    void Land(Craft& craft) {
        // Tested before the index is used, since the last frame may have counted past the final
        // point. Without end points the craft is gone at once.
        if (craft.NextPoint == defaultEndPoints.size()) return Enter(craft, FlightPhase::Landed);
        FlyTowards(craft, BesideAnchor(defaultEndPoints[craft.NextPoint]), 2 * turnSpeedFactor);
        // Braking stops at a share of the cruise speed, 2.5 of 10 by default, so that the craft
        // still gets to its last point.
        craft.Speed = std::max(craft.Speed - Time::FrameTime() * deccelerationFactor * craft.CruiseSpeed,
                               craft.CruiseSpeed * endVelocityFactor);
    }

    std::vector<Craft> crafts_;
    double nextSpawnTime_ = 0, endTime_ = 0;
};

static_assert(Engine::Registered<AttackEffect, SquadronMovementEffect>);

}  // namespace

}  // namespace Vornholt::Game::Core
