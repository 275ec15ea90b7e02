// Components that the game's own layouts do without, each in a small layout of the test's.
#include "client/context/client_configuration_match.h"
#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "ui/framework/abstract_screen.h"
#include "ui/framework/layout_world.h"
#include "ui/hud/message_handlers.h"
#include "ui/hud/settings_bottom_bar.h"
#include "ui/widgets/attribute_list_item.h"
#include "ui/widgets/hide_button.h"
#include "ui/widgets/list_items.h"
#include "ui/widgets/tab_controller.h"

namespace Vornholt::UI {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

// The layouts are written as XML, where "#Name" refers to another object of the same layout. Time
// passes only through the frames that a test runs itself.
class SparePartsTest : public LayoutWorld {
protected:
    /// An object with these components for each name.
    static std::string Objects(std::initializer_list<const char*> names, std::string_view components) {
        std::string objects;
        for (const char* name : names)
            objects += Engine::Format("<object name='{0}'><Rectangle/>{1}</object>", name, components);
        return objects;
    }
    // Runs frames of 0.05 seconds, so 2.5 seconds take about 50 of them, however long they really
    // last.
    void Wait(float seconds) {
        for (float waited = 0; waited < seconds; waited += 0.05f) Engine::Loop::Frame(0.05);
    }
};

TEST_F(SparePartsTest, TheGameLogShowsTheLatestLinesForAWhileAndKeepsMore) {
    ClientContext::Current().ClientConfigurationMatch =
        Engine::Resources::Load<Game::Client::ClientConfigurationMatch>("ClientConfigurationMatch");
    AddTemplate("Test/Line", Objects({"Line"}, "<Text/><CanvasGroup/>"));
    Show(Objects({"Lines"}, "<VerticalLayout/>") + R"(
        <object name="Scroll" active="false"><Rectangle/><ScrollView Content="#Log"/>
          <object name="Log"><Rectangle/><Text/></object>
        </object>
        <object name="Handler">
          <GameMessageHandler GameMessageObjectTemplate="Test/Line" Display="#Lines" ScrollView="#Scroll" Log="#Log"/>
        </object>)");
    auto& handler = The<GameMessageHandler>("Handler");
    for (int32_t line = 1; line <= 21; ++line) {
        handler.ShowMessage(
            {Engine::Format("line {0}.", line), MessageType::System, line < 21 ? 1.f : 3.f, std::chrono::seconds(75)});
    }
    Step();
    // Of the 21 lines only the latest four are on display.
    EXPECT_THAT(WordsOn(Named("Lines")),
                ElementsAre(EndsWith("18."), EndsWith("19."), EndsWith("20."), EndsWith("21.")));
    Wait(2.5f);
    // After 2.5 seconds only the line with three seconds is left. Its match time of 75 seconds
    // reads 01:15.
    EXPECT_THAT(WordsOn(Named("Lines")), ElementsAre(testing::ContainsRegex(R"(\[.*01:15.*\] line 21)")));
    // With half a second left to live the line is about half faded.
    EXPECT_NEAR(The<Engine::CanvasGroup>("Lines").Alpha(), 0.5f, 0.15f);

    handler.ToggleDisplay();
    EXPECT_FALSE(Named("Lines").IsActive());
    const std::string log = WordsOn(Named("Scroll")).at(0);
    // The log holds 20 lines: the 21st has pushed out the first, and the second is now the oldest.
    EXPECT_EQ(log.find("line 1."), log.npos);
    EXPECT_NE(log.find("line 2."), log.npos);
}

TEST_F(SparePartsTest, TheOldHideButtonSlidesItsPanelAndSwapsItsIcons) {
    Show(Objects({"Panel", "Icon", "HideIcon", "Pushed"}, "") + R"(
        <object name="Handle"><Rectangle Position="300 0"/><Image/>
          <OldHideButton ObjectToHide="#Panel" Icon="#Icon" HideIcon="#HideIcon" Pushed="#Pushed" Border="#Handle"/>
        </object>)");
    auto& button = The<OldHideButton>("Handle");
    EXPECT_TRUE(button.Icon->ActiveSelf() && !button.HideIcon->ActiveSelf() && !button.Pushed->ActiveSelf());
    Engine::PointerEvent finger;
    // Pressing shows the pushed picture and the border, and releasing hides both. The border is
    // the handle's own image, made invisible through its alpha.
    button.OnPointerDown(finger);
    EXPECT_TRUE(button.Pushed->ActiveSelf() && button.Border->Color().A > 0);
    button.OnPointerUp(finger);
    EXPECT_TRUE(!button.Pushed->ActiveSelf() && button.Border->Color().A == 0);

    button.TogglePosition();
    // The slide takes time, so the end positions can be read only after a wait.
    Wait(2);
    // The panel ends at -100, while the handle moves by just 12, from 300 to 288.
    EXPECT_NEAR(button.ObjectToHide->AnchoredPosition().X, -100, 0.1f);
    EXPECT_NEAR(The<Engine::Rectangle>("Handle").AnchoredPosition().X, 288, 0.1f);
    EXPECT_TRUE(!button.Icon->ActiveSelf() && button.HideIcon->ActiveSelf());
}

TEST_F(SparePartsTest, AnAttributesRowMarksTheCurrentLevelAndLeavesOutZeros) {
    Show(Objects({"Label", "A", "B", "C", "D"}, "<Text/>") +
         Objects({"Row"},
                 "<Image/><AttributeListItem Icon='#Row' Label='#Label' Values='#A #B #C #D'/><AccessoryListItem/>"));
    auto& row = The<AttributeListItem>("Row");
    // The last number is the index of the current level, here the second value, 0.2.
    const AttributeChange cooldown{Game::Core::AttributeType::CooldownReduction, {0.1f, 0.2f, 0, 0}, 1};
    row.PopulateUI(&cooldown);
    EXPECT_EQ(row.Values[0]->Content() + row.Values[1]->Content(), "✕0.1✕0.2");
    // The green part of the colour tells the levels apart: 0 for another level, 1 for the current
    // one.
    EXPECT_TRUE(row.Values[0]->Color().G == 0 && row.Values[1]->Color().G == 1);
    // The two zeros get no text at all, so their fields are switched off.
    EXPECT_FALSE(row.Values[2]->Enabled() || row.Values[3]->Enabled());

    // Fills the same row again, this time without zeros. The field D, which was switched off
    // before, must come back, and armor is written with a plus instead of a cross.
    const AttributeChange armor{Game::Core::AttributeType::Armor, {5, 10, 15, 20}, 0};
    row.PopulateUI(&armor);
    EXPECT_EQ(WordsOn(Named("D")).at(0), "+20");

    // An accessory row cannot show an attribute and must say so with an exception.
    EXPECT_THROW(The<AccessoryListItem>("Row").PopulateUI(&armor), std::logic_error);
}

TEST_F(SparePartsTest, TheOldSettingsScreenOpensOnItsFirstTabWithoutLegalTextsOutsideTheLobby) {
    const SceneObject& root = Show(
        Objects({"First", "Second"}, "") + Objects({"Bar"}, "<SettingsBottomBar/>") +
        Objects({"Screen"}, "<TabController TabPanes='#First #Second'/><SettingsScreen TabController='#Screen'/>"));
    // Leaves the first tab on purpose, so that only Opened can have brought it back.
    The<AbstractTabController>("Screen").SwitchTab(1);
    The<AbstractScreen>("Screen").Opened();
    const auto panes = The<AbstractTabController>("Screen").TabPanes;
    EXPECT_TRUE(panes[0]->ActiveSelf() && !panes[1]->ActiveSelf());
    // The search has to include inactive objects, or it would not find the very bar that is
    // expected to be hidden.
    EXPECT_FALSE(Engine::Require(root.GetComponentInChildren<SettingsBottomBar>(Engine::Include::Inactive)).IsActive());
}

}  // namespace

}  // namespace Vornholt::UI
