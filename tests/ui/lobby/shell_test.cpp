#include <gmock/gmock.h>

#include <random>

#include "client/context/client_configuration.h"
#include "client/context/social/social_service.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/match_result.h"
#include "support/player/lobby_player.h"
#include "ui/framework/loading_indicator.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"
#include "ui/lobby/shell/change_user_name_pop_up_view_model.h"
#include "ui/lobby/shell/client_lobby_view_model.h"

namespace Vornholt::UI {
namespace {

using testing::ElementsAre;

ClientLobbyViewModel& Root() { return dynamic_cast<ClientLobbyViewModel&>(*ClientContext::Current().ScreenSwitcher); }

std::shared_ptr<IPopUpViewModel> Message(const char* title) {
    return std::make_shared<RegularMessagePopUpViewModel>(title, "", "OK");
}

/// A second root, as after a match. It takes the place of the scene's until it is deactivated.
std::shared_ptr<ClientLobbyViewModel> RootThatWaitsForAResult() {
    Root().Deactivate();
    auto root = ClientLobbyViewModel::Create(LoadingIndicator::Current(), ClientContext::Current().Lobby(), true);
    root->Activate();
    return root;
}

void ReportResult(Common::GameMode mode, FromLobby::MatchFinishedResult outcome) {
    const auto result = std::make_shared<FromLobby::MatchFinished>();
    result->GameMode = mode;
    result->Result = outcome;
    ClientContext::Current().DataContext.MatchFinished.Set(result);
}

TEST(Shell, NoSequenceOfHastyTapsLeavesThePlayerWithoutAScreen) {
    LobbyPlayer player;
    const std::function<void()> deeds[] = {
        [] { OpenScreen(ScreenId::NewsScreen)->Execute(); },
        [] { OpenScreen(ScreenId::CommunityScreen)->Execute(); },
        [] { CloseScreenCommand().Execute(); },
        [] { Root().OnScreenBack()->Execute(); },
        [] { Root().Home(); },
        [] { ShowPopUp(Message("Now")); },
        [] { Root().PushPopUp(Message("Later")); },
        [] {
            if (const auto popUp = Root().GetActivePopup()) popUp->Close(), popUp->Close();
        },
        [&] { player.Wait(0.01f); },
    };
    std::mt19937 random(7);
    for (int round = 0; round < 40; ++round) {
        for (int deed = 0; deed < 6; ++deed) deeds[random() % std::size(deeds)]();
        player.Wait(0.3f);
        ASSERT_TRUE(Root().CurrentScreen() && Root().CurrentScreen()->IsActive());
        ASSERT_EQ(player.Find("Screens")->Children().size(), 1u);
        ASSERT_TRUE(player.Sees(Engine::NameOf(player.Screen())));
        ASSERT_EQ(player.Find("PopUps")->Children().size(), Root().GetActivePopup() ? 1u : 0u);
        ASSERT_EQ(player.Sees("NavigationBackButton"), Root().GetScreenStack().size() > 1);
    }
}

TEST(Shell, AShownPopUpIsReplacedAndPushedOnesWaitTheirTurn) {
    LobbyPlayer player;
    const auto replaced = Message("Replaced");
    ShowPopUp(replaced);
    Root().PushPopUp(Message("Waiting"));
    ShowPopUp(Message("Urgent"));
    replaced->Close();
    EXPECT_FALSE(replaced->IsActive());
    for (const char* title : {"Urgent", "Waiting"}) {
        player.Wait(0.1f);
        EXPECT_TRUE(player.Reads(title));
        player.Tap("NeutralButton");
    }
    EXPECT_TRUE(Root().IsPopUpQueueEmpty());
}

TEST(Shell, WhatAScreenHasAskedGoesWithIt) {
    LobbyPlayer player;
    player.Tap("SettingsButton");
    player.WaitFor("SettingsScreen");
    ShowPopUp(std::make_shared<GenericMessagePopUpViewModel>("Buy this?", "", "Yes", nullptr, "No", nullptr));
    player.WaitForText("Buy this?");
    Root().PushPopUp(Message("Waiting"));
    player.PressKey("Escape");
    player.WaitFor("MainScreen");
    EXPECT_FALSE(player.Reads("Buy this?"));
    player.WaitForText("Waiting");
}

TEST(Shell, ADialogueGoesWithItsScreen) {
    LobbyPlayer player;
    const struct {
        const char *Screen, *Button, *PopUp;
    } cases[] = {{"ProfileButton", "ChangeNameButton", "ChangeUsername"},
                 {"ProfileButton", "FlagButton", "ChangeFlag"},
                 {"PlayPvpButton", "Group/Invite", "TeamSelection"}};
    for (const auto& [screen, button, popUp] : cases) {
        player.Tap(screen);
        player.Tap(button);
        player.WaitFor(popUp);
        player.PressKey("Escape");
        player.WaitFor("MainScreen");
        player.Wait(0.5f);
        EXPECT_FALSE(player.Sees(popUp)) << popUp;
    }
}

TEST(Shell, APopUpThatWaitsIsNotReplacedBeforeItWasSeen) {
    LobbyPlayer player;
    ShowPopUp(std::make_shared<RegularMessagePopUpViewModel>("Question", "", "OK", [](auto& question) {
        question.Close();
        ShowPopUp(Message("Answer"));
    }));
    Root().PushPopUp(Message("Waiting"));
    for (const char* title : {"Question", "Answer", "Waiting"}) {
        player.WaitForText(title);
        player.Tap("NeutralButton");
    }
}

TEST(Shell, AfterAMatchTheResultChoosesTheFirstScreenAndHomeAlwaysFindsAMainScreen) {
    using enum FromLobby::MatchFinishedResult;
    using Common::GameMode;
    LobbyPlayer player;
    const struct {
        GameMode Mode;
        FromLobby::MatchFinishedResult Outcome;
        ScreenId First;
    } cases[] = {{GameMode::Solo, Defeat, ScreenId::MatchReward},
                 {GameMode::Solo, Abort, ScreenId::MainScreen},
                 {GameMode::Tutorial3, Victory, ScreenId::MainScreen}};
    for (const auto& row : cases) {
        const auto root = RootThatWaitsForAResult();
        ReportResult(row.Mode, row.Outcome);
        EXPECT_THAT(root->GetScreenStack(), ElementsAre(row.First));
        root->Home();
        EXPECT_THAT(root->GetScreenStack(), ElementsAre(ScreenId::MainScreen));
    }
    for (const bool goesHome : {false, true}) {
        const auto root = RootThatWaitsForAResult();
        if (goesHome) root->Home();
        player.Wait(player.Configuration().MaxWaitingTimeForMatchResult + 1);
        if (!goesHome) ReportResult(GameMode::Solo, Victory);  // too late
        EXPECT_THAT(root->GetScreenStack(), ElementsAre(ScreenId::MainScreen));
    }
    Root().Deactivate();
}

TEST(Shell, AMatchHasNoResultUntilOneComesAfterAll) {
    using enum FromLobby::MatchFinishedResult;
    LobbyPlayer player;
    ReportResult(Common::GameMode::Solo, Abort);
    player.Wait(0.5f);
    EXPECT_FALSE(player.Reads("Your last match was broken off")) << "he has surrendered";
    ReportResult(Common::GameMode::NormalPvp, Invalid);
    player.WaitForText("Your last match was broken off");
    ReportResult(Common::GameMode::Tutorial3, Victory);
    player.Wait(0.5f);
    EXPECT_FALSE(player.Reads("Your last match was broken off"));
}

TEST(Shell, AFriendsInvitationIsOneBadgeHoweverOftenTheLobbyTellsOfIt) {
    LobbyPlayer player;
    ClientContext& context = ClientContext::Current();
    const auto update = std::make_shared<FromLobby::UserDataUpdate>();
    update->User.emplace().Username = "Ann.7";
    for (const bool invites : {true, true, false}) {
        update->User->IsFriendInviter = invites;
        context.DataContext.UserDataUpdate.Set(update);
        EXPECT_EQ(context.NotificationManager.GetNotifications("Friends/FriendInvitations/"), invites ? 1 : 0);
    }
}

TEST(Shell, TheBackKeyAsksBeforeItQuitsAndRestsDuringATutorial) {
    LobbyPlayer player;
    ClientContext::Current().PlayerLevel4TutorialRunning = true;
    player.PressKey("Escape");
    EXPECT_TRUE(Root().IsPopUpQueueEmpty());
    ClientContext::Current().PlayerLevel4TutorialRunning = false;
    player.PressKey("Escape");
    player.WaitForText("Quit the game?");
    player.Picture("shell_quit");
    player.Tap("CancelButton");
    EXPECT_TRUE(Root().IsPopUpQueueEmpty());
}

TEST(Shell, ATutorialThatAMatchHasInterruptedDoesNotHoldTheNextLobby) {
    LobbyPlayer player;
    auto& highlights = ClientContext::Current().HighlightManager;
    highlights.PushHighlight(std::make_shared<TutorialNarrationViewModel>());
    player.WaitFor("TutorialNarration");
    Engine::Scenes::Load("ClientLobby");
    player.Wait(1);
    EXPECT_TRUE(highlights.IsHighlightQueueEmpty());
    player.Tap("ShopButton");
}

TEST(Shell, SwitchingTheLanguageRedrawsTheOpenScreen) {
    LobbyPlayer player;
    player.Picture("shell_english");
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("ru");
    player.Wait(0.1f);
    player.Picture("shell_russian");
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("en");
    player.Tap("MissionsButton");
    player.WaitForText("Daily activity");
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("ru");
    EXPECT_EQ(player.TextOf("ScreenTitle"), "Задания");
    EXPECT_TRUE(player.Reads("Активность за день"));
    player.Wait(0.1f);
    player.Picture("shell_missions_russian");
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("en");
}

TEST(Renaming, ARefusalIsExplainedAndAConfirmedNameClosesThePopUp) {
    LobbyPlayer player;
    const auto popUp = std::make_shared<ChangeUserNamePopUpViewModel>(ClientContext::Current().Lobby());
    ShowPopUp(popUp);
    player.Tap("NameField");
    player.Type("R");
    player.Tap("OkButton");
    player.WaitForText("That is too short.");
    player.Picture("shell_rename");
    player.Tap("NameField");
    player.Type("ook");
    player.Tap("OkButton");
    player.WaitUntil([&] { return !popUp->IsActive(); });
    EXPECT_THAT(popUp->ConfirmedUserName.value_or(""), testing::StartsWith("Rook."));
}

}  // namespace
}  // namespace Vornholt::UI
