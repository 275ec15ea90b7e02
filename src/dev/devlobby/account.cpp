/*
 * Reads and changes what one account holds in memory: its tanks, drones, stocks, levels and
 * premium time. Lookups are linear searches by id. The editing ones add a missing entry with
 * default values, while the reading ones leave the account as it was.
 */
#include "dev/devlobby/account.h"

#include <algorithm>

#include "net/common/global_statics.h"
#include "net/common/util.h"

namespace Vornholt::Dev {

namespace {

template <class T>
T& FindOrAdd(std::vector<T>& list, std::string_view id) {
    const auto found = std::ranges::find(list, id, &T::Id);
    if (found != list.end()) return *found;
    list.emplace_back().Id = id;
    return list.back();
}

}  // namespace

// The sum is made in 64 bits before it is clamped: 5 and -8 give 0, and INT32_MAX and 1 stay
// INT32_MAX.
void AddTo(int32_t& count, int64_t amount) { count = int32_t(std::clamp<int64_t>(count + amount, 0, INT32_MAX)); }

int64_t UnixNow() { return Common::Util::DateTimeToUnixTimestamp(Engine::Clock::UtcNow()); }

// Points keep only the remainder. If levels 0 and 1 cost 100 and 200, and level 2 more than 50,
// adding 350 to an empty Progress gives level 2 with 50 points.
void Progress::Add(int64_t points, int64_t (*pointsForLevel)(int32_t), int32_t highestLevel) {
    Points += points;
    while (Level < highestLevel && Points >= pointsForLevel(Level)) Points -= pointsForLevel(Level++);
}

void AccountTank::AddExperience(int64_t points) {
    Experience.Add(points, ExperienceForTankLevel, Common::GlobalStatics::MaxTankLevel);
}

int32_t Stock::CountOf(std::string_view id) const {
    const auto found = std::ranges::find(Items, id, &Item::Id);
    return found == Items.end() ? 0 : found->Count;
}

void Stock::Add(std::string_view id, int32_t count) { AddTo(FindOrAdd(Items, id).Count, count); }

bool Account::HasPremium() const { return PremiumEnd > UnixNow(); }

void Account::AddPremiumDays(int32_t days) {
    // Running premium is prolonged, while one that has ended starts again from now. The widening
    // to 64 bits comes first, because the seconds of 30000 days exceed an int32_t.
    PremiumEnd = std::max(PremiumEnd, UnixNow()) + int64_t{days} * 24 * 60 * 60;
}

// The result is a copy, so changes to it do not reach the account; EditTank is for those.
AccountTank Account::TankOf(std::string_view id) const {
    const auto found = std::ranges::find(Tanks, id, &AccountTank::Id);
    if (found != Tanks.end()) return *found;
    AccountTank untouched;
    untouched.Id = id;
    return untouched;
}

AccountTank& Account::EditTank(std::string_view id) { return FindOrAdd(Tanks, id); }

void Account::AddTank(std::string_view id) {
    EditTank(id).IsOwned = true;
    // A new drone has slot 0 by default. The check keeps a second call from adding another one.
    if (!FindDrone(id, 0)) Drones.emplace_back().TankId = id;
}

SavedDrone* Account::FindDrone(std::string_view tankId, int32_t slot) {
    const auto found = std::ranges::find_if(
        Drones, [&](const SavedDrone& drone) { return drone.TankId == tankId && drone.Slot == slot; });
    return found == Drones.end() ? nullptr : &*found;
}

}  // namespace Vornholt::Dev
