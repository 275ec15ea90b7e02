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
    ScriptWorld() {
        Engine::AddLogOutput(
            {.Layout = "%logger: %message", .Write = [this](const auto& line) { log.push_back(line); }});
    }
    ~ScriptWorld() override { Engine::ResetLogOutputs(); }

    /// The elements of the file "Test". They are found by their ids.
    void Write(const std::string& records) {
        using Files = std::map<std::string, std::string>;
        store = std::make_shared<Engine::MemoryStore>(Files{{"Test.xml", "<TestFile>" + records + "</TestFile>"}});
    }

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

    std::shared_ptr<SkillTaskContext> NewContext(std::shared_ptr<ISkillManager> skill = nullptr) {
        return std::make_shared<SkillTaskContext>("Fireball",
                                                  std::make_shared<SkillExecutionContext>(map, std::move(skill)));
    }
    /// Starts the graph at an element. Its context is of use to look into it afterwards.
    std::shared_ptr<SkillTaskContext> Run(const std::string& id, std::shared_ptr<SkillTaskContext> context = nullptr,
                                          std::function<void(SkillTask&)> onFinished = {}) {
        if (!context) context = NewContext();
        const auto root = Find<SkillTaskSpecification>(id).CreateSkillTask({nullptr, context});
        root->OnFinished = std::move(onFinished);
        root->Start();
        return context;
    }

    /// The value, as text, of a variable that no task remembers.
    std::string Read(const std::string& id, SkillTaskContext& context) {
        return Find<VariableSpecification>(id).GetBase({nullptr, context})->Text();
    }

    std::vector<std::string> log;
    std::shared_ptr<Engine::MemoryStore> store;  // outlives the tasks of the match
    FakeMapService map;
};

}  // namespace Vornholt::Game::Core
