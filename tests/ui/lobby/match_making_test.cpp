/*
 * Follows a player from the play buttons through the choice of mode and tank to the wait for a
 * match, alone or in a squad. The tests run against a real lobby, but states that it would not
 * produce by itself are put straight into the client, through `Answer` or the social service. From
 * then on client and lobby may hold different views. What the client has asked for is read from
 * `MatchMakeRequest`, and what has really gone out is counted on the connection.
 */
#include "ui/lobby/matchmaking/match_making.h"
#include "client/context/cached_prefs.h"
#include "client/context/social/social_service.h"
#include "engine/core/scene_object.h"
#include "engine/ui/rectangle.h"
#include "lobby/connection/lobby_connection.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"
#include "support/player/lobby_player.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/shop_entry_data.h"
#include "ui/lobby/matchmaking/tank_picking_view_model.h"

namespace Vornholt::UI {
namespace {

using Common::GameMode;

using Game::Client::Data;

/// As if the lobby had said it.
void Answer(MatchMakeStatus status) {
    // Carries nothing but the status and reaches only the client: the real lobby goes on as
    // before.
    const auto response = std::make_shared<FromLobby::MatchMakeResponse>();
    response->Status = status;
    Data().MatchMakeResponse.Set(response);
}

// How many messages of one type the client has sent on its present connection, 0 if there was
// none. The type has to be named by the caller, as no argument reveals it. The cast throws if the
// lobby is another kind of connection.
template <class Message>
int32_t SentMessages() {
    const auto& lobby = dynamic_cast<Game::Client::LobbyConnection&>(*ClientContext::Current().Lobby());
    const auto found = lobby.SentMessages().find(Net::TypeOf<Message>());
    return found == lobby.SentMessages().end() ? 0 : found->second;
}

// The ids of the visible tanks in the order of the list, so callers can check the sorting as well.
// Waits for the first entry, and thus would fail on an empty list.
std::vector<std::string> TanksOnOffer(TestPlayer& player) {
    player.WaitFor("Tanks/TankEntry");
    std::vector<std::string> ids;
    // Rows can be there but inactive, for example after filtering, and those do not count. The id
    // is the name of the row's first child.
    for (const SceneObject* entry : player.WaitFor("Tanks/Rows").Children())
        if (entry->IsActive()) ids.push_back(entry->Children().front()->Name());
    return ids;
}

TEST(MatchMaking, ABeginnersPlayButtonSkipsEveryChoice) {
    LobbyPlayer player;
    // The delay keeps the wait screen up long enough to be read before the map begins to load.
    player.Lobby().Settings().MatchDelaySec = 1;
    player.Picture("main");
    player.Tap("PlayButton");
    player.WaitFor("WaitForMatch");
    EXPECT_TRUE(player.Reads("Behemoth"));
    player.WaitForScene("MapLoader");
    // He was asked neither for a mode nor for a tank: it became a match against bots with the
    // Behemoth.
    EXPECT_EQ(ClientContext::Current().MatchMakeRequest->SelectedGameMode, GameMode::Coop);
    EXPECT_EQ(CachedPrefs::Lobby::RealMatchCounter(), 1);
}

TEST(MatchMaking, FromTheThirdMatchOnPlayOffersTheModesThatHisLevelAllows) {
    LobbyPlayer player;
    // Two matches count as played, so the next is the third.
    CachedPrefs::Lobby::RealMatchCounter.Set(2);
    // The level asked of the profile is lowered to 1, and yet the ranked mode must remain locked.
    // A plain field tells nobody of its change, so UserTanks is raised to make its listeners look
    // again.
    Data().GlobalServerData->RankedPvpProfileLevelRequirement = 1;
    Data().UserTanks.Raise();
    player.Tap("PlayButton");
    player.WaitFor("RankedMatchButton/Lock");
    player.Picture("game_modes");
    EXPECT_FALSE(player.Sees("PvpMatchButton/Lock"));
    player.Tap("RankedMatchButton");
    // A tap on the locked mode must lead nowhere.
    EXPECT_EQ(player.Screen(), ScreenId::GameModeSelection);
    player.Tap("PvpMatchButton");
    player.WaitFor("TankPickingScreen");
}

TEST(TankPicking, ListsOwnedTanksFirstThenByLevelAndNarrowsThemByRole) {
    LobbyPlayer player;
    Data().FindUserTankData("Tank006")->TankLevel = 4;
    // Neither free to play nor, after the next line, on offer: such a tank must not be listed at
    // all.
    std::erase(Data().FreeTankRoster->TankIds, "Tank001");
    Data().ShopData->OfferData.clear();
    player.Tap("PlaySoloButton");
    const auto all = TanksOnOffer(player);
    // Tank024 comes first and Tank006, raised to level 4, right behind it. The tanks that he does
    // not own follow.
    EXPECT_EQ(all.at(0), "Tank024");
    EXPECT_EQ(all.at(1), "Tank006");
    EXPECT_EQ(std::ranges::count(all, "Tank001"), 0);

    player.Tap("TitanFilterButton");
    EXPECT_EQ(TanksOnOffer(player).at(0), "Tank002");
    EXPECT_EQ(std::ranges::count(TanksOnOffer(player), "Tank024"), 0);
}

TEST(TankPicking, ATankThatIsOnSaleIsListedLastAndCannotBePlayed) {
    LobbyPlayer player;
    ShopEntryDataTank sold, givenAway;
    sold.TankId = sold.ShopEntryId = "Tank001";
    givenAway.TankId = givenAway.ShopEntryId = "Tank002";
    auto& entries = const_cast<MetaGameInterfaceResources&>(*MetaGameInterfaceResources::Instance()).ShopEntries;
    // The list now points to two local objects, so the authored entries must be back in place
    // before the test ends.
    const auto authored = std::exchange(entries, {&sold, &givenAway});
    // Both tanks have an offer, but only the one with a price is shown, and it goes to the end. An
    // offer at 0 does not bring Tank002 into the list.
    Data().ShopData->OfferData = {{1, Common::ShopCategory::Tanks, "Tank001", 100},
                                  {2, Common::ShopCategory::Tanks, "Tank002", 0}};
    for (const char* id : {"Tank001", "Tank002"}) std::erase(Data().FreeTankRoster->TankIds, id);
    player.Tap("PlaySoloButton");
    EXPECT_EQ(std::ranges::count(TanksOnOffer(player), "Tank002"), 0);
    EXPECT_EQ(TanksOnOffer(player).back(), "Tank001");
    player.Tap("Tanks/Tank001");
    player.WaitForText("You do not own this tank yet.");
    player.Picture("picking_locked");
    player.Tap("StartButton");
    // The start button must send nothing for a tank that he does not own.
    EXPECT_FALSE(ClientContext::Current().MatchMakeRequest);
    entries = authored;
}

TEST(TankPicking, ALockedTankHasItsPriceAndCanBeBought) {
    LobbyPlayer player;
    std::erase(Data().FreeTankRoster->TankIds, "Tank002");
    player.Tap("PlayPvpButton");
    // Measured before and after the choice: the purchase button takes room on the same screen and
    // must not squeeze the places of the squad.
    const auto heightOfFriend = [&] {
        return player.WaitFor("TeamMember/Slot").GetComponent<Engine::Rectangle>()->Size().Y;
    };
    const float height = heightOfFriend();
    player.Tap("Tanks/Tank002");
    player.WaitFor("BuyTankButton");
    player.Wait(0.5f);
    player.Picture("picking_buy");
    EXPECT_FLOAT_EQ(heightOfFriend(), height) << "the friends' names are cut off";
    EXPECT_NE(player.TextOf("BuyTankButton").find("3000"), std::string::npos);
    player.Tap("BuyTankButton");
    player.WaitFor("PurchaseTankScreen");
    player.Tap("NavigationBackButton");
    // The button is there again, so the way to the shop and back has not lost the choice.
    player.WaitFor("BuyTankButton");
}

TEST(TankPicking, PresentsTheChosenTankAndItsSkills) {
    LobbyPlayer player;
    player.Tap("PlaySoloButton");
    // Called only for its waiting, so that the list is complete in the picture.
    TanksOnOffer(player);
    player.Picture("picking_nothing");
    player.Tap("StartButton");
    EXPECT_FALSE(ClientContext::Current().MatchMakeRequest);

    for (const std::string& id : TanksOnOffer(player)) {
        player.Tap("Tanks/" + id);
        player.Wait(0.2f);
        // The first child must already be the new tank: one left standing from the round before
        // would have another name.
        EXPECT_EQ(SceneObject::Find("TankPlace")->Children().at(0)->Name(), id + "(Clone)");
        player.Picture("picking_" + id);
        for (const SceneObject* skill : player.WaitFor("Skills").Children()) {
            // Tapped by position, because the objects are at hand here and need not have names
            // that tell them apart.
            player.TapAt(player.PlaceOf(*skill));
            // A real description is longer than 20 characters, and a brace in it would be a value
            // that was never filled in.
            EXPECT_GT(player.TextOf("SkillInfo").size(), 20) << id;
            EXPECT_EQ(player.TextOf("SkillInfo").find('{'), std::string::npos) << player.TextOf("SkillInfo");
        }
    }
    player.Picture("picking_skill");

    const std::string inEnglish = player.TextOf("SkillInfo");
    // The open text must follow the new language without another tap.
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("ru");
    EXPECT_NE(player.TextOf("SkillInfo"), inEnglish);
}

TEST(TankPicking, ARefusalIsToldAndThePlayerCanAskAgain) {
    LobbyPlayer player;
    player.Tap("PlayPvpButton");
    player.Tap("Tanks/Tank002");
    Answer(MatchMakeStatus::USER_DOES_NOT_OWN_TANK);
    player.Wait(0.5f);
    player.Tap("NeutralButton");
    // Works without choosing again, so the refusal has left Tank002 selected.
    player.Tap("StartButton");
    player.WaitFor("WaitForMatch");
}

TEST(WaitScreen, ALongWaitCanBeCancelledAndKeepsTheChoice) {
    LobbyPlayer player;
    player.AskForMatch("PlayPvpButton", "Tank002");
    player.WaitFor("WaitForMatch");
    // Set an hour back in the middle of the wait. If the elapsed time came from this clock, the
    // button to cancel would not appear within the seconds below.
    Engine::Clock::SetUtc(Engine::Clock::UtcNow().AddSeconds(-3600));  // as when a wrong clock is set right
    // As long as no button to cancel is shown, the back key must not end the wait either.
    player.PressKey("Escape");
    player.Wait(5.2f);
    EXPECT_FALSE(player.Sees("CancelWaitButton"));
    // Missing at 5.2 s and present within another 1.2 s, so it appears around the sixth second.
    // That is why the elapsed time contains a 6.
    player.WaitFor("CancelWaitButton", 1.2f);
    EXPECT_NE(player.TextOf("Elapsed").find('6'), std::string::npos);
    player.Picture("wait");
    player.Tap("CancelWaitButton");
    player.WaitFor("TankPickingScreen");
    EXPECT_EQ(player.TextOf("TankName"), "BATTERING RAM");
}

TEST(WaitScreen, PromisesNoTimeWhileAllServersAreInUse) {
    LobbyPlayer player;
    player.Lobby().Settings().PvpWaitSec = 1;
    player.AskForMatch("PlayPvpButton", "Tank002");
    player.WaitForText("All game servers are in use.");
    player.Wait(0.3f);
    player.Picture("wait_for_server");
    // A longest wait would be a promise that nobody can keep while no server is free.
    EXPECT_FALSE(player.Reads("Longest wait"));
}

TEST(WaitScreen, TheClockBeginsAnewWithASquadThatIsCompleteAgain) {
    LobbyPlayer player;
    player.AskForMatch("PlayPvpButton", "Tank002");
    player.WaitFor("WaitForMatch");
    player.Wait(4);
    // The squad falls back to gathering and is complete again at once. Counted from the first
    // start it would be 6.5 s by the time of the check, but it must be the 2.5 s since the second,
    // shown as 2.
    for (const MatchMakeStatus status : {MatchMakeStatus::READYFORGROUP, MatchMakeStatus::INPROGRESS}) Answer(status);
    player.Wait(2.5f);
    EXPECT_EQ(player.TextOf("Elapsed"), "2 s");
}

TEST(WaitScreen, EveryRefusalLeadsBackByExactlyOneScreen) {
    using enum MatchMakeStatus;
    // The second case brings two answers with no frame between them. If each led back by one
    // screen, the player would land on the main screen and not at his tanks.
    const std::vector<MatchMakeStatus> cases[] = {{FAILURE}, {FAILURE, CANCELLED}, {ACCOUNT_CAN_NOT_PLAY_RANKED}};
    LobbyPlayer player;
    for (const auto& answers : cases) {
        player.AskForMatch("PlayPvpButton", "Tank024");
        player.WaitFor("WaitForMatch");
        for (const MatchMakeStatus status : answers) Answer(status);
        player.Wait(0.5f);
        player.Tap("NeutralButton");
        EXPECT_EQ(player.Screen(), ScreenId::TankPickingScreen);
        // Returns to the main screen, from where the next case asks again.
        player.Tap("NavigationBackButton");
    }
}

// Makes the player a member of a squad led by Ada, on the client only. The group is returned so
// that a test can change it and pass it to HandleGroupStatusChanged once more. Ada's active tank
// is Tank002, which is therefore taken.
std::shared_ptr<FromLobby::GroupStatus> JoinAdasGroup() {
    auto& social = Data().SocialService();
    const auto group = std::make_shared<FromLobby::GroupStatus>();
    group->GroupId.Bytes = {1};
    group->Bossname = "Ada.7";
    group->GroupMembers = {"Ada.7", Data().FullUsername()};
    group->BossGameMode = GameMode::Coop;
    social.UpdateUserData({.Username = "Ada.7", .ActiveGroupId = group->GroupId, .ActiveTankId = "Tank002"});
    social.HandleGroupStatusChanged(group);
    return group;
}

TEST(Group, ItsPlacesShowTheMembersWhoCanBeRemovedAndInviteFriendsWhoAreThere) {
    LobbyPlayer player;
    auto& social = Data().SocialService();
    const auto group = JoinAdasGroup();
    // Now he leads the squad himself, which he must do to invite and remove others. Set before the
    // screen opens.
    group->Bossname = Data().FullUsername();
    group->BossGameMode = GameMode::NormalPvp;
    social.UpdateUserData({.Username = "Bob.8", .IsFriend = true, .ActiveTankId = "Tank001"});
    social.UpdateUserData(
        {.Username = "Cid.9", .OnlineStatus = Common::UserOnlineStatus::Online, .IsFriend = true, .ProfileLevel = 99});
    player.Tap("PlayPvpButton");
    player.Tap("Group/Invite");
    player.WaitFor("FriendEntry");
    player.Wait(0.3f);
    player.Picture("team_selection");
    EXPECT_FALSE(player.Reads("Bob")) << "he is away";
    player.Tap("InviteToGroup");
    player.WaitUntil([&] { return !player.Sees("TeamSelection"); });
    EXPECT_EQ(SentMessages<ToLobby::InviteToGroupRequest>(), 1);
    player.Tap("NeutralButton");  // the lobby knows no Cid

    // The real lobby would refuse Bob, so his successful invitation is made up. Raising the event
    // lets the open screen fill its places anew.
    FromLobby::InviteToGroupResponse invited;
    invited.Username = "Bob.8";
    invited.Result = FromLobby::InviteToGroupResponseResult::Success;
    social.HandleInviteToGroupResponse(invited);
    social.OnGroupStatusChanged.Raise();
    player.Wait(0.3f);
    player.Picture("group_slots");
    EXPECT_EQ(player.TextOf("Group"), "Ada Bob Leave squad");
    const auto slots =
        dynamic_cast<TankPickingViewModel&>(*ClientContext::Current().ScreenSwitcher->CurrentScreen()).TeamMembers();
    const auto resources = UserInterfaceResources::Instance();
    // Ada is a member and shows her tank. Bob is only invited: although he has an active tank too,
    // he gets the general picture in grey.
    EXPECT_EQ(slots[0]->TankIcon, slots[0]->Tank->IconTexture);
    EXPECT_EQ(slots[1]->TankIcon, resources->GenericAvatarSprite);
    EXPECT_EQ(slots[1]->Material, resources->Interface.GrayscaleMaterial);

    // The first member's place is Ada's. The message may go out only after the question is
    // answered with OK, hence exactly one.
    player.Tap("Group/Member");
    player.WaitForText("Remove Ada.7 from the squad?");
    player.Wait(0.3f);
    player.Tap("OkButton");
    EXPECT_EQ(SentMessages<ToLobby::KickFromGroup>(), 1);
}

TEST(Group, AFriendWhoHasDeclinedCanBeInvitedAgainWhileTheListIsOpen) {
    LobbyPlayer player;
    auto& social = Data().SocialService();
    social.UpdateUserData({.Username = "Cid.9", .OnlineStatus = Common::UserOnlineStatus::Online, .IsFriend = true});
    FromLobby::InviteToGroupResponse answer;
    answer.Username = "Cid.9";
    answer.Result = FromLobby::InviteToGroupResponseResult::Success;
    social.HandleInviteToGroupResponse(answer);
    player.Tap("PlayPvpButton");
    EXPECT_EQ(player.TextOf("LeaveGroupButton"), "Cancel invitation") << "there is no squad yet";
    player.Tap("Group/Invite");
    player.Tap("InviteToGroup");
    // His invitation is still open, so the tap must send nothing. Once he has rejected it, the
    // same button in the same open list sends one.
    EXPECT_EQ(SentMessages<ToLobby::InviteToGroupRequest>(), 0);
    answer.Result = FromLobby::InviteToGroupResponseResult::Rejected;
    social.HandleInviteToGroupResponse(answer);
    player.Tap("InviteToGroup");
    EXPECT_EQ(SentMessages<ToLobby::InviteToGroupRequest>(), 1);
}

TEST(Group, TheTitleFollowsAChangeOfItsMode) {
    LobbyPlayer player;
    const auto group = JoinAdasGroup();
    group->Bossname = Data().FullUsername();
    player.Tap("PlayPvpButton");
    player.WaitForText("Battle against bots");
    group->BossGameMode = GameMode::NormalPvp;
    // Handing over the same group again is what announces the changed mode. The title must follow
    // without reopening the screen.
    Data().SocialService().HandleGroupStatusChanged(group);
    EXPECT_EQ(player.TextOf("ScreenTitle"), "Versus battle");
}

TEST(Group, AfterAMatchTheMainScreenAsksOnceWhetherToStay) {
    LobbyPlayer player;
    JoinAdasGroup();
    player.Tap("GarageButton");
    // Set while he is in the garage, since the main screen looks at it when it is entered.
    ClientContext::Current().IsReturningFromMatch = true;
    player.Tap("NavigationBackButton");
    player.Wait(0.5f);
    player.Tap("OkButton");
    player.WaitFor("TankPickingScreen");
    player.Tap("NavigationBackButton");
    player.WaitFor("MainScreen");
    // The second arrival must bring no question, so the first has used up the flag.
    EXPECT_TRUE(ClientContext::Current().PopUpManager->IsPopUpQueueEmpty());
}

TEST(Group, AMemberFollowsHisBossAndWaitsForHim) {
    LobbyPlayer player;
    auto& social = Data().SocialService();
    const auto group = JoinAdasGroup();
    // He has played no match yet, and alone he would get his first one at once.
    EXPECT_EQ(player.TextOf("PlayHint"), "Together with your squad");
    player.Tap("PlayButton");
    // Ada has this tank already. The choice is refused with a message, and no tank is selected.
    player.Tap("Tanks/Tank002");  // hers
    player.Wait(0.5f);
    player.Tap("NeutralButton");
    EXPECT_FALSE(player.Sees("TankInfo"));
    player.Tap("Tanks/Tank001");
    player.WaitFor("TankInfo");

    // The real lobby does not know of the group. For a ranked match he waits there until it is full.
    group->BossGameMode = GameMode::RankedPvp;
    social.HandleGroupStatusChanged(group);
    player.Wait(0.5f);
    player.Tap("NeutralButton");
    player.Picture("group_picking");
    player.Tap("StartButton");
    player.WaitFor("LeaveWaitButton");
    player.Picture("group_wait");
    // He has chosen no mode himself: the request takes over that of his boss.
    EXPECT_EQ(ClientContext::Current().MatchMakeRequest->SelectedGameMode, GameMode::RankedPvp);
    EXPECT_TRUE(player.Reads("Ada"));

    group->BossGameMode = GameMode::Coop;
    social.HandleGroupStatusChanged(group);
    player.Wait(0.5f);
    player.Tap("NeutralButton");
    // The change reaches him in the middle of the wait, and the request must change with it.
    EXPECT_EQ(ClientContext::Current().MatchMakeRequest->SelectedGameMode, GameMode::Coop);

    // Counted relative to this point, because the change of mode may have sent such messages
    // already.
    const int32_t before = SentMessages<ToLobby::AbortMatchMaking>();
    // A status without id and members means that the group is gone. He must leave the wait and
    // withdraw his request, each exactly once.
    social.HandleGroupStatusChanged(std::make_shared<FromLobby::GroupStatus>());
    EXPECT_EQ(player.Screen(), ScreenId::TankPickingScreen);
    EXPECT_EQ(SentMessages<ToLobby::AbortMatchMaking>(), before + 1) << "else he would be taken into a match alone";
}

TEST(ReconnectPopUp, ClosesWhenThereIsNoMatchToGoBackTo) {
    LobbyPlayer player;
    const auto offer = std::make_shared<FromLobby::ReconnectMatchData>();
    offer->TankIdInMatch = "Tank024";
    Data().ReconnectMatchData.Set(offer);
    player.WaitFor("ReconnectMatch");
    player.Wait(0.5f);
    player.Picture("reconnect");
    // The real lobby knows of no such match, so the way back fails and the window must close
    // instead of staying for ever.
    player.Tap("ReconnectButton");
    player.WaitUntil([&] { return !player.Sees("ReconnectMatch"); });

    Data().ReconnectMatchData.Set(offer);
    // START alone must not take the offer away. Only SUCCESS leads on to the map.
    Answer(MatchMakeStatus::START);
    player.WaitFor("ReconnectMatch");
    Answer(MatchMakeStatus::SUCCESS);
    player.WaitForScene("MapLoader");
}

TEST(MainScreen, TheTutorialBeginsOnlyAfterAnOk) {
    LobbyPlayer player;
    player.Tap("TutorialButton");
    player.Tap("CancelButton");
    // Cancelling must leave no trace of a request.
    EXPECT_FALSE(ClientContext::Current().MatchMakeRequest);
    player.Tap("TutorialButton");
    player.Tap("OkButton");
    player.WaitFor("MapLoader/Tutorial");
    player.Picture("loading_tutorial");
    // The tutorial does not count as a real match, so the beginner's shortcut on the play button
    // is still to come.
    EXPECT_EQ(CachedPrefs::Lobby::RealMatchCounter(), 0);
}

}  // namespace
}  // namespace Vornholt::UI
