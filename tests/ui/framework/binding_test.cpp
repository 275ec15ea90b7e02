#include "client/context/client_statics.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "nls/nls_text.h"
#include "ui/framework/adapters.h"
#include "ui/framework/layout_world.h"
#include "ui/framework/squad.h"

namespace Vornholt::UI {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

class BindingTest : public LayoutWorld {
protected:
    template <class T>
    T Read(const char* path) const {
        T result{};
        PropertyPath(path).Read(squad, [&](const BoundValue& value) { result = BoundType<T>::Convert(value); });
        return result;
    }

    const std::shared_ptr<Squad> squad = std::make_shared<Squad>();
};

TEST_F(BindingTest, PathsReachThroughObjectsAndListsAndAnswerTheDefaultWhereOneIsAbsent) {
    squad->Pilots = PilotsNamed({"Ann", "Bob"});
    squad->Credits = -1200;
    squad->Filter = Common::FilterAttribute::Tier02;
    const std::pair<const char*, const char*> cases[] = {
        {"Pilots.1.Name", "Bob"}, {"Pilots.2.Name", ""}, {"Pilots.Count", "2"}, {"Leader.Name", ""}, {"Motto", ""},
        {"Credits", "-1200"},     {"Title", "All"},      {"Filter", "Tier02"}};
    for (const auto& [path, shown] : cases) EXPECT_EQ(Read<Printable>(path).Text, shown) << path;
    EXPECT_EQ(Read<int32_t>("Filter"), 2);
}

TEST_F(BindingTest, AWrongPathOrTypeFailsAndSaysWhere) {
    squad->Leader = std::make_shared<Pilot>();
    const std::pair<const char*, const char*> cases[] = {
        {"Leader.Nme", "The given path 'Leader.Nme' does not map to a property on type Pilot."},
        {"Leader..Name", "on type Pilot."},
        {"Pilots.-1", "on type List."},
        {"Credits.Sum", "does not map to a property"},
        {"Credits", "cannot be bound as float"}};
    for (const auto& row : cases) {
        EXPECT_THAT([&] { Read<float>(row.first); }, ThrowsMessage<std::exception>(HasSubstr(row.second)));
    }
    EXPECT_THAT([&] { PropertyPath("Title").Write(squad, std::string("x")); },
                ThrowsMessage<std::exception>(HasSubstr("does not map to a setable property on type Squad.")));
    EXPECT_ANY_THROW(PropertyPath("Pilots.0.Name").Write(squad, std::string("x")));
}

TEST_F(BindingTest, WidgetsFollowNotificationsAndAnotherContext) {
    squad->Credits = 12'500'000;
    SceneObject& root = Show(R"(<object><Rectangle/><ViewControl/>
        <object><Rectangle/><Text/><TextControl Currency="Credits"/></object>
        <object template="UserInterface/Value" bind="Motto"><HideControl Binding="!IsOpen"/></object>
        <object template="UserInterface/Label" bind="=ui.text.send"/></object>)",
                             squad);
    EXPECT_THAT(WordsOn(root), ElementsAre("12m", "", "Send"));
    squad->IsOpen = true;
    squad->Credits = 7;
    EXPECT_THAT(WordsOn(root), ElementsAre("12m", "", "Send")) << "nothing was announced";
    squad->NotifyViewModelChanged();
    EXPECT_THAT(WordsOn(root), ElementsAre("7", "Send"));

    const auto other = std::make_shared<Squad>();
    other->Motto = "Onward";
    View::Show(root, other);
    squad->NotifyViewModelChanged();
    EXPECT_THAT(WordsOn(root), ElementsAre("0", "Onward", "Send"));
}

