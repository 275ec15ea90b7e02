#include <gmock/gmock.h>

#include <fstream>

#include "engine/assets/memory_store.h"
#include "engine/test_world.h"

// The examples of docs/authoring.md are read as they stand there.
namespace Engine {

namespace {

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
    const auto store = std::make_shared<MemoryStore>(Examples());
    EXPECT_EQ(store->Ids().size(), 7u);
    EXPECT_THAT(store->Check(), testing::IsEmpty());
}

}  // namespace Engine
