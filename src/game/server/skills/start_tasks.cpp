/*
 * Starts skill graphs on the server and lets one graph run another. A root task is created from a
 * start record, given its values by `SetDefaultInputs` and only then started, because `Perform`
 * reads them when it fills the variables for the tasks that follow. The start records share the
 * class `RootTask` and differ in which values they write. Two further tasks call graphs from
 * within a graph: one runs an activation graph, the other a function with arguments and results.
 * Both prepare the root first, then wait for its `OnFinished` and end as it ended.
 */
#include "game/server/skills/start_tasks.h"

#include "game/server/objects/server_unit.h"
#include "game/server/skills/server_script.h"

// The first tasks of graphs. Each output is written from its input variable or, where that is left out, from what the
// skill manager gave.
namespace Vornholt::Game::Server {

namespace {

using Common::TargetingSystem;
using Engine::Register;
using Engine::Registered;

// The task behind every start record here. It holds the given values between `SetDefaultInputs`
// and `Perform`, since the record itself is const and shared by all runs of the graph.
class RootTask : public SkillTask {
public:
    using SkillTask::SkillTask;

    // Until `SetDefaultInputs` replaces them, these are the initial values of `GraphInputs`: level
    // 1, no objects, and zero for range, radius and cost.
    GraphInputs Defaults;
    // Set by activation graphs only, and not cleared with `Defaults`, so `FireUserInterrupt` can
    // still find the event after this task has completed. Being weak, it does not keep the event
    // alive.
    std::weak_ptr<SkillEvent> InterruptEvent;

private:
    /// The graph may run for long, and should not keep its target alive.
    void OnCompleted() override { Defaults = {}; }
};

// `Base` is the core record that tells the kind of graph. A concrete record adds its variables and
// `WriteOutputs`; creation and execution are final here.
template <class Base>
struct StartTaskSpecification : Base {
    // Final, because `Perform` and `SetDefaultInputs` count on the task being a `RootTask`.
    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const final {
        return std::make_shared<RootTask>(*this, std::move(place));
    }
    // The static cast holds because `CreateSkillTask` above makes nothing else. The comma runs
    // `WriteOutputs` first and then returns 0, whatever was written.
    int32_t Perform(SkillTask& task) const final { return WriteOutputs(static_cast<RootTask&>(task)), 0; }

    virtual void WriteOutputs(RootTask& task) const = 0;
};

// Copies one value into the graph: the input variable's if it has one, otherwise `given`. With a
// given level of 3 and no `InputLevel`, `OutputLevel` becomes 3. `type_identity_t` keeps `given`
// out of template deduction, so `T` comes from the variables alone and `given` may convert, as a
// `nullptr` or a plain value does.
template <class T>
void Pass(SkillTask& task, const Variable<T>& output, const Variable<T>& input,
          const std::type_identity_t<Core::ValueOf<T>>& given) {
    task.SetVariableValue(output, task.GetVariableValue(input, given));
}

// The start of an activation graph, which writes the most: source, target in all its forms, level,
// interrupt event and the skill's figures.
struct InitialSkillTaskSpecification final : StartTaskSpecification<Core::BaseActivationTaskSpecification> {
    MapObjectVariable InputSourceUnit, OutputSourceUnit;
    Variable<TargetingSystem> InputSourceTargetingSystem, OutputSourceTargetingSystem;
    Variable<std::optional<Vector3>> InputTargetPosition, OutputTargetPosition;
    Variable<std::optional<Vector3>> InputTargetDirection, OutputTargetDirection;
    Variable<Vector3> OutputTargetPositionDirect, OutputTargetDirectionDirect;  // zero where there is none
    MapObjectVariable InputTargetUnit, OutputTargetUnit;
    Variable<Common::SkeletonPointType> InputTargetUnitPoint, OutputTargetUnitPoint;
    Variable<int32_t> InputLevel, OutputLevel;
    Variable<SkillEvent> InputInterruptionEvent, OutputInterruptionEvent;
    // These have no input variable, so they come from the given values alone.
    Variable<float> Range, ImpactRadius, Cost;

