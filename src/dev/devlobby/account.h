#pragma once

#include <optional>
#include <string>
#include <vector>

#include "dev/devlobby/protocols.h"
#include "dev/devlobby/rules.h"
#include "engine/core/fields.h"
#include "net/common/account.h"
#include "protocol/lobby/rewards.h"

// All that is stored of a player. Moments are Unix seconds, days count from the first of the calendar in UTC.
namespace Vornholt::Dev {

/// A level, and the points gathered towards the next one.
struct Progress {
    int32_t Level = 0;
    int64_t Points = 0;

    /// Points are gathered at the highest level too: by them the client sees that it is not new.
    void Add(int64_t points, int64_t (*pointsForLevel)(int32_t level), int32_t highestLevel);
    bool operator==(const Progress&) const = default;

    static void Fields(auto&& f) {
        f("level", &Progress::Level);
        f("points", &Progress::Points);
    }
};

struct AccountTank {
    std::string Id;
    bool IsOwned = false;
    Progress Experience;
    std::vector<int32_t> SkillLevels = std::vector<int32_t>(SkillsPerTank);
    /// Drone slots beside the first one, which every tank has.
    int32_t BoughtDroneSlots = 0;

    void AddExperience(int64_t points);

    static void Fields(auto&& f) {
        f("id", &AccountTank::Id);
        f("owned", &AccountTank::IsOwned);
        f("experience", &AccountTank::Experience);
        f("skillLevels", &AccountTank::SkillLevels);
        f("droneSlots", &AccountTank::BoughtDroneSlots);
    }
};

/// How many pieces of each component or supply an account has.
struct Stock {
    struct Item {
        std::string Id;
        int32_t Count = 0;

        static void Fields(auto&& f) {
            f("id", &Item::Id);
            f("count", &Item::Count);
        }
    };
    std::vector<Item> Items;

    int32_t CountOf(std::string_view id) const;
    void Add(std::string_view id, int32_t count);

    static void Fields(auto&& f) { f("items", &Stock::Items); }
};

/// What is in a drone slot of a tank. Slots count from 0.
struct SavedDrone {
    std::string TankId;
    int32_t Slot = 0;
    /// Empty: the one that comes with the tank.
    std::string ModelId;
    std::string Name;
    /// By module slot; empty where there is none.
    std::vector<std::string> ModuleIds = std::vector<std::string>(ModuleSlots);

    static void Fields(auto&& f) {
        f("tank", &SavedDrone::TankId);
        f("slot", &SavedDrone::Slot);
        f("model", &SavedDrone::ModelId);
        f("name", &SavedDrone::Name);
        f("modules", &SavedDrone::ModuleIds);
    }
};

/// A component in an item of a tank.
struct FittedComponent {
    std::string TankId, ItemId, ComponentId;

    static void Fields(auto&& f) {
        f("tank", &FittedComponent::TankId);
        f("item", &FittedComponent::ItemId);
        f("component", &FittedComponent::ComponentId);
    }
};

/// The items that a player wants to be offered first.
struct RecommendedItems {
    std::string TankId;
    std::vector<std::string> ItemIds;

    static void Fields(auto&& f) {
        f("tank", &RecommendedItems::TankId);
        f("items", &RecommendedItems::ItemIds);
    }
};

/// What a player has reached in one season of the leaderboards.
struct SeasonRecord {
    int64_t SeasonId = 0;
    int32_t SoloWins = 0;
    int64_t BestSoloSeconds = 0, AllSoloSeconds = 0;
    int32_t PvpMatches = 0, PvpWins = 0;
    /// The tanks of the best match and of the latest one.
    std::string SoloTankId, PvpTankId;

