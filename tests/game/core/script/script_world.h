#pragma once

#include "engine/assets/memory_store.h"
#include "engine/core/log_outputs.h"
#include "engine/test_world.h"
#include "game/core/script/fake_match.h"
#include "game/core/script/skill_event.h"
#include "game/core/script/variables.h"

namespace Vornholt::Game::Core {

/// Runs graphs that the test writes down.
class ScriptWorld : public Engine::TestWorld {
protected:
    ScriptWorld();
    ~ScriptWorld() override;

    /// The elements of the file "Test". They are found by their ids.
    void Write(const std::string& records);

    template <class T>
    const T& Find(const std::string& id) {
        const T* found = store->Load<T>("Test#" + id);
        if (!found) throw std::logic_error("the test has no " + id + " of this class");
        return *found;
    }
    template <class T>
    Variable<T> FindVariable(const std::string& id) {
        return &Find<GenericVariableSpecification<T>>(id);
    }

    std::shared_ptr<SkillTaskContext> NewContext(std::shared_ptr<ISkillManager> skill = nullptr);
    /// Starts the graph at an element. Its context is of use to look into it afterwards.
    std::shared_ptr<SkillTaskContext> Run(const std::string& id, std::shared_ptr<SkillTaskContext> context = nullptr,
                                          std::function<void(SkillTask&)> onFinished = {});

    /// Of a variable that no task remembers, as text.
    std::string Read(const std::string& id, SkillTaskContext& context) {
        return Find<VariableSpecification>(id).GetBase({nullptr, context})->Text();
    }

    std::vector<std::string> log;
    std::shared_ptr<Engine::MemoryStore> store;  // outlives the tasks of the match
    FakeMapService map;
};

}  // namespace Vornholt::Game::Core