    void WriteOutputs(RootTask& task) const override {
        const GraphInputs& given = task.Defaults;
        Pass(task, OutputSourceUnit, InputSourceUnit, given.SourceUnit);
        // Direction and position are read once into locals, as each of them feeds two outputs.
        const auto direction = task.GetVariableValue(InputTargetDirection, given.Target.TargetDirection);
        const auto position = task.GetVariableValue(InputTargetPosition, given.Target.TargetPoint);
        // With neither an input nor a given event, the output is left untouched. Writing here
        // regardless would put an empty event over whatever that variable already yields.
        if (InputInterruptionEvent || given.InterruptEvent) {
            Pass(task, OutputInterruptionEvent, InputInterruptionEvent, given.InterruptEvent);
        }
        // The direct outputs cannot tell a missing target from one at zero. A graph that has to
        // know the difference must read the optional outputs, which are written next.
        task.SetVariableValue(OutputTargetDirectionDirect, direction.value_or(Vector3()));
        task.SetVariableValue(OutputTargetPositionDirect, position.value_or(Vector3()));
        task.SetVariableValue(OutputTargetDirection, direction);
        task.SetVariableValue(OutputTargetPosition, position);
        Pass(task, OutputLevel, InputLevel, given.Level);
        Pass(task, OutputTargetUnit, InputTargetUnit, given.Target.TargetUnit);
        Pass(task, OutputTargetUnitPoint, InputTargetUnitPoint,
             given.Target.TargetUnitPoint.value_or(Common::SkeletonPointType::None));
        Pass(task, OutputSourceTargetingSystem, InputSourceTargetingSystem, given.SourceTargetingSystem);
        task.SetVariableValue(Range, given.Range);
        task.SetVariableValue(ImpactRadius, given.ImpactRadius);
        task.SetVariableValue(Cost, given.Cost);
        // Read back from the output rather than taken from `given`, so that an event from the
        // input variable, or one the output already had, is the one that `FireUserInterrupt`
        // fires.
        task.InterruptEvent = task.GetVariableValue(OutputInterruptionEvent, nullptr);
    }

    // Hands the base record and then each variable to the visitor. A variable that is added to the
    // struct has to be added here too, or the visitor does not see it.
    static void Fields(auto&& f) {
        using Self = InitialSkillTaskSpecification;
        f(Extends<Self, Core::BaseActivationTaskSpecification>);
        f(Member<&Self::InputSourceUnit>);
        f(Member<&Self::InputSourceTargetingSystem>);
        f(Member<&Self::InputTargetPosition>);
        f(Member<&Self::InputTargetDirection>);
        f(Member<&Self::InputTargetUnit>);
        f(Member<&Self::InputTargetUnitPoint>);
        f(Member<&Self::InputLevel>);
        f(Member<&Self::InputInterruptionEvent>);
        f(Member<&Self::OutputSourceUnit>);
        f(Member<&Self::OutputSourceTargetingSystem>);
        f(Member<&Self::OutputTargetPositionDirect>);
        f(Member<&Self::OutputTargetDirectionDirect>);
        f(Member<&Self::OutputTargetPosition>);
        f(Member<&Self::OutputTargetDirection>);
        f(Member<&Self::OutputTargetUnitPoint>);
        f(Member<&Self::OutputLevel>);
        f(Member<&Self::Range>);
        f(Member<&Self::ImpactRadius>);
        f(Member<&Self::Cost>);
        f(Member<&Self::OutputTargetUnit>);
        f(Member<&Self::OutputInterruptionEvent>);
    }
};
static_assert(Registered<InitialSkillTaskSpecification>);

// One body for attach and detach graphs, which differ only in their base record. The object that
// carries the skill arrives as the target unit and leaves through `OutputMapObject`.
template <class Base>
struct AttachmentStartTaskSpecification final : StartTaskSpecification<Base> {
    MapObjectVariable InputSourceUnit, OutputSourceUnit, InputMapObject, OutputMapObject;
    Variable<int32_t> InputLevel, OutputLevel;

