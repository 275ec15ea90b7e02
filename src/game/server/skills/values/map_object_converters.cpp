/*
 * Derives other values from a map object: its level, kind, role, team, creator and place, the turn
 * towards another object, and whether one of its skills is cooling down. Simple answers come from
 * tables of read and write functions. Position and rotation go through PoseConverter, which first
 * computes a Pose and lets the chosen row take its part of it. A missing object gives a neutral
 * value in some tables and a failure in others.
 */
#include <algorithm>

#include "engine/core/scene_object.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/script/operators.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/skills/server_script.h"
#include "game/server/skills/server_user_triggered_skill.h"

// What else graphs can ask of a map object, beside the flags and numbers of map_object_attributes.cpp.
namespace Vornholt::Game::Server {

namespace {

using Common::SkeletonPointType;
using Core::Asker;
using Core::ConverterRow;
using Core::Operator;
using Core::VariableContext;
using Engine::Register;
using Engine::Registered;
using Engine::Require;
using Role = Core::UnitSpecification::Role;

// ---- What it is ----

constexpr auto ignoreWrite = [](auto&, const auto&) {};

constexpr ConverterRow<int32_t, ServerMapObject> objectIntRows[] = {
    {"ProfileLevel", [](auto& v) { return v.Variable() ? v.Variable()->ProfileLevel : 0; }, ignoreWrite},
};
const Register<Operator<objectIntRows>> objectIntConverter("MapObjectIntConverterSpecification");

// No object and an object that is no creep both answer None, so None does not prove that there is
// an object. Writes are accepted and dropped.
constexpr ConverterRow<Core::CreepType, ServerMapObject> creepTypeRows[] = {
    {"CreepType",
     [](auto& v) {
         const auto creep = As<ServerCreep>(v.Variable());
         return creep ? creep->Type() : Core::CreepType::None;
     },
     ignoreWrite},
};
const Register<Operator<creepTypeRows>> creepTypeConverter("MapObjectCreepTypeConverterSpecification");

constexpr ConverterRow<Role, ServerMapObject> roleRows[] = {
    {"TankRole",
     [](auto& v) {
         const auto unit = As<ServerUnit>(v.Variable());
         return unit ? unit->UnitRole() : Role::None;
     },
     ignoreWrite},
};
const Register<Operator<roleRows>> roleConverter("MapObjectTankRoleConverterSpecification");

// Without an object the team reads as TeamNeutral, just as for a neutral object. A write reaches
// only a control point, through ChangeTeam, and is dropped for other objects.
constexpr ConverterRow<Common::Team, ServerMapObject> teamRows[] = {
    {"Team", [](auto& v) { return v.Variable() ? v.Variable()->Team() : Common::Team::TeamNeutral; },
     [](auto& v, const Common::Team& team) {
         if (const auto point = As<ServerControlPoint>(v.Variable())) point->ChangeTeam(team);
     }},
};
const Register<Operator<teamRows>> teamConverter("MapObjectTeamConverterSpecification");

constexpr ConverterRow<ServerMapObject, ServerMapObject> objectObjectRows[] = {
    {"Creator", [](auto& v) { return v.Variable() ? v.Variable()->Creator() : nullptr; }},
};
const Register<Operator<objectObjectRows>> objectObjectConverter("MapObjectMapObjectConverterSpecification");

/// Passes a write on only while the source holds an object.
constexpr ConverterRow<ServerMapObject, ServerMapObject> forwarderRows[] = {
    {"", [](auto& v) { return v.Variable(); },
     [](auto& v, const MapObjectPtr& object) {
         // The write replaces the object that the source variable holds; it does not change that
         // object. Writing null empties the variable, and further writes through this row are then
         // dropped until the source is filled in another way.
         if (v.Variable()) v.SetVariable(object);
     }},
};
const Register<Operator<forwarderRows>> forwarder("MapObjectForwarderSpecification");

/// For variables of the scope `Custom` that an object is to remember.
constexpr ConverterRow<Core::IVariableContext, ServerMapObject> contextRows[] = {
    {"", [](auto& v) -> std::shared_ptr<Core::IVariableContext> { return v.Variable(); }},
};
const Register<Operator<contextRows>> contextConverter("MapObjectVariableContextConverterSpecification");

// ---- Where it is ----

struct Pose {
    Vector3 Position{};
    Quaternion Rotation{};
};

// Falls back step by step: no object gives a default Pose, and an object that is not modifiable,
// or has no part for the point, gives its own place. A reader cannot tell from the value that the
// point was not found.
Pose PoseOf(const ServerMapObject* object, SkeletonPointType point) {
    if (!object) return {};
    const auto* modifiable = object->As<ServerModifiableObject>();
    const SceneObject* part = modifiable ? modifiable->GetEffectParent(point) : nullptr;
    return part ? Pose{part->Position(), part->Rotation()} : Pose{object->Position(), object->Rotation()};
}

template <class Value>
struct PoseRow;

/// Reads a point of the object's skeleton, if one is named; writes the object itself.
template <class Value>
struct PoseConverter : Core::OperatorSpecification<Value, PoseRow<Value>> {
    using Base = Core::OperatorSpecification<Value, PoseRow<Value>>;

    MapObjectVariable SourceVariableSpecification;
    Variable<SkeletonPointType> SourceSkeletonVariable;