    static void Fields(auto&& f) {
        f("season", &SeasonRecord::SeasonId);
        f("soloWins", &SeasonRecord::SoloWins);
        f("bestSoloSeconds", &SeasonRecord::BestSoloSeconds);
        f("allSoloSeconds", &SeasonRecord::AllSoloSeconds);
        f("pvpMatches", &SeasonRecord::PvpMatches);
        f("pvpWins", &SeasonRecord::PvpWins);
        f("soloTank", &SeasonRecord::SoloTankId);
        f("pvpTank", &SeasonRecord::PvpTankId);
    }
};

/// A player's name at a sign-in service.
struct Identity {
    Common::AuthenticationMethod Method{};
    std::string Name;

    bool operator==(const Identity&) const = default;

    static void Fields(auto&& f) {
        f("method", &Identity::Method);
        f("name", &Identity::Name);
    }
};

struct Reward {
    using Entry = ToClient::RewardStatus::RewardEntry;

    int64_t Id = 0;
    Common::RewardClass Class{};
    /// Which one of its class: the day of a rookie bonus, the level reached, the row of a mission or a threshold.
    int32_t Index = 0;
    std::vector<Entry> Entries;
    std::optional<ToClient::MissionStatus> Mission;
    /// Until then it cannot be claimed.
    std::optional<int64_t> EarnedAt;
    bool Claimed = false;

    bool CanBeClaimed() const { return EarnedAt && !Claimed; }

    static void Fields(auto&& f) {
        f("id", &Reward::Id);
        f("class", &Reward::Class);
        f("index", &Reward::Index);
        f("entries", &Reward::Entries);
        f("mission", &Reward::Mission);
        f("earnedAt", &Reward::EarnedAt);
        f("claimed", &Reward::Claimed);
    }
};

struct PlayedMatch {
    std::string TankId;
    Common::GameMode GameMode{};
    bool Won = false;
    int64_t Begin = 0, End = 0;
    int32_t Kills = 0, Deaths = 0, Assists = 0;

    static void Fields(auto&& f) {
        f("tank", &PlayedMatch::TankId);
        f("mode", &PlayedMatch::GameMode);
        f("won", &PlayedMatch::Won);
        f("begin", &PlayedMatch::Begin);
        f("end", &PlayedMatch::End);
        f("kills", &PlayedMatch::Kills);
        f("deaths", &PlayedMatch::Deaths);
        f("assists", &PlayedMatch::Assists);
    }
};

/// What the player can buy on top of the points of his last match.
struct BoostOffer {
    std::string TankId;
    int64_t Experience = 0, BattlePoints = 0;

    static void Fields(auto&& f) {
        f("tank", &BoostOffer::TankId);
        f("experience", &BoostOffer::Experience);
        f("battlePoints", &BoostOffer::BattlePoints);
    }
};

/// A line of a conversation between friends. Both keep it, each for himself.
struct PrivateLine {
    std::string Id;
    /// Who keeps it.
    int64_t AccountId = 0;
    int64_t FriendId = 0;
    /// Written by the account's player, not by the friend.
    bool IsOwn = false;
    int64_t Time = 0;
    std::string Text;
    /// Has reached the player's client.
    bool Seen = false;

    static void Fields(auto&& f) {
        f("id", &PrivateLine::Id);
        f("account", &PrivateLine::AccountId);
        f("friend", &PrivateLine::FriendId);
        f("own", &PrivateLine::IsOwn);
        f("time", &PrivateLine::Time);
        f("text", &PrivateLine::Text);
        f("seen", &PrivateLine::Seen);
    }
};

struct Account {
    int64_t Id = 0;
    /// The hash of a guest's token; empty when there is none.
    std::string TokenHash;
    std::vector<Identity> Identities;
    int64_t CreatedAt = 0, LastLogin = 0;
    std::string Prefix, Suffix, Country;
    /// The rights that he had at his last login.
    Common::DevelopmentRights Rights{};
    /// The client's own JSON text.
    std::string Settings = "{}";

