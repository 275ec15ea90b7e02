#pragma once

#include <filesystem>
#include <fstream>

#include "engine/assets/resources.h"
#include "engine/bundles/bundle.h"
#include "engine/test_world.h"

namespace Vornholt::Game::Core {

/// An empty world with a folder of assets that the test writes.
class FilesWorld : public Engine::TestWorld {
protected:
    FilesWorld() { std::filesystem::create_directories(folder_); }
    ~FilesWorld() override {
        Engine::Loop::Reset();
        Engine::Resources::SetFolder(gameFolder_);
        std::filesystem::remove_all(folder_);
    }

    /// Paths with ending and their texts. What was loaded before is forgotten.
    void Write(const std::vector<std::pair<std::string, std::string>>& files) {
        for (const auto& [path, text] : files) {
            std::filesystem::create_directories((folder_ / path).parent_path());
            std::ofstream(folder_ / path) << text;
        }
        Engine::Resources::SetFolder(folder_);
    }

    /// Packs all that was written below "bundle/".
    Engine::Bundle* MakeBundle(const std::string& name) {
        const std::string file = folder_ / name;
        const std::string command = "tools/make-bundle " + name + " " + (folder_ / "bundle").string() + " > " + file;
        EXPECT_EQ(std::system(command.c_str()), 0);
        return Engine::Bundle::Open(file);
    }

    const std::filesystem::path gameFolder_ = Engine::Resources::Folder();
    const std::filesystem::path folder_ =
        testing::TempDir() + testing::UnitTest::GetInstance()->current_test_info()->name();
};

}  // namespace Vornholt::Game::Core
