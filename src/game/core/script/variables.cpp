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

template struct GenericVariableSpecification<bool>;
template struct GenericVariableSpecification<int32_t>;
template struct GenericVariableSpecification<float>;
template struct GenericVariableSpecification<Vector3>;
template struct GenericVariableSpecification<std::optional<Vector3>>;
template struct GenericVariableSpecification<Quaternion>;

namespace {

using Engine::Register;

template <class T>
using Registered = const Register<GenericVariableSpecification<T>>;

Registered<bool> boolean("BoolVariableSpecification");
Registered<int32_t> integer("IntVariableSpecification");
Registered<float> number("FloatVariableSpecification");
Registered<uint32_t> timestamp("TimestampVariableSpecification");
Registered<Text> text("StringVariableSpecification");
Registered<Vector3> vector("Vector3VariableSpecification");
Registered<std::optional<Vector3>> nullableVector("NullableVector3VariableSpecification");
Registered<Quaternion> rotation("QuaternionVariableSpecification");
Registered<Color> color("ColorVariableSpecification");
Registered<Common::Team> team("TeamVariableSpecification");
Registered<Common::TargetingSystem> turret("TurretVariableSpecification");
Registered<Common::SkeletonPointType> skeletonPoint("SkeletonPointVariableSpecification");
Registered<Common::TutorialResponseEventType> response("TutorialResponseEventTypeVariableSpecification");
Registered<CreepType> creepType("CreepTypeVariableSpecification");
Registered<UnitSpecification::Role> tankRole("TankRoleVariableSpecification");
Registered<SceneObject> worldObject("WorldObjectVariableSpecification");
Registered<const SkillSpecification> skill("SkillSpecificationVariableSpecification");
Registered<IVariableContext> variableContext("VariableContextVariableSpecification");
const Register<FloatListVariableSpecification> floatList;
const Register<SkillEventSpecification> skillEvent("SkillEventSpecification");

const Register<VariableLink<float>> floatLink("FloatVariableLinkSpecification");
const Register<VariableLink<int32_t>> intLink("IntVariableLinkSpecification");
const Register<VariableLink<Vector3>> vectorLink("Vector3VariableLinkSpecification");
const Register<VariableLink<Common::SkeletonPointType>> skeletonPointLink("SkeletonPointVariableLinkSpecification");
const Register<VariableLink<FloatList>> floatListLink("FloatListVariableLinkSpecification");
const Register<VariableLink<SkillEvent>> eventLink("SkillEventVariableLinkSpecfication");

/// Stands for a variable of any type.
struct VariableLinkSpecification final : VariableSpecification {
    Ref<const VariableSpecification> Variable;

    const Container& GetBase(const Asker& asker, std::optional<VariableContext>, IVariableContext*) const override {
        return GetThrough(Variable.Get(), asker);
    }

    static void Fields(auto&& f) {
        f(Extends<VariableLinkSpecification, VariableSpecification>);
        f(Member<&VariableLinkSpecification::Variable>);
    }
};
const Register<VariableLinkSpecification> link;

}  // namespace

}  // namespace Vornholt::Game::Core
