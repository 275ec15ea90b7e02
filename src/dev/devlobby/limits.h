#pragma once

#include <map>
#include <tuple>
#include <vector>

namespace Vornholt::Dev {

/// What nobody may do as often as he likes. Some count for each other player.
enum class Deed {
    Rename,
    ViewProfile,
    Search,
    Chat,
    TellOfChatLimit,
    Report,
    AskFriend,
    DeclineFriend,
    InviteToGroup,
    DeclineGroup
};

/// Remembers who has done what, until the lobby ends.
class ActivityLimits {
public:
    /// Whether it has been done so often that it must wait.
    bool IsReached(Deed deed, int64_t accountId, int64_t otherId = 0);
    /// Counts it. False when the limit had been reached before.
    bool Take(Deed deed, int64_t accountId, int64_t otherId = 0);

private:
    /// On the steady clock, the oldest first.
    std::map<std::tuple<Deed, int64_t, int64_t>, std::vector<double>> times_;
};

}  // namespace Vornholt::Dev
