/*
 * Messages about the connection itself and the client's surroundings, split into two namespaces by
 * direction: what the game client tells the lobby agent, and what the agent sends. Types with
 * content list their members in a static Fields, which hands a visitor a number and a member
 * pointer per entry, so code that walks a message needs no knowledge of its type. Types without
 * content derive from EmptyMessage. Some messages pair up across the namespaces, as LobbyPing does
 * with LobbyPingResponse. TestConnection runs the other way: the agent asks and the client
 * answers.
 */
#pragma once

#include "net/common/account.h"
#include "protocol/lobby/base_message.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct ClientInfo : BaseMessage {
    int32_t VersionMajor = 0;
    int32_t VersionMinor = 0;
    /// Third part of the version, not the build.
    int32_t VersionRevision = 0;
    int32_t VersionBuild = 0;
    /// Source revision of the build.
    Text RevisionShort;
    Text Platform;
    Text DeviceModel;
    Text OS;
    /// Several lines: device, graphics and processor.
    Text SystemInfo;

    ClientInfo() = default;
    ClientInfo(int32_t versionMajor, int32_t versionMinor, int32_t versionRevision, int32_t versionBuild,
               Text revisionShort, Text platform, Text deviceModel, Text os, Text sysInfo)
        : VersionMajor(versionMajor),
          VersionMinor(versionMinor),
          VersionRevision(versionRevision),
          VersionBuild(versionBuild),
          RevisionShort(std::move(revisionShort)),
          Platform(std::move(platform)),
          DeviceModel(std::move(deviceModel)),
          OS(std::move(os)),
          SystemInfo(std::move(sysInfo)) {}

    // The number identifies the member to the visitor, and no object is needed because member
    // pointers belong to the type. A new member needs its own line here with an unused number, or
    // the visitor does not get to see it.
    static void Fields(auto&& f) {
        f(1, Member<&ClientInfo::VersionMajor>);
        f(2, Member<&ClientInfo::VersionMinor>);
        f(3, Member<&ClientInfo::VersionRevision>);
        f(4, Member<&ClientInfo::VersionBuild>);
        f(5, Member<&ClientInfo::RevisionShort>);
        f(6, Member<&ClientInfo::Platform>);
        f(7, Member<&ClientInfo::DeviceModel>);
        f(8, Member<&ClientInfo::OS>);
        f(9, Member<&ClientInfo::SystemInfo>);
    }
};

// One named integer with two tutorial values beside it. TutorialStarted and TestGroup hold codes,
// so their default 0 is neither of the documented choices.
struct GameMetrics : BaseMessage {
    Text MetricName;
    int32_t MetricValue = 0;
    /// After the tutorial match: 1 when a player team has won, else 2.
    int32_t TutorialStarted = 0;
    /// The player's choice of controls in the tutorial: 1 thumb stick, 2 another.
    int32_t TestGroup = 0;

    GameMetrics() = default;
    GameMetrics(Text metricName, int32_t metricValue, int32_t tutorialStarted, int32_t testGroup)
        : MetricName(std::move(metricName)),
          MetricValue(metricValue),
          TutorialStarted(tutorialStarted),
          TestGroup(testGroup) {}
    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&GameMetrics::MetricName>);
        f(2, Member<&GameMetrics::MetricValue>);
        f(3, Member<&GameMetrics::TutorialStarted>);
        f(4, Member<&GameMetrics::TestGroup>);
    }
};

/// Record of the ad-attribution service.
struct AdTrackingInfo : BaseMessage {
    Text TrackerName;
    Text TrackerToken;
    Text Network;
    Text Campaign;
    Text AdGroup;
    Text Creative;
    Text ClickLabel;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&AdTrackingInfo::TrackerName>);
        f(2, Member<&AdTrackingInfo::TrackerToken>);
        f(3, Member<&AdTrackingInfo::Network>);
        f(4, Member<&AdTrackingInfo::Campaign>);
        f(5, Member<&AdTrackingInfo::AdGroup>);
        f(6, Member<&AdTrackingInfo::Creative>);
        f(7, Member<&AdTrackingInfo::ClickLabel>);
    }
};

// Regions are the keys of the map and pings the values, whatever the member name suggests:
// "eu-central-1" to 28, "us-east-1" to 110. A std::map iterates by key and not by ping, so its
// first entry need not be the fastest; BestRegion carries the choice separately.
struct CloudPingResults : BaseMessage {
    Text BestRegion;
    /// Round trip in milliseconds by region.
    std::map<std::string, int32_t> regionsByPing;

    CloudPingResults() = default;
    CloudPingResults(Text bestRegion, std::map<std::string, int32_t> pingedRegions)
        : BestRegion(std::move(bestRegion)), regionsByPing(std::move(pingedRegions)) {}

    static void Fields(auto&& f) {
        f(1, Member<&CloudPingResults::BestRegion>);
        f(2, Member<&CloudPingResults::regionsByPing>);
    }
};

