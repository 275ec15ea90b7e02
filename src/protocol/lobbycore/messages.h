/*
 * Defines what a game server and the lobby core say to each other, with one namespace and one
 * serializer for each direction. A server registers, reports LauncherReady and receives a
 * BeginMatch with one entry for each place. It answers MatchReady once the match is set up,
 * reports players who did not come, and sends a MatchResult at the end. ResetMatch then either
 * frees it for the next match or shuts it down. Tokens and the order of the entries tie the
 * results back to the places in BeginMatch.
 */
#pragma once

#include "net/common/development_rights.h"
#include "net/common/match.h"
#include "net/common/rewards.h"
#include "net/common/tank.h"
#include "net/common/team.h"
#include "net/wire/fields.h"

// The link between a game server and the lobby core, which hands out matches and books their results. The lobby
// protocol carries the messages of a match as well, for matches that run inside of the client.
namespace Vornholt {

// Declared ahead of the message types because the base of each direction refers to its serializer.
// The extern is needed: a const object at namespace scope would otherwise be private to each
// source file.
extern const Net::Serializer VornholtGameServerToLobbyCoreProtocolSerializer;
extern const Net::Serializer VornholtLobbyCoreToGameServerProtocolSerializer;

}  // namespace Vornholt

namespace Vornholt::LobbyCoreGameServerProtocol::GameServerToLobbyCore {

struct BaseMessage : Net::Message {
    // A constexpr reference needs only the address of the serializer, so the declaration above is
    // enough and the definition can stay in the source file. Every message of this direction
    // inherits it.
    static constexpr const Net::Serializer& Protocol = VornholtGameServerToLobbyCoreProtocolSerializer;
};

// The texts are optional, so one that was not given can be told from an empty one. The port has no
// such state and is 0 until it is set.
struct RegisterGameServer : BaseMessage {
    std::optional<std::string> IPAddress;
    /// Where the clients of the players connect.
    int32_t Port = 0;
    std::optional<std::string> HostName;
    std::optional<std::string> InstanceID;
    std::optional<std::string> Region;
    std::optional<std::string> Version;
    std::optional<std::string> ContentVersion;

    static void Fields(auto&& f) {
        f(1, Member<&RegisterGameServer::IPAddress>);
        f(2, Member<&RegisterGameServer::Port>);
        f(3, Member<&RegisterGameServer::HostName>);
        f(4, Member<&RegisterGameServer::InstanceID>);
        f(5, Member<&RegisterGameServer::Region>);
        f(6, Member<&RegisterGameServer::Version>);
        f(7, Member<&RegisterGameServer::ContentVersion>);
    }
};

// The names have no explicit values, so their order is part of the protocol and new ones belong at
// the end.
ENUM(MsgType, int32_t, PUBLIC, PRIVATE);

/// The game server never sends it.
struct Chat : BaseMessage {
    std::optional<std::string> message;
    std::optional<std::string> targetUser;
    MsgType msgType{};
    int64_t id = 0;

    static void Fields(auto&& f) {
        f(1, Member<&Chat::message>);
        f(2, Member<&Chat::targetUser>);
        f(3, Member<&Chat::msgType>);
        f(4, Member<&Chat::id>);
    }
};

/// The game server waits for a match.
struct LauncherReady : BaseMessage {
    // There is nothing to describe, so the visitor is neither named nor called; the type of the
    // message says it all.
    static void Fields(auto&&) {}
};

/// The match is set up and waits for its players.
struct MatchReady : BaseMessage {
    static void Fields(auto&&) {}
};

// Both directions have an Alive and an AliveResponse, so either side can ask the other. The
// namesakes are separate types with separate numbers and must not be mixed up.
struct Alive : BaseMessage {
    static void Fields(auto&&) {}
};

struct AliveResponse : BaseMessage {
    static void Fields(auto&&) {}
};

/// A player who did not come.
struct PlayerTimeout : BaseMessage {
    std::optional<std::string> PlayerToken;
    // Not optional, unlike the account in PlayerResult: a value that was never set looks like
    // account 0.
    int64_t AccountId = 0;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&PlayerTimeout::PlayerToken>);
        f(2, Member<&PlayerTimeout::AccountId>);
    }
};

