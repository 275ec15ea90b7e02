#pragma once

#include "client/context/lobby_messages.h"
#include "client/context/navigation.h"
#include "ui/framework/pending_request.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::UI {

// What all screens that offer matches go by.
bool IsFirstMatch();
bool IsSkirmishMode();
bool EnableSimulatedMatches();
bool ShowPlayMatchHighlight();
bool ShowBotMatchHighlight();

/// The lobby's home. Of the answers of match making it follows only those to its own requests: a beginner's first two
/// matches, and the tutorial.
class MainScreenViewModel final : public Screen<ScreenId::MainScreen> {
public:
    bool ShowBackButton() const override { return false; }
    bool ShowTitle() const override { return false; }

    // The player

    /// With his rank.
    std::string PlayerName() const;
    Ref<Engine::Sprite> PlayerAvatarIcon() const;
    /// The level as it is shown, from 1.
    int32_t ProfileLevel() const;
    /// 0 to 100; the view keeps it.
    float ProfileLevelProgressPercentage = 0;
    /// In the hangar stands the tank that he has last asked a match for, else his best one.
    std::string HangarDesignId() const;
    std::string HangarTankName() const;
    std::string HangarTankCaption() const;

    // Into a match

    Command PlayMatchCommand();
    Command PlaySoloCommand() const;
    Command PlayPvpRegularCommand() const;
    Command PlayPvpRankedCommand() const;
    Command PlaySimulatedCommand() const;
    Command StartTutorialCommand();
    /// Play skips the choice of mode and tank.
    bool IsBeginner() const;
    /// What Play does, on its button.
    std::string PlayHint() const;
    bool IsFirstMatch() const { return UI::IsFirstMatch(); }
    bool IsPlaySoloEnabled() const;
    bool IsPlayTutorialEnabled() const;
    bool IsPlayWithFriendsEnabled() const;
    bool IsSkirmishMode() const { return UI::IsSkirmishMode(); }
    bool EnableSimulatedMatches() const { return UI::EnableSimulatedMatches(); }
    bool ShowPlayMatchHighlight() const { return UI::ShowPlayMatchHighlight(); }
    bool ShowBotMatchHighlight() const { return UI::ShowBotMatchHighlight(); }

    // Other screens, and their badges

    Command OpenMissionsCommand() const;
    Command OpenRewardsCommand();
    Command OpenNewsCommand() const;
    Command OpenCommunityCommand() const;
    Command OpenForumCommand() const;
    Command OpenShopCommand() const;
    Command OpenTankInventoryCommand() const;
    Command OpenLeaderboardCommand() const;
    Command OpenFriendsManagementCommand() const;
    Command OpenProfileCommand() const;
    Command OpenSettingsCommand() const;
    bool AccountEntitledToMissions() const;
    bool MissionsAvailable() const;
    /// One is complete and waits to be claimed.
    bool MissionRewardAvailable() const;
    bool NewRewardAvailable() const;
    bool NewsAvailable() const;
    /// The forum is a part of the game's web site.
    bool CommunityAvailable() const;
    int32_t FriendInvitationNotifications() const;
    int32_t NewNewsNotification() const;
    int32_t NewSeasonNotification() const;

    static void Fields(auto&& f) {
        using Self = MainScreenViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::PlayerName>);
        f(Member<&Self::PlayerAvatarIcon>);
        f(Member<&Self::ProfileLevel>);
        f(Member<&Self::ProfileLevelProgressPercentage>);
        f(Member<&Self::HangarDesignId>);
        f(Member<&Self::HangarTankName>);
        f(Member<&Self::HangarTankCaption>);
        f(Member<&Self::PlayMatchCommand>);
        f(Member<&Self::PlaySoloCommand>);
        f(Member<&Self::PlayPvpRegularCommand>);
        f(Member<&Self::PlayPvpRankedCommand>);
        f(Member<&Self::PlaySimulatedCommand>);
        f(Member<&Self::StartTutorialCommand>);
        f(Member<&Self::IsBeginner>);
        f(Member<&Self::PlayHint>);
        f(Member<&Self::IsFirstMatch>);
        f(Member<&Self::IsPlaySoloEnabled>);
        f(Member<&Self::IsPlayTutorialEnabled>);
        f(Member<&Self::IsPlayWithFriendsEnabled>);
        f(Member<&Self::IsSkirmishMode>);
        f(Member<&Self::EnableSimulatedMatches>);
        f(Member<&Self::ShowPlayMatchHighlight>);
        f(Member<&Self::ShowBotMatchHighlight>);
        f(Member<&Self::OpenMissionsCommand>);
        f(Member<&Self::OpenRewardsCommand>);
        f(Member<&Self::OpenNewsCommand>);
        f(Member<&Self::OpenCommunityCommand>);
        f(Member<&Self::OpenForumCommand>);
        f(Member<&Self::OpenShopCommand>);
        f(Member<&Self::OpenTankInventoryCommand>);
        f(Member<&Self::OpenLeaderboardCommand>);
        f(Member<&Self::OpenFriendsManagementCommand>);
        f(Member<&Self::OpenProfileCommand>);
        f(Member<&Self::OpenSettingsCommand>);
        f(Member<&Self::AccountEntitledToMissions>);
        f(Member<&Self::MissionsAvailable>);
        f(Member<&Self::MissionRewardAvailable>);
        f(Member<&Self::NewRewardAvailable>);
        f(Member<&Self::NewsAvailable>);
        f(Member<&Self::CommunityAvailable>);
        f(Member<&Self::FriendInvitationNotifications>);
        f(Member<&Self::NewNewsNotification>);
        f(Member<&Self::NewSeasonNotification>);
    }

private:
    void OnActivate() override;
    void OnDeactivate() override { ClearAssetCaches(); }

    void RequestBeginnerMatch();
    void RequestTutorial();
    void OnAnswer(const std::shared_ptr<FromLobby::MatchMakeResponse>& response);

    PendingRequest rewardsRequest_{*this};
    bool isFirstOrSecondMatchInProgress_ = false, restartTutorial_ = false;
};

}  // namespace Vornholt::UI
