/*
 * Gathers the client's tunable values in one asset, built from small records for addresses,
 * avatars, flags, sounds and network correction. The initialisers are the values that hold where
 * nothing else is set. Each record has a static `Fields` that hands its members to a visitor one
 * by one, so generic code can walk a record without knowing its type. Records nest: a visitor gets
 * an inner record as one member and goes on through that record's own `Fields`. Readers come in
 * through `Configuration`, which gives a constant reference.
 */
#pragma once

#include <string>
#include <vector>

#include "client/context/client_configuration_match.h"
#include "client/context/named_colors.h"
#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "engine/math/curve.h"
#include "game/core/common_statics.h"
#include "game/core/engine_names.h"
#include "game/core/records/links.h"
#include "game/core/records/nls_resource.h"

namespace Engine {
// Declaring the type is enough here, as the configuration only holds a `Ref` to it. Code that
// looks into the text needs the full definition.
struct TextAsset;
}

namespace Vornholt::Game::Client {

/// A lobby agent, and where the content that goes with it lies.
struct LobbyAgentAddress {
    std::string Label, Address;
    // Stays 0 until an address sets it; no usual port is filled in.
    int32_t Port = 0;
    std::string UpdateUrl, NewsUrl, NewsPageUrl, EnvironmentStateUrl;
    // An address that says nothing about them uses SSL and does without the HD assets.
    bool UseSSL = true, DownloadHDAssets = false;

    // The label is optional: "Test" with the address "host" gives "Test", and an empty label gives
    // "host". The result refers to a string of this record, so it must not be kept longer than the
    // record, nor across a change of that string.
    const std::string& ToString() const { return Label.empty() ? Address : Label; }

    // Needs no object, since it passes pointers to members and not values. A new member needs its
    // line here as well, or visitors do not learn of it.
    static void Fields(auto&& f) {
        f(Member<&LobbyAgentAddress::Label>);
        f(Member<&LobbyAgentAddress::Address>);
        f(Member<&LobbyAgentAddress::Port>);
        f(Member<&LobbyAgentAddress::UpdateUrl>);
        f(Member<&LobbyAgentAddress::NewsUrl>);
        f(Member<&LobbyAgentAddress::NewsPageUrl>);
        f(Member<&LobbyAgentAddress::EnvironmentStateUrl>);
        f(Member<&LobbyAgentAddress::UseSSL>);
        f(Member<&LobbyAgentAddress::DownloadHDAssets>);
    }
};

/// Holds for all profile levels up to its own.
struct AvatarLevelData {
    // An upper bound, not a start. With entries for 5 and 10, profile level 5 still belongs to the
    // first and level 6 to the second.
    int32_t Level = 0;
    Core::NLSStaticStringResource Title, TitleShort;
    Ref<Engine::Sprite> Icon;

    static void Fields(auto&& f) {
        f(Member<&AvatarLevelData::Level>);
        f(Member<&AvatarLevelData::Title>);
        f(Member<&AvatarLevelData::TitleShort>);
        f(Member<&AvatarLevelData::Icon>);
    }
};

struct AvatarData {
    // The order matters because each entry holds up to its own level: only in ascending order is
    // the first entry that reaches a profile level also the closest one. Nothing here sorts, so
    // the data has to come in order.
    std::vector<AvatarLevelData> Levels;  // ascending

    // The list is passed as a single member; its elements have a `Fields` of their own.
    static void Fields(auto&& f) { f(Member<&AvatarData::Levels>); }
};

struct PlayerFlagData {
    std::string CountryCode;
    // The type is written with its namespace because the member bears the same name.
    Ref<Engine::Sprite> Sprite;

    static void Fields(auto&& f) {
        f(Member<&PlayerFlagData::CountryCode>);
        f(Member<&PlayerFlagData::Sprite>);
    }
};

struct MusicAudioObjectTemplates {
    Ref<SceneObject> MapAudio;

    static void Fields(auto&& f) { f(Member<&MusicAudioObjectTemplates::MapAudio>); }
};

/// When and how fast the client's motors give in to the server.
struct NetworkSyncConfiguration {
    float PositionErrorCorrectionPerTick = 0.01f, OrientationErrorCorrectionPerTick = 0.01f;
    // The defaults rise step by step: 0.2, 0.25 and 0.5 metres for the position, 1, 5 and 10
    // degrees for the orientation. Whoever tunes one of them should look at its neighbours, so
    // that a minimum stays below its maximum.
    float EqualAngleThresholdDegrees = 1, EqualPositionThresholdMeter = 0.2f;
    float MinPositionErrorCorrectionThresholdMeter = 0.25f, MaxPositionErrorCorrectionThresholdMeter = 0.5f;
    float MinOrientationErrorCorrectionThresholdDeg = 5, MaxOrientationErrorCorrectionThresholdDeg = 10;
    float ReverseStrafeThresholdMeter = 5;

