#include "client/context/context_fixture.h"
#include "client/context/lobby_shell.h"
#include "client/context/navigation.h"
#include "client/context/social/chat_service.h"
#include "client/context/social/social_service.h"
#include "protocol/lobby/chat.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/match_making.h"

namespace Vornholt::Game::Client {

using Common::InvitationType;
using LobbyAgentGameClientProtocol::ChatMessageType;
using testing::ElementsAre;

namespace {

struct Offer final : UI::PopUp<UI::PopUpId::GroupInvitationConfirmation>, IGroupInvitationPopUp {
    std::string Name;
    bool IsClosed = false;
    const std::string& Inviter() const override { return Name; }
    void Close() override {
        IsClosed = true;
        auto& popUps = *ClientContext::Current().PopUpManager;
        if (popUps.GetActivePopup().get() == this) popUps.ShowPopUp(nullptr);
    }
};

struct PopUps final : UI::IPopUpManager {
    std::shared_ptr<UI::IPopUpViewModel> Shown, Waiting;
    void ShowPopUp(std::shared_ptr<UI::IPopUpViewModel> popUp) override { Shown = std::move(popUp); }
    void PushPopUp(std::shared_ptr<UI::IPopUpViewModel> popUp) override { Waiting = std::move(popUp); }
    bool IsPopUpQueueEmpty() const override { return !Shown; }
    std::shared_ptr<UI::IPopUpViewModel> GetActivePopup() const override { return Shown; }
};

class SocialTest : public ContextTest {
protected:
    SocialTest() {
        context.PopUpManager = popUps;
        LobbyShell::Current().GroupInvitationPopUp = [](std::string inviter) {
            auto offer = std::make_shared<Offer>();
            offer->Name = std::move(inviter);
            return offer;
        };
    }

    static FromLobby::UserData Friend(const char* name) {
        return {.Username = name, .OnlineStatus = Common::UserOnlineStatus::Online, .IsFriend = true};
    }
    void InvitedBy(FromLobby::UserData user) {
        FromLobby::GroupInviteNotification invitation;
        invitation.User = std::move(user);
        social.HandleGroupInviteNotification(invitation);
    }
    void Invited(const char* name) {
        social.UpdateUserData(Friend(name));
        FromLobby::InviteToGroupResponse response;
        response.Result = FromLobby::InviteToGroupResponseResult::Success;
        response.Username = name;
        social.HandleInviteToGroupResponse(response);
    }
    void JoinGroupWith(const char* name) {
        const auto status = std::make_shared<FromLobby::GroupStatus>();
        status->GroupId = groupId;
        status->Bossname = "Me.1";
        social.HandleGroupStatusChanged(status);
        FromLobby::UserData member = Friend(name);
        member.ActiveGroupId = groupId;
        member.ActiveTankId = "Tank002";
        social.UpdateUserData(member);
    }
    void Rename(const char* oldName, const char* name) {
        FromLobby::UserDataUpdate update;
        update.OldUsername = oldName;
        update.User = Friend(name);
        social.HandleUserDataUpdate(update);
    }
    void Say(ChatMessageType type, const std::string& sender, const std::string& addressee, int second,
             bool isHistoric = false) {
        FromLobby::ChatMessage line;
        line.MessageType = type;
        line.Sender = sender;
        line.Addressee = addressee;
        line.MessageId = line.Message = std::to_string(second);
        line.MessageTime = {Engine::DateTime::UnixEpoch.AddSeconds(second)};
        line.IsHistoric = isHistoric;
        chat.AddChatMessage(line);
    }
    std::string ShownLines() const {
        std::string lines;
        for (const auto& line : chat.ViewModel.Messages) lines += line.Message;
        return lines;
    }