// One reward with what it brings in each of three kinds of points; a player's result holds a list
// of them.
struct MatchRewardEntry {
    std::optional<std::string> RewardTitle;
    // The member above hides the name RewardTitle inside of this struct, so the type needs its
    // namespace.
    Common::RewardTitle RewardTitleId{};
    int32_t XPPoints = 0;
    int32_t BPPoints = 0;
    int32_t ProfilePoints = 0;
    /// What the reward is about, such as kills; 0 for one-off rewards.
    int32_t GenericCounter = 0;

    static void Fields(auto&& f) {
        f(1, Member<&MatchRewardEntry::RewardTitle>);
        f(2, Member<&MatchRewardEntry::RewardTitleId>);
        f(3, Member<&MatchRewardEntry::XPPoints>);
        f(4, Member<&MatchRewardEntry::BPPoints>);
        f(5, Member<&MatchRewardEntry::ProfilePoints>);
        f(6, Member<&MatchRewardEntry::GenericCounter>);
    }
};

// The value type of the map in PlayerResult, which holds at most one such entry for an item type.
struct ItemConfigData {
    std::optional<std::string> ItemConfigurationId;
    std::optional<std::string> ComponentLevel1Id;
    std::optional<std::string> ComponentLevel2Id;
    std::optional<std::string> ComponentLevel3Id;
    int32_t Level = 0;

    static void Fields(auto&& f) {
        f(1, Member<&ItemConfigData::ItemConfigurationId>);
        f(2, Member<&ItemConfigData::ComponentLevel1Id>);
        f(3, Member<&ItemConfigData::ComponentLevel2Id>);
        f(4, Member<&ItemConfigData::ComponentLevel3Id>);
        f(5, Member<&ItemConfigData::Level>);
    }
};

// Most of the values are floats even where they count things. A float holds whole numbers exactly
// up to 16,777,216, and beyond that single steps get lost. The types belong to the wire format, so
// turning one into an integer takes the same change at the other end.
struct MissionResults {
    float TowersDestroyed = 0;
    float CreepsKilled = 0;
    float SentinelsKilled = 0;
    float MaraudersKilled = 0;
    float ReapersKilled = 0;
    float DamageDealt = 0;
    float HpRepaired = 0;
    uint32_t CreditsSpent = 0;
    uint32_t UpgradesExecuted = 0;
    uint32_t UpgradesCompleted = 0;

    static void Fields(auto&& f) {
        f(1, Member<&MissionResults::TowersDestroyed>);
        f(2, Member<&MissionResults::CreepsKilled>);
        f(3, Member<&MissionResults::SentinelsKilled>);
        f(4, Member<&MissionResults::MaraudersKilled>);
        f(5, Member<&MissionResults::ReapersKilled>);
        f(6, Member<&MissionResults::DamageDealt>);
        f(7, Member<&MissionResults::HpRepaired>);
        f(8, Member<&MissionResults::CreditsSpent>);
        f(9, Member<&MissionResults::UpgradesExecuted>);
        f(10, Member<&MissionResults::UpgradesCompleted>);
    }
};

/// How many per cent of the pings fell into each range.
struct GameClientConnectionStats {
    float PingLessThan50MSPerCent = 0;
    float PingLessThan100MSPerCent = 0;
    float PingLessThan200MSPerCent = 0;
    float PingGreaterThan200MSPerCent = 0;

    static void Fields(auto&& f) {
        f(1, Member<&GameClientConnectionStats::PingLessThan50MSPerCent>);
        f(2, Member<&GameClientConnectionStats::PingLessThan100MSPerCent>);
        f(3, Member<&GameClientConnectionStats::PingLessThan200MSPerCent>);
        f(4, Member<&GameClientConnectionStats::PingGreaterThan200MSPerCent>);
    }
};

