/*
 * Builds one filled message for each type that is compared with the official library. Test and
 * benchmark encode these objects, and the test reads single values back by index, so the loop
 * counts, the order of entries and the numbers below are part of its expectations. The values are
 * fixed, so that repeated calls give equal messages.
 */
#include "net/wire_interop/samples.h"

#include "protocol/lobby/chat.h"

namespace Vornholt::Samples {

using namespace Common;

// T is deduced from the return type, which picks the specialization; callers have to name it, as
// in Sample<TimeSyncRequest>().
template <>
TimeSyncRequest Sample() {
    TimeSyncRequest message;
    message.requestTime = 1234.5f;
    return message;
}

template <>
ActivateUnitAutoAttack Sample() {
    ActivateUnitAutoAttack message;
    message.InstanceId = 1017;
    message.TargetInstanceId = 1203;
    message.EnableAutoAttacks = true;
    return message;
}

template <>
UnitMovementMotorCommand Sample() {
    UnitMovementMotorCommand message;
    message.InstanceId = 1017;
    message.System = TargetingSystem::Movement;
    message.TargetingType = TargetingType::Point;
    message.TargetPoint = {12.5f, 0.25f, -73};
    message.Range = 0.5f;
    message.IsNewCommand = true;
    message.FinalTargetPoint = {40.5f, 0.25f, -99};
    message.StartTick = 48211;
    message.ExactStop = true;
    return message;
}

template <>
ActivateUnitSkill Sample() {
    ActivateUnitSkill message;
    message.InstanceId = 1017;
    message.SkillId = "PredatorSkillRocketBarrage";
    message.TargetPosition = {12.5f, 0.25f, -73};
    message.TargetInstanceId = 1203;
    return message;
}

template <>
SetPathfindingDestination Sample() {
    SetPathfindingDestination message;
    message.InstanceId = 1017;
    // The path runs from {1.5, 0.25, -2} to {30, 0.25, -40}; a float holds these steps exactly.
    for (int i = 1; i <= 20; ++i) message.Path.push_back({i * 1.5f, 0.25f, i * -2.f});
    return message;
}

template <>
Login Sample() {
    Login message;
    // In UTF-8 the first letter takes two bytes, so the name has nine characters but ten bytes,
    // and the length on the wire counts the bytes.
    message.playerName = "Änne.4711";
    message.OneTimeToken = "0f8fad5b-d9cb-469f-a165-70867728950e";
    return message;
}

template <>
GameClientConnectionStats Sample() {
    GameClientConnectionStats message;
    message.PingLessThan50MSPerCent = 91.5f;
    message.PingLessThan100MSPerCent = 8.5f;
    return message;
}

template <>
TankMovementMotorSynchronization Sample() {
    TankMovementMotorSynchronization message;
    message.InstanceId = 1017;
    message.System = TargetingSystem::Movement;
    message.Tick = 48211;
    message.Position = {12.5f, 0.25f, -73};
    // A unit quaternion with w last: 0.6 squared plus 0.8 squared is 1.
    message.Rotation = {0, 0.6f, 0, 0.8f};
    message.AccelerationState = 0.75f;
    message.MovementState = MovementState::Accelerating;
    message.MovementDirection = MovementDirection::Forward;
    message.CurrentVelocity = 6.5f;
    return message;
}

template <>
AddUnitEffect Sample() {
    AddUnitEffect message;
    message.InstanceId = 1017;
    message.EffectId = "EffectRocketBarrageMuzzle";
    message.SystemId = SkeletonPointType::GunLeftSpawnPoint;
    message.FollowUnit = true;
    message.CreatedTick = 48211;
    return message;
}

template <>
TankItems Sample() {
    TankItems message;
    message.InstanceId = 1017;
    // These five types get one slot each; Consumable below makes the sixth entry, which the test
    // reads as inventory(5).
    for (ItemType type : {ItemType::Turret, ItemType::Hull, ItemType::Ammo, ItemType::Electronics, ItemType::Engine})
        message.Inventory[type] = {{"ItemConfiguration07", 2, 1}};
    // One used slot and two empty ones, which have no id and the level -1, so the list covers a
    // negative number as well.
    message.Inventory[ItemType::Consumable] = {{"RepairKit", 0, 3}, {{}, -1, 0}, {{}, -1, 0}};
    message.Credits = 1250.5f;
    return message;
}

template <>
RequestLogin Sample() {
    RequestLogin message;
    message.AuthenticationMethod = AuthenticationMethod::GameCenter;
    // The salt has a zero byte inside, at which a C string would end, and the last number needs
    // more than 32 bits.
    message.GameCenterLoginData = {"G:1234567890", "https://static.example.org/keys/7.cer", Net::Bytes(256, 0xa5),
                                   Net::Bytes{1, 0, 2, 255}, 1'770'000'000'123};
    message.OperatingSystem = "iOS 17.2";
    return message;
}

template <>
AccountInformation Sample() {
    using namespace LobbyAgentGameClientProtocol::LobbyAgentToGameClient;
    AccountInformation message;
    // UserConfigs is a pointer and has to point to an object before the loop appends to its
    // Configs.
    message.UserConfigs = std::make_shared<UserConfigs>();
    for (const char* tank : {"TankPredator", "TankTitan", "TankMedic"})
        for (const char* item : {"UpgradeTurret", "UpgradeHull"})
            message.UserConfigs->Configs.push_back({item, tank, "ComponentTier02Variant01"});
    for (int i = 0; i < 5; ++i) {
        // A new object on each turn: the history holds pointers, and one shared line would show
        // the last message five times.
        const auto line = std::make_shared<ChatMessage>();
        line->MessageId = std::to_string(7000 + i);
        // Neighbouring lines differ by a single tick, with endings from 789 to 793. The numbers
        // lie beyond 2^53, up to which a double holds whole numbers exactly.
        line->MessageTime.Utc.Ticks = 639'057'168'123'456'789 + i;
        line->Sender = "Änne.4711";
        line->Message = "See you in the arena!";
        message.ChatHistory.push_back(line);
    }
    message.UsernamePrefix = "Änne";
    message.UsernameSuffix = "4711";
    message.UserSettings = R"({"Volume":0.5,"Language":"de"})";
    message.RegisteredAuthenticationMethods = {AuthenticationMethod::Guest, AuthenticationMethod::Google};
    message.TutorialCompleted = true;
    return message;
}

template <>
RegisterGameServer Sample() {
    RegisterGameServer message;
    message.IPAddress = message.HostName = "game-server-17.example.org";
    message.Port = 7110;
    message.InstanceID = "game-server-17-a";
    message.Region = "eu-central";
    message.Version = "1.4.2.1811";
    message.ContentVersion = "1811";
    return message;
}

template <>
BeginMatch Sample() {
    BeginMatch message;
    // Sixteen different bytes, so that a wrong order shows; the test reads the first eight as
    // 0x0807060504030201.
    message.MatchId.Bytes = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16};
    message.GameMode = GameMode::NormalPvp;
    message.TeamSize = 5;
    message.ComponentTankLevelRequirements = {0, 3, 6, 9, 12};
    for (int i = 0; i < 10; ++i) {
        BeginMatch::PlayerEntry& player = message.Players.emplace_back();
        // The text lacks its last character, which the digit of i supplies. This keeps the tokens
        // distinct and equally long for up to ten players.
        player.OneTimeToken = "0f8fad5b-d9cb-469f-a165-70867728950" + std::to_string(i);
        player.AccountId = 4'000'000 + i;
        player.TeamId = i % 2 ? Team::Team01 : Team::Team02;
        player.TankId = "TankPredator" + std::to_string(i);
        player.TankLevel = 9;
        // The zero is an entry like the others: the test expects four levels, and leaving it out
        // would shift the last one.
        player.SkillLevels = {3, 2, 0, 1};
        player.ModuleSlotCount = 3;
        player.AvailableDrones = {{"Scout", "DroneModelScout", {"ModuleArmour01", "ModuleRepair02"}, 0}};
        player.SupplyId = "SupplyRepairKit";
        // Turret, for instance, gives UpgradeTurret with ComponentTier01Turret. The std::string is
        // needed because two char pointers cannot be added.
        for (const char* item : {"Turret", "Hull", "Ammo", "Electronics", "Engine"})
            player.UpgradeConfigs.push_back({std::string("Upgrade") + item, std::string("ComponentTier01") + item});
        player.TankDesignId = "DesignDesert";
        player.Name = "Player number " + std::to_string(i);
        player.ProfileLevel = 31;
        player.CountryCode = "de";
        player.RecommendedUpgrades = {"UpgradeTurret", "UpgradeHull"};
    }
    return message;
}

