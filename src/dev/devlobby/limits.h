#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <tuple>
#include <variant>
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
    DeclineGroup,
    CauseLogLine,
    // These count for an address, which may have any number of accounts.
    MakeAccount,
    ChatWithAll,
    CauseLogLineFromAddress
};

/// Remembers who has done what, until it does not count any more.
class ActivityLimits {
public:
    /// An account's id, or an address.
    using Doer = std::variant<int64_t, std::string>;

    /// Whether it has been done so often that it must wait.
    bool IsReached(Deed deed, const Doer& doer, int64_t otherId = 0);
    /// Counts it. False when the limit had been reached before.
    bool Take(Deed deed, const Doer& doer, int64_t otherId = 0);

private:
    void ForgetOldTimes();

    /// On the steady clock, the oldest first.
    std::map<std::tuple<Deed, Doer, int64_t>, std::vector<double>> times_;
    size_t nextCleanUp_ = 1000;
};

}  // namespace Vornholt::Dev