// The outcome for one place of the match, sent as a part of MatchResult. A bot has no account to
// be known by, so its position in the list is what links it to its entry in BeginMatch.
struct PlayerResult {
    // Secret enough that ToString shows only whether it is set; other log output should not print
    // it either.
    std::optional<std::string> PlayerToken;
    /// None for a bot.
    std::optional<int64_t> AccountId;
    Common::Team PlayerTeam{};
    std::optional<std::string> TankId;
    int32_t Kills = 0;
    int32_t Deaths = 0;
    int32_t Assists = 0;
    float AccumulatedCredits = 0;
    Common::MatchPlayerState PlayerState{};
    bool WasAfk = false;
    int64_t GainedExperiencePoints = 0;
    int64_t BoostExperiencePoints = 0;
    int64_t GainedBattlePoints = 0;
    int64_t BoostBattlePoints = 0;
    int64_t GainedProfilePoints = 0;
    // As a map it holds each component id once and lists them in sorted order.
    std::map<std::string, int32_t> GainedComponentIds;
    std::optional<std::string> ConsumedSupplyId;
    std::optional<std::string> SupplyId;
    std::optional<std::string> Module1Id;
    std::optional<std::string> Module2Id;
    std::optional<std::string> Module3Id;
    // Separate from PlayerState and WasAfk, so a reader has to look at all three to know how the
    // player ended the match.
    bool WasConnectedAtMatchEnd = false;
    std::vector<MatchRewardEntry> RewardList;
    std::map<Common::ItemType, ItemConfigData> ItemConfigurationData;
    std::vector<std::string> GainedAchievementIds;
    int64_t GainedRatingPoints = 0;
    bool WasPremium = false;
    // The namespace is needed because the member has the same name as its type. The part is not
    // optional, so a player without any mission results still carries one full of zeros.
    GameServerToLobbyCore::MissionResults MissionResults;
    bool WasInGroup = false;
    // None when there are no figures, which keeps that case apart from measured shares of 0 per
    // cent.
    std::optional<GameServerToLobbyCore::GameClientConnectionStats> GameClientConnectionStats;

    // No override, since this struct is no message; MatchResult::ToString calls it for each of its
    // players.
    std::string ToString() const;

    static void Fields(auto&& f) {
        f(1, Member<&PlayerResult::PlayerToken>);
        f(2, Member<&PlayerResult::AccountId>);
        f(3, Member<&PlayerResult::PlayerTeam>);
        f(4, Member<&PlayerResult::TankId>);
        f(5, Member<&PlayerResult::Kills>);
        f(6, Member<&PlayerResult::Deaths>);
        f(7, Member<&PlayerResult::Assists>);
        f(8, Member<&PlayerResult::AccumulatedCredits>);
        f(9, Member<&PlayerResult::PlayerState>);
        f(10, Member<&PlayerResult::WasAfk>);
        f(11, Member<&PlayerResult::GainedExperiencePoints>);
        f(12, Member<&PlayerResult::BoostExperiencePoints>);
        f(13, Member<&PlayerResult::GainedBattlePoints>);
        f(14, Member<&PlayerResult::BoostBattlePoints>);
        f(15, Member<&PlayerResult::GainedProfilePoints>);
        f(16, Member<&PlayerResult::GainedComponentIds>);
        f(17, Member<&PlayerResult::ConsumedSupplyId>);
        // Numbers 18 and 19 are left out, so SupplyId is 20 right after ConsumedSupplyId with 17.
        // Later fields depend on that gap and must not move up.
        f(20, Member<&PlayerResult::SupplyId>);
        f(21, Member<&PlayerResult::Module1Id>);
        f(22, Member<&PlayerResult::Module2Id>);
        f(23, Member<&PlayerResult::Module3Id>);
        f(24, Member<&PlayerResult::WasConnectedAtMatchEnd>);
        f(25, Member<&PlayerResult::RewardList>);
        f(26, Member<&PlayerResult::ItemConfigurationData>);
        f(27, Member<&PlayerResult::GainedAchievementIds>);
        f(28, Member<&PlayerResult::GainedRatingPoints>);
        f(29, Member<&PlayerResult::WasPremium>);
        f(30, Member<&PlayerResult::MissionResults>);
        f(31, Member<&PlayerResult::WasInGroup>);
        f(32, Member<&PlayerResult::GameClientConnectionStats>);
    }
};

