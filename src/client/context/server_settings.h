#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "net/common/match.h"

namespace Vornholt::Game::Client {

ENUM(ControlType, int32_t, Touch, Thumb, Classic);

/// The design that the player chose for a tank.
struct TankDesign {
    std::string SkinId, TankId;

    static void Fields(auto&& f) {
        f(Member<&TankDesign::SkinId>);
        f(Member<&TankDesign::TankId>);
    }
};

/// The settings that the lobby keeps with the account, as JSON. Names and order are those of the stored texts.
struct ServerSettings {
    bool AdvancedCameraEnabled = false, AttackDoubleTapEnabled = false, AutoAttackPriorizeHealthOverDistance = false;
    bool AutobuyShopItems = true;
    bool CompletedDailyLoginLevel2Tutorial = false, CompletedPlayerLevel2Tutorial = false;
    bool CompletedPlayerLevel4Tutorial = false, CompletedTankLevel2Tutorial = false;
    bool CompletedTankLevel5Tutorial = false, CompletedTankLevel6Tutorial = false;
    Client::ControlType ControlType = Client::ControlType::Thumb;
    std::string CountryCode;
    bool EnableFpsLimit = false;
    Common::GameMode LastSelectedGameMode = Common::GameMode::Solo;
    float MasterVolume = 1;
    bool MetaGameTutorial01Completed = false, MetaGameTutorial01WillTrigger = false;
    std::string MostRecentSelectedSupply;
    bool MovementDoubleTapEnabled = false;
    float MusicVolume = 1;
    bool Mute = false;
    int32_t RealMatchCounter = 0;
    std::string SelectedLanguageCode;
    std::optional<std::string> SelectedGlobalChatLanguageCode;
    std::vector<TankDesign> SelectedTankDesignIds;
    float SfxVolume = 1;
    bool ShowCombatMessagesEnabled = true, ShowFrameCounterEnabled = false, ShowSelectionButtons = false;
    bool ShowUnitAccountNamesEnabled = true, ShowAutoAttackRange = true;
    bool SkipTutorial = false, TriggerPlayerLevel2Tutorial = false;
    int32_t TutorialGroup = 0;
    float UIVolume = 1;
    bool VirtualJoystickFixed = false;
    int32_t revision = 1;

    static void Fields(auto&& f) {
        f(Member<&ServerSettings::AdvancedCameraEnabled>);
        f(Member<&ServerSettings::AttackDoubleTapEnabled>);
        f(Member<&ServerSettings::AutoAttackPriorizeHealthOverDistance>);
        f(Member<&ServerSettings::AutobuyShopItems>);
        f(Member<&ServerSettings::CompletedDailyLoginLevel2Tutorial>);
        f(Member<&ServerSettings::CompletedPlayerLevel2Tutorial>);
        f(Member<&ServerSettings::CompletedPlayerLevel4Tutorial>);
        f(Member<&ServerSettings::CompletedTankLevel2Tutorial>);
        f(Member<&ServerSettings::CompletedTankLevel5Tutorial>);
        f(Member<&ServerSettings::CompletedTankLevel6Tutorial>);
        f(Member<&ServerSettings::ControlType>);
        f(Member<&ServerSettings::CountryCode>);
        f(Member<&ServerSettings::EnableFpsLimit>);
        f(Member<&ServerSettings::LastSelectedGameMode>);
        f(Member<&ServerSettings::MasterVolume>);
        f(Member<&ServerSettings::MetaGameTutorial01Completed>);
        f(Member<&ServerSettings::MetaGameTutorial01WillTrigger>);
        f(Member<&ServerSettings::MostRecentSelectedSupply>);
        f(Member<&ServerSettings::MovementDoubleTapEnabled>);
        f(Member<&ServerSettings::MusicVolume>);
        f(Member<&ServerSettings::Mute>);
        f(Member<&ServerSettings::RealMatchCounter>);
        f(Member<&ServerSettings::SelectedLanguageCode>);
        f(Member<&ServerSettings::SelectedGlobalChatLanguageCode>);
        f(Member<&ServerSettings::SelectedTankDesignIds>);
        f(Member<&ServerSettings::SfxVolume>);
        f(Member<&ServerSettings::ShowCombatMessagesEnabled>);
        f(Member<&ServerSettings::ShowFrameCounterEnabled>);
        f(Member<&ServerSettings::ShowSelectionButtons>);
        f(Member<&ServerSettings::ShowUnitAccountNamesEnabled>);
        f(Member<&ServerSettings::ShowAutoAttackRange>);
        f(Member<&ServerSettings::SkipTutorial>);
        f(Member<&ServerSettings::TriggerPlayerLevel2Tutorial>);
        f(Member<&ServerSettings::TutorialGroup>);
        f(Member<&ServerSettings::UIVolume>);
        f(Member<&ServerSettings::VirtualJoystickFixed>);
        f(Member<&ServerSettings::revision>);
    }
};

}  // namespace Vornholt::Game::Client
