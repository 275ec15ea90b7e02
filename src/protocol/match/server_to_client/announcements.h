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
    /// How many kills the killer has in a row, this one included. The combo includes it too.
    int32_t KillStreak = 0;
    /// The first tank of the match that fell to the other team.
    bool FirstStrike = false;
    int32_t KillCombo = 0;
    Common::Team KillerTeam{};
    Common::UnitType KillerType{};
    int32_t KillerId = 0;
    int32_t VictimId = 0;

    static void Fields(auto&& f) {
        f(1, Member<&PlayerKilled::KillerSpecificationId>);
        f(2, Member<&PlayerKilled::VictimSpecificationId>);
        f(3, Member<&PlayerKilled::CreditsReward>);
        f(4, Member<&PlayerKilled::KillStreak>);
        f(5, Member<&PlayerKilled::FirstStrike>);
        f(6, Member<&PlayerKilled::KillCombo>);
        f(7, Member<&PlayerKilled::KillerTeam>);
        f(8, Member<&PlayerKilled::KillerType>);
        f(9, Member<&PlayerKilled::KillerId>);
        f(10, Member<&PlayerKilled::VictimId>);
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
        f(1, Member<&TowerDestroyed::KillerSpecificationId>);
        f(2, Member<&TowerDestroyed::VictimSpecificationId>);
        f(3, Member<&TowerDestroyed::CreditsReward>);
        f(4, Member<&TowerDestroyed::KillerTeam>);
        f(5, Member<&TowerDestroyed::VictimTeam>);
        f(6, Member<&TowerDestroyed::KillerId>);
    }
};

/// Clients show it, but nobody sends it.
struct BossDestroyed : BaseMessage {
    Text KillerSpecificationId;
    Text VictimSpecificationId;
    int32_t CreditsReward = 0;
    Common::Team KillerTeam{};

    static void Fields(auto&& f) {
        f(1, Member<&BossDestroyed::KillerSpecificationId>);
        f(2, Member<&BossDestroyed::VictimSpecificationId>);
        f(3, Member<&BossDestroyed::CreditsReward>);
        f(4, Member<&BossDestroyed::KillerTeam>);
    }
};

/// All tanks of the other team are dead at once.
struct TeamWipe : BaseMessage {
    Common::Team KillerTeam{};

    static void Fields(auto&& f) { f(1, Member<&TeamWipe::KillerTeam>); }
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

    static void Fields(auto&& f) { f(1, Member<&ShowSystemMessage::Message>); }
};

/// Clients ignore it.
struct MostWantedMessage : BaseMessage {
    std::vector<int32_t> Players;
    Common::Team PlayerTeam{};
    int32_t CreditsReward = 0;

    static void Fields(auto&& f) {
        f(1, Member<&MostWantedMessage::Players>);
        f(2, Member<&MostWantedMessage::PlayerTeam>);
        f(3, Member<&MostWantedMessage::CreditsReward>);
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
        f(1, Member<&EmotePing::LocalPosition>);
        f(2, Member<&EmotePing::EmoteType>);
    }
};

/// Nobody sends or handles it: PlayerKilled has the streak.
struct KillStreakMessage : BaseMessage {
    int32_t Player = 0;
    Common::Team PlayerTeam{};
    int32_t KillStreak = 0;

    static void Fields(auto&& f) {
        f(1, Member<&KillStreakMessage::Player>);
        f(2, Member<&KillStreakMessage::PlayerTeam>);
        f(3, Member<&KillStreakMessage::KillStreak>);
    }
};

/// Nobody sends or handles it: PlayerKilled has the first strike.
struct FirstStrikeMessage : BaseMessage {
    int32_t Player = 0;
    Common::Team PlayerTeam{};
    int32_t CreditsReward = 0;

    static void Fields(auto&& f) {
        f(1, Member<&FirstStrikeMessage::Player>);
        f(2, Member<&FirstStrikeMessage::PlayerTeam>);
        f(3, Member<&FirstStrikeMessage::CreditsReward>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