// Repeats the address of the server and the modes of the match, so it can be read without the
// registration or the BeginMatch that led to it.
struct MatchResult : BaseMessage {
    /// TeamInvalid when nobody won.
    Common::Team WinningTeam{};
    Common::MatchEndReason EndReason{};
    Engine::DateTime BeginUtc;
    Engine::DateTime EndUtc;
    /// In the order of the entries of `BeginMatch`, bots included.
    std::vector<PlayerResult> PlayerResults;
    std::optional<std::string> GameServerHostName;
    std::optional<std::string> GameServerIpAddress;
    int32_t GameServerPort = 0;
    Common::GameMode Mode{};
    int32_t WinningTeamDominationPoints = 0;
    Common::GamePlayMode PlayMode{};

    // Covers the winner, the reason, the times, the players and the server, but not the modes or
    // the domination points.
    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&MatchResult::WinningTeam>);
        f(2, Member<&MatchResult::EndReason>);
        f(3, Member<&MatchResult::BeginUtc>);
        f(4, Member<&MatchResult::EndUtc>);
        f(5, Member<&MatchResult::PlayerResults>);
        f(6, Member<&MatchResult::GameServerHostName>);
        f(7, Member<&MatchResult::GameServerIpAddress>);
        f(8, Member<&MatchResult::GameServerPort>);
        f(9, Member<&MatchResult::Mode>);
        f(10, Member<&MatchResult::WinningTeamDominationPoints>);
        f(11, Member<&MatchResult::PlayMode>);
    }
};

}  // namespace Vornholt::LobbyCoreGameServerProtocol::GameServerToLobbyCore

namespace Vornholt::LobbyCoreGameServerProtocol::LobbyCoreToGameServer {

// Apart from the base of the other direction, so that a message type leads to exactly one
// serializer and thereby to one table of numbers.
struct BaseMessage : Net::Message {
    static constexpr const Net::Serializer& Protocol = VornholtLobbyCoreToGameServerProtocolSerializer;
};

struct StatusMessage : BaseMessage {
    std::optional<std::string> message;

    static void Fields(auto&& f) { f(1, Member<&StatusMessage::message>); }
};

// Laid out differently from Chat: field 3 is the id here but the message type there, where the id
// is field 4. One cannot be read as the other.
struct ChatServer : BaseMessage {
    std::optional<std::string> message;
    std::optional<std::string> targetUser;
    int64_t id = 0;

    static void Fields(auto&& f) {
        f(1, Member<&ChatServer::message>);
        f(2, Member<&ChatServer::targetUser>);
        f(3, Member<&ChatServer::id>);
    }
};

/// Sets up a match.
struct BeginMatch : BaseMessage {
    /// One that the player owns.
    struct Drone {
        // Name and model are separate texts, and either can be absent.
        std::optional<std::string> DroneName;
        std::optional<std::string> DroneModelId;
        std::vector<std::string> ModuleIds;
        int32_t DroneSlot = 0;

        static void Fields(auto&& f) {
            f(1, Member<&Drone::DroneName>);
            f(2, Member<&Drone::DroneModelId>);
            f(3, Member<&Drone::ModuleIds>);
            f(4, Member<&Drone::DroneSlot>);
        }
    };

    /// The component that the player chose for an upgrade item.
    struct UpgradeConfig {
        std::optional<std::string> UpgradeId;
        std::optional<std::string> ComponentId;

        static void Fields(auto&& f) {
            f(1, Member<&UpgradeConfig::UpgradeId>);
            f(2, Member<&UpgradeConfig::ComponentId>);
        }
    };

    /// One place in the match.
    struct PlayerEntry {
        /// The client logs in with it.
        std::optional<std::string> OneTimeToken;
        /// None for a bot.
        std::optional<int64_t> AccountId;
        // Value-initialized like the other enums here, so an entry that never gets a team holds
        // the zero value and not a random one.
        Common::Team TeamId{};
        std::optional<std::string> TankId;
        int32_t TankLevel = 0;
        std::vector<int32_t> SkillLevels;
        int32_t ModuleSlotCount = 0;
        std::vector<Drone> AvailableDrones;
        std::optional<std::string> SupplyId;
        std::vector<UpgradeConfig> UpgradeConfigs;
        std::optional<std::string> TankDesignId;
        bool HasPremium = false;
        /// The bot AI drives the tank although a player logs in.
        bool SimulateAsBot = false;
        std::optional<std::string> Name;
        Common::BotMode BotLevel{};
        bool IsFirstMatch = false;
        int32_t ProfileLevel = 0;
        std::optional<std::string> CountryCode;
        bool IsInGroup = false;
        std::vector<std::string> RecommendedUpgrades;

