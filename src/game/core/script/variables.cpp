/*
 * Makes the record types of variables and of links to them known to the engine, under the names
 * given here. Plain variables are instances of one template and differ in the type of their value;
 * links are records of their own that pass each request on to their source. The templates used
 * most are also compiled here for the whole program.
 */
#include "game/core/script/variables.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/records/unit_specification.h"
#include "game/core/script/skill_event.h"
#include "game/core/skill/skill_specification.h"
#include "net/common/combat.h"
#include "net/common/match.h"
#include "net/common/skeleton_point_type.h"
#include "net/common/team.h"

namespace Vornholt::Game::Core {

// These match the `extern template` lines in variable_specification.h. Such a line without its
// partner here leaves other files with unresolved symbols when linking.
template struct GenericVariableSpecification<bool>;
template struct GenericVariableSpecification<int32_t>;
template struct GenericVariableSpecification<float>;
template struct GenericVariableSpecification<Vector3>;
template struct GenericVariableSpecification<std::optional<Vector3>>;
template struct GenericVariableSpecification<Quaternion>;

namespace {

using Engine::Register;
using Engine::Registered;

template <class T>
using Named = const Register<GenericVariableSpecification<T>>;

Named<bool> boolean("BoolVariableSpecification");
Named<int32_t> integer("IntVariableSpecification");
Named<float> number("FloatVariableSpecification");
// `uint32_t` makes this a type apart from the `int32_t` record, so a `Variable<int32_t>` field
// cannot refer to it.
Named<uint32_t> timestamp("TimestampVariableSpecification");
// `Text` is an optional, so without an initial value the variable starts absent, not as an empty
// string.
Named<Text> text("StringVariableSpecification");
Named<Vector3> vector("Vector3VariableSpecification");
Named<std::optional<Vector3>> nullableVector("NullableVector3VariableSpecification");
Named<Quaternion> rotation("QuaternionVariableSpecification");
Named<Color> color("ColorVariableSpecification");
Named<Common::Team> team("TeamVariableSpecification");
Named<Common::TargetingSystem> turret("TurretVariableSpecification");
Named<Common::SkeletonPointType> skeletonPoint("SkeletonPointVariableSpecification");
Named<Common::TutorialResponseEventType> response("TutorialResponseEventTypeVariableSpecification");
Named<CreepType> creepType("CreepTypeVariableSpecification");
Named<UnitSpecification::Role> tankRole("TankRoleVariableSpecification");
Named<SceneObject> worldObject("WorldObjectVariableSpecification");
Named<const SkillSpecification> skill("SkillSpecificationVariableSpecification");
// The type that `CustomVariableContext` refers to. Its value is a `shared_ptr`, so `IsAuthored` is
// false: the record has no `initialValue` field, and a plain variable starts null until something
// writes an owner to it.
Named<IVariableContext> variableContext("VariableContextVariableSpecification");
// A class of its own because a `shared_ptr` value does not count as authored. Its `Fields` takes a
// plain list of numbers instead and wraps it.
static_assert(Registered<FloatListVariableSpecification>);
const Register<SkillEventSpecification> skillEvent("SkillEventSpecification");

// A link derives from `GenericVariableSpecification<T>`, so it fits wherever a `Variable<T>` is
// expected. Each value type needs its own line.
const Register<VariableLink<float>> floatLink("FloatVariableLinkSpecification");
const Register<VariableLink<int32_t>> intLink("IntVariableLinkSpecification");
const Register<VariableLink<Vector3>> vectorLink("Vector3VariableLinkSpecification");
const Register<VariableLink<Common::SkeletonPointType>> skeletonPointLink("SkeletonPointVariableLinkSpecification");
const Register<VariableLink<FloatList>> floatListLink("FloatListVariableLinkSpecification");
const Register<VariableLink<SkillEvent>> eventLink("SkillEventVariableLinkSpecfication");

/// Stands for a variable of any type.
struct VariableLinkSpecification final : VariableSpecification {
    // Inside this struct the member hides the alias template `Variable`, hence the `Ref` written
    // out.
    Ref<const VariableSpecification> Variable;

    // Drops the scope and owner handed in and passes on its own. A link with `Skill` to a link
    // with `Local` thus ends in `Local`.
    const Container& GetBase(const Asker& asker, std::optional<VariableContext>, IVariableContext*) const override {
        return GetThrough(Variable.Get(), asker);
    }

    static void Fields(auto&& f) {
        f(Extends<VariableLinkSpecification, VariableSpecification>);
        f(Member<&VariableLinkSpecification::Variable>);
    }
};
static_assert(Registered<VariableLinkSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Core