TEST_F(BindingTest, AControlWithAContextOfItsOwnFallsBackToItsParentsWhenThatIsTakenAway) {
    squad->Motto = "outer";
    SceneObject& root = Show(R"(<object name="Inner"><Rectangle/><ViewControl/>
        <object template="UserInterface/Value" bind="Motto"/></object>)",
                             squad);
    const auto own = std::make_shared<Squad>();
    own->Motto = "own";
    The<View>("Inner").SetDataContext(own);
    squad->Motto = "changed";
    squad->NotifyViewModelChanged();
    EXPECT_THAT(WordsOn(root), ElementsAre("own"));
    The<View>("Inner").SetDataContext(nullptr);
    EXPECT_THAT(WordsOn(root), ElementsAre("changed"));
}

TEST_F(BindingTest, SwitchingTheLanguageRedrawsFixedTextsAndThoseOfTheViewModel) {
    SceneObject& root = Show(R"(<object template="UserInterface/Label" text="ui.text.send"/>
        <object template="UserInterface/Value" bind="Title"/>
        <object template="UserInterface/Label" name="Literal" text="ui.text.send"/>)",
                             squad);
    The<NLS::NLSText>("Literal").OverrideText("Ann");
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("ru");
    EXPECT_THAT(WordsOn(root), ElementsAre("Отправить", "Все", "Ann"));
}

TEST_F(BindingTest, AButtonRunsItsCommandWhileThatCanExecute) {
    Show(R"(<object template="UserInterface/Button" name="Leave" click="LeaveCommand"/>)", squad);
    Click("Leave");
    squad->IsOpen = true;
    Click("Leave");
    EXPECT_EQ(squad->Leaves, 0) << "the button has not been told";
    squad->NotifyViewModelChanged();
    squad->NotifyViewModelChanged();
    Click("Leave");
    EXPECT_EQ(squad->Leaves, 1);
    squad->IsOpen = false;
    Click("Leave");
    EXPECT_EQ(squad->Leaves, 1) << "the command asks again";
}

TEST_F(BindingTest, ACommandOutlivesItsViewModelHarmlessly) {
    const Command command = std::make_shared<Pilot>()->ReadyCommand();
    EXPECT_FALSE(command->CanExecute());
    command->Execute();
}

TEST_F(BindingTest, WhatThePlayerChangesIsWrittenBackAndWhatTheViewModelChangesIsNot) {
    squad->Leader = std::make_shared<Pilot>("Ann");
    squad->Volume = 7;
    Show(R"(<object template="UserInterface/Toggle" name="Open" bind="IsOpen" at="0 100"/>
        <object template="UserInterface/Slider" name="Volume" bind="Volume"/>
        <object template="UserInterface/TextField" name="Name" bind="Leader.Name" at="0 -100"/>)",
         squad);
    EXPECT_EQ(squad->Volume, 7) << "beyond the slider's end, but not the player's doing";
    Click("Open");
    Click("Volume");
    The<Engine::InputField>("Name").SetContent("Anna");
    EXPECT_TRUE(squad->IsOpen);
    EXPECT_NEAR(squad->Volume, 0.5f, 0.01f);
    EXPECT_EQ(squad->Leader->Name, "Anna");
}

TEST_F(BindingTest, WhatThePlayerChangesIsAnnounced) {
    SceneObject& root = Show(R"(<object template="UserInterface/Toggle" name="Open" bind="IsOpen"/>
        <object template="UserInterface/Value" bind="Motto" at="0 100"><HideControl Binding="IsOpen"/></object>)",
                             squad);
    squad->Motto = "Onward";
    Click("Open");
    EXPECT_THAT(WordsOn(root), testing::Contains("Onward"));
}

TEST_F(BindingTest, TagsInTheWordsOfAPlayerAreShownAndDoNothing) {
    const auto width = [&](const std::string& text, const char* markup) {
        Show("<object name='Words'><Rectangle/><Text Markup='" + std::string(markup) + "'/></object>");
        The<Engine::Text>("Words").SetContent(text);
        const float found = The<Engine::Text>("Words").PreferredWidth();
        Engine::Destroy(&Named("Words"));
        Step();
        return found;
    };
    const std::string words = "<size=900>a</color></size>";
    EXPECT_EQ(width(Game::Client::AddColorTags(Game::Client::EscapeTags(words), Color{1, 0, 0, 1}), "true"),
              width(words, "false"));
}

