#include "game/server/skills/skill_signals.h"

#include "game/core/script/operators.h"

namespace Vornholt::Game::Server {

void Fire(const std::shared_ptr<SkillCollisionEvent>& event, SkillTask& sender, CollisionData collision) {
    if (!event) return;
    event->FireSkillEvent(
        {{sender.Shared(), sender.Context()}, std::make_shared<const CollisionData>(std::move(collision))});
}

namespace {

using Common::SkeletonPointType;
using Core::ConverterRow;
using Core::Operator;
using Engine::Register;
using Engine::Registered;
using Engine::Require;

// ---- Collisions ----

struct SkillCollisionEventSpecification final : Core::GenericSkillEventSpecification<SkillCollisionEventArgs> {
    MapObjectVariable CollisionObject;
    Variable<SkeletonPointType> CollisionSystem;
    Variable<Vector3> CollisionPosition;  // from the position of the object
    Variable<Quaternion> CollisionRotation;
    Variable<CollisionDataPtr> CollisionData;

    void SetParameters(SkillTask& task, const SkillCollisionEventArgs& args) const override {
        const Server::CollisionData none;
        const Server::CollisionData& data = args.CollisionData ? *args.CollisionData : none;
        task.SetVariableValue(CollisionData, args.CollisionData);
        task.SetVariableValue(CollisionObject, data.Target);
        task.SetVariableValue(CollisionPosition, data.TargetOffset);
        task.SetVariableValue(CollisionSystem, data.TargetPoint);
        task.SetVariableValue(CollisionRotation, data.TargetRotation);
    }

    static void Fields(auto&& f) {
        using Self = SkillCollisionEventSpecification;
        f(Extends<Self, Core::GenericSkillEventSpecification<SkillCollisionEventArgs>>);
        f(Member<&Self::CollisionObject>);
        f(Member<&Self::CollisionSystem>);
        f(Member<&Self::CollisionPosition>);
        f(Member<&Self::CollisionRotation>);
        f(Member<&Self::CollisionData>);
    }
};
static_assert(Registered<SkillCollisionEventSpecification>);

const Register<Core::GenericVariableSpecification<CollisionDataPtr>> collisionData(
    "CollisionDataVariableSpecification");

constexpr ConverterRow<bool, CollisionDataPtr> collisionBoolRows[] = {
    {"IsNull", [](auto& v) { return v.Variable() == nullptr; }},
    {"IsNotNull", [](auto& v) { return v.Variable() != nullptr; }},
};
const Register<Operator<collisionBoolRows>> collisionBoolConverter("CollisionDataBoolConverterSpecification");

constexpr ConverterRow<ServerMapObject, CollisionDataPtr> collisionObjectRows[] = {
    {"Source", [](auto& v) { return Require(v.Variable()).Source; }},
    {"Target", [](auto& v) { return Require(v.Variable()).Target; }},
};
const Register<Operator<collisionObjectRows>> collisionObjectConverter("CollisionDataMapObjectConverterSpecification");

constexpr ConverterRow<Quaternion, CollisionDataPtr> collisionRotationRows[] = {
    {"TargetRotation", [](auto& v) { return Require(v.Variable()).TargetRotation; }},
};
const Register<Operator<collisionRotationRows>> collisionRotationConverter(
    "CollisionDataQuaternionConverterSpecification");

constexpr ConverterRow<SkeletonPointType, CollisionDataPtr> pointRows[] = {
    {"TargetPoint", [](auto& v) { return Require(v.Variable()).TargetPoint; }},
};
const Register<Operator<pointRows>> pointConverter("CollisionDataSkeletonPointConverterSpecification");

constexpr ConverterRow<Vector3, CollisionDataPtr> collisionVectorRows[] = {
    {"TargetOffset", [](auto& v) { return Require(v.Variable()).TargetOffset; }},
    {"IsNotNull", [](auto&) -> Vector3 { throw Core::NotSupportedError(); }},
};
const Register<Operator<collisionVectorRows>> collisionVectorConverter("CollisionDataVector3ConverterSpecification");

// ---- Events of map objects ----

struct SkillMapObjectEventSpecification final : Core::GenericSkillEventSpecification<SkillMapObjectEventArgs> {
    MapObjectVariable MapObject, TriggerObject;
    Variable<float> FloatParameter1;
    Variable<const Core::SkillSpecification> SkillSpecParameter1;
    Variable<CollisionDataPtr> CollisionParameter1;

    void SetParameters(SkillTask& task, const SkillMapObjectEventArgs& args) const override {
        task.SetVariableValue(MapObject, args.MapObject);
        task.SetVariableValue(TriggerObject, args.TriggerObject);
        task.SetVariableValue(FloatParameter1, args.FloatParameter1);
        task.SetVariableValue(SkillSpecParameter1, args.SkillSpecParameter1);
        task.SetVariableValue(CollisionParameter1, args.CollisionParameter1);
    }

    static void Fields(auto&& f) {
        using Self = SkillMapObjectEventSpecification;
        f(Extends<Self, Core::GenericSkillEventSpecification<SkillMapObjectEventArgs>>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::TriggerObject>);
        f(Member<&Self::FloatParameter1>);
        f(Member<&Self::SkillSpecParameter1>);
        f(Member<&Self::CollisionParameter1>);
    }
};
static_assert(Registered<SkillMapObjectEventSpecification>);

/// Holds a plain event, and fires it with the source for as long as its scope lasts.
class RelayContainer final : public Core::IGenericVariableContainer<std::shared_ptr<SkillEvent>> {
public:
    RelayContainer(std::shared_ptr<SkillEvent> event, SkillMapObjectEvent& source)
        : event_(std::move(event)), relay_(source.OnSkillEvent.Subscribe([this](const SkillEventArgs& args) {
              if (const auto event = event_) event->FireSkillEvent(args);  // its graph may end this scope
          })) {}

    std::shared_ptr<SkillEvent> Variable() const override { return event_; }
    void SetVariable(const std::shared_ptr<SkillEvent>& event) override { event_ = event; }

private:
    std::shared_ptr<SkillEvent> event_;
    Engine::Subscription relay_;
};

struct SkillMapObjectEventToSkillEventConverterSpecification final : Core::SkillEventSpecification {
    Variable<SkillMapObjectEvent> SourceVariableSpecification;

    static void Fields(auto&& f) {
        f(Extends<SkillMapObjectEventToSkillEventConverterSpecification, Core::SkillEventSpecification>);
        f(Member<&SkillMapObjectEventToSkillEventConverterSpecification::SourceVariableSpecification>);
    }

protected:
    Container CreateContainer(const Core::Asker& asker, Core::VariableContext) const override {
        const auto source = Core::Bind(SourceVariableSpecification, asker)->Variable();
        const auto event = std::make_shared<SkillEvent>(*this, Require(source).IsPrivate());
        return std::make_shared<RelayContainer>(event, *source);
    }
};
static_assert(Registered<SkillMapObjectEventToSkillEventConverterSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
