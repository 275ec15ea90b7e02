// The parts that no layout of the game uses at present.
#include "client/context/cached_prefs.h"
#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "protocol/lobby/leaderboards.h"
#include "protocol/lobby/profile.h"
#include "support/player/lobby_player.h"
#include "ui/framework/layout_world.h"
#include "ui/lobby/leaderboards/ranking_screen.h"
#include "ui/lobby/main/main_screen_tabs.h"
#include "ui/lobby/main/play_tab.h"
#include "ui/lobby/matchmaking/tank_picking_entries_control.h"
#include "ui/lobby/rewards/profile_reward_pop_up.h"
#include "ui/lobby/shop_entry_description.h"

namespace Vornholt::UI {
namespace {

using testing::ElementsAre;
using testing::StartsWith;

class SpareParts : public LayoutWorld {
protected:
    // The id also gives the tab's object its name, such as "NewsTab", by which a test can click
    // it. The title may be left out where a tab serves only to name an id.
    static std::shared_ptr<MainScreenTabItemViewModel> Tab(MainScreenTabId id, const char* titleId = "") {
        const auto tab = std::make_shared<MainScreenTabItemViewModel>();
        tab->TabId = id;
        tab->TitleResourceId = titleId;
        tab->RenameWorldObjectTo = Engine::Format("{0}Tab", id);
        return tab;
    }
};

TEST_F(SpareParts, TheMainScreensTabsAreSelectedByIdAndCountTheirBadges) {
    const auto tabs = std::make_shared<AccordionViewModel>();
    const auto news = Tab(MainScreenTabId::News, "ui.main.news");
    // The tab selects itself when clicked, so both the tab and the accordion must exist before the
    // command can be made.
    news->IconClickCommand = tabs->SelectCommand(news);
    news->NotificationPath = "News/";
    tabs->Items = {Tab(MainScreenTabId::Rewards, "ui.main.rewards"), news};
    // This is another object than the one among the items and has no title, yet the strip shows
    // "Rewards". The selection therefore goes by the id and not by the object.
    tabs->SelectedItem = Tab(MainScreenTabId::Rewards);
    const SceneObject& strip = Show(R"(<object><Rectangle Size="600 60"/><HorizontalLayout/>
        <AccordionControl ItemTemplate="UserInterface/Lobby/MainScreenTab"/></object>)",
                                    tabs);
    // Only the selected tab shows its title, so the words on the strip tell which one is selected.
    EXPECT_THAT(WordsOn(strip), ElementsAre("Rewards"));
    Step(20);  // until the tabs have their widths
    Click("NewsTab");
    EXPECT_THAT(WordsOn(strip), ElementsAre("News"));

    SelectMainScreenTabCommand select;
    select.MainScreen = std::make_shared<GenericViewModel>();
    select.Tabs = tabs;
    select.TabId = MainScreenTabId::Rewards;
    select.Execute();
    EXPECT_THAT(WordsOn(strip), ElementsAre("Rewards"));
    // An unknown id does not keep the old selection but leaves no tab selected. That also empties
    // the strip, so the badge below is the only word on it.
    select.TabId = MainScreenTabId::Friends;  // there is no such tab
    select.Execute();
    EXPECT_THAT(WordsOn(strip), ElementsAre());

