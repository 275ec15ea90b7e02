/*
 * Checks that preferences outlast closing and reopening, and that a damaged file counts as empty.
 * Preferences has only static calls here, so its state is shared by the process; the fixture
 * closes it and clears its folder around each test.
 */
#include "engine/services/preferences.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace Engine {
namespace {

struct PreferencesTest : testing::Test {
    PreferencesTest() { std::filesystem::remove_all(folder); }
    ~PreferencesTest() override {
        Preferences::Close();
        std::filesystem::remove_all(folder);
    }

    const std::string folder = testing::TempDir() + "preferences_test";
    // Neither folder exists at first, so saving has to create both.
    const std::string path = folder + "/deep/preferences.json";
};

TEST_F(PreferencesTest, LastUntilTheNextRun) {
    Preferences::Open(path);
    Preferences::Set("level", 3);
    Preferences::Set("volume", 1.f);
    Preferences::Set("token", "a\xff\"b");
    Preferences::Flush();
    Preferences::Set("level", 4);  // never written

    // Opening again reads the file as Flush left it, so level is 3 and the later 4 is gone.
    Preferences::Open(path);
    EXPECT_EQ(Preferences::GetInt("level"), 3);
    EXPECT_EQ(Preferences::GetFloat("volume"), 1);
    EXPECT_EQ(Preferences::GetInt("volume", 7), 7) << "a value of another kind";
    // The invalid byte FF was replaced by EF BF BD, while the quote survives.
    EXPECT_EQ(Preferences::GetText("token"), "a\xEF\xBF\xBD\"b");
    EXPECT_EQ(Preferences::GetText("none", "x"), "x");
    EXPECT_EQ(std::filesystem::status(path).permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

TEST_F(PreferencesTest, StartAnewWhenDamaged) {
    std::filesystem::create_directories(folder);
    // The temporary stream closes at the end of the statement, so the text, which lacks its
    // closing brace, is on disk before Open reads it.
    std::ofstream(folder + "/damaged") << "{\"level\": 3";
    Preferences::Open(folder + "/damaged");
    EXPECT_EQ(Preferences::GetInt("level", 1), 1);
    Preferences::Set("level", 2);
    Preferences::Flush();
    Preferences::Open(folder + "/damaged");
    EXPECT_EQ(Preferences::GetInt("level", 1), 2);
}

}  // namespace
}  // namespace Engine
