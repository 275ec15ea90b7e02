/*
 * Runs LayoutCheck over the authored layouts of the resource store and checks that screens,
 * pop-ups and highlights have names that their id types know. The last test turns to LayoutCheck
 * itself and gives it two small layouts from memory, so that the expected files and lines do not
 * depend on the real ones.
 */
#include <gmock/gmock.h>

#include "client/context/highlight_manager.h"
#include "client/context/navigation.h"
#include "content/assets/layout_check.h"
#include "engine/assets/memory_store.h"
#include "engine/assets/resources.h"
#include "engine/test_world.h"
#include "ui/framework/view.h"

namespace Vornholt::UI {

class LayoutsTest : public Engine::TestWorld {};

TEST_F(LayoutsTest, EveryBindingAndEveryTextIdLeadsSomewhereAndEveryButtonClicks) {
    LayoutCheck check(Engine::Resources::Store());
    std::set<std::string> mistakes;
    for (const std::string& id : Engine::Resources::Store().Ids()) {
        const std::string text = Engine::Resources::Store().ReadAuthored(id).Text;
        // A template with a parameter that has no default is checked where it is used.
        const bool standsAlone = !testing::Value(text, testing::ContainsRegex("<parameter name=\"[A-Za-z]+\"/>"));
        // Several layouts can reach the same faulty template. Merging into one set reports such a
        // mistake once if its place and words agree.
        if (standsAlone && !id.starts_with("GameData/")) mistakes.merge(check.MistakesIn(id));
    }
    for (const std::string& mistake : mistakes) ADD_FAILURE() << mistake;
}

// The folder must end with a slash, because what follows its length is taken as the name of the
// id. The check goes one way: an id without a layout is not noticed.
template <class Id>
void ExpectNamedAfterIds(const std::string& folder) {
    for (const std::string& id : Engine::Resources::Store().Ids(folder)) {
        if (id.find('/', folder.size()) != id.npos) continue;  // a part of one
        EXPECT_TRUE(Engine::FromName<Id>(id.substr(folder.size()))) << id << " is named after no id";
        const auto* view = Engine::Resources::Load<View>(id);
        EXPECT_TRUE(view && !view->Model.empty()) << id << " needs a view with a Model on its root";
    }
}

TEST_F(LayoutsTest, ScreensPopUpsAndHighlightsAreNamedAfterTheirIdsAndNameTheirViewModels) {
    ExpectNamedAfterIds<ScreenId>("UserInterface/Screens/");
    ExpectNamedAfterIds<PopUpId>("UserInterface/PopUps/");
    ExpectNamedAfterIds<HighlightId>("UserInterface/Highlights/");
}

TEST_F(LayoutsTest, AMistakeIsToldWithFileAndLine) {
    const auto store = std::make_shared<Engine::MemoryStore>(std::map<std::string, std::string>{
        {"Test/Screen.xml", R"(<template><object><View Model="GenericMessagePopUpViewModel"/>
            <object><TextControl Label="TitleString"/><HideControl Binding="!HasOk"/></object>
            <object><TextControl Label="Titel"/></object>
            <object><ButtonControl Click="OkString"/></object>
            <object><NLSText Id="ui.no.such.text"/></object>
            <object name="Mute"><Button/></object>
            <object><ListControl Elements="Entries" ItemTemplate="Test/Row"/></object></object></template>)"},
        {"Test/Row.xml", R"(<template><object><View Model="PleaseWaitPopUpViewModel"/>
            <TextControl Label="TitleString.Length"/></object></template>)"}});
    using testing::StartsWith;
    EXPECT_THAT(LayoutCheck(*store).MistakesIn("Test/Screen"),
                testing::ElementsAre(StartsWith("Test/Row.xml:2: "),
                                     "Test/Screen.xml:3: GenericMessagePopUpViewModel has no property Titel",
                                     StartsWith("Test/Screen.xml:4: ButtonControl.Click cannot take OkString"),
                                     "Test/Screen.xml:5: there is no text \"ui.no.such.text\"",
                                     StartsWith("Test/Screen.xml:6: the button Mute needs a <ClickOnPointerDown/>")));
}

}  // namespace Vornholt::UI
