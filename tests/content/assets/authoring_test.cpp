#include <gmock/gmock.h>

#include <fstream>

#include "engine/assets/memory_store.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/test_world.h"

// The examples of docs/authoring.md are read as they stand there.
namespace Engine {

namespace {

/// In place of a class of the game that is not there yet; the real one is taken as soon as it exists.
template <class T>
void StandIn() {
    if (!Type::Find(TypeOf<T>().Name)) Register<T>();
}

struct FloatVariableSpecification : Asset {};

struct NextTask : Asset {
    Ref<NextTask> Next;
    static void Fields(auto&& f) { f("NextTask", &NextTask::Next, LinksList); }
};

struct SkillChannelingTaskSpecification : NextTask {
    Ref<FloatVariableSpecification> CompletionResult;
    float ChannelingDurationSec = 0;
    static void Fields(auto&& f) {
        f(Extends<SkillChannelingTaskSpecification, NextTask>);
        f("CompletionResult", &SkillChannelingTaskSpecification::CompletionResult);
        f("ChannelingDurationSec", &SkillChannelingTaskSpecification::ChannelingDurationSec);
    }
};

struct LogTaskSpecification : NextTask {
    bool EditorOnly = true;
    static void Fields(auto&& f) {
        f(Extends<LogTaskSpecification, NextTask>);
        f("EditorOnly", &LogTaskSpecification::EditorOnly);
    }
};

/// Each example begins with a comment that names its file.
std::map<std::string, std::string> Examples() {
    std::ifstream page("docs/authoring.md");
    std::map<std::string, std::string> files;
    std::string* file = nullptr;
    for (std::string line; std::getline(page, line);) {
        if (line.starts_with("```")) {
            file = nullptr;
        } else if (line.starts_with("<!-- ")) {
            file = &files[line.substr(5, line.find(" -->") - 5)];
        }
        if (file) *file += line + "\n";
    }
    return files;
}

class AuthoringTest : public TestWorld {};

}  // namespace

TEST_F(AuthoringTest, EveryExampleCanBeRead) {
    StandIn<FloatVariableSpecification>();
    StandIn<SkillChannelingTaskSpecification>();
    StandIn<LogTaskSpecification>();
    const auto store = std::make_shared<MemoryStore>(Examples());
    EXPECT_EQ(store->Ids().size(), 6u);
    EXPECT_THAT(store->Check(), testing::IsEmpty());
}

}  // namespace Engine
