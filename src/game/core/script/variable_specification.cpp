/*
 * Leads from a variable's record to the container that holds its value for whoever asks. `GetBase`
 * settles scope and custom owner, looks for a container that exists, and has `CreateContainer`
 * make one when there is none. `GetThrough` does the same for links, calling `GetBase` of the
 * source with the link's own scope. Both may recurse through custom owners and inputs, so they
 * share the depth count in `Nested`.
 */
#include "game/core/script/variable_specification.h"

#include "engine/core/field_table.h"
#include "game/core/map_service.h"
#include "game/core/script/i_skill_manager.h"
#include "game/core/script/script_task.h"
#include "game/core/script/skill_task_context.h"

namespace Vornholt::Game::Core {

namespace {

/// Finds variables that are computed from themselves, or live in what they hold.
class Nested {
public:
    // A constructor that throws gets no destructor call, so the count is lowered here first. 100
    // levels pass, the 101st throws.
    Nested() {
        if (++depth <= 100) return;
        --depth;
        throw std::logic_error("a variable leads back to itself");
    }
    ~Nested() { --depth; }

private:
    static inline int depth = 0;
};

template <class T>
T& Needed(T* owner, VariableContext scope) {
    if (!owner)
        throw std::logic_error("the task has no owner for a variable of the scope " +
                               std::string(Engine::NameOf(scope)));
    return *owner;
}

// `Task` ends in the default branch: `GetBase` serves that scope itself and does not come here for
// it.
IVariableContext& OwnerOf(VariableContext scope, SkillTaskContext& context, IVariableContext* custom) {
    switch (scope) {
        case VariableContext::SkillExecution:
            return *context.SkillExecutionContext();
        case VariableContext::Skill:
            return Needed(context.SkillTaskManager().get(), scope);
        case VariableContext::MapObject:
            return Needed(Needed(context.SkillTaskManager().get(), scope).Owner(), scope);
        case VariableContext::Local:
            return context;
        case VariableContext::Custom:
            return Needed(custom, scope);
        default:
            throw NotSupportedError();
    }
}

/// "FloatCalculationSpecification in Barrage: Right is not set"
std::string Describe(const VariableSpecification& record, const MissingInput& missing) {
    const Engine::Type* type = Engine::Type::Find(typeid(record));
    if (!type) return missing.what();
    // `missing.Field` is an address inside the record, so the field is found by comparing
    // addresses. The cast to `const void*` yields the start of the whole object, whatever base the
    // reference names.
    for (const Engine::Field& field : type->Fields()) {
        if (field.In(dynamic_cast<const void*>(&record)) != missing.Field) continue;
        return std::string(type->Name) + " in " + record.AssetName + ": " + field.Name + " is not set";
    }
    return missing.what();
}

}  // namespace

const VariableSpecification::Container& VariableSpecification::GetBase(
    const Asker& asker, std::optional<VariableContext> overrideContext,
    IVariableContext* overrideCustomVariableContext) const {
    const VariableContext scope = overrideContext.value_or(Context);
    IVariableContext* custom = overrideCustomVariableContext;
    std::shared_ptr<IVariableContext> found;
    // An owner handed in by a link goes before the record's own. `found` keeps the record's own
    // owner alive during the lookup.
    if (!custom && CustomVariableContext) {
        const Nested nested;
        found = CustomVariableContext->Get(asker).Variable();
        custom = found.get();
    }
    if (scope == VariableContext::Task) {
        for (ScriptTask* task = asker.Task; task; task = task->ParentTask()) {
            // Asked first because `Variables()` would make a storage in each task that is passed.
            if (!task->HasVariables()) continue;
            if (const Container* known = task->Variables().Find(this)) return *known;
        }
    }
    VariableStorage& storage = scope == VariableContext::Task ? Needed(asker.Task, scope).Variables()
                                                              : OwnerOf(scope, asker.Context, custom).Variables();
    if (const Container* known = storage.Find(this)) return *known;
    // The container is stored after it is made. A variable computed from itself therefore finds
    // nothing, comes here again and again, and is stopped by `Nested`.
    const Nested nested;
    try {
        return storage.Add(this, CreateContainer(asker, scope), asker.Context.MapService().Scripts);
    } catch (const MissingInput& missing) {
        // Thrown as a plain `logic_error`, which the same handler further out does not catch, so
        // the message names the innermost record.
        throw std::logic_error(Describe(*this, missing));
    }
}

const VariableSpecification::Container& VariableSpecification::GetThrough(const VariableSpecification* source,
                                                                          const Asker& asker) const {
    if (!source) throw std::logic_error(AssetName + " is a link that leads to no variable");
    const Nested nested;
    // Without an owner here null goes on, and the source falls back on its own
    // `CustomVariableContext`.
    const auto custom = CustomVariableContext ? CustomVariableContext->Get(asker).Variable() : nullptr;
    return source->GetBase(asker, Context, custom.get());
}

}  // namespace Vornholt::Game::Core