struct HackRemoveMeAsapRegisterWithDataManager : BaseMessage {
    // 64 bits wide, as in RankInfo; an int32_t would cut off ids above 2,147,483,647.
    int64_t AccountId = 0;
    Text ClientIp;
    Common::ClientType ClientType{};
    Text Region;
    Text OperatingSystem;

    static void Fields(auto&& f) {
        f(1, Member<&HackRemoveMeAsapRegisterWithDataManager::AccountId>);
        f(2, Member<&HackRemoveMeAsapRegisterWithDataManager::ClientIp>);
        f(3, Member<&HackRemoveMeAsapRegisterWithDataManager::ClientType>);
        f(4, Member<&HackRemoveMeAsapRegisterWithDataManager::Region>);
        f(5, Member<&HackRemoveMeAsapRegisterWithDataManager::OperatingSystem>);
    }
};

struct LogMessage : BaseMessage {
    Text Message;

    LogMessage() = default;
    // explicit keeps a plain Text from turning into a message unasked where a LogMessage is
    // expected.
    explicit LogMessage(Text message) : Message(std::move(message)) {}

    static void Fields(auto&& f) { f(1, Member<&LogMessage::Message>); }
};

struct LobbyPing : BaseMessage {
    /// Seconds of the client's own clock. The answer returns them unchanged.
    float ClientTimeSec = 0;

    static void Fields(auto&& f) { f(1, Member<&LobbyPing::ClientTimeSec>); }
};

struct TestConnectionResponse : BaseMessage {
    CLASS_ENUM(Result, int32_t, Ok, ClientNotConnected);

    Result ResponseResult{};

    static void Fields(auto&& f) { f(1, Member<&TestConnectionResponse::ResponseResult>); }
};

/// Registration for push notifications on Android.
struct GCMPushDeviceId : BaseMessage {
    Text DeviceId;

    static void Fields(auto&& f) { f(1, Member<&GCMPushDeviceId::DeviceId>); }
};

/// Registration for push notifications on iPhones.
struct APNSPushDeviceId : BaseMessage {
    // Same content as GCMPushDeviceId, yet a type of its own: the type alone says which push
    // service the id belongs to.
    Text DeviceId;

    static void Fields(auto&& f) { f(1, Member<&APNSPushDeviceId::DeviceId>); }
};

struct DisplayLanguage : BaseMessage {
    Text LanguageCode;

    static void Fields(auto&& f) { f(1, Member<&DisplayLanguage::LanguageCode>); }
};

/// The player's answer to the question for a store rating.
struct AndroidStoreRatingResponse : BaseMessage {
    Common::AndroidStoreRatingResponseType ResponseType{};

    static void Fields(auto&& f) { f(1, Member<&AndroidStoreRatingResponse::ResponseType>); }
};

/// Keeps the connection open.
struct Alive : EmptyMessage {};

struct RequestRegionData : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

/// Any message of the agent, wrapped with a session id.
struct SessionMessage : BaseMessage {
    Net::Guid session;
    // Held through the base class, so the wrapper fits any message type. It is null until set, and
    // a copy of the wrapper shares the inner message instead of duplicating it.
    std::shared_ptr<BaseMessage> Message;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&SessionMessage::session>);
        f(2, Member<&SessionMessage::Message>);
    }
};

/// Part of MatchFinished.
struct StoreRatingRequestData {
    bool ShowStoreRatingPopup = false;
    int32_t StoreRatingPopupCount = 0;

    static void Fields(auto&& f) {
        f(1, Member<&StoreRatingRequestData::ShowStoreRatingPopup>);
        f(2, Member<&StoreRatingRequestData::StoreRatingPopupCount>);
    }
};

struct StatusMessage : BaseMessage {
    Text message;

    static void Fields(auto&& f) { f(1, Member<&StatusMessage::message>); }
};

// Alive is empty, so nothing of the client's can come back here: the timestamp is supplied by the
// agent, unlike the echoed time in LobbyPingResponse.
struct AliveResponse : BaseMessage {
    int64_t responseTimestamp = 0;

    static void Fields(auto&& f) { f(1, Member<&AliveResponse::responseTimestamp>); }
};

struct LobbyPingResponse : BaseMessage {
    // The client subtracts this from its present clock to get the round trip: sent at 12.50 and
    // back at 12.58 makes 0.08 seconds. Because the time travels along, no list of open pings is
    // needed.
    float ClientTimeSec = 0;

    static void Fields(auto&& f) { f(1, Member<&LobbyPingResponse::ClientTimeSec>); }
};

struct ForceMaintenance : BaseMessage {
    /// False: it has ended.
    bool MaintenanceActive = false;

    static void Fields(auto&& f) { f(1, Member<&ForceMaintenance::MaintenanceActive>); }
};

/// Back to the launcher.
struct ForceLogout : EmptyMessage {};

struct TestConnection : EmptyMessage {};

struct RegionData : BaseMessage {
    /// Cloud region id, such as "eu-central-1". An agent that names none sends an empty message.
    Text Region;

    static void Fields(auto&& f) { f(1, Member<&RegionData::Region>); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
