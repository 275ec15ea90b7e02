#include <algorithm>

#include "engine/core/random.h"
#include "game/core/records/levels.h"
#include "game/core/script/operators.h"
#include "game/core/skill/skill_specification.h"
#include "game/core/skill/variable_export.h"
#include "game/server/objects/server_unit.h"
#include "game/server/skills/server_event_triggered_skill.h"
#include "game/server/skills/server_script.h"

template struct Vornholt::Game::Core::GenericVariableSpecification<Vornholt::Game::Server::ServerMapObject>;

// The server's plain variables, and the values that depend on no other object.
namespace Vornholt::Game::Server {

namespace {

using Core::Asker;
using Core::Computed;
using Core::GenericVariableSpecification;
using Core::VariableContext;
using Engine::Register;
using Engine::Registered;

const Register<GenericVariableSpecification<ServerMapObject>> object("ServerMapObjectVariableSpecification");
const Register<GenericVariableSpecification<ServerUnit>> unit("ServerUnitVariableSpecification");
const Register<GenericVariableSpecification<MapObjectList>> list("ServerMapObjectListVariableSpecification");
const Register<Core::VariableLink<ServerMapObject>> link("ServerMapObjectVariableLinkSpecification");

/// The first object of the match with that name.
struct MapObjectSearchSpecification final : GenericVariableSpecification<ServerMapObject> {
    std::string InstanceName;

    static void Fields(auto&& f) {
        f(Extends<MapObjectSearchSpecification, GenericVariableSpecification<ServerMapObject>>);
        f(Member<&MapObjectSearchSpecification::InstanceName>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<MapObjectPtr>([this, &match = dynamic_cast<IServerMapService&>(asker.Context.MapService())] {
            const auto all = match.MapObjects();
            const auto found = std::ranges::find(all, InstanceName, &ServerMapObject::Name);
            return found == all.end() ? nullptr : *found;
        });
    }
};
static_assert(Registered<MapObjectSearchSpecification>);

/// The object that has the running skill.
struct GetScriptOwnerSpecification final : GenericVariableSpecification<ServerMapObject> {
    static void Fields(auto&& f) {
        f(Extends<GetScriptOwnerSpecification, GenericVariableSpecification<ServerMapObject>>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        ServerMapObject* owner = As<ServerMapObject>(Engine::Require(asker.Context.SkillTaskManager()).Owner());
        // Weakly: in the scope of the skill, or of the owner itself, it would keep its owner alive.
        return Computed<MapObjectPtr>(
            [known = std::weak_ptr(owner ? owner->Shared() : nullptr)] { return known.lock(); });
    }
};
static_assert(Registered<GetScriptOwnerSpecification>);

/// A number times a random factor that is drawn once in each scope.
struct FloatRandomWeightSpecification final : GenericVariableSpecification<float> {
    Variable<float> LeftVariableSpecification;
    float RandomMin = 0, RandomMax = 0;

    static void Fields(auto&& f) {
        using Self = FloatRandomWeightSpecification;
        f(Extends<Self, GenericVariableSpecification<float>>);
        f(Member<&Self::LeftVariableSpecification>);
        f(Member<&Self::RandomMin>);
        f(Member<&Self::RandomMax>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<float>(
            [left = Core::Bind(LeftVariableSpecification, asker), factor = Core::RandomFloat(RandomMin, RandomMax)] {
                return left->Variable() * factor;
            });
    }
};
static_assert(Registered<FloatRandomWeightSpecification>);

/// A number of the running skill's `VariableExport`, at the level that the skill has now. With it a graph uses the very
/// numbers that the description shows, and one graph serves several skills.
struct ExportedValueSpecification final : GenericVariableSpecification<float> {
    std::string Id;

    static void Fields(auto&& f) {
        f(Extends<ExportedValueSpecification, GenericVariableSpecification<float>>);
        f(Member<&ExportedValueSpecification::Id>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        const std::weak_ptr skill =
            std::dynamic_pointer_cast<ServerEventTriggeredSkill>(asker.Context.SkillTaskManager());
        return Computed<float>([this, skill] { return ValueFor(Engine::Require(skill.lock())); });
    }

private:
    float ValueFor(const ServerEventTriggeredSkill& skill) const {
        using Export = Core::VariableExportSpecification;
        const Export* values = skill.Specification().VariableExport.Get();
        const Export::VariableExportItem* item = values ? values->Find(Id) : nullptr;
        if (const auto* single = dynamic_cast<const Export::FloatVariableExportItem*>(item)) return single->Value;
        const auto* levels = dynamic_cast<const Export::FloatArrayVariableExportItem*>(item);
        if (const float* value = levels ? Core::AtLevel(levels->Value, skill.Level()) : nullptr) return *value;
        throw std::logic_error("the skill " + skill.Specification().Id + " exports no number \"" + Id + "\"");
    }
};
static_assert(Registered<ExportedValueSpecification>);

/// Holds the tasks and variables that several skills share, for them to name: "Graphs/Cast#caster".
struct SkillGraphLibrary final : Asset {
    std::vector<Ref<const Asset>> Parts;

    static void Fields(auto&& f) { f(Member<&SkillGraphLibrary::Parts>); }
};
static_assert(Registered<SkillGraphLibrary>);

}  // namespace

}  // namespace Vornholt::Game::Server
