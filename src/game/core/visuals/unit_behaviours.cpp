/*
 * Turns the state of a unit into what is seen on its model: the tilt of a hovering hull, scrolling
 * tracks, parts that depend on modifiers, team colours and a drone that trails its tank. The tilt
 * and the modifier effects look their unit up through UnitOf in every frame and change nothing
 * while there is none. TrackAnimator works from speeds that others set, and TankDrone stays idle
 * until Follow has given it a tank. From then on its OnFrame decides between hiding, jumping,
 * resting and flying, and its flags hold what was applied last, so that renderers and particles
 * are touched only on a change.
 */
#include "game/core/visuals/unit_behaviours.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/core/modifiers/modifier_manager.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/motors/aiming_motor.h"
#include "game/core/motors/i_movement_motor.h"
#include "game/core/objects/i_tank.h"
#include "game/core/pool/poolable_world_object.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/unit_specification.h"
#include "game/core/scene/map_object_link.h"
#include "game/core/visuals/markers.h"
#include "game/core/visuals/viewer.h"

// What shows the state of a unit on its model.
namespace Vornholt::Game::Core {

using Engine::Time;

namespace {

/// Asked anew each time: a pooled model or effect serves one unit after another.
IUnit* UnitOf(const Component& component) {
    // The result is null both when no map object is found and when the object found is not a unit,
    // so callers have one case to test.
    IMapObject* object = CommonHelper::GetMapObject(*component.Object());
    return object ? object->AsUnit() : nullptr;
}

void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    for (const auto& object : objects) {
        if (object) object->SetActive(active);
    }
}

/// Tilts the node "root" of a hovering tank: the nose with its acceleration, and sideways in turns.
class HoverTankInclination final : public Component {
public:
    float AccelerationDegree = -3, CruisingDegree = -1.5f, DecelerationDegree = 3;
    // A turn of 0.5 degrees in a tick asks for a bank of 5 degrees.
    float AngularInclinationDegreeMultiplicator = 10;  // of bank for each degree that a tick turns
    float NoseDownAbsoluteDegreePerSecond = 10, NoseUpAbsoluteDegreePerSecond = 10;
    float AngularInclinationDegreePerSecond = 30;

    void OnEnable() override {
        // The node is looked up at each enabling. A model without a "root" leaves this null, and
        // OnLateFrame then does nothing.
        root_ = Object()->FindDescendant("root");
        if (auto* animator = Object()->GetComponent<Engine::Animator>()) animator->PlaybackMode = true;
    }

    void OnLateFrame() override {
        const IUnit* unit = UnitOf(*this);
        const IMovementMotor* motor = unit ? unit->MovementMotor() : nullptr;
        // On the server the skeleton decides where shots start.
        if (!root_ || !motor || !Viewer::Current || !Viewer::Current->TeamColorOf(*Object())) return;

        // Both targets stay 0 unless the motor moves forward, so a tank that stands, reverses or
        // turns on the spot levels out again at the same limited rates.
        float nose = 0, bank = 0;
        if (motor->IsMovingForward()) {
            nose = motor->IsAccelerating()   ? AccelerationDegree
                   : motor->IsDecelerating() ? DecelerationDegree
                                             : CruisingDegree;
            bank = -Signed(motor->AngularVelocity().EulerAngles().Y) * AngularInclinationDegreeMultiplicator;
        }
        const Vector3 angles = root_->LocalRotation().EulerAngles();
        // The bank goes into X and the nose into Z, while Y is written back as it was read. The
        // bank has one rate for both directions, the nose one for each.
        const float x =
            Approach(Signed(angles.X), bank, AngularInclinationDegreePerSecond, AngularInclinationDegreePerSecond);
        const float z =
            Approach(Signed(angles.Z), nose, NoseDownAbsoluteDegreePerSecond, NoseUpAbsoluteDegreePerSecond);
        // A tilt that has reached its target is not written again.
        if (x != Signed(angles.X) || z != Signed(angles.Z)) root_->SetLocalRotation(Quaternion::Euler(x, angles.Y, z));
    }

