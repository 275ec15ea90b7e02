#include "client/context/context_fixture.h"
#include "engine/ui/button.h"
#include "protocol/lobby/rewards.h"
#include "ui/framework/development_navigation.h"
#include "ui/framework/layout_world.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/pending_request.h"
#include "ui/framework/screen_table.h"
#include "ui/framework/squad.h"

namespace Vornholt::UI {

using testing::Contains;
using testing::ElementsAre;

namespace {

struct Briefing final : Screen<ScreenId::ExampleB> {
    explicit Briefing(std::string title) : title_(std::move(title)) {}
    std::string Title() const override { return title_; }

    static void Fields(auto&& f) { f(Extends<Briefing, IScreenViewModel>); }

    std::string title_;
};
static_assert(ScreenEntry<Briefing, std::string>);

class NavigationTest : public LayoutWorld {
protected:
    NavigationViewModel& ShowShell() {
        Show(R"(<object template="UserInterface/DevelopmentShell"/>)");
        NavigationViewModel& navigation = *The<NavigationControl>("DevelopmentShell").ViewModel();
        ClientContext::Current().ScreenSwitcher = &navigation;
        return navigation;
    }
};

}  // namespace

TEST_F(NavigationTest, AScreenWithoutLayoutGetsTheAutomaticViewAndCanBeWorked) {
    const auto squad = std::make_shared<Squad>();
    squad->IsOpen = true;
    squad->Pilots = PilotsNamed({"Ann"});
    ShowShell().SwitchToScreen(squad);
    Step(3);
    EXPECT_THAT(WordsOn(Named("Screens")), testing::IsSupersetOf({"Squad", "Pilots: 1", "IsOpen: True", "Credits: 0"}));
    Click("LeaveCommand");
    EXPECT_EQ(squad->Leaves, 1);
}

TEST_F(NavigationTest, ScreensAreOpenedByTheirIdsAndNeverTwiceInARow) {
    const Command open = OpenScreen(ScreenId::ExampleB, std::string("Orders"));
    EXPECT_FALSE(open->CanExecute()) << "no switcher";
    NavigationViewModel& navigation = ShowShell();
    navigation.SwitchToScreen(std::make_shared<Squad>());
    EXPECT_FALSE(OpenScreen(ScreenId::NewsScreen)->CanExecute()) << "no entry";
    EXPECT_FALSE(OpenPopUp(PopUpId::Story)->CanExecute()) << "no entry";
    EXPECT_THAT([] { OpenScreen(ScreenId::ExampleB, 7); },
                testing::ThrowsMessage<std::logic_error>(testing::HasSubstr("ExampleB")));
    EXPECT_THROW((ScreenTable::Entry<Briefing, std::string>()), std::logic_error) << "its id is taken";
    open->Execute();
    open->Execute();
    EXPECT_THAT(navigation.GetScreenStack(), ElementsAre(ScreenId::ExampleB, ScreenId::ExampleA));
    Step(3);
    EXPECT_THAT(WordsOn(*Canvas->Object()), Contains("Orders"));
    Click("NavigationBackButton");
    EXPECT_TRUE(navigation.CurrentScreen()->IsActive());
    EXPECT_THAT(navigation.GetScreenStack(), ElementsAre(ScreenId::ExampleA));
}

TEST_F(NavigationTest, InAMatchASecondPopUpReplacesTheFirstAndClosingItLeavesNothingBehind) {
    Canvas->Object()->SetTag("ClientCanvas");
    const auto first = std::make_shared<RegularMessagePopUpViewModel>("First", "", "OK");
    ShowPopUp(first);
    ShowPopUp(std::make_shared<ErrorMessagePopUpViewModel>("Second", "It failed.", "OK"));
    first->Close();
    Step();
    EXPECT_THAT(WordsOn(*Canvas->Object()), ElementsAre("Second", "It failed.", "OK"));
    Click("NeutralButton");
    EXPECT_THAT(WordsOn(*Canvas->Object()), testing::IsEmpty());
    EXPECT_FALSE(ClientContext::Current().PopUpManager);
}

TEST_F(NavigationTest, AScreenAsksOnceAndItsWaitEndsWithTheAnswerOrWithTheScreen) {
    Canvas->Object()->SetTag("ClientCanvas");
    const auto lobby = std::make_shared<Game::Client::RecordingLobby>();
    ClientContext::Current().SetLobby(lobby);
    const auto squad = std::make_shared<Squad>();
    PendingRequest request(*squad);
    auto& status = ClientContext::Current().DataContext.RewardStatus;
    int answers = 0;
    const auto ask = [&] {
        request.Send(ToLobby::RequestRewardStatus(), status, [&](const auto&) { ++answers; });
        return lobby->Sent.size();
    };
    EXPECT_EQ(ask(), 0u) << "it is not shown";
    squad->Activate();
    EXPECT_EQ(ask(), 1u);
    EXPECT_EQ(ask(), 1u);
    EXPECT_TRUE(ClientContext::Current().PopUpManager);
    for (int i = 0; i < 2; ++i) status.Set(std::make_shared<FromLobby::RewardStatus>());
    EXPECT_EQ(answers, 1);
    EXPECT_FALSE(ClientContext::Current().PopUpManager);

    EXPECT_EQ(ask(), 2u);
    squad->Deactivate();
    EXPECT_FALSE(ClientContext::Current().PopUpManager);
    status.Set(std::make_shared<FromLobby::RewardStatus>());
    EXPECT_EQ(answers, 1);
}

TEST(Badges, AreCountedAndRemovedByWholePartsOfTheirPaths) {
    DefaultNotificationManager badges;
    for (const char* id :
         {"Chat/Friends/Guest.12", "Chat/Friends/Guest.12", "Chat/Friends/Guest.123", "News/Unread/"}) {
        badges.AddNotification(id);
    }
    const std::pair<const char*, int> counts[] = {{"", 4},         {"Chat/Friends", 3},          {"Chat/Friends/", 3},
                                                  {"Chat/Fri", 0}, {"Chat/Friends/Guest.12", 2}, {"News/Unread/", 1}};
    for (const auto& [path, count] : counts) EXPECT_EQ(badges.GetNotifications(path), count) << path;
    badges.RemoveNotification("Chat/Friends/Guest.12");
    EXPECT_EQ(badges.GetNotifications("Chat"), 1);
}

TEST_F(NavigationTest, HighlightsComeInTurnAndAnAbortedTutorialStopsRunningWithoutCompleting) {
    ClientContext& context = ClientContext::Current();
    DefaultHighlightManager& highlights = context.HighlightManager;
    std::string told;
    std::vector<std::shared_ptr<IHighlightViewModel>> steps;
    for (const char name : {'a', 'b'}) {
        const auto& step = steps.emplace_back(std::make_shared<TutorialNarrationViewModel>());
        step->OnEnable = [&told, name] { told += {'+', name}; };
        step->OnDisable = [&told, name] { told += {'-', name}; };
        step->OverPopUp = name == 'b';
        highlights.PushHighlight(step);
    }
    context.TankLevel2TutorialRunning = true;
    steps[0]->Close()->Execute();
    steps[0]->Close()->Execute();  // a double tap
    EXPECT_EQ(highlights.CurrentHighlight(), nullptr);
    EXPECT_EQ(highlights.CurrentPopUpHighlight(), steps[1]);
    highlights.ClearHighlights();
    steps[1]->Close()->Execute();
    EXPECT_EQ(told, "+a-a+b");
    EXPECT_FALSE(context.TankLevel2TutorialRunning);
}

TEST_F(NavigationTest, AFilterButtonWritesItsValueAndOnlyTheChosenOneCannotBePressed) {
    const auto squad = std::make_shared<Squad>();
    Show(R"(<object template="UserInterface/Filters/TankRole" bind="Filter"/>)", squad);
    EXPECT_FALSE(The<Engine::Button>("AnyButton").Interactable());
    using enum Common::FilterAttribute;
    for (const Common::FilterAttribute role : {Predator, HighTech, Titan, Support}) {
        const std::string button = std::string(Engine::NameOf(role)) + "ButtonSkin";
        Click(button);
        EXPECT_EQ(squad->Filter, role);
        EXPECT_FALSE(The<Engine::Button>(button).Interactable());
        EXPECT_TRUE(The<Engine::Button>("AnyButton").Interactable());
    }
}

}  // namespace Vornholt::UI