    int32_t BattlePoints = 0, BraskPoints = 0;
    int64_t PremiumEnd = 0;
    Progress Profile;
    /// The tanks that the player owns or has driven.
    std::vector<AccountTank> Tanks;
    Stock Components, Supplies;
    /// Designs and drone models that were bought, by id.
    std::vector<std::string> Designs, DroneModels;
    std::vector<SavedDrone> Drones;
    std::vector<FittedComponent> FittedComponents;
    std::vector<RecommendedItems> Recommendations;

    std::vector<Reward> Rewards;
    int64_t NextRewardId = 1;
    /// The last day on which he was here, which the missions are of.
    int64_t Day = 0;
    int32_t DailyActivity = 0, WeeklyActivity = 0;

    bool TutorialCompleted = false;
    /// By kind of gift: the day on which a guided tutorial has last given it; 0 for never.
    std::vector<int32_t> TutorialGifts = std::vector<int32_t>(3);
    int32_t TotalMatches = 0, TotalWins = 0;
    /// The latest first.
    std::vector<PlayedMatch> History;
    SeasonRecord Season;
    std::optional<BoostOffer> Boost;

    // Other accounts, by id. They may have been removed since.
    std::vector<int64_t> Friends, Ignored;
    /// The accounts that ask to be his friends.
    std::vector<int64_t> FriendRequests;

    /// The `MatchFinished` that the client has not acknowledged, as it travels, in hexadecimal digits.
    std::string PendingResult;

    std::string FullName() const { return Prefix + "." + Suffix; }
    bool HasPremium() const;
    void AddPremiumDays(int32_t days);
    /// A tank that he has never driven is at its beginning.
    AccountTank TankOf(std::string_view id) const;
    AccountTank& EditTank(std::string_view id);
    /// Gives the account a tank, which brings a drone of its own.
    void AddTank(std::string_view id);
    /// Null when there is nothing saved for the slot.
    SavedDrone* FindDrone(std::string_view tankId, int32_t slot);

    static void Fields(auto&& f) {
        f("id", &Account::Id);
        f("tokenHash", &Account::TokenHash);
        f("identities", &Account::Identities);
        f("createdAt", &Account::CreatedAt);
        f("lastLogin", &Account::LastLogin);
        f("prefix", &Account::Prefix);
        f("suffix", &Account::Suffix);
        f("country", &Account::Country);
        f("rights", &Account::Rights);
        f("settings", &Account::Settings);
        f("battlePoints", &Account::BattlePoints);
        f("braskPoints", &Account::BraskPoints);
        f("premiumEnd", &Account::PremiumEnd);
        f("profile", &Account::Profile);
        f("tanks", &Account::Tanks);
        f("components", &Account::Components);
        f("supplies", &Account::Supplies);
        f("designs", &Account::Designs);
        f("droneModels", &Account::DroneModels);
        f("drones", &Account::Drones);
        f("fittedComponents", &Account::FittedComponents);
        f("recommendations", &Account::Recommendations);
        f("rewards", &Account::Rewards);
        f("nextRewardId", &Account::NextRewardId);
        f("day", &Account::Day);
        f("dailyActivity", &Account::DailyActivity);
        f("weeklyActivity", &Account::WeeklyActivity);
        f("tutorialCompleted", &Account::TutorialCompleted);
        f("tutorialGifts", &Account::TutorialGifts);
        f("totalMatches", &Account::TotalMatches);
        f("totalWins", &Account::TotalWins);
        f("history", &Account::History);
        f("season", &Account::Season);
        f("boost", &Account::Boost);
        f("friends", &Account::Friends);
        f("ignored", &Account::Ignored);
        f("friendRequests", &Account::FriendRequests);
        f("pendingResult", &Account::PendingResult);
    }
};

/// Adds to a balance or a count, which stays between 0 and the largest number that travels.
void AddTo(int32_t& count, int64_t amount);
int64_t UnixNow();

}  // namespace Vornholt::Dev
