/*
 * Runs small interaction scripts in a live match and looks at what they do to the scene. Each test
 * writes its tasks as XML, which RunScript wraps in a start task, turns into a specification and
 * starts on the player's tank. Most tests let a script switch off a witness object, so that its
 * active state tells whether a search, an event or a condition worked. The quest text is read from
 * the HUD instead.
 */
#include "client/context/cached_prefs.h"
#include "game/client/objects/interaction_script.h"
#include "game/core/items/item_configuration_specification.h"
#include "protocol/match/server_to_client/tutorial.h"
#include "support/player/client_fixture.h"
#include "ui/hud/shop_widgets.h"

// What the first tutorial does not show of the tasks and variables of scripts.
namespace Vornholt::Game::Client {
namespace {

class ScriptsTest : public ClientFixture {
protected:
    // The match is entered in the constructor, so every test body starts with a tank and a HUD.
    ScriptsTest() { PlayInPeace(); }

    // The start task stores the tank under "Graphs/Tutorial#tank", and later tasks must use
    // exactly this name to reach it. No reference to the script is kept here, so a task that goes
    // on waiting after OnStart cannot count on this function to keep it alive.
    static void RunScript(const std::string& tasks) {
        auto& record = Authored<Core::InteractionScriptSpecification>(
            R"(<InteractionScriptSpecification><StartTask>
                 <InteractionScriptStartTaskSpecification OutputMapObject="Graphs/Tutorial#tank"/>)" +
            tasks + "</StartTask></InteractionScriptSpecification>");
        std::make_shared<InteractionScript>(Shared(Tank()), record)->OnStart();
    }
    // Gives no Active element. The tests count on the object being switched off in that case.
    static std::string SwitchOff(const std::string& search) {
        return "<SetWorldObjectActiveTaskSpecification><Object>" + search +
               "</Object></SetWorldObjectActiveTaskSpecification>";
    }
};

TEST_F(ScriptsTest, FindAChildByItsNameAndARowOfTheShopByItsItem) {
    // Builds Parent/Wanted/Wanted. The inner search finds the middle object by its path, and the
    // outer one must then find the child below it, not the middle object of the same name.
    SceneObject *parent = SceneObject::Create("Parent"), *child = SceneObject::Create("Wanted");
    SceneObject* middle = SceneObject::Create("Wanted");
    middle->SetParent(parent);
    child->SetParent(middle);
    RunScript(SwitchOff(R"(<WorldObjectSearchSpecification SearchParameter="Wanted">
        <Parent><WorldObjectSearchSpecification SearchParameter="Parent/Wanted"/></Parent>
        </WorldObjectSearchSpecification>)"));
    EXPECT_FALSE(child->ActiveSelf());
    EXPECT_TRUE(middle->ActiveSelf());

    player.Tap("ShopButton");
    player.Tap("ConsumableSlot");
    const auto rows = player.WaitFor("ShopItemRows").GetComponentsInChildren<UI::ItemListItem>();
    // The second row is the target and the first one the control, so both must exist.
    ASSERT_GT(rows.size(), 1u);
    RunScript(SwitchOff(R"(<WorldObjectSearchSpecification SearchMethod="ByItemId" SearchParameter=")" +
                        rows[1]->ItemData()->ItemSpecification->Id + R"(">
        <Parent><GameUiWorldObjectConverterSpecification GameUIElement="Shop_ItemListContent"/></Parent>
        </WorldObjectSearchSpecification>)"));
    EXPECT_TRUE(rows[0]->Object()->ActiveSelf());
    EXPECT_FALSE(rows[1]->Object()->ActiveSelf());
}

TEST_F(ScriptsTest, HearOneRequestOfTheServerInEachCooldown) {
    SceneObject* witness = SceneObject::Create("Witness");
    RunScript(R"(<WaitForClientMapObjectEventsTaskSpecification MapObject="Graphs/Tutorial#tank" EventCooldownSec="1"
        WaitEvents="InteractionRequest"><EventSignal><SkillEventSpecification><Task>)" +
              SwitchOff(R"(<WorldObjectSearchSpecification SearchParameter="Witness"/>)") +
              "</Task></SkillEventSpecification></EventSignal></WaitForClientMapObjectEventsTaskSpecification>");
    // Requests come about 0, 0.6 and 1.2 seconds after the first. The second falls into the
    // cooldown of one second. The third is heard only because an ignored request does not start
    // the cooldown anew.
    for (const bool isHeard : {true, false, true}) {
        // Switched on again each time, so that only the current request can have switched it off.
        witness->SetActive(true);
        Tell<FromServer::InteractionRequest>([](auto&) {});
        EXPECT_EQ(!witness->ActiveSelf(), isHeard);
        player.Wait(0.6f);
    }
}

TEST_F(ScriptsTest, SpeakTheLanguageThatThePlayerChoosesMeanwhile) {
    RunScript(R"(<SetQuestTaskSpecification>
        <Text Id="Tutorial1.Drive" Text="Drive into the green circle"/></SetQuestTaskSpecification>)");
    player.Wait(0.5f);
    EXPECT_EQ(player.TextOf("QuestText"), "Drive into the green circle");
    // The script is not run again: the text already on the screen has to follow the new language.
    CachedPrefs::Language::SelectedLanguageCode.Set("ru");
    EXPECT_EQ(player.TextOf("QuestText"), "Заезжайте в зелёный круг");
}

TEST_F(ScriptsTest, CompareControlTypes) {
    // Touch and Thumb differ, so "Equal" yields false and switches its witness off, while
    // "Unequal" yields true and leaves it on. The type also serves as the witness's name, so each
    // round finds its own.
    for (const std::string type : {"Equal", "Unequal"}) {
        SceneObject* witness = SceneObject::Create(type);
        RunScript(R"(<SetWorldObjectActiveTaskSpecification>
            <Object><WorldObjectSearchSpecification SearchParameter=")" +
                  type + R"("/></Object>
            <Active><ControlTypeComparisionSpecification LeftVariableSpecification="Touch"
                RightVariableSpecification="Thumb" Type=")" +
                  type + R"("/></Active>
            </SetWorldObjectActiveTaskSpecification>)");
        EXPECT_EQ(witness->ActiveSelf(), type == "Unequal");
    }
}

}  // namespace
}  // namespace Vornholt::Game::Client