    static void Fields(auto&& f) {
        f(Member<&NetworkSyncConfiguration::PositionErrorCorrectionPerTick>);
        f(Member<&NetworkSyncConfiguration::OrientationErrorCorrectionPerTick>);
        f(Member<&NetworkSyncConfiguration::EqualAngleThresholdDegrees>);
        f(Member<&NetworkSyncConfiguration::EqualPositionThresholdMeter>);
        f(Member<&NetworkSyncConfiguration::MinPositionErrorCorrectionThresholdMeter>);
        f(Member<&NetworkSyncConfiguration::MaxPositionErrorCorrectionThresholdMeter>);
        f(Member<&NetworkSyncConfiguration::MinOrientationErrorCorrectionThresholdDeg>);
        f(Member<&NetworkSyncConfiguration::MaxOrientationErrorCorrectionThresholdDeg>);
        f(Member<&NetworkSyncConfiguration::ReverseStrafeThresholdMeter>);
    }
};

/// The sounds of the announcer and of messages.
struct SoundEffectSettings {
    // Several kills at once and kill streaks have separate sounds: the first run from `DoubleKill`
    // to `PentaKill`, the second from 3 to 7. A streak of 8 has no link of its own.
    Core::SoundEffectSpecificationLink StandardStatusMessage, StandardSystemMessage, ControlPointCapturedMessage,
        ControlPointAttackedMessage, ControlPointDefendedMessage, DoubleKill, TripleKill, QuadKill, PentaKill,
        KillStreak3, KillStreak4, KillStreak5, KillStreak6, KillStreak7, FirstStrike, AttackCritical, AttackRicochet,
        YouDestroyedEnemy, DestroyedYou, AllyDestroyedEnemy, DestroyedAlly, YouDestroyedTower, AllyDestroyedTower,
        EnemyDestroyedTower, EnemyTeamWiped, AlliedTeamWiped;

    // The visitor gets each link under its own member, so a sound added above needs a line here
    // too.
    static void Fields(auto&& f) {
        f(Member<&SoundEffectSettings::StandardStatusMessage>);
        f(Member<&SoundEffectSettings::StandardSystemMessage>);
        f(Member<&SoundEffectSettings::ControlPointCapturedMessage>);
        f(Member<&SoundEffectSettings::ControlPointAttackedMessage>);
        f(Member<&SoundEffectSettings::ControlPointDefendedMessage>);
        f(Member<&SoundEffectSettings::DoubleKill>);
        f(Member<&SoundEffectSettings::TripleKill>);
        f(Member<&SoundEffectSettings::QuadKill>);
        f(Member<&SoundEffectSettings::PentaKill>);
        f(Member<&SoundEffectSettings::KillStreak3>);
        f(Member<&SoundEffectSettings::KillStreak4>);
        f(Member<&SoundEffectSettings::KillStreak5>);
        f(Member<&SoundEffectSettings::KillStreak6>);
        f(Member<&SoundEffectSettings::KillStreak7>);
        f(Member<&SoundEffectSettings::FirstStrike>);
        f(Member<&SoundEffectSettings::AttackCritical>);
        f(Member<&SoundEffectSettings::AttackRicochet>);
        f(Member<&SoundEffectSettings::YouDestroyedEnemy>);
        f(Member<&SoundEffectSettings::DestroyedYou>);
        f(Member<&SoundEffectSettings::AllyDestroyedEnemy>);
        f(Member<&SoundEffectSettings::DestroyedAlly>);
        f(Member<&SoundEffectSettings::YouDestroyedTower>);
        f(Member<&SoundEffectSettings::AllyDestroyedTower>);
        f(Member<&SoundEffectSettings::EnemyDestroyedTower>);
        f(Member<&SoundEffectSettings::EnemyTeamWiped>);
        f(Member<&SoundEffectSettings::AlliedTeamWiped>);
    }
};

/// The client's tunable values: the resource "ClientConfigurationFixed". A time-out of -1 is none.
struct ClientConfiguration final : Engine::Asset {
    // Both lists start empty; the agents come from the data of the asset.
    std::vector<LobbyAgentAddress> OfficeLobbyAgents, PublicLobbyAgents;
    LobbyAgentAddress ReviewLobbyAgent;
    Ref<Engine::TextAsset> LobbyAgentSslCertificate;