    void WriteOutputs(RootTask& task) const override {
        Pass(task, OutputSourceUnit, InputSourceUnit, task.Defaults.SourceUnit);
        Pass(task, OutputMapObject, InputMapObject, task.Defaults.Target.TargetUnit);
        Pass(task, OutputLevel, InputLevel, task.Defaults.Level);
    }

    static void Fields(auto&& f) {
        using Self = AttachmentStartTaskSpecification;
        f(Extends<Self, Base>);
        f(Member<&Self::InputSourceUnit>);
        f(Member<&Self::InputMapObject>);
        f(Member<&Self::InputLevel>);
        f(Member<&Self::OutputSourceUnit>);
        f(Member<&Self::OutputMapObject>);
        f(Member<&Self::OutputLevel>);
    }
};
// Registered by hand with a name for each instance, because both are instances of the same
// template.
const Register<AttachmentStartTaskSpecification<Core::BaseAttachTaskSpecification>> attach(
    "SkillAttachStartTaskSpecification");
const Register<AttachmentStartTaskSpecification<Core::BaseDetachTaskSpecification>> detach(
    "SkillDetachStartTaskSpecification");

// The start of an auto attack graph. It passes on source, targeting system and target unit; a
// given level, range, radius or cost goes into no variable here.
struct SkillAutoAttackStartTaskSpecification final : StartTaskSpecification<Core::BaseAutoAttackTaskSpecification> {
    MapObjectVariable InputSourceUnit, OutputSourceUnit, InputTargetUnit, OutputTargetUnit;
    Variable<TargetingSystem> InputTargetingSystem, OutputSourceTargetingSystem;

    void WriteOutputs(RootTask& task) const override {
        Pass(task, OutputSourceUnit, InputSourceUnit, task.Defaults.SourceUnit);
        Pass(task, OutputSourceTargetingSystem, InputTargetingSystem, task.Defaults.SourceTargetingSystem);
        Pass(task, OutputTargetUnit, InputTargetUnit, task.Defaults.Target.TargetUnit);
    }

    static void Fields(auto&& f) {
        using Self = SkillAutoAttackStartTaskSpecification;
        f(Extends<Self, Core::BaseAutoAttackTaskSpecification>);
        f(Member<&Self::InputSourceUnit>);
        f(Member<&Self::InputTargetingSystem>);
        f(Member<&Self::InputTargetUnit>);
        f(Member<&Self::OutputSourceUnit>);
        f(Member<&Self::OutputSourceTargetingSystem>);
        f(Member<&Self::OutputTargetUnit>);
    }
};
static_assert(Registered<SkillAutoAttackStartTaskSpecification>);

// ---- Graphs within graphs ----

/// Completes when another graph has finished, and fails with it.
class CallingTask : public SkillTask {
public:
    using SkillTask::SkillTask;

protected:
    // Starts `root`, which must be fully prepared by now. The caller has to be owned by a shared
    // pointer, as `weak_from_this` would otherwise give an empty pointer and the result would be
    // dropped.
    void Await(SkillTask& root) {
        // Set before `Start`, so that a graph that finishes during that call is noticed as well.
        // The lambda uses `this` only while `alive` holds the caller; if the caller is gone, the
        // result is ignored.
        root.OnFinished = [caller = weak_from_this(), this](SkillTask& finished) {
            const auto alive = caller.lock();
            if (!alive) return;
            // A failed graph is not asked for results: the test stops before `OnReturned`. If
            // `OnReturned` itself does not get through, this task fails too.
            if (finished.HasFailed() || !Engine::Guarded([&] { OnReturned(finished); })) return Fail();
            CompleteTask();
        };
        root.Start();
    }
    // Called between the end of the graph and the completion of this task, so results copied here
    // are in place before the caller's next tasks run.
    virtual void OnReturned(SkillTask& /*root*/) {}
};

/// Runs an activation graph at level 0, without range, radius and cost.
struct StartSkillGraphSpecification final : Core::AbstractNextTaskSpecification {
    MapObjectVariable InputSourceObject, InputTargetObject;
    Variable<TargetingSystem> InputSourceTargetingSystem;
    Variable<std::optional<Vector3>> InputTargetPosition, InputTargetDirection;
    Variable<SkillEvent> InputInterruptionEvent;
    Ref<const InitialSkillTaskSpecification> InitialStep;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = StartSkillGraphSpecification;
        f(Extends<Self, Core::AbstractNextTaskSpecification>);
        f(Member<&Self::InputSourceObject>);
        f(Member<&Self::InputSourceTargetingSystem>);
        f(Member<&Self::InputTargetPosition>);
        f(Member<&Self::InputTargetDirection>);
        f(Member<&Self::InputTargetObject>);
        f(Member<&Self::InputInterruptionEvent>);
        f(Member<&Self::InitialStep>);
    }
};
static_assert(Registered<StartSkillGraphSpecification>);

// Plays the part of the skill manager for an inner graph: it gathers the inputs from its own
// variables and hands them to the root.
class StartSkillGraph final : public TaskOf<StartSkillGraphSpecification, CallingTask> {
    using TaskOf::TaskOf;