TEST_F(BindingTest, AFailureStopsNeitherTheOtherBindingsNorTheOneWhoNotifies) {
    SceneObject& root = Show(R"(<object template="UserInterface/Value" bind="Motto"/>
        <object template="UserInterface/Value" bind="Entries.Count"/>)",
                             squad);
    View::Show(root, std::make_shared<Pilot>());
    EXPECT_THAT(WordsOn(root), ElementsAre("", "0"));
    squad->Motto = "Onward";
    View::Show(root, squad);
    EXPECT_THAT(WordsOn(root), ElementsAre("Onward", "0"));
}

TEST_F(BindingTest, AnImageWithoutSpriteShowsItsDefaultOrNothing) {
    Show(R"(<object template="UserInterface/Icon" name="Plain" bind="Emblem"/>
        <object template="UserInterface/Icon" name="Default" bind="Emblem">
          <ImageControl DefaultSprite="UserInterface/Icons#Lock"/></object>)",
         squad);
    EXPECT_FALSE(The<Engine::Image>("Plain").Enabled());
    EXPECT_THAT(The<Engine::Image>("Default").Sprite()->Name, HasSubstr("Lock"));
    squad->Emblem = Engine::Resources::Load<Engine::Sprite>("UserInterface/Icons#Star");
    squad->NotifyViewModelChanged();
    EXPECT_TRUE(The<Engine::Image>("Plain").Enabled());
    EXPECT_EQ(squad->Emblem, The<Engine::Image>("Default").Sprite());
}

TEST_F(BindingTest, ANotificationThatChangesNothingTouchesNoRectangle) {
    squad->Pilots = PilotsNamed({"Ann", "Bob"});
    squad->Emblem = Engine::Resources::Load<Engine::Sprite>("UserInterface/Icons#Star");
    AddTemplate("Test/Row", R"(<object template="UserInterface/Value" bind="Name"/>)");
    SceneObject& root = Show(R"(<object template="UserInterface/List" elements="Pilots" row="Test/Row"/>
        <object template="UserInterface/Button" label="Title" click="LeaveCommand"/>
        <object template="UserInterface/BuyButton" price="Credits" currency="Filter" click="LeaveCommand"/>
        <object template="UserInterface/Icon" bind="Emblem"><RectTransformChangerControl Enable="!IsOpen"/></object>
        <object template="UserInterface/Toggle" bind="IsOpen"/><object template="UserInterface/Slider" bind="Volume"/>
        <object template="UserInterface/ProgressBar" value="Volume"/><object template="UserInterface/Badge" count="Credits"/>
        <object template="UserInterface/TextField" bind="Motto"/><object template="UserInterface/Filters/Tier" bind="Filter"/>
        <object template="UserInterface/TabBar" bind="Page"><TabBarControl><Tab/><Tab/></TabBarControl></object>)",
                             squad);
    const auto revisions = [&] {
        Step(3);
        std::vector<std::pair<std::string, uint64_t>> all;
        for (const auto* rectangle : root.GetComponentsInChildren<Engine::Rectangle>()) {
            all.emplace_back(rectangle->Object()->Name(), rectangle->Revision());
        }
        return all;
    };
    const auto before = revisions();
    squad->NotifyViewModelChanged();
    EXPECT_THAT(revisions(), testing::ContainerEq(before));
}

// ---- Lists and skins ----