    // Teams are seen from the player's side, so the same tank has another colour on the opponent's
    // screen. Each side has a second colour for map objects, which starts out equal but can be
    // tuned alone.
    Color MyTeamColor = NamedColors::Blue, MyTeamColorMapObjects = NamedColors::Blue;
    Color OtherTeamColor = NamedColors::Red, OtherTeamColorMapObjects = NamedColors::Red;
    Color NoTeamColor = NamedColors::White, NoTeamColorMapObjects = NamedColors::White;
    Color PlayerColor = NamedColors::Yellow, PlayerColorMapObjects = NamedColors::Yellow;
    Color AIColor = NamedColors::Cyan, AIColorMapObjects = NamedColors::Cyan;
    Color PreparationPhaseColor = NamedColors::Yellow, InMatchPhaseColor = NamedColors::White;
    // Equal defaults do not tie colours together. `BasicDamageColor`, `OtherTeamColor`, `Hostile`
    // and `AttributeValueNegative` all start as red, and changing one leaves the other three as
    // they are.
    Color BasicDamageColor = NamedColors::Red, AbilityDamageColor = NamedColors::Blue;
    Color HealColor = NamedColors::Green, EnergyColor = NamedColors::Cyan;
    Color Friendly = NamedColors::Green, Hostile = NamedColors::Red;  // of modifiers
    Color AttributeValue = NamedColors::Gray, AttributeValueCurrentLevel = NamedColors::Green;
    Color AttributeValueNegative = NamedColors::Red;
    Color DefaultTextColor = NamedColors::White, DefaultTextHighlightColor = NamedColors::Yellow;

    SoundEffectSettings SoundEffects;
    bool EnableMusic = true;
    MusicAudioObjectTemplates AudioObjectTemplates;
    // Separate from the music volume that the player chooses, which is part of the account's
    // settings.
    float MusicVolume = 1;

    float DoubleTapDelaySeconds = 0.5f, PlayButtonTimeoutSeconds = 3;
    float MinimapBlinkSpeed = 1;  // seconds from one blink to the next
    // 0.1 seconds between updates makes ten a second; a smaller value means more frequent work.
    float PathfindingUpdateIntervalSec = 0.1f;
    // The member has the name of its type, so the type is written with `Client::` in front.
    // Without it the name would change its meaning within the class, which C++ does not allow. The
    // same holds for `StatusMessageTypePriorities` and `AvatarData` below.
    Client::NetworkSyncConfiguration NetworkSyncConfiguration;
    Curve AccelerationMultiplierCurve, DecelerationMultiplierCurve;
    // Message types that are not listed here get priority 0.
    Client::StatusMessageTypePriorities StatusMessageTypePriorities;
    Ref<SceneObject> MapObjectObjectTemplate;
    bool Spectator = false;

    int32_t TargetFps = -1;
    Core::CommonStatics::QualitySettingsLevel FixQualityLevel = Core::CommonStatics::None;

    // The time-out is in milliseconds and starts as none; the number beside it is a plain count.
    int32_t GameServerTimeoutMilliSec = -1, GameServerConnectionRetryCount = 3;
    // With 5 retries the waits alone come to about five seconds, on top of the time the attempts
    // take.
    int32_t LobbyConnectionRetryCount = 5;                          // waits of one second
    int32_t LobbyAgentConnectTimeout = -1, LobbyAgentTimeout = -1;  // milliseconds
    int32_t LobbyAgentAliveIntervalSec = -1;
    // Mind the units: a limit of three seconds is 3 here but would be 3000 in `LobbyAgentTimeout`
    // above.
    int32_t AssetBundleServerTimeout = 3;  // seconds
    // These four are in seconds and, being floating point, can hold parts of a second, such as
    // 2.5.
    float AuthenticationTimeoutSec = 30, SessionInfoTimeoutSec = 30;
    float LaunchTutorialTimeoutSec = 30, ReconnectToMatchTimeoutSec = 30;
    float MaxWaitingTimeForMatchResult = 3;  // seconds

    int32_t MinSearchCharacterCount = 3;
    // 0.75 seconds, that is 750 milliseconds.
    float SearchRequestDelaySec = 0.75f;

    Client::AvatarData AvatarData;
    std::vector<Ref<Engine::Sprite>> TankLevelIcons;
    std::vector<PlayerFlagData> PlayerFlags;
    Ref<Engine::Sprite> FallbackFlag, PlaceholderTankIcon;
    std::string SupportEmail;

