#include "net/wire/known_bytes.h"
#include "net/wire/round_trip.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/appearance.h"
#include "protocol/match/server_to_client/death_recap.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "protocol/match/server_to_client/motors.h"
#include "protocol/match/server_to_client/movement.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/research.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "protocol/match/server_to_client/tutorial.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
namespace {

using namespace Common;
using Engine::Quaternion;
using Net::Make;
using Net::With;

const Net::Serializer& serializer = VornholtGameServerToGameClientProtocolSerializer;

TEST(ServerToClient, RoundTrips) {
    Net::ExpectRoundTrips<
        Ping, UnitMovementState, TimeSyncResponse, UnitModifiers, UnitModifierUpdate, UnitAttributes, UnitSkillState,
        ConsumableSkillState, CreateUnit, CombatInfo, ProjectileSetTarget, TankAttributes, SyncGameTime, MapObjectState,
        UnitTargetingMotorSynchronization, TankTurretMotorSynchronization, TankMovementMotorSynchronization,
        MapObjectPosition, CreateVoiceChatController, VoiceChat, LoginResult, DestroyUnit, CapturableObjectTeamChanged,
        UnitTargetingMotorTarget, UnitMovementMotorTarget, StartPhase, AddUnitEffect, ContactBroken, PlayUnitAnimation,
        LinkedEffectSetupLink, ChangeUnitModel, DominationState, ControlPointState, ChangeUnitMaterial,
        ObserverSpotState, DestructibleObjectState, DominationPointsWarning, PlayerKilled, PlayerLoadingState, Error,
        DeathRecap, UnitForcedMovement, GlobalTankAttributes, UnitStopMovement, UnitForcedRotation, UnitMoveToPosition,
        UnitMoveInDirection, TankConfiguration, SetSkillSlotSkill, TankItems, UnitRestoreLastPathfinding,
        UnitAutoAttack, CaptureableObjectState, ResearchState, PowerUpSpotState, ControlPointAttacked,
        ControlPointDefended, PowerUpPickedUp, ShowSystemMessage, KillStreakMessage, FirstStrikeMessage,
        ApplyMovementForce, ChangeMapObjectPositionRotation, MostWantedMessage, EmotePing, ResearchSpotState,
        PlaySoundEffect, StartTankChanneling, SpectatorLoginResult, ResearchExecuted, ReconnectFinished,
        AutobuyShopItemsReport, TutorialEvent, InteractionRequest, Preload, ControlPointCompleted, ControlTowerState,
        TowerDestroyed, BossDestroyed, TeamWipe>(serializer);
}

TEST(ServerToClient, WritesMovementAsClientsKnowIt) {
    Net::ExpectWritten(serializer, {
                                       {Make<UnitMovementMotorTarget>(), "CA 07 03 A2 06 00"},
                                       // What is optional is written at 0, too.
                                       {With<UnitTargetingMotorTarget>([](auto& m) {
                                            m.TargetDirection.emplace();
                                            m.TargetUnit = 0;
                                            m.TargetUnitPoint = SkeletonPointType::None;
                                            m.Range = 0;
                                            m.FinishedTick = 0;
                                        }),
                                        "CA 07 0D 2A 00 38 00 40 00 4D 00 00 00 00 70 00"},
                                       {With<TankMovementMotorSynchronization>([](auto& m) {
                                            m.Rotation = {0, 0, 0, 0};
                                        }),
                                        "72 07 FA 06 04 0A 00 12 00"},
                                       // These two have the instance id in field 4.
                                       {With<UnitForcedMovement>([](auto& m) {
                                            m.InstanceId = 3;
                                            m.Rotation = {0, 0, 0, 0};
                                        }),
                                        "AA 09 08 12 00 1A 00 20 03 3A 00"},
                                       {With<ChangeMapObjectPositionRotation>([](auto& m) {
                                            m.InstanceId = 5;
                                            m.Position.emplace();
                                        }),
                                        "F2 0A 04 12 00 20 05"},
                                       {Make<MapObjectPosition>(0, Engine::Vector3::Zero, Quaternion{0, 0, 0, 0}, 700),
                                        "7A 07 12 00 1A 00 20 BC 05"},
                                       // No force at all.
                                       {With<ApplyMovementForce>([](auto& m) {
                                            m.InstanceId = 42;
                                            m.CompletionTick = 0;
                                            m.Interruptable = true;
                                        }),
                                        "EA 0A 06 08 2A 18 00 70 01"},
                                   });
}

TEST(ServerToClient, WritesObjectsAsClientsKnowThem) {
    Net::ExpectWritten(
        serializer,
        {
            // No owner, no name, no team.
            {With<CreateUnit>([](auto& m) {
                 m.InstanceId = 7;
                 m.UnitId = "u";
                 m.Team = -1;
                 m.PlayerName = m.Name = "";
             }),
             "42 1D 08 07 12 01 75 2A 00 32 05 25 00 00 80 3F 38 FF FF FF FF FF FF FF FF FF 01 42 00 4A 00"},
            {With<UnitAttributes>([](auto& m) { m.InstanceId = 7; }), "32 02 08 07"},
            {With<UnitModifiers>([](auto& m) {
                 m.InstanceId = 7;
                 m.Modifiers = {{.ModifierId = "m", .Source = 0}};
             }),
             "22 09 08 07 12 05 1A 01 6D 20 00"},
            {Make<ConsumableSkillState>(7, "s", 1, 0, 2, 1), "3A 0F A2 06 03 A0 06 02 08 07 12 01 73 18 01 28 01"},
            // An emptied supply slot.
            {Make<SetSkillSlotSkill>(7, SetSkillSlotSkill::Type::Supply, 0, "", -1),
             "FA 09 11 08 07 10 02 22 00 28 FF FF FF FF FF FF FF FF FF 01"},
            {Make<UnitAutoAttack>(7, -1, false), "92 0A 0D 08 07 10 FF FF FF FF FF FF FF FF FF 01"},
            {With<AddUnitEffect>([](auto& m) { m.InstanceId = 7; }), "EA 07 0B 08 07 22 00 2A 05 25 00 00 80 3F"},
            {With<LinkedEffectSetupLink>([](auto& m) {
                 m.InstanceId = 7;
                 m.SourcePosition = {1, 0, 0};
                 m.TargetPosition = {0, 0, -2};
             }),
             "8A 08 14 08 07 22 00 2A 05 0D 00 00 80 3F 42 00 4A 05 1D 00 00 00 C0"},
            {Make<CombatInfo>(3, 0, CombatMessageType::Ricochet, false), "4A 04 08 03 20 06"},
            {With<ProjectileSetTarget>([](auto& m) {
                 m.InstanceId = 7;
                 m.TargetUnit = 0;
                 m.TargetSkeletonPoint = SkeletonPointType::None;
             }),
             "52 06 08 07 28 00 30 00"},
            {With<ChangeUnitMaterial>([](auto& m) {
                 m.InstanceId = 7;
                 m.Color.emplace();
                 m.CustomColorH = 0;
             }),
             "B2 08 1D 08 07 1A 14 0D 00 00 80 3F 15 00 00 80 3F 1D 00 00 80 3F 25 00 00 80 3F 3D 00 00 00 00"},
            {Make<TankConfiguration>(), "EA 09 08 2A 00 42 00 52 00 5A 00"},
            {With<TankConfiguration>([](auto& m) {
                 m.SkillLevels = {0, 0};
                 m.UpgradeConfigs = {{.ItemId = "i", .ComponentId = "c"}};
             }),
             "EA 09 14 18 00 18 00 2A 00 42 00 4A 06 0A 01 69 1A 01 63 52 00 5A 00"},
            // A type without slots, and one with an empty slot.
            {With<TankItems>([](auto& m) {
                 m.InstanceId = 7;
                 m.Inventory = {{ItemType::None, {}}, {ItemType::Turret, {{.Level = -1}}}};
             }),
             "82 0A 17 08 07 12 02 08 00 12 0F 08 01 12 0B 10 FF FF FF FF FF FF FF FF FF 01"},
        });
}

TEST(ServerToClient, WritesTheMatchAsClientsKnowIt) {
    Net::ExpectWritten(serializer,
                       {
                           {With<LoginResult>([](auto& m) {
                                m.AvailableDrones = {{.DroneName = "d", .ModuleIds = {"a", ""}}};
                            }),
                            "9A 07 0A 2A 08 0A 01 64 1A 01 61 1A 00"},
                           {With<StartPhase>([](auto& m) {
                                m.Phase = ServerMapState::InMatch;
                                m.WinningTeam = Team::TeamInvalid;
                            }),
                            "E2 07 0D 08 03 20 FF FF FF FF FF FF FF FF FF 01"},
                           {Make<ReconnectFinished>(), "B2 0B 00"},
                           {Make<TimeSyncResponse>(5, 1), "1A 07 0D 00 00 80 3F 10 05"},
                           {With<Ping>([](auto& m) { m.time = 1; }), "0A 09 09 00 00 00 00 00 00 F0 3F"},
                           {With<MostWantedMessage>([](auto& m) {
                                m.Players = {3, 7};
                            }),
                            "FA 0A 04 08 03 08 07"},
                           {Make<EmotePing>(), "82 0B 02 0A 00"},
                           {With<DeathRecap>([](auto& m) {
                                auto damage = std::make_shared<DeathRecap::DeathRecapDamageEntry>();
                                damage->Timestamp = 2;
                                damage->SourceName = "A";
                                damage->SourceTeam = Team::Team02;
                                damage->SourceSkill = "X";
                                damage->Amount = 120.5f;
                                damage->DamageType = DamageType::Ability;
                                damage->IsCritical = true;
                                auto modifier = std::make_shared<DeathRecap::DeathRecapAddModifier>();
                                modifier->ModifierName = "m";
                                m.CombatHistory = {damage, modifier};
                            }),
                            "A2 09 23 0A 19 A2 06 09 55 00 00 F1 42 58 01 60 01 0D 00 00 00 40 12 01 41 18 03 22 01 58 "
                            "0A 06 C2 06 03 52 01 6D"},
                           // A new array of bytes is absent, not empty.
                           {With<VoiceChat>([](auto& m) {
                                m.index = -1;
                                m.rawData.emplace();
                            }),
                            "92 07 0D 10 FF FF FF FF FF FF FF FF FF 01 22 00"},
                           {Make<VoiceChat>(), "92 07 00"},
                           {With<ControlPointState>([](auto& m) {
                                m.InstanceId = 7;
                                m.AnimateHatch = -1;
                                m.SentryInstanceId = 9;
                                m.Activated = false;
                            }),
                            "AA 08 11 08 07 20 FF FF FF FF FF FF FF FF FF 01 28 09 30 00"},
                           {With<PowerUpSpotState>([](auto& m) {
                                m.InstanceId = 7;
                                m.PowerUpNr = 0;
                            }),
                            "AA 0A 04 08 07 10 00"},
                           {With<DominationState>([](auto& m) {
                                m.dominationPoints = {0, 0, 500, 0};
                            }),
                            "A2 08 14 0D 00 00 00 00 0D 00 00 00 00 0D 00 00 FA 43 0D 00 00 00 00"},
                           {With<ResearchExecuted>([](auto& m) {
                                m.Type = ResearchType::UpgradeSentryCount;
                                m.PlayerId = -1;
                                m.ControlPointName = "";
                                m.Level = 0;
                            }),
                            "AA 0B 11 08 04 10 FF FF FF FF FF FF FF FF FF 01 1A 00 20 00"},
                       });
}

TEST(ServerToClient, ReadsWhatItWouldNotWrite) {
    const Net::ForeignRoot roots[] = {
        // An unknown message alone, before and behind a known one.
        {"A2 07 00", ""},
        {"A2 07 00 62 00", "62 00"},
        {"62 00 A2 07 00", "62 00"},
        // Fields that no motor command has.
        {"CA 07 07 18 01 68 01 90 01 05", "CA 07 03 90 01 05"},
        // The subtype behind the fields of its base.
        {"3A 0B 08 07 12 01 73 A2 06 03 A0 06 02", "3A 0B A2 06 03 A0 06 02 08 07 12 01 73"},
        // Packed numbers.
        {"EA 09 06 1A 02 00 03 18 01", "EA 09 0E 18 00 18 03 18 01 2A 00 42 00 52 00 5A 00"},
        {"A2 08 0A 0A 08 00 00 00 00 00 00 FA 43", "A2 08 0A 0D 00 00 00 00 0D 00 00 FA 43"},
        // A list in two runs.
        {"C2 07 06 30 03 08 07 30 04", "C2 07 06 08 07 30 03 30 04"},
        // Slots on both sides of their type, which is no member.
        {"82 0A 0C 12 0A 12 02 18 01 08 09 12 02 18 02", "82 0A 0C 12 0A 08 09 12 02 18 01 12 02 18 02"},
        // Numbers that hold enums are not tested.
        {"EA 09 04 4A 02 10 09", "EA 09 0C 2A 00 42 00 4A 02 10 09 52 00 5A 00"},
    };
    Net::ExpectRead(serializer, roots);
}

TEST(ServerToClient, RefusesWhatMakesNoSense) {
    const std::string roots[] = {
        // Numbers that are no members.
        "CA 07 02 10 05",
        "72 05 FA 06 02 20 04",
        "EA 0A 02 30 17",
        "2A 02 28 03",
        "4A 02 20 09",
        "E2 07 02 20 04",
        "CA 0A 02 08 13",
        "AA 0B 02 08 09",
        // Entries of a death recap that do not begin with their kind.
        "A2 09 0A 0A 08 0D 00 00 80 3F A2 06 00",
        "A2 09 07 0A 05 28 01 A2 06 00",
        "A2 09 02 0A 00",
        // An item type twice.
        "82 0A 08 12 02 08 01 12 02 08 01",
    };
    Net::ExpectRefused(serializer, roots);
}

TEST(ServerToClient, EncodesAMessageOnce) {
    const SyncGameTime message;
    EXPECT_EQ(serializer.Encode(message), serializer.Encode(message));
    EXPECT_NE(serializer.Encode(SyncGameTime(message)), serializer.Encode(message)) << "a copy is made to be changed";
}

TEST(ServerToClient, SaysInLogsWhatHappened) {
    const std::pair<std::shared_ptr<Net::Message>, const char*> cases[] = {
        {With<UnitMovementState>([](auto& m) {
             m.ServerTick = 7;
             m.InstanceId = 3;
             m.Position = {1, 2.26f, -3};
         }),
         "UnitMovementState={ serverTick:7, InstanceId:3, position:(1.0, 2.3, -3.0), rotation:(0.0, 0.0, 0.0, 1.0), "
         "velocity(0.0, 0.0, 0.0) }"},
        {Make<UnitStopMovement>(), "UnitStopMovement={ serverTick:0, InstanceId:0 }"},
        {Make<ApplyMovementForce>(), "ApplyMovementForce={ CompletionTick:, InstanceId:0 }"},
        {Make<MapObjectState>(), "MapObjectState = { InstanceId: 0, Visible: False }"},
        {Make<ContactBroken>(), "ContactBroken { InstanceId: 0 }"},
        {Make<StartPhase>(),
         "StartPhase = { Phase: InitPhase, PhaseTimeSec: 0, PhaseDurationSec: 0, WinningTeam : TeamNeutral }"},
        {With<DeathRecap>([](auto& m) {
             for (const char* name : {"A", "B"}) {
                 m.CombatHistory.push_back(std::make_shared<DeathRecap::DeathRecapRepairEntry>());
                 m.CombatHistory.back()->SourceName = name;
                 m.CombatHistory.back()->SourceSkill = "X";
             }
         }),
         "DeathRecap { CombatHistory: DeathRecapEntry A X, DeathRecapEntry B X }"},
        {With<TankConfiguration>([](auto& m) {
             m.SkillLevels = {1, 0, 2};
             m.Modules = {"a", "b"};
         }),
         "TankConfiguration = InstanceId: 0, Level: 0, SkillLevels: 1,0,2, Supply: , DroneName: , DroneModel: , "
         "Modules: a,b, Skin: "},
        {With<ControlPointState>([](auto& m) { m.Activated = false; }),
         "ControlPointState = { InstanceId: 0, NumActivatedHatches: , FilledHatches: , AnimateHatch: , "
         "SentryInstanceId: , Activated: False }"},
        {Make<DominationState>(), "DominationState = {}"},
        {With<DominationState>([](auto& m) {
             m.dominationPoints = {0, 1.5f};
         }),
         "DominationState = { 0, 1.5 }"},
        {Make<ResearchState>(),
         "ResearchState = { ResearchPoints: 0, SentryCount: 0, SentryLevel: 0, ControlPointLevel: 0, "
         "ObserverSpotLevel: 0, ResearchStationLevel: 0 ResearchProgressPercentage: 0}"},
    };
    for (const auto& [message, text] : cases) EXPECT_EQ(message->ToString(), text);
}

}  // namespace
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
