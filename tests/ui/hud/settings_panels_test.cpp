/*
 * Ties the settings panels to plain widgets in a layout of the test's own and checks both
 * directions: stored values must appear in the widgets, and changed widgets must reach the stored
 * values. The panels find their widgets through attributes such as "#Music", so these names must
 * match those of the objects made in the loops. The settings are global, which is why the fixture
 * resets them before and after.
 */
#include "client/context/cached_prefs.h"
#include "engine/core/text.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "ui/framework/layout_world.h"

namespace Vornholt::UI {
namespace {

class SettingsPanelsTest : public LayoutWorld {
protected:
    SettingsPanelsTest() { CachedPrefs::Reset(); }
    // Without this the Russian chosen by the test would stay on for later tests in the same
    // process.
    ~SettingsPanelsTest() override {
        CachedPrefs::Language::SelectedLanguageCode.Set("en");
        CachedPrefs::Reset();
    }
};

TEST_F(SettingsPanelsTest, WidgetsShowAndChangeTheSettings) {
    // Set before the layout is shown, so the slider can have 0.25 only from the stored setting.
    CachedPrefs::Sound::MusicVolume.Set(0.25f);
    CachedPrefs::Language::SelectedLanguageCode.Set("en");
    AddTemplate("Test/Language", R"(<object name="Row"><Rectangle Size="200 40"/><Text TakesHits="true"/>
                                      <LanguageSelectionListItem LanguageText="#Row"/></object>)");
    std::string widgets;
    for (const char* name : {"Names", "Numbers", "Frames"})
        widgets += Engine::Format("<object name='{0}'><Rectangle/><Toggle/></object>", name);
    for (const char* name : {"Master", "Music", "Sfx", "Buttons"})
        widgets += Engine::Format("<object name='{0}'><Rectangle/><Slider/></object>", name);
    Show(widgets + R"(
        <object name="Game">
          <GamePanel ShowUnitAccountNamesCheckBox="#Names" ShowCombatMessagesCheckBox="#Numbers"
                     ShowFrameCounterCheckBox="#Frames" MasterVolumeSlider="#Master" MusicVolumeSlider="#Music"
                     SfxVolumeSlider="#Sfx" UIVolumeSlider="#Buttons"/>
        </object>
        <object name="Languages"><Rectangle Size="200 200"/><VerticalLayout/>
          <ListView ListItemObjectTemplate="Test/Language"/><LanguagePanel ContainedList="#Languages"/>
        </object>)");
    Step();

    EXPECT_FLOAT_EQ(The<Engine::Slider>("Music").Value(), 0.25f);
    The<Engine::Toggle>("Frames").SetOn(true);
    // A master volume of zero is stored as Mute.
    The<Engine::Slider>("Master").SetValue(0);
    EXPECT_TRUE(CachedPrefs::Game::ShowDebugOutput() && CachedPrefs::Sound::Mute());

    // The second row is the Russian one.
    Tap(MiddleOf(*Named("Languages").Children().at(1)));
    EXPECT_EQ(CachedPrefs::Language::SelectedLanguageCode(), "ru");
}

}  // namespace

}  // namespace Vornholt::UI
