/*
 * Lets a test write script records as XML, start a graph at one of them and look at the log or the
 * variables afterwards. Write must come first, since Run finds its record in the store that Write
 * sets up. All contexts share the map service of the fixture, whose ticks drive the graphs.
 */
#include "game/core/script/script_world.h"

#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {

/// The root of a test's file.
struct TestFile final : Asset {
    // The items are plain assets, so a test can mix tasks, events and variables in one file.
    std::vector<Ref<const Asset>> Records;
    static void Fields(auto&& f) { f("Records", &TestFile::Records); }
};
const Engine::Register<TestFile> testFile;

}  // namespace

ScriptWorld::ScriptWorld() {
    // The output refers to this object, which is why the destructor takes it out again.
    Engine::AddLogOutput({.Layout = "%logger: %message", .Write = [this](const auto& line) { log.push_back(line); }});
}

ScriptWorld::~ScriptWorld() { Engine::ResetLogOutputs(); }

void ScriptWorld::Write(const std::string& records) {
    using Files = std::map<std::string, std::string>;
    // Each call replaces the whole store, so ids from an earlier call are no longer found.
    store = std::make_shared<Engine::MemoryStore>(Files{{"Test.xml", "<TestFile>" + records + "</TestFile>"}});
}

std::shared_ptr<SkillTaskContext> ScriptWorld::NewContext(std::shared_ptr<ISkillManager> skill) {
    return std::make_shared<SkillTaskContext>("Fireball",
                                              std::make_shared<SkillExecutionContext>(map, std::move(skill)));
}

std::shared_ptr<SkillTaskContext> ScriptWorld::Run(const std::string& id, std::shared_ptr<SkillTaskContext> context,
                                                   std::function<void(SkillTask&)> onFinished) {
    if (!context) context = NewContext();
    const auto root = Find<SkillTaskSpecification>(id).CreateSkillTask({nullptr, context});
    // This has to be set before the start, because a graph that does not wait is finished when
    // Start returns.
    root->OnFinished = std::move(onFinished);
    root->Start();
    return context;
}

}  // namespace Vornholt::Game::Core