        // Only the account counts. An entry with SimulateAsBot and an account is no bot by this
        // test, and neither is one with account 0, because the optional then holds a value.
        bool IsBot() const { return !AccountId; }

        // A new member needs a line here with the next free number, 21, or it will not reach the
        // game server.
        static void Fields(auto&& f) {
            f(1, Member<&PlayerEntry::OneTimeToken>);
            f(2, Member<&PlayerEntry::AccountId>);
            f(3, Member<&PlayerEntry::TeamId>);
            f(4, Member<&PlayerEntry::TankId>);
            f(5, Member<&PlayerEntry::TankLevel>);
            f(6, Member<&PlayerEntry::SkillLevels>);
            f(7, Member<&PlayerEntry::ModuleSlotCount>);
            f(8, Member<&PlayerEntry::AvailableDrones>);
            f(9, Member<&PlayerEntry::SupplyId>);
            f(10, Member<&PlayerEntry::UpgradeConfigs>);
            f(11, Member<&PlayerEntry::TankDesignId>);
            f(12, Member<&PlayerEntry::HasPremium>);
            f(13, Member<&PlayerEntry::SimulateAsBot>);
            f(14, Member<&PlayerEntry::Name>);
            f(15, Member<&PlayerEntry::BotLevel>);
            f(16, Member<&PlayerEntry::IsFirstMatch>);
            f(17, Member<&PlayerEntry::ProfileLevel>);
            f(18, Member<&PlayerEntry::CountryCode>);
            f(19, Member<&PlayerEntry::IsInGroup>);
            f(20, Member<&PlayerEntry::RecommendedUpgrades>);
        }
    };
    Net::Guid MatchId;
    // The type is written with its namespace because the member takes over the name GameMode
    // within the struct; DevelopmentRights below is the same case.
    Common::GameMode GameMode{};
    /// One for each place, humans and bots.
    std::vector<PlayerEntry> Players;
    /// Where the game mode fills the teams with bots, it does so up to this number.
    int32_t TeamSize = 0;
    Common::DevelopmentRights DevelopmentRights{};
    // Off unless the lobby core asks for it.
    bool UseUdp = false;
    /// For each component level, the tank level that it needs.
    std::vector<int32_t> ComponentTankLevelRequirements;
    Common::GamePlayMode PlayMode{};

    /// The first entry with this token. An absent or empty token belongs to nobody.
    const PlayerEntry* FindPlayer(const std::optional<std::string>& token) const;

    static void Fields(auto&& f) {
        f(1, Member<&BeginMatch::MatchId>);
        f(2, Member<&BeginMatch::GameMode>);
        f(3, Member<&BeginMatch::Players>);
        f(4, Member<&BeginMatch::TeamSize>);
        f(5, Member<&BeginMatch::DevelopmentRights>);
        f(6, Member<&BeginMatch::UseUdp>);
        f(7, Member<&BeginMatch::ComponentTankLevelRequirements>);
        f(8, Member<&BeginMatch::PlayMode>);
    }
};

/// The answer to a `MatchResult`.
struct ResetMatch : BaseMessage {
    /// Instead of taking the next match.
    bool ShutdownGameServer = false;

    // An unset flag means that the server stays and takes the next match.
    static void Fields(auto&& f) { f(1, Member<&ResetMatch::ShutdownGameServer>); }
};

// Names the player by the same token as PlayerEntry, so BeginMatch::FindPlayer can turn it into
// the entry. Bots without a token cannot be addressed this way.
struct KickPlayer : BaseMessage {
    std::optional<std::string> OneTimeToken;

    // Masks the token, so the text shows that somebody is to be kicked but not who.
    std::string ToString() const override;

    static void Fields(auto&& f) { f(1, Member<&KickPlayer::OneTimeToken>); }
};

// The namesake in the other direction has number 104, this one 105.
struct Alive : BaseMessage {
    static void Fields(auto&&) {}
};

struct AliveResponse : BaseMessage {
    static void Fields(auto&&) {}
};

}  // namespace Vornholt::LobbyCoreGameServerProtocol::LobbyCoreToGameServer
