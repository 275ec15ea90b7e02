#include "dev/devlobby/limits.h"

#include <cmath>

#include "engine/core/time.h"

namespace Vornholt::Dev {

namespace {

struct Limit {
    size_t Times = 0;
    double Seconds = 0;
};

Limit LimitOf(Deed deed) {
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
            return {1, INFINITY};
        case Deed::AskFriend:
            return {3, 600};
        case Deed::DeclineFriend:
            return {1, 600};
        case Deed::InviteToGroup:
            return {5, 60};
        case Deed::DeclineGroup:
            return {1, 30};
    }
    return {};
}

}  // namespace

bool ActivityLimits::IsReached(Deed deed, int64_t accountId, int64_t otherId) {
    const auto [times, seconds] = LimitOf(deed);
    const auto found = times_.find({deed, accountId, otherId});
    if (found == times_.end()) return false;
    std::erase_if(found->second, [&](double time) { return time + seconds <= Engine::Clock::Steady(); });
    if (!found->second.empty()) return found->second.size() >= times;
    times_.erase(found);
    return false;
}

bool ActivityLimits::Take(Deed deed, int64_t accountId, int64_t otherId) {
    if (IsReached(deed, accountId, otherId)) return false;
    times_[{deed, accountId, otherId}].push_back(Engine::Clock::Steady());
    return true;
}

}  // namespace Vornholt::Dev
