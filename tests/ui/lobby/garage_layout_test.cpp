/*
 * Takes a player through the garage in one long walk, at several window sizes and in two
 * languages, and fails on visible text that still looks like a text key or an unfilled
 * placeholder. Data is prepared in the lobby and requested first, then size and language change,
 * then each step taps on from the screen that the last one left. The steps therefore cannot be
 * reordered or dropped singly.
 */
#include <regex>

#include "client/context/cached_prefs.h"
#include "engine/core/text.h"
#include "engine/render/screen.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/tanks.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

struct Device {
    int Width, Height;
    const char* Language;
};

/// Goes through all screens of the garage. With PICTURES=folder it leaves a picture of each.
class GarageLayout : public testing::TestWithParam<Device> {
protected:
    // The size of the screen is global, so it goes back to the usual one for the tests that
    // follow.
    ~GarageLayout() override { Engine::Screen::Width = 1280, Engine::Screen::Height = 720; }

    void Look(const std::string& name) {
        SCOPED_TRACE(name);
        player.Wait(0.5f);
        player.Picture(Engine::Format("garage-{0}-{1}-{2}", name, GetParam().Width, GetParam().Language));
        // Finds a brace, or a dot between two words with no space, each starting with a letter and
        // at least two characters long. "Tank024.Name" and "Damage {0}" are caught, while
        // "Guest.1001", "1.5" and "Level 3. Next" pass.
        static const std::regex unfinished(R"([A-Za-z]\w+\.[A-Za-z]\w+|[{}])");
        for (const std::string& text : player.Texts()) EXPECT_FALSE(std::regex_search(text, unfinished)) << text;
    }
    void Show(const std::string& name, std::string_view button) {
        player.Tap(button);
        Look(name);
    }

    LobbyPlayer player;
};

TEST_P(GarageLayout, NothingShowsAnId) {
    player.Lobby().Settings().FreeTanks = "week";
    player.Account().EditTank("Tank024").Experience = {.Level = 6, .Points = 1200};
    player.Account().BattlePoints = 12'345;
    // The account was changed behind the client's back, so it has to ask for the new data before
    // the garage opens.
    Lobby().Send(ToLobby::RequestFreeTankRoster());
    Lobby().Send(ToLobby::RequestTankData());
    Lobby().Send(ToLobby::RequestUserAcquisitionData());
    player.Wait(0.5f);
    Engine::Screen::Width = GetParam().Width;
    Engine::Screen::Height = GetParam().Height;
    CachedPrefs::Language::SelectedLanguageCode.Set(GetParam().Language);
    Show("tanks", "GarageButton");
    // The entry carries the tank's translated name, so it differs by language. The parameter is a
    // plain character pointer; comparing it with a std::string compares the text, not the
    // addresses.
    Show("details",
         Engine::Format("{0}EntryWorldObject", GetParam().Language == std::string("ru") ? "Бегемот" : "Behemoth"));
    Show("role", "RoleInfoButton");
    // The same button closes what it opened.
    player.Tap("RoleInfoButton");
    Show("skill", "SkillsHighlightTarget/Skill");
    player.Tap("CloseButtonHighlightArea");
    Show("story", "StoryButton");
    player.Tap("CloseButton");
    Show("progression", "ProgressionButton");
    player.Tap("CloseButton");
    Show("reward-design", "Tank024Tier01Design01");
    player.Tap("ChangeSkinButton");
    Show("designs", "Tank024Tier02Design01");
    player.Tap("CloseButton");

    Show("drone", "DroneSetupButton");
    player.Tap("InstallModule1Button");
    Show("module-raise", "PositiveAttackDamage");
    player.Tap("PositiveNextButton");
    Show("module-lower", "NegativeHullRepair");
    player.Tap("NegativeNextButton");
    // This button belongs to a question that comes up only after the second choice, so it is
    // awaited before the look.
    player.WaitFor("InstallConfirmButton");
    Look("module-install");
    player.Tap("InstallConfirmButton");
    player.WaitFor("RemoveModuleButton");
    Look("module");
    player.Tap("RemoveModuleButton");
    player.WaitFor("RemoveConfirmButton");
    Look("module-remove");
    // The question about removal is only looked at. Cancelling leaves the module in and the drone
    // screen free for the next steps.
    player.Tap("CancelButton");
    Show("drone-name", "ChangeDroneNameButton");
    player.Tap("CancelButton");
    Show("drone-another", "DroneSlot2WorldObject");
    player.Tap("CancelButton");
    player.Tap("ChangeDroneModelButton");
    Show("drone-models", "DroneModel003");
}

// Gives names such as en1280. GoogleTest wants them unique within a suite and made of letters,
// digits or underscores.
const auto nameOfDevice = [](const auto& test) {
    return Engine::Format("{0}{1}", test.param.Language, test.param.Width);
};
INSTANTIATE_TEST_SUITE_P(, GarageLayout, testing::Values(Device{1280, 720, "en"}, Device{1024, 768, "ru"}),
                         nameOfDevice);
// With the two above these make all six pairs of three sizes and two languages. The prefix Long
// lets a filter leave them out.
INSTANTIATE_TEST_SUITE_P(Long, GarageLayout,
                         testing::Values(Device{1280, 720, "ru"}, Device{1024, 768, "en"}, Device{1560, 720, "en"},
                                         Device{1560, 720, "ru"}),
                         nameOfDevice);

}  // namespace
}  // namespace Vornholt::UI
