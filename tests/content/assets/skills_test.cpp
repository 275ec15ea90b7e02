/*
 * Follows the task graphs of the authored skills through the registered fields of their assets and
 * compares what they reach with what each skill declares. Reach does the walking and sorts its
 * finds into spawned records and names of exported values. GraphsOf starts it at a skill's tasks,
 * and the tests compare the result with the dependencies, the variable export and the radii of the
 * impact area.
 */
#include <gmock/gmock.h>

#include <set>

#include "engine/assets/asset_store.h"
#include "engine/assets/resources.h"
#include "engine/core/field_table.h"
#include "game/core/models/unit_effect_link.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/dependency_specification.h"
#include "game/core/records/effect_specifications.h"
#include "game/core/script/task_specification.h"
#include "game/core/skill/skill_specification.h"
#include "game/core/skill/variable_export.h"

namespace Vornholt::Game::Core {
namespace {

/// All that some records lead to. Records of the catalogue and components are noted, but not followed.
struct Reach {
    // All remembers each object that was met, which ends cycles and repeats. Spawned is the part
    // of it that can be preloaded.
    std::set<const Engine::Referable*> All, Spawned;
    std::set<std::string> ExportedValues;

    void Add(const Engine::Referable* found) {
        if (!found || !All.insert(found).second) return;
        // The walk stops at a preloadable object, so what that object needs in turn is not asked
        // of the skill.
        if (dynamic_cast<const Preloadable*>(found)) return void(Spawned.insert(found));
        const Engine::Type* type = Engine::Type::Find(typeid(*found));
        // Components and objects of unregistered types stay in All, but their fields are not read.
        if (!type || !dynamic_cast<const Asset*>(found)) return;
        for (const Engine::Field& field : type->Fields()) {
            if (field.Name == "MapObjectSpecification" || field.Name == "BotSpec") continue;  // only compared with
            field.Read(dynamic_cast<const void*>(found), [&](const void* value) {
                // The Id of this one type is the name of a value that the graph reads from the
                // skill, so it is kept as text.
                if (type->Name == "ExportedValueSpecification" && field.Name == "Id") {
                    ExportedValues.insert(*static_cast<const std::string*>(value));
                }
                AddValue(*field.Value, value);
            });
        }
    }

    // Loads and follows a reference, and goes through a list element by element, lists within
    // lists included. Values of other kinds lead nowhere and are passed over.
    void AddValue(const Engine::ValueType& type, const void* value) {
        if (type.Kind == Engine::ValueKind::Reference) Add(static_cast<const Engine::ReferenceType&>(type).Load(value));
        if (type.Kind != Engine::ValueKind::List) return;
        const auto& list = static_cast<const Engine::ListType&>(type);
        for (size_t i = 0; i < list.Size(value); ++i) AddValue(list.Element, list.At(value, i));
    }
};

std::vector<const EventTriggeredSkillSpecification*> AllSkills() {
    std::vector<const EventTriggeredSkillSpecification*> skills;
    for (const std::string& id : Engine::Resources::Store().Ids("GameData/")) {
        // The folder holds records of many types; those that do not load as a skill are left out.
        if (const auto* skill = Engine::Resources::Load<EventTriggeredSkillSpecification>(id)) skills.push_back(skill);
    }
    return skills;
}

// Collects what the tasks of one skill reach, whichever of them its class has. It also holds
// expectations of its own, which run again with each call.
Reach GraphsOf(const EventTriggeredSkillSpecification& skill) {
    Reach reach;
    reach.Add(skill.AttachTask.Get());
    reach.Add(skill.DetachTask.Get());
    if (const auto* active = dynamic_cast<const UserTriggeredSkillSpecification*>(&skill)) {
        // The two go together in both directions: a passive skill must have no activation task,
        // and any other must have one.
        EXPECT_EQ(bool(active->ActivationTask), active->TargetingType != SkillTargetingType::Passive) << skill.Id;
        reach.Add(active->ActivationTask.Get());
    }
    if (const auto* attack = dynamic_cast<const AutoAttackSkillSpecification*>(&skill)) {
        EXPECT_TRUE(attack->AutoAttackTask) << skill.Id;
        reach.Add(attack->AutoAttackTask.Get());
    }
    return reach;
}

TEST(AuthoredSkills, ListAllThatTheyBringIntoPlayAndExportAllThatTheyRead) {
    size_t spawned = 0, read = 0;
    for (const EventTriggeredSkillSpecification* skill : AllSkills()) {
        const Reach graphs = GraphsOf(*skill);
        Reach listed;
        // The declared dependencies are walked in the same way as the graphs, so the two sets hold
        // the same kind of objects and can be compared by address.
        listed.Add(skill->Dependencies.Get());
        for (const Engine::Referable* needed : graphs.Spawned) {
            // Null for something preloadable that is not an asset, which the message then names in
            // general words.
            const auto* record = dynamic_cast<const Asset*>(needed);
            EXPECT_TRUE(listed.Spawned.contains(needed)) << skill->AssetName << " lacks the dependency "
                                                         << (record ? record->AssetName : "of an effect or a model");
        }
        for (const std::string& id : graphs.ExportedValues) {
            EXPECT_TRUE(skill->VariableExport && skill->VariableExport->Find(id))
                << skill->AssetName << " exports no " << id;
        }
        spawned += graphs.Spawned.size();
        read += graphs.ExportedValues.size();
    }
    // Without these counts the test would also pass if the walk found nothing at all.
    EXPECT_GT(spawned, 0u);
    EXPECT_GT(read, 0u);
}

TEST(AuthoredSkills, WarnOfTheAreaThatTheirIndicatorsShow) {
    for (const EventTriggeredSkillSpecification* skill : AllSkills()) {
        const auto* active = dynamic_cast<const UserTriggeredSkillSpecification*>(skill);
        // Passive skills without a user trigger and skills aimed in a direction have no warning to
        // compare here.
        if (!active || active->TargetingType == SkillTargetingType::Direction) continue;
        for (const Engine::Referable* needed : GraphsOf(*skill).Spawned) {
            const auto* record = dynamic_cast<const MapObjectSpecification*>(needed);
            if (!record || !record->Id.starts_with("Warning")) continue;
            for (const float radius : active->ImpactRadiusLevels) {
                // The radius is cut to a whole number: 6.5 asks for Warning6. Each level is
                // compared with the same record, so all levels must come to the same number.
                EXPECT_EQ(record->Id, "Warning" + std::to_string(static_cast<int>(radius))) << skill->Id;
            }
        }
    }
}

}  // namespace
}  // namespace Vornholt::Game::Core