TEST_F(BindingTest, AListReusesItsEntriesByPositionAndShowsThemBoundAtOnce) {
    AddTemplate("Test/Row",
                R"(<object template="UserInterface/Value" bind="Name"><HideControl Binding="!IsReady"/></object>)");
    Show(R"(<object template="UserInterface/List" elements="Pilots" row="Test/Row"/>)", squad);
    const auto show = [&](std::initializer_list<const char*> names) {
        squad->Pilots = PilotsNamed(names);
        squad->NotifyViewModelChanged();
        return WordsOn(Named("Rows"));
    };
    EXPECT_THAT(show({"a", "b", "c"}), ElementsAre("a", "b", "c"));
    const auto gone = squad->Pilots[2];
    EXPECT_THAT(show({"d"}), ElementsAre("d"));
    gone->NotifyViewModelChanged();
    squad->NotifyViewModelChanged();
    EXPECT_THAT(WordsOn(Named("Rows")), ElementsAre("d")) << "a hidden entry follows nothing";
    EXPECT_THAT(show({"e", "f"}), ElementsAre("e", "f"));
    EXPECT_EQ(Named("Rows").Children().size(), 3u);

    squad->Pilots[0]->IsReady = true;
    squad->NotifyViewModelChanged();
    EXPECT_THAT(WordsOn(Named("Rows")), ElementsAre("f")) << "an entry that keeps its element is shown anew";
    EXPECT_THAT(show({}), IsEmpty());
}

TEST_F(BindingTest, ASwitchShowsOneOptionWithItsContext) {
    AddTemplate("Test/First", R"(<object template="UserInterface/Value" bind="Title"/>)");
    AddTemplate("Test/Second", R"(<object template="UserInterface/Value" bind="Credits"/>)");
    SceneObject& root =
        Show(R"(<object><Rectangle/><SwitchControl Index="Page" Options="Test/First Test/Second"/></object>)", squad);
    EXPECT_THAT(WordsOn(root), ElementsAre("All"));
    squad->SetPage(1);
    EXPECT_THAT(WordsOn(root), ElementsAre("0"));
    squad->SetPage(2);
    EXPECT_THAT(WordsOn(root), IsEmpty()) << "there is no third one";
}

TEST_F(BindingTest, APooledSkinComesBackWithoutTracesOfItsLastUser) {
    ClientContext::Current().UiPool = std::make_shared<Game::Core::WorldObjectPoolManager>(SceneObject::Create("Pool"));
    AddTemplate("Test/Skin", R"(<object name="Skin"><Rectangle/><Image/><Button/>
        <ButtonSkin Button="#Skin" Label="#Words" Icon="#Picture"/>
        <object name="Words"><Rectangle/><Text Text="authored"/><NLSText/></object>
        <object name="Picture"><Rectangle/><Image Sprite="UserInterface/Icons#Lock"/></object></object>)");
    squad->IsOpen = true;
    SceneObject& first = Show(
        R"(<object><Rectangle/><ButtonControl Skin="Test/Skin" Click="LeaveCommand" Label="Title" Icon="Emblem"/></object>)",
        squad);
    const auto* button = first.GetComponentInChildren<Engine::Button>();
    first.GetComponent<View>()->DestroySignal();
    Destroy(&first);

    SceneObject& second = Show(R"(<object name="Next"><Rectangle/><ButtonControl Skin="Test/Skin"/></object>)");
    EXPECT_EQ(second.GetComponentInChildren<Engine::Button>(), button);
    EXPECT_THAT(WordsOn(second), ElementsAre("authored"));
    EXPECT_TRUE(The<Engine::Image>("Picture").Enabled() && The<Engine::Image>("Picture").Sprite());
    Click("Next");
    EXPECT_EQ(squad->Leaves, 0);
}

TEST(Adapters, AmountsAreCutAndTimesRoundedUp) {
    const std::pair<int32_t, const char*> amounts[] = {
        {9'999'999, "9999999"}, {19'999'999, "19m"}, {INT32_MAX, "2b"}, {-50'000, "-50000"}};
    for (const auto& [amount, shown] : amounts) EXPECT_EQ(CurrencyString(amount), shown);
    constexpr double day = 86'400;
    const std::pair<double, const char*> times[] = {{-5, "0d"},          {NAN, "0d"},      {30, "1m"},
                                                    {3600, "60m"},       {day, "24h"},     {day + 1, "2d"},
                                                    {365 * day, "365d"}, {400 * day, "2y"}};
    for (const auto& [seconds, shown] : times) EXPECT_EQ(PremiumTimeString(seconds), shown);
}

}  // namespace Vornholt::UI
