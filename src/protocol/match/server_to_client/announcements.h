#pragma once

#include "engine/math/vector.h"
#include "net/common/combat.h"
#include "net/common/team.h"
#include "protocol/match/server_to_client/base_message.h"

// Kills, notices and emotes. Players are named by their client ids.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// A tank was destroyed, or any object by a tank of its own team. Who destroys himself is killer and victim.
struct PlayerKilled : BaseMessage {
    Text KillerSpecificationId;
    Text VictimSpecificationId;
    int32_t CreditsReward = 0;
    /// Of the killer, this kill included, as is the combo.
    int32_t KillStreak = 0;
    /// The first tank of the match that fell to the other team.
    bool FirstStrike = false;
    int32_t KillCombo = 0;
    Common::Team KillerTeam{};
    Common::UnitType KillerType{};
    int32_t KillerId = 0;
    int32_t VictimId = 0;

    static void Fields(auto&& f) {
        f(1, "KillerSpecificationId", &PlayerKilled::KillerSpecificationId);
        f(2, "VictimSpecificationId", &PlayerKilled::VictimSpecificationId);
        f(3, "CreditsReward", &PlayerKilled::CreditsReward);
        f(4, "KillStreak", &PlayerKilled::KillStreak);
        f(5, "FirstStrike", &PlayerKilled::FirstStrike);
        f(6, "KillCombo", &PlayerKilled::KillCombo);
        f(7, "KillerTeam", &PlayerKilled::KillerTeam);
        f(8, "KillerType", &PlayerKilled::KillerType);
        f(9, "KillerId", &PlayerKilled::KillerId);
        f(10, "VictimId", &PlayerKilled::VictimId);
    }
};

struct TowerDestroyed : BaseMessage {
    Text KillerSpecificationId;
    Text VictimSpecificationId;
    int32_t CreditsReward = 0;
    Common::Team KillerTeam{};
    Common::Team VictimTeam{};
    int32_t KillerId = 0;

    static void Fields(auto&& f) {
        f(1, "KillerSpecificationId", &TowerDestroyed::KillerSpecificationId);
        f(2, "VictimSpecificationId", &TowerDestroyed::VictimSpecificationId);
        f(3, "CreditsReward", &TowerDestroyed::CreditsReward);
        f(4, "KillerTeam", &TowerDestroyed::KillerTeam);
        f(5, "VictimTeam", &TowerDestroyed::VictimTeam);
        f(6, "KillerId", &TowerDestroyed::KillerId);
    }
};

/// Clients show it, but nobody sends it.
struct BossDestroyed : BaseMessage {
    Text KillerSpecificationId;
    Text VictimSpecificationId;
    int32_t CreditsReward = 0;
    Common::Team KillerTeam{};

    static void Fields(auto&& f) {
        f(1, "KillerSpecificationId", &BossDestroyed::KillerSpecificationId);
        f(2, "VictimSpecificationId", &BossDestroyed::VictimSpecificationId);
        f(3, "CreditsReward", &BossDestroyed::CreditsReward);
        f(4, "KillerTeam", &BossDestroyed::KillerTeam);
    }
};

/// All tanks of the other team are dead at once.
struct TeamWipe : BaseMessage {
    Common::Team KillerTeam{};

    static void Fields(auto&& f) { f(1, "KillerTeam", &TeamWipe::KillerTeam); }
};

/// The client's text is the one named "SystemMessage" and the member's name.
ENUM(SystemMessage, int32_t, None, InvalidTarget, NoTarget, CooldownActive, AfkWarning, EnergyWarning, TokensWarning,
     HullPointsWarning, Inhibited, ShopItemBought, ShopItemSold, ShopNotEnoughCredits, ShopNoFreeSlot, ShopStackFull,
     ImmuneToAttacks, ImmuneToAbilities, NotEnoughResearchPoints, TargetTooFar, InvalidArea);

/// Mostly why the server refused what the player wanted.
struct ShowSystemMessage : BaseMessage {
    SystemMessage Message{};

    ShowSystemMessage() = default;
    explicit ShowSystemMessage(SystemMessage message) : Message(message) {}

    static void Fields(auto&& f) { f(1, "Message", &ShowSystemMessage::Message); }
};

/// Clients ignore it.
struct MostWantedMessage : BaseMessage {
    std::vector<int32_t> Players;
    Common::Team PlayerTeam{};
    int32_t CreditsReward = 0;

    static void Fields(auto&& f) {
        f(1, "Players", &MostWantedMessage::Players);
        f(2, "PlayerTeam", &MostWantedMessage::PlayerTeam);
        f(3, "CreditsReward", &MostWantedMessage::CreditsReward);
    }
};

/// Relayed from a player to the team.
struct EmotePing : BaseMessage {
    /// On the minimap, from its lower left corner.
    Engine::Vector2 LocalPosition;
    int32_t EmoteType = 0;

    EmotePing() = default;
    EmotePing(float x, float y, int32_t emoteType) : LocalPosition{x, y}, EmoteType(emoteType) {}

    static void Fields(auto&& f) {
        f(1, "LocalPosition", &EmotePing::LocalPosition);
        f(2, "EmoteType", &EmotePing::EmoteType);
    }
};

/// Nobody sends or handles it: PlayerKilled has the streak.
struct KillStreakMessage : BaseMessage {
    int32_t Player = 0;
    Common::Team PlayerTeam{};
    int32_t KillStreak = 0;

    static void Fields(auto&& f) {
        f(1, "Player", &KillStreakMessage::Player);
        f(2, "PlayerTeam", &KillStreakMessage::PlayerTeam);
        f(3, "KillStreak", &KillStreakMessage::KillStreak);
    }
};

/// Nobody sends or handles it: PlayerKilled has the first strike.
struct FirstStrikeMessage : BaseMessage {
    int32_t Player = 0;
    Common::Team PlayerTeam{};
    int32_t CreditsReward = 0;

    static void Fields(auto&& f) {
        f(1, "Player", &FirstStrikeMessage::Player);
        f(2, "PlayerTeam", &FirstStrikeMessage::PlayerTeam);
        f(3, "CreditsReward", &FirstStrikeMessage::CreditsReward);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
