#include "dev/devlobby/limits.h"

#include <algorithm>

#include "engine/core/time.h"

namespace Vornholt::Dev {

namespace {

struct Limit {
    size_t Times = 0;
    double Seconds = 0;
};

Limit LimitOf(Deed deed) {
    constexpr double hour = 60 * 60, day = 24 * hour;
    switch (deed) {
        case Deed::Rename:
            return {3, 600};
        case Deed::ViewProfile:
            return {5, 1};
        case Deed::Search:
            return {2, 1};
        case Deed::Chat:
            return {10, 10};
        case Deed::TellOfChatLimit:
            return {1, 10};
        case Deed::Report:
            return {1, day};
        case Deed::AskFriend:
            return {3, 600};
        case Deed::DeclineFriend:
            return {1, 600};
        case Deed::InviteToGroup:
            return {5, 60};
        case Deed::DeclineGroup:
            return {1, 30};
        case Deed::CauseLogLine:
            return {50, hour};
        case Deed::MakeAccount:
            return {20, hour};
        case Deed::ChatWithAll:
            return {20, 10};
        case Deed::CauseLogLineFromAddress:
            return {1000, hour};
    }
    return {};
}

}  // namespace

bool ActivityLimits::IsReached(Deed deed, const Doer& doer, int64_t otherId) {
    const auto [times, seconds] = LimitOf(deed);
    const auto found = times_.find({deed, doer, otherId});
    if (found == times_.end()) return false;
    std::erase_if(found->second, [&](double time) { return time + seconds <= Engine::Clock::Steady(); });
    if (!found->second.empty()) return found->second.size() >= times;
    times_.erase(found);
    return false;
}

bool ActivityLimits::Take(Deed deed, const Doer& doer, int64_t otherId) {
    if (IsReached(deed, doer, otherId)) return false;
    times_[{deed, doer, otherId}].push_back(Engine::Clock::Steady());
    if (times_.size() > nextCleanUp_) ForgetOldTimes();
    return true;
}

void ActivityLimits::ForgetOldTimes() {
    std::erase_if(times_, [](const auto& entry) {
        return entry.second.back() + LimitOf(std::get<Deed>(entry.first)).Seconds <= Engine::Clock::Steady();
    });
    nextCleanUp_ = std::max<size_t>(1000, 2 * times_.size());
}

}  // namespace Vornholt::Dev