template <>
MatchResult Sample() {
    using namespace LobbyCoreGameServerProtocol::GameServerToLobbyCore;
    MatchResult message;
    message.WinningTeam = Team::Team02;
    message.EndReason = MatchEndReason::EndMatch;
    message.BeginUtc = Engine::DateTime{639'057'168'123'456'789};
    // A whole minute, unlike the begin with its odd ticks. The test expects the scale for minutes
    // here, so another time may need another scale there.
    message.EndUtc = Engine::DateTime{639'057'180'000'000'000};
    message.GameServerHostName = message.GameServerIpAddress = "game-server-17.example.org";
    message.GameServerPort = 7110;
    message.Mode = GameMode::NormalPvp;
    for (int i = 0; i < 10; ++i) {
        PlayerResult& player = message.PlayerResults.emplace_back();
        player.PlayerToken = "0f8fad5b-d9cb-469f-a165-70867728950" + std::to_string(i);
        player.AccountId = 4'000'000 + i;
        player.PlayerTeam = i % 2 ? Team::Team01 : Team::Team02;
        player.TankId = "TankPredator" + std::to_string(i);
        player.Kills = 7;
        player.Deaths = 3;
        player.Assists = 11;
        player.AccumulatedCredits = 14250.75f;
        // Even players belong to the winning Team02, so team, state and rating points agree:
        // player 8 won and gains 14, player 9 lost and drops 14.
        player.PlayerState = i % 2 ? MatchPlayerState::Lost : MatchPlayerState::Won;
        player.GainedExperiencePoints = 1830;
        player.BoostExperiencePoints = 915;
        player.GainedBattlePoints = 640;
        player.GainedProfilePoints = 200;
        player.GainedComponentIds = {{"ComponentTier01Variant01", 1}, {"ComponentTier02Variant03", 2}};
        player.SupplyId = player.ConsumedSupplyId = "SupplyRepairKit";
        player.Module1Id = "ModuleArmour01";
        player.Module2Id = "ModuleRepair02";
        player.WasConnectedAtMatchEnd = true;
        for (RewardTitle title : {RewardTitle::FirstStrike, RewardTitle::TankKills, RewardTitle::MatchWon})
            player.RewardList.push_back({{}, title, 120, 30, 15, 7});
        // The entries share the level 3, so the lookup at 4 in the test shows that an entry is
        // there, not which item it holds.
        for (ItemType item : {ItemType::Turret, ItemType::Hull, ItemType::Ammo, ItemType::Electronics})
            player.ItemConfigurationData[item] = {"ItemConfiguration07", "ComponentTier01Variant01",
                                                  "ComponentTier02Variant01", "ComponentTier03Variant01", 3};
        player.GainedAchievementIds = {"AchievementFirstWin"};
        player.GainedRatingPoints = i % 2 ? -14 : 14;
        player.MissionResults.TowersDestroyed = 2;
        player.MissionResults.CreepsKilled = 48;
        player.MissionResults.DamageDealt = 31877.5f;
        player.MissionResults.CreditsSpent = 13900;
        player.MissionResults.UpgradesExecuted = 12;
        player.GameClientConnectionStats = {91.5f, 8.5f, 0, 0};
    }
    return message;
}

}  // namespace Vornholt::Samples