    static void Fields(auto&& f) {
        f(Member<&HoverTankInclination::AccelerationDegree>);
        f(Member<&HoverTankInclination::CruisingDegree>);
        f(Member<&HoverTankInclination::DecelerationDegree>);
        f(Member<&HoverTankInclination::AngularInclinationDegreeMultiplicator>);
        f(Member<&HoverTankInclination::NoseDownAbsoluteDegreePerSecond>);
        f(Member<&HoverTankInclination::NoseUpAbsoluteDegreePerSecond>);
        f(Member<&HoverTankInclination::AngularInclinationDegreePerSecond>);
    }

private:
    // Current angles pass through here before Approach and again in the comparison, so that both
    // work with the same form of an angle.
    static float Signed(float degrees) { return AimingMotor::GetDeltaYRotation(degrees, 0); }
    static float Approach(float from, float to, float downPerSecond, float upPerSecond) {
        // Limits the target to what one frame can reach from the current angle, which also rules
        // out overshooting. From 0 to -3 at 10 degrees per second, a frame of 0.02 s yields
        // max(-0.2, min(-3, 0.2)) = -0.2; once the rest is smaller than 0.2, the target itself is
        // the result.
        return std::max(from - downPerSecond * Time::FrameTime(), std::min(to, from + upPerSecond * Time::FrameTime()));
    }

    Ref<SceneObject> root_;
};

/// Moves mesh colliders below the nodes "chassis" and "turret", so that they follow those.
class HitColliderManager final : public Component {
public:
    std::vector<Ref<SceneObject>> hitCollidersChassis, hitCollidersTurret;

    void OnStart() override {
        Attach(hitCollidersChassis, Object()->FindDescendant("chassis"));
        Attach(hitCollidersTurret, Object()->FindDescendant("turret"));
    }

    static void Fields(auto&& f) {
        f(Member<&HitColliderManager::hitCollidersChassis>);
        f(Member<&HitColliderManager::hitCollidersTurret>);
    }

private:
    static void Attach(const std::vector<Ref<SceneObject>>& colliders, SceneObject* node) {
        for (const auto& object : colliders) {
            // Without the node the colliders keep their parent. Entries that are empty or have no
            // mesh collider are passed over too.
            if (node && object && object->GetComponent<Engine::MeshCollider>()) object->SetParent(node);
        }
    }
};

/// Switches parts of a modifier's effect by the stacks that its unit has of the modifier.
class ModifierStackEffect final : public PoolableWorldObject {
public:
    /// Applies while the unit has `minStacks` or fewer.
    struct EffectValue {
        int32_t minStacks = 0;
        std::vector<Ref<SceneObject>> activationEffects, deactivationEffects;

        static void Fields(auto&& f) {
            f(Member<&EffectValue::minStacks>);
            f(Member<&EffectValue::activationEffects>);
            f(Member<&EffectValue::deactivationEffects>);
        }
    };

    BaseModifierSpecificationLink targetModifier;
    std::vector<EffectValue> effectValues;

    void OnFrame() override {
        const IUnit* unit = UnitOf(*this);
        if (!unit || !targetModifier) return;
        const auto modifiers = unit->Modifiers();
        const auto found =
            std::ranges::find(modifiers, targetModifier->Id,
                              [](const auto& active) -> const std::string& { return active->Specification.Id; });
        // While the unit lacks the modifier, the parts keep the state that they were last given;
        // nothing here resets them.
        if (found == modifiers.end()) return;
        for (const EffectValue& entry : effectValues) {
            // Every entry whose limit is not below the stacks is applied, in list order, so a
            // later one overrides an earlier one on shared parts. With limits 1, 2 and 3 and 2
            // stacks, the first is skipped, then the second and the third are applied.
            if (entry.minStacks < (*found)->CurrentStacks) continue;
            // Deactivation comes first: a part that stands in both lists ends up active.
            SetAllActive(entry.deactivationEffects, false);
            SetAllActive(entry.activationEffects, true);
        }
    }

    static void Fields(auto&& f) {
        f(Extends<ModifierStackEffect, PoolableWorldObject>);
        f(Member<&ModifierStackEffect::targetModifier>);
        f(Member<&ModifierStackEffect::effectValues>);
    }
};

/// Shows parts of a model only while its unit has certain modifiers.
class ModifierDependentEffect final : public Component {
public:
    struct DependentPart {
        BaseModifierSpecificationLink Modifier;
        Ref<SceneObject> Effect;