    void OnStart() override {
        if (!specification.InitialStep) return CompleteTask();
        // This task is passed as the one above the root, unlike in a function call, where the root
        // has none.
        const auto root = specification.InitialStep->CreateSkillTask({Shared(), Context()});
        // The target is filled by position: point, direction, unit. The unit's skeleton point
        // stays empty, so the inner graph gets `None` for it. Everything is read now, and later
        // changes to the caller's variables do not reach these values.
        SetDefaultInputs(*root, {.SourceUnit = ReadObject(*this, specification.InputSourceObject),
                                 .SourceTargetingSystem =
                                     GetVariableValue(specification.InputSourceTargetingSystem, TargetingSystem::None),
                                 .Target = {GetVariableValue(specification.InputTargetPosition, {}),
                                            GetVariableValue(specification.InputTargetDirection, {}),
                                            ReadObject(*this, specification.InputTargetObject)},
                                 .InterruptEvent = GetVariableValue(specification.InputInterruptionEvent, nullptr),
                                 .Level = 0});
        Await(*root);
    }
};

std::shared_ptr<SkillTask> StartSkillGraphSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<StartSkillGraph>(*this, std::move(place));
}

// ---- Functions ----

using VariableList = std::vector<Ref<const Core::VariableSpecification>>;

/// `NextTask` is the body. It has no task above it, so its variables of the scope `Task` are its own.
struct DefineFunctionTaskSpecification final : InstantTaskSpecification {
    // The variables through which a call passes values in and out. They are looked up on the root
    // task of the call.
    VariableList Arguments, ReturnValues;

    // Nothing to do: the arguments have been copied in by the time the root runs.
    void Run(SkillTask&) const override {}

    static void Fields(auto&& f) {
        using Self = DefineFunctionTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::Arguments>);
        f(Member<&Self::ReturnValues>);
    }
};
static_assert(Registered<DefineFunctionTaskSpecification>);

/// Its lists are matched with those of the function by position.
struct StartFunctionTaskSpecification final : Core::AbstractNextTaskSpecification {
    Ref<const DefineFunctionTaskSpecification> FunctionTask;
    VariableList Arguments, ReturnValues;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = StartFunctionTaskSpecification;
        f(Extends<Self, Core::AbstractNextTaskSpecification>);
        f(Member<&Self::FunctionTask>);
        f(Member<&Self::Arguments>);
        f(Member<&Self::ReturnValues>);
    }
};
static_assert(Registered<StartFunctionTaskSpecification>);