    DefaultNotificationManager& badges = ClientContext::Current().NotificationManager;
    // The tab counts notifications under its path "News/" only while it is active. The first one
    // gives "1". The second arrives after the tab was made inactive, so the number stays "1"
    // instead of becoming "2".
    news->SetActive(true);
    badges.AddNotification("News/1");
    EXPECT_THAT(WordsOn(strip), ElementsAre("1"));
    news->SetActive(false);
    badges.AddNotification("News/2");
    EXPECT_THAT(WordsOn(strip), ElementsAre("1"));
}

TEST_F(SpareParts, TheProfileRewardPopUpCongratulatesOnTheShownLevel) {
    // Before a layout has brought the pop-up into being there is no current one, and asking for it
    // throws.
    EXPECT_THROW(ProfileRewardPopUp::Current(), Engine::NullReferenceError);
    // One object serves as both background and text, and it starts inactive. Showing and hiding
    // the background thus decides whether WordsOn finds the text.
    const SceneObject& root = Show(R"(<object name="ProfileRewardPopUp">
        <ProfileRewardPopUp Background="#Words" CongratulationsText="#Words"/>
        <object name="Words" active="false"><Rectangle/><Text/></object></object>)");
    FromLobby::ProfileRewards rewards;
    // Levels count from zero in the message, so 4 is congratulated on as level 5.
    rewards.CurrentLevel = 4;
    ProfileRewardPopUp::Current().FillPopUp(rewards);
    ProfileRewardPopUp::Current().Show();
    EXPECT_THAT(WordsOn(root), ElementsAre(testing::HasSubstr("5")));
    ProfileRewardPopUp::Current().Hide();
    EXPECT_THAT(WordsOn(root), ElementsAre());
}

TEST_F(SpareParts, ARewardSlotShowsWhetherItIsActiveAndCollected) {
    // The border is the image of the slot itself. The two colours differ in their green part,
    // which is 1 when active and 0 when not, so that part alone is enough to tell them apart.
    Show(R"(<object name="Slot"><Rectangle/><Image/>
        <RewardSlot Border="#Slot" Label="#Label" Arrows="#Arrow" CollectedBox="#Box" ActiveColor="#00ff00"
            DisabledColor="#000000" ActiveLabel="UserInterface/Icons#Gift" DisabledLabel="UserInterface/Icons#Lock"
            ActiveArrow="UserInterface/Icons#Forward" DisabledArrow="UserInterface/Icons#Minus"/>
        <object name="Label"><Rectangle/><Image/></object>
        <object name="Arrow"><Rectangle/><Image/></object>
        <object name="Box"/></object>)");
    RewardSlot& slot = The<RewardSlot>("Slot");
    // False comes first and is set explicitly, so the disabled look is checked as a result of the
    // setters and not as what the layout began with.
    for (const bool state : {false, true}) {
        slot.SetActive(state);
        slot.SetCollected(state);
        EXPECT_EQ(slot.Border->Color().G, state ? 1 : 0);
        EXPECT_THAT(slot.Label->Sprite()->Name, StartsWith(state ? "IconGift" : "IconLock"));
        EXPECT_THAT(slot.Arrows.at(0)->Sprite()->Name, StartsWith(state ? "IconForward" : "IconMinus"));
        EXPECT_EQ(slot.CollectedBox->ActiveSelf(), state);
    }
}

TEST_F(SpareParts, AListOfTanksFollowsItsOwnViewModel) {
    // The row's template lies under an inactive object, so its own text does not count among the
    // words.
    const SceneObject& root = Show(R"(<object><Rectangle/>
        <object name="Tanks">
          <Rectangle/><TankPickingEntriesControl contentTransform="#Tanks" controlObjectTemplate="#Entry"/>
        </object>
        <object name="Templates" active="false">
          <object name="Entry"><Rectangle/><Text/><TextControl Label="LevelString"/></object>
        </object></object>)");
    // The control makes its view model itself. Show is given none here, so the entries have to be
    // put into this one.
    const auto list = The<TankPickingEntriesControl>("Tanks").ViewModel();
    const auto show = [&](std::initializer_list<int32_t> levels) {
        list->Entries.clear();
        for (const int32_t level : levels) {
            const auto tank = std::make_shared<TankEntryViewModel>();
            tank->Level = level;
            list->Entries.push_back(tank);
        }
        // Changing the entries does not reach the control by itself. Without this call the words
        // would still be those of the list before.
        list->NotifyViewModelChanged();
        return WordsOn(root);
    };
    EXPECT_THAT(show({3, 7}), ElementsAre("4", "8"));  // players count levels from one
    // A shorter list has to take away the rows of the longer one: only "6" may remain, without the
    // former "8".
    EXPECT_THAT(show({5}), ElementsAre("6"));
}

TEST_F(SpareParts, TheListOfPlayersBearsMoreLeaguesThanItKnows) {
    const SceneObject& root = Show(R"(<object name="Ranking"><Rectangle/><RankingScreen RankListView="#List"/>
        <object name="List"><Rectangle/><ListView ListItemObjectTemplate="#Row"/></object>
        <object name="Templates" active="false">
          <object name="Row"><Rectangle/><RankingListItem Rank="#Rank" Player="#Player" Rating="#Rating"/>
            <object name="Rank"><Rectangle/><Text/></object>
            <object name="Player"><Rectangle/><Text/></object>
            <object name="Rating"><Rectangle/><Text/></object>
          </object>
        </object></object>)");
    auto& screen = The<RankingScreen>("Ranking");
    // The screen follows the data only between Opened and Closed, so it is opened before the
    // messages are set.
    screen.Opened();
    const auto leagues = std::make_shared<FromLobby::RankingMetaInfo>();
    // Eight leagues are more than the screen has names for. The members of the last ones must not
    // upset it.
    leagues->leagueMemberCount = {0, 0, 2, 0, 0, 0, 9, 9};
    ClientContext::Current().DataContext.RankingMetaInfo.Set(leagues);
    const auto list = std::make_shared<FromLobby::RankingList>();
    // Ranks count from zero in the message and from one on the screen. Each row gives three words:
    // rank, player and rating.
    list->rankList = {{.Rank = 0, .Rating = 1500, .PlayerName = "Ada.7"},
                      {.Rank = 1, .Rating = 900, .PlayerName = "Bob.8"}};
    ClientContext::Current().DataContext.RankingList.Set(list);
    EXPECT_THAT(WordsOn(root), ElementsAre("1", "Ada.7", "1500", "2", "Bob.8", "900"));
    screen.Closed();
    ClientContext::Current().DataContext.RankingList.Set(std::make_shared<FromLobby::RankingList>());
    // After Closed the empty list is no longer taken over, so the two rows of three words are
    // still there.
    EXPECT_EQ(WordsOn(root).size(), 6);
}

/// As if the lobby had said it.
void AnswerMatchRequest(FromLobby::MatchMakeResponse::MMStatus status) {
    // Goes into the data context directly, so whatever listens there runs within Set, and what it
    // throws comes out of this function.
    const auto response = std::make_shared<FromLobby::MatchMakeResponse>();
    response->Status = status;
    ClientContext::Current().DataContext.MatchMakeResponse.Set(response);
}

TEST(PlayTab, ARefusedTutorialIsNotEnteredWithTheNextMatch) {
    using enum FromLobby::MatchMakeResponse::MMStatus;
    LobbyPlayer player;
    // The delay keeps the lobby from starting a match of its own during the test, so only the
    // answers given below count.
    player.Lobby().Settings().MatchDelaySec = 1000;
    PlayTabControl tab;
    const Command tutorial = tab.PlayTutorialCommand();
    tutorial->Execute();
    // While the request is unanswered, the tutorial cannot be asked for a second time.
    EXPECT_FALSE(tutorial->CanExecute());
    // The refusal comes out as an exception, but it must also make the tab forget the tutorial.
    // The success that follows then belongs to another request and must leave the player on the
    // main screen.
    EXPECT_THROW(AnswerMatchRequest(FAILURE), std::logic_error);
    AnswerMatchRequest(SUCCESS);
    player.Wait(1);
    EXPECT_TRUE(player.Sees("MainScreen"));
}

TEST(PlayTab, TheThirdMatchWaitsOnTheWaitScreenToo) {
    LobbyPlayer player;
    player.Lobby().Settings().MatchDelaySec = 1000;
    // Two matches are counted already, so the one asked for below is the third.
    CachedPrefs::Lobby::RealMatchCounter.Set(2);
    const auto tab = std::make_shared<PlayTabViewModel>();
    // The tab is made active before its command is used, and inactive again at the end.
    tab->SetActive(true);
    tab->PlayCoopCommand()->Execute();
    player.WaitFor("WaitForMatch");
    tab->SetActive(false);
}

TEST(ShopEntryDescription, PutsTheTitleInBoldOnALineOfItsOwn) {
    // The line break stands outside the bold tags, between the title and the description.
    EXPECT_EQ(ShopEntryDescription("Premium", "One day"), "<b>Premium</b>\nOne day");
}

}  // namespace
}  // namespace Vornholt::UI