        static void Fields(auto&& f) {
            f(Member<&DependentPart::Modifier>);
            f(Member<&DependentPart::Effect>);
        }
    };

    std::vector<DependentPart> ModifierEffects;

    void OnFrame() override {
        const IUnit* unit = UnitOf(*this);
        if (!unit) return;
        for (const auto& [modifier, part] : ModifierEffects) {
            // Sets the part both ways in every frame, so it vanishes with its modifier. If two
            // entries name the same part, the later one decides.
            if (modifier && part) part->SetActive(unit->HasModifier(modifier->Id));
        }
    }

    static void Fields(auto&& f) { f(Member<&ModifierDependentEffect::ModifierEffects>); }
};

/// Tints its particles in the colour of the side whose object carries the effect.
class SetEffectTeamColor final : public Component {
public:
    float alpha = 0.3f;

    /// Not before: an effect is taken from the pool first, and put below its owner then.
    void OnFrame() override {
        // The exchange stands first on purpose of order: the flag is set whatever follows, so
        // there is one attempt for each time the effect is enabled, even without a viewer or a
        // colour.
        if (std::exchange(isTinted_, true) || !Viewer::Current) return;
        auto* particles = Object()->GetComponent<Engine::ParticleSystem>();
        const std::optional<Color> color = Viewer::Current->TeamColorOf(*Object());
        // Only red, green and blue come from the side's colour; the opacity is the configured one.
        if (particles && color) particles->StartColor = {color->R, color->G, color->B, alpha};
    }
    // Lets the effect be tinted anew when the pool hands it to another owner.
    void OnDisable() override { isTinted_ = false; }

    static void Fields(auto&& f) { f(Member<&SetEffectTeamColor::alpha>); }

private:
    bool isTinted_ = false;
};

// Evaluated while compiling. The classes of the unnamed namespace can be named only in this file,
// so their entries have to stand here.
static_assert(Engine::Registered<TrackAnimator, TankDrone, MissingPowerUpEffekt, HoverTankInclination,
                                 HitColliderManager, ModifierStackEffect, ModifierDependentEffect, SetEffectTeamColor,
                                 ControlProgressColorCloner, CameraPoint, IClientExplosion, DroneSlotsLevelUp>);

}  // namespace

void TrackAnimator::OnFrame() {
    const auto scroll = [this](const Ref<Engine::Renderer>& track, float speed) {
        if (!track || speed == 0) return;
        Engine::Material& material = *track->OwnMaterial();
        // The offset of the main texture is the only state and serves both textures, which keeps
        // colour and bumps aligned. At 0.95, a frame of 0.02 s with speed 1 and factor 10 gives
        // 1.15, stored as 0.15; without the remainder the number would grow and lose precision.
        // Running backwards it stays between -1 and 0.
        const float offset = material.GetTextureOffset("_MainTex").X + Time::FrameTime() * speed * speedFactor;
        for (const char* texture : {"_MainTex", "_BumpMap"})
            material.SetTextureOffset(texture, {std::fmod(offset, 1.f), 0});
    };
    // Driving takes precedence: above 0.1 in either direction the turn is ignored and both tracks
    // run alike. With a movement of 0.05 and a turn of 0.5, the left track gets -0.5 and the right
    // one 0.5.
    const bool drives = std::abs(normalizedMovementSpeed) > 0.1f;
    scroll(leftTrackRenderer, drives ? normalizedMovementSpeed : -normalizedTurnSpeed);
    scroll(rightTrackRenderer, drives ? normalizedMovementSpeed : normalizedTurnSpeed);
}

// --- The drone

void TankDrone::Follow(const std::shared_ptr<ITank>& tank, const TankDroneSpecification& specification) {
    // Held weakly, so the drone does not keep its tank alive. The specification is kept as a plain
    // pointer and has to outlive the drone's use of it.
    parentTank_ = tank;
    specification_ = &specification;
    // Starting hidden makes the first frame with a visible tank count as an appearance, which puts
    // the drone at its spawn point instead of letting it fly there.
    SetVisible(false);
}