/// A variable as one task sees it.
struct Place {
    SkillTask& Task;
    const Core::VariableSpecification* Variable;
};

// Copies the value if both variables are of type `T`, and otherwise returns false without touching
// anything, so that `Copy` can try the next type. Each side is asked through its own task, because
// the same variable may resolve differently for caller and function.
template <class T>
bool CopyAs(const Place& from, const Place& to) {
    const auto* source = dynamic_cast<const Core::GenericVariableSpecification<T>*>(from.Variable);
    const auto* destination = dynamic_cast<const Core::GenericVariableSpecification<T>*>(to.Variable);
    if (!source || !destination) return false;
    const auto value = source->Get(from.Task.AsAsker()).Variable();
    destination->Get(to.Task.AsAsker()).SetVariable(value);
    return true;
}

// Tries the supported types in turn until one fits both sides. If either variable is missing, the
// pair is skipped without an error. Types are not converted: a pair that no single entry fits,
// such as an `int32_t` and a `float`, ends in the exception.
void Copy(const Place& from, const Place& to, const Place& ofCaller) {
    if (!from.Variable || !to.Variable) return;
    for (const auto copy : {CopyAs<bool>, CopyAs<float>, CopyAs<ServerMapObject>, CopyAs<ServerUnit>, CopyAs<int32_t>,
                            CopyAs<Vector3>, CopyAs<Quaternion>}) {
        if (copy(from, to)) return;
    }
    // `ofCaller` is always one of the two places, so its variable is known to exist here. The
    // message falls back on the asset name if the type is not registered.
    const Engine::Type* type = Engine::Type::Find(typeid(*ofCaller.Variable));
    throw std::logic_error("variable type not supported " +
                           (type ? std::string(type->Name) : ofCaller.Variable->AssetName));
}

class StartFunctionTask final : public TaskOf<StartFunctionTaskSpecification, CallingTask> {
    using TaskOf::TaskOf;

    void OnStart() override {
        if (!specification.FunctionTask) return CompleteTask();
        // Without a task above it, each call gets variables of its own, so calls that overlap do
        // not share arguments.
        const auto root = specification.FunctionTask->CreateSkillTask({nullptr, Context()});
        // The caller's list sets the count. With the caller's A, B and the function's X, Y, X
        // receives A and Y receives B, all before the body starts.
        for (size_t i = 0; i < specification.Arguments.size(); ++i) {
            const Place own{*this, specification.Arguments[i].Get()};
            Copy(own, {*root, Engine::At(specification.FunctionTask->Arguments, i).Get()}, own);
        }
        OnReturned(*root);  // makes the results on the root, where the whole body finds them
        Await(*root);
    }

    // The reverse of the argument loop: from the root to the caller. It runs twice, before the
    // start and after success, so a function that fails leaves the caller with the values of the
    // first pass.
    void OnReturned(SkillTask& root) override {
        for (size_t i = 0; i < specification.ReturnValues.size(); ++i) {
            const Place own{*this, specification.ReturnValues[i].Get()};
            Copy({root, Engine::At(specification.FunctionTask->ReturnValues, i).Get()}, own, own);
        }
    }
};

std::shared_ptr<SkillTask> StartFunctionTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<StartFunctionTask>(*this, std::move(place));
}

}  // namespace

// Replaces all earlier defaults at once. The cast is what makes it harmless for the roots of
// functions, which are not of this class.
void SetDefaultInputs(SkillTask& root, GraphInputs inputs) {
    if (auto* start = dynamic_cast<RootTask*>(&root)) start->Defaults = std::move(inputs);
}

// The event is none if the root has not run yet, if it starts another kind of graph, or if nobody
// holds the event any more.
void FireUserInterrupt(SkillTask& root) {
    if (const auto* start = dynamic_cast<RootTask*>(&root)) Fire(start->InterruptEvent.lock(), root);
}

}  // namespace Vornholt::Game::Server