    static void Fields(auto&& f) {
        using Self = PoseConverter;
        f(Extends<Self, Base>);
        f(Member<&Self::SourceVariableSpecification>);
        f(Member<&Self::SourceSkeletonVariable>);
    }

protected:
    using Base::Base;

    Core::VariableSpecification::Container CreateContainer(const Asker& asker, VariableContext) const override {
        const auto source = Core::Bind(SourceVariableSpecification, asker);
        return Core::Computed<Value>(
            [read = this->row->Read, source, point = Core::BindOptional(SourceSkeletonVariable, asker)] {
                return read(PoseOf(source->Variable().get(), point ? point->Variable() : SkeletonPointType::None));
            },
            [write = this->row->Write, source](const Value& value) {
                // Tested before the object is looked up, so a row without a setter, such as
                // "Forward", throws even when there is no object to write.
                if (!write) throw Core::NotSupportedError();
                // With a skeleton point named, reading back gives the place of that point, which
                // need not be the value just written.
                if (const MapObjectPtr object = source->Variable()) ((*object).*write)(value);
            });
    }
};

template <class Value>
struct PoseRow {
    using Specification = PoseConverter<Value>;

    std::string_view Name;
    Value (*Read)(const Pose& pose);
    void (ServerMapObject::*Write)(const Value& value) = nullptr;
};

constexpr PoseRow<Vector3> objectVectorRows[] = {
    {"Position", [](const Pose& pose) { return pose.Position; }, &ServerMapObject::SetPosition},
    {"Forward", [](const Pose& pose) { return pose.Rotation * Vector3::Forward; }},
};
const Register<Operator<objectVectorRows>> objectVectorConverter("MapObjectVector3ConverterSpecification");

constexpr PoseRow<Quaternion> objectRotationRows[] = {
    {"Rotation", [](const Pose& pose) { return pose.Rotation; }, &ServerMapObject::SetRotation},
};
const Register<Operator<objectRotationRows>> objectRotationConverter("MapObjectQuaternionConverterSpecification");

// The way from the first object to the second, not normalised: from (1, 0, 0) to (4, 0, 0) it is
// (3, 0, 0). Fails if either object is missing.
Vector3 Between(const MapObjectPtr& from, const MapObjectPtr& to) {
    return Require(to).Position() - Require(from).Position();
}

// The first row turns the fixed forward axis to the target, so its result can serve as the
// rotation of the left object. The second starts from where the left object faces now, so its
// result is a further turn.
constexpr Core::CalculationRow<Quaternion, ServerMapObject> towardsRows[] = {
    {"RotationToTargetForward",
     [](MapObjectPtr l, MapObjectPtr r) { return Quaternion::FromTo(Vector3::Forward, Between(l, r)); }},
    {"RotationToTargetRotated",
     [](MapObjectPtr l, MapObjectPtr r) { return Quaternion::FromTo(Require(l).Forward(), Between(l, r)); }},
};
const Register<Operator<towardsRows>> towards("MapObjectQuaternionCalculationSpecification");

// ---- Its skills ----

bool IsOnCooldown(const ServerUnit& unit, const Core::SkillSpecification& wanted) {
    // Compared by Id, so another specification object with the same Id counts as the same skill.
    // An empty slot is not a match, which is why isWanted has to be tested before cools, which
    // dereferences the skill.
    const auto isWanted = [&](const auto& skill) { return skill && skill->Specification().Id == wanted.Id; };
    const auto cools = [&](const auto& skill) {
        // Strict, so the skill is ready on the finishing tick itself: with a finish at 100 it
        // still cools at 99 but not at 100.
        return unit.MapService().CurrentTick() < skill->CooldownFinishedTime();
    };
    // If recall is the wanted skill, its answer is final and the slots are not searched. Among the
    // slots, one matching skill that cools is enough.
    if (isWanted(unit.RecallSkill())) return cools(unit.RecallSkill());
    return std::ranges::any_of(
        unit.Skills(), [&](const UnitSkillSlot& slot) { return isWanted(slot.Skill()) && cools(slot.Skill()); });
}

constexpr Core::OnlyRow cooldownRows[] = {{"IsOnCooldown"}};

struct MapObjectSkillConverterSpecification final : Core::OperatorSpecification<bool, Core::OnlyRow> {
    MapObjectVariable SourceVariableSpecification;
    Variable<const Core::SkillSpecification> SourceSkillVariable;

    MapObjectSkillConverterSpecification() : OperatorSpecification(cooldownRows) {}

    static void Fields(auto&& f) {
        using Self = MapObjectSkillConverterSpecification;
        f(Extends<Self, OperatorSpecification>);
        f(Member<&Self::SourceVariableSpecification>);
        f(Member<&Self::SourceSkillVariable>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Core::Computed<bool>([source = Core::Bind(SourceVariableSpecification, asker),
                                     skill = Core::BindOptional(SourceSkillVariable, asker)] {
            const auto unit = As<ServerUnit>(source->Variable());
            const auto wanted = skill ? skill->Variable() : nullptr;
            // False also stands for no unit, no skill given and a skill that the unit does not
            // have, so it does not prove that the skill is ready. The first two tests guard the
            // dereferences.
            return unit && wanted && IsOnCooldown(*unit, *wanted);
        });
    }
};
static_assert(Registered<MapObjectSkillConverterSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