    // Follows the order of the declarations above, which makes it easy to compare the two when a
    // value is added or removed.
    static void Fields(auto&& f) {
        f(Member<&ClientConfiguration::OfficeLobbyAgents>);
        f(Member<&ClientConfiguration::PublicLobbyAgents>);
        f(Member<&ClientConfiguration::ReviewLobbyAgent>);
        f(Member<&ClientConfiguration::LobbyAgentSslCertificate>);
        f(Member<&ClientConfiguration::MyTeamColor>);
        f(Member<&ClientConfiguration::MyTeamColorMapObjects>);
        f(Member<&ClientConfiguration::OtherTeamColor>);
        f(Member<&ClientConfiguration::OtherTeamColorMapObjects>);
        f(Member<&ClientConfiguration::NoTeamColor>);
        f(Member<&ClientConfiguration::NoTeamColorMapObjects>);
        f(Member<&ClientConfiguration::PlayerColor>);
        f(Member<&ClientConfiguration::PlayerColorMapObjects>);
        f(Member<&ClientConfiguration::AIColor>);
        f(Member<&ClientConfiguration::AIColorMapObjects>);
        f(Member<&ClientConfiguration::PreparationPhaseColor>);
        f(Member<&ClientConfiguration::InMatchPhaseColor>);
        f(Member<&ClientConfiguration::BasicDamageColor>);
        f(Member<&ClientConfiguration::AbilityDamageColor>);
        f(Member<&ClientConfiguration::HealColor>);
        f(Member<&ClientConfiguration::EnergyColor>);
        f(Member<&ClientConfiguration::Friendly>);
        f(Member<&ClientConfiguration::Hostile>);
        f(Member<&ClientConfiguration::AttributeValue>);
        f(Member<&ClientConfiguration::AttributeValueCurrentLevel>);
        f(Member<&ClientConfiguration::AttributeValueNegative>);
        f(Member<&ClientConfiguration::DefaultTextColor>);
        f(Member<&ClientConfiguration::DefaultTextHighlightColor>);
        f(Member<&ClientConfiguration::SoundEffects>);
        f(Member<&ClientConfiguration::EnableMusic>);
        f(Member<&ClientConfiguration::AudioObjectTemplates>);
        f(Member<&ClientConfiguration::MusicVolume>);
        f(Member<&ClientConfiguration::DoubleTapDelaySeconds>);
        f(Member<&ClientConfiguration::PlayButtonTimeoutSeconds>);
        f(Member<&ClientConfiguration::MinimapBlinkSpeed>);
        f(Member<&ClientConfiguration::PathfindingUpdateIntervalSec>);
        // Passed as one member; its nine values are reached through its own `Fields`.
        f(Member<&ClientConfiguration::NetworkSyncConfiguration>);
        f(Member<&ClientConfiguration::AccelerationMultiplierCurve>);
        f(Member<&ClientConfiguration::DecelerationMultiplierCurve>);
        f(Member<&ClientConfiguration::StatusMessageTypePriorities>);
        f(Member<&ClientConfiguration::MapObjectObjectTemplate>);
        f(Member<&ClientConfiguration::Spectator>);
        f(Member<&ClientConfiguration::TargetFps>);
        f(Member<&ClientConfiguration::FixQualityLevel>);
        f(Member<&ClientConfiguration::GameServerTimeoutMilliSec>);
        f(Member<&ClientConfiguration::GameServerConnectionRetryCount>);
        f(Member<&ClientConfiguration::LobbyConnectionRetryCount>);
        f(Member<&ClientConfiguration::LobbyAgentConnectTimeout>);
        f(Member<&ClientConfiguration::LobbyAgentTimeout>);
        f(Member<&ClientConfiguration::LobbyAgentAliveIntervalSec>);
        f(Member<&ClientConfiguration::AssetBundleServerTimeout>);
        f(Member<&ClientConfiguration::AuthenticationTimeoutSec>);
        f(Member<&ClientConfiguration::SessionInfoTimeoutSec>);
        f(Member<&ClientConfiguration::LaunchTutorialTimeoutSec>);
        f(Member<&ClientConfiguration::ReconnectToMatchTimeoutSec>);
        f(Member<&ClientConfiguration::MaxWaitingTimeForMatchResult>);
        f(Member<&ClientConfiguration::MinSearchCharacterCount>);
        f(Member<&ClientConfiguration::SearchRequestDelaySec>);
        f(Member<&ClientConfiguration::AvatarData>);
        f(Member<&ClientConfiguration::TankLevelIcons>);
        f(Member<&ClientConfiguration::PlayerFlags>);
        f(Member<&ClientConfiguration::FallbackFlag>);
        f(Member<&ClientConfiguration::PlaceholderTankIcon>);
        f(Member<&ClientConfiguration::SupportEmail>);
    }
};

/// The one in use.
const ClientConfiguration& Configuration();

}  // namespace Vornholt::Game::Client

namespace Vornholt::UI {
using Game::Client::Configuration;
}