void TankDrone::OnFrame() {
    const std::shared_ptr<ITank> tank = parentTank_.lock();
    const SceneObject* target = tank ? tank->GetEffectParent(Common::SkeletonPointType::DroneSpawnPoint) : nullptr;
    if (!target) return;
    // Has to be worked out before SetVisible overwrites `visible_`, or an appearance would go
    // unnoticed.
    const bool appears = !visible_ && tank->IsVisible(tank->Team());
    SetVisible(tank->IsVisible(tank->Team()));
    if (!visible_) return;

    constexpr float restingDistance = 0.1f;
    const TankDroneConfiguration& settings = specification_->Configuration;
    const float distance = Distance(Object()->Position(), target->Position());
    // The drone is placed directly when it has just appeared or has fallen too far behind. Its
    // particles pause for that frame and play again in the next one without a jump.
    const bool jumps = appears || distance >= settings.TeleportThreshold;
    SetParticlesEnabled(!jumps);  // they would draw a line across the map
    if (jumps) return Object()->SetPlacement(target->Position(), target->Rotation());
    // Two thresholds keep the drone from flickering between rest and flight. With an
    // ActivationOffset of 2 it still rests at 1.5, sets off at 2 and then flies on until it is
    // within 0.1.
    isMoving_ = isMoving_ ? distance > restingDistance : distance >= settings.ActivationOffset;
    if (isMoving_) MoveDrone(*tank, target->Position());
}

/// The faster, the farther away it is and the faster the tank drives at present.
void TankDrone::MoveDrone(const ITank& tank, const Vector3& target) {
    const TankDroneConfiguration& settings = specification_->Configuration;
    // The cast to a reference throws for a tank whose specification is not a UnitSpecification.
    const float ownSpeed = dynamic_cast<const UnitSpecification&>(tank.Specification()).DriveSpeed;
    const float speedRatio = ownSpeed > 0 ? tank.DriveSpeed() / ownSpeed : 1;
    const Vector3 toTarget = target - Object()->Position();
    // The step is proportional to the distance, so the drone slows down as it closes in. With
    // ratio 1, distance 4, ActivationOffset 2, a frame of 0.02 s and Speed 3 it is 4 / 2 * 0.02 *
    // 3 * 5 = 0.6.
    const float step =
        speedRatio * toTarget.Magnitude() / settings.ActivationOffset * Time::FrameTime() * settings.Speed * 5;
    Object()->SetPosition(MoveTowards(Object()->Position(), target, step));
    // With the target straight above or below there is no horizontal direction to look in, so the
    // rotation stays.
    if (toTarget.Flat() == Vector3::Zero) return;
    Object()->SetRotation(
        Nlerp(Object()->Rotation(), Quaternion::LookRotation(toTarget.Flat()), settings.TurnSpeed * Time::FrameTime()));
}

void TankDrone::SetVisible(bool visible) {
    // OnFrame calls this in every frame; the search through the children runs only when the value
    // changes.
    if (std::exchange(visible_, visible) == visible) return;
    for (auto* renderer : Object()->GetComponentsInChildren<Engine::Renderer>()) renderer->SetEnabled(visible);
    SetParticlesEnabled(visible);
}

void TankDrone::SetParticlesEnabled(bool enabled) {
    // SetVisible and the jump in OnFrame share this flag, so Play and Stop are called only on a
    // real change.
    if (std::exchange(particlesEnabled_, enabled) == enabled) return;
    for (auto* particles : Object()->GetComponentsInChildren<Engine::ParticleSystem>()) {
        enabled ? particles->Play() : particles->Stop();
    }
}

Engine::Routine MissingPowerUpEffekt::PlayPhases(float seconds) {
    const Ref<Engine::Animator> animator = Object()->GetComponentInChildren<Engine::Animator>();
    // The shares are taken of the whole time: for 20 s and shares of 0.3, the second phase starts
    // after 6 s and the third after 12 s, which leaves it 8 s. Without an animator the routine
    // only waits.
    co_await Engine::Seconds(seconds * firstAnimationPhaseDuration);
    if (animator) animator->SetTrigger("StartSecondPhase");
    co_await Engine::Seconds(seconds * secondAnimationPhaseDuration);
    if (animator) animator->SetTrigger("StartThirdPhase");
}

}  // namespace Vornholt::Game::Core