    const std::shared_ptr<PopUps> popUps = std::make_shared<PopUps>();
    SocialServiceClientContext& social = data.SocialService();
    LobbyMainChatService& chat = data.ChatService();
    const Net::Guid groupId{{7}};
};

}  // namespace

TEST_F(SocialTest, OffersOneGroupInvitationAtATime) {
    InvitedBy(Friend("Ann.2"));
    InvitedBy(Friend("Ann.2"));
    InvitedBy(Friend("Bob.3"));
    const auto declined = lobby->Take<ToLobby::InvitationAcceptDecline>();
    ASSERT_EQ(declined.size(), 1u);
    EXPECT_EQ(declined[0].Playername, "Bob.3");
    EXPECT_THAT(social.GroupInviters(), ElementsAre("Ann.2"));

    popUps->Shown->Close();  // he has accepted
    FromLobby::HandleInvitationRespose refusal;
    refusal.Result = FromLobby::HandleInvitationRespose::ResultType::CanNotJoinDuringMatch;
    refusal.InvitationType = InvitationType::Group;
    refusal.User = Friend("Ann.2");
    social.HandleGroupInvitationResponse(refusal);
    InvitedBy(Friend("Bob.3"));
    EXPECT_TRUE(social.GetUserByName("Bob.3")->IsGroupInviter()) << "the refused one blocks no other";

    FromLobby::KickFromGroupNotification withdrawal;
    withdrawal.KickerName = "Bob.3";
    social.HandleKickFromGroupNotification(withdrawal);
    EXPECT_TRUE(context.PopUpManager->IsPopUpQueueEmpty());
    EXPECT_TRUE(social.GroupInviters().empty());
}

TEST_F(SocialTest, AnInvitationThatComesBeforeTheLobbysScreensIsOfferedByThem) {
    context.PopUpManager = nullptr;
    InvitedBy(Friend("Ann.2"));
    EXPECT_TRUE(lobby->Take<ToLobby::InvitationAcceptDecline>().empty());
    context.PopUpManager = popUps;
    social.OfferGroupInvitation();
    ASSERT_TRUE(popUps->Shown);
    EXPECT_EQ(dynamic_cast<const Offer&>(*popUps->Shown).Name, "Ann.2");
    social.EndGroupInvitations();
    EXPECT_TRUE(social.GroupInviters().empty());
}

TEST_F(SocialTest, AnInvitationWaitsBehindAnOpenPopUpAndIsGoneWhenItWasWithdrawnMeanwhile) {
    const auto open = std::make_shared<UI::PopUp<UI::PopUpId::ChangeUsername>>();
    popUps->Shown = open;
    InvitedBy(Friend("Ann.2"));
    EXPECT_EQ(popUps->Shown, open);
    FromLobby::KickFromGroupNotification withdrawal;
    withdrawal.KickerName = "Ann.2";
    social.HandleKickFromGroupNotification(withdrawal);
    EXPECT_TRUE(dynamic_cast<const Offer&>(*popUps->Waiting).IsClosed);
    EXPECT_EQ(popUps->Shown, open);

    popUps->Shown = std::make_shared<UI::PopUp<UI::PopUpId::ChatOverlay>>();
    InvitedBy(Friend("Bob.3"));
    EXPECT_EQ(popUps->Shown->PopUpId(), UI::PopUpId::GroupInvitationConfirmation) << "the chat can wait";
}

TEST_F(SocialTest, BadgesFollowAFriendToHisNewNameAndEndWithTheFriendshipAndTheGroup) {
    UI::DefaultNotificationManager& badges = context.NotificationManager;
    for (const char* badge : {"Chat/Friends/Ann.2", "Chat/Group/Ann.2"}) badges.AddNotification(badge);
    const auto line = std::make_shared<FromLobby::ChatMessage>();
    line->Sender = "Ann.2";
    data.ChatMessages = {line};
    JoinGroupWith("Ann.2");
    Rename("Ann.2", "Anna.2");
    EXPECT_EQ(line->Sender, "Anna.2");
    EXPECT_EQ(badges.GetNotifications("Chat/Friends/Anna.2"), 1);

    social.HandleGroupStatusChanged(nullptr);
    EXPECT_EQ(badges.GetNotifications("Chat/Group"), 0);
    data.PlayerSocialData.Set(std::make_shared<FromLobby::PlayerSocialData>());
    EXPECT_EQ(badges.GetNotifications("Chat"), 0) << "the lobby lists him no more";
}

TEST_F(SocialTest, AnswersOnlyTheKindOfInvitationThatIsMeant) {
    InvitedBy({.Username = "Ann.2", .IsFriendInviter = true});
    const auto ann = social.GetUserByName("Ann.2");
    social.AcceptInvitation(*ann, InvitationType::FriendList);
    EXPECT_EQ(lobby->Sent.size(), 1u);
    lobby->Sent.clear();

    social.ActiveTankId = "Tank006";
    social.AcceptInvitation(*ann, InvitationType::Group);
    ASSERT_EQ(lobby->Sent.size(), 2u);
    EXPECT_EQ(dynamic_cast<const ToLobby::ChangeGroupTankSelection&>(*lobby->Sent[0]).SelectedTankId, "Tank006");
    lobby->Sent.clear();

    social.DeclineInvitation(*ann, InvitationType::Group);
    EXPECT_EQ(lobby->Take<ToLobby::InvitationAcceptDecline>().at(0).InvitationType, InvitationType::Group);
    EXPECT_FALSE(ann->IsGroupInviter());
}

TEST_F(SocialTest, KnowsTheGroupAndWithdrawsOpenInvitationsOnLeaving) {
    Invited("Ann.2");
    Invited("Bob.3");
    JoinGroupWith("Ann.2");
    Rename("Bob.3", "Rob.3");
    ASSERT_EQ(social.Group().size(), 3u);
    EXPECT_TRUE(social.Group().back()->IsGroupBoss());
    EXPECT_EQ(social.GetUserByMemberId(2)->Username(), "Rob.3");
    EXPECT_EQ(social.GetUserByMemberId(3), nullptr);
    EXPECT_TRUE(social.IsTankAlreadySelectedInGroup("Tank002"));
    EXPECT_TRUE(data.IsSoloModeLocked());

    data.GlobalServerData->RankedPvpProfileLevelRequirement = 1;
    EXPECT_TRUE(social.CanGroupPlayGameMode(Common::GameMode::Coop));
    EXPECT_FALSE(social.CanGroupPlayGameMode(Common::GameMode::RankedPvp));
    EXPECT_FALSE(social.CanGroupPlayGameMode(Common::GameMode::Solo));

    social.LeaveGroup();
    const auto withdrawn = lobby->Take<ToLobby::KickFromGroup>();
    ASSERT_EQ(withdrawn.size(), 1u);
    EXPECT_EQ(withdrawn[0].Membername, "Rob.3");
    EXPECT_FALSE(social.HasPendingGroupInvitations());
}

TEST_F(SocialTest, KicksAMemberWithdrawsAnInvitationAndLeavesStrangersAlone) {
    Invited("Bob.3");
    JoinGroupWith("Ann.2");
    social.UpdateUserData(Friend("Cid.4"));
    for (const auto& user : social.Users()) social.KickUserFromGroup(*user);
    const auto kicks = lobby->Take<ToLobby::KickFromGroup>();
    ASSERT_EQ(kicks.size(), 2u);
    EXPECT_EQ(kicks[1].Membername, "Bob.3");
    EXPECT_EQ(social.Group().size(), 1u) << "the player himself";

    Invited("Cid.4");
    FromLobby::LeaveGroupNotification leaving;
    leaving.UserName = "Cid.4";
    social.HandleLeaveGroupNotification(leaving);
    EXPECT_FALSE(social.HasPendingGroupInvitations());
}

TEST_F(SocialTest, KnowsTheUsersOfTheLatestSocialDataAndOfSearches) {
    social.UpdateUserData(Friend("Gone.9"));
    const auto known = std::make_shared<FromLobby::PlayerSocialData>();
    known->CanManageFriends = true;
    known->KnownPlayers = {Friend("Ann.2"), {.Username = "Bob.3", .IsFriendInvitee = true}};
    data.PlayerSocialData.Set(known);
    EXPECT_TRUE(social.TestCanManageFriends());
    EXPECT_THAT(social.FriendNames(), ElementsAre("Ann.2", "Bob.3"));
    EXPECT_EQ(social.UserOnlineStatusToColor(*social.GetUserByName("Ann.2")), NamedColors::Green);
    EXPECT_EQ(social.UserOnlineStatusToTranslatedString(*social.GetUserByName("Bob.3")), "Invited");

    std::vector<size_t> found;
    const auto listening =
        social.OnSearchUserResultReceived.Subscribe([&](const auto& users) { found.push_back(users.size()); });
    using enum FromLobby::SearchUserResponse::ResponseResult;
    for (const auto result : {Forbidden, Success}) {
        const auto response = std::make_shared<FromLobby::SearchUserResponse>();
        response->Result = result;
        response->PlayerData = {{.Username = "Cid.4"}};
        data.SearchUserResponse.Set(response);
    }
    EXPECT_THAT(found, ElementsAre(1));
    EXPECT_THAT(social.Usernames(), ElementsAre("Ann.2", "Bob.3", "Cid.4"));
}

TEST_F(SocialTest, RefusesSearchesThatWouldListAllGuests) {
    for (const auto& [term, isValid] :
         {std::pair{"gUe", false}, {"Guest.", false}, {"Guests", true}, {"ab", false}, {"Яр", false}, {"Яра", true}})
        EXPECT_EQ(social.ValidateSearchTermInput(term), isValid) << term;
}

TEST_F(SocialTest, ChatKeepsEachLineOnceInOrderAndCountsWhatIsUnread) {
    JoinGroupWith("Bob.3");
    Say(ChatMessageType::Private, "Ann.2", "Me.1", 3);
    Say(ChatMessageType::Private, "Ann.2", "Me.1", 3);
    Say(ChatMessageType::Private, "Ann.2", "Me.1", 1, true);
    Say(ChatMessageType::Private, "Me.1", "Ann.2", 2);
    Say(ChatMessageType::Group, "Bob.3", groupId.ToString(), 4, true);
    EXPECT_EQ(chat.GetNumPendingPrivateChatMessagesFiltered("Ann.2"), 1);
    EXPECT_EQ(chat.GetNumPendingGroupChatMessages(), 1);

    chat.RestorePrivateChat("Ann.2", "");
    Say(ChatMessageType::Private, "Ann.2", "Me.1", 5);
    EXPECT_EQ(ShownLines(), "1235");
    EXPECT_EQ(chat.GetNumPendingPrivateChatMessages(), 0);
    chat.RestoreGroupChat(groupId.ToString());
    EXPECT_EQ(ShownLines(), "4");
}

TEST_F(SocialTest, ChatFollowsAFriendToHisNewName) {
    Say(ChatMessageType::Private, "Ann.2", "Me.1", 1);
    Say(ChatMessageType::Private, "Anna.2", "Me.1", 2);
    Rename("Ann.2", "Anna.2");
    EXPECT_EQ(chat.GetNumPendingPrivateChatMessagesFiltered("Anna.2"), 2);

    chat.RestorePrivateChat("Anna.2", "");
    Rename("Anna.2", "Hanna.2");
    Say(ChatMessageType::Private, "Hanna.2", "Me.1", 3);
    EXPECT_EQ(ShownLines(), "123");
    EXPECT_EQ(chat.GetNumPendingPrivateChatMessages(), 0);
}

TEST_F(SocialTest, InvitationsToTheGroupEndWithTheLogin) {
    data.BeginSession(1);
    Invited("Ann.1");
    EXPECT_TRUE(social.HasPendingGroupInvitations());
    data.BeginSession(1);
    EXPECT_FALSE(social.HasPendingGroupInvitations());
}

TEST_F(SocialTest, AnotherAccountSeesNothingOfTheLastOne) {
    data.BeginSession(1);
    InvitedBy(Friend("Ann.2"));
    Say(ChatMessageType::Private, "Ann.2", "Me.1", 1);
    context.NotificationManager.AddNotification("Chat/Friends/Ann.2");
    data.UserRecommendations.Set(std::make_shared<FromLobby::UserRecommendations>());
    context.MatchMakeRequest = std::make_shared<ToLobby::RequestMatch>();
    data.BeginSession(1);
    EXPECT_EQ(chat.GetNumPendingPrivateChatMessages(), 1);

    data.BeginSession(2);
    chat.RestorePrivateChat("Ann.2", "");
    EXPECT_EQ(ShownLines(), "");
    EXPECT_TRUE(social.Users().empty() && social.GroupInviters().empty());
    EXPECT_EQ(context.NotificationManager.GetNotifications("Chat"), 0);
    EXPECT_FALSE(data.UserRecommendations);
    EXPECT_FALSE(context.MatchMakeRequest);
}

}  // namespace Vornholt::Game::Client
