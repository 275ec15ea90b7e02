/*
 * Takes chat messages from clients, checks the sender's limits, tidies the text and passes the
 * line on to a friend, a group or a global channel. Private lines are also kept in the account
 * store, one copy for each side, so that `SendPrivateLines` can deliver them later and
 * `NotePrivateLinesSeen` can mark them as seen. Both new and repeated lines are timed against
 * `LastLineTime`, which they share and move forward, because clients sort by time.
 * `AnswerChatRequests` has to be called once to connect all this to the agent.
 */
#include "dev/devlobby/account_store.h"
#include "dev/devlobby/catalogue.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/match_maker.h"
#include "dev/devlobby/tokens.h"
#include "net/common/util.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/chat.h"

namespace Vornholt::Dev {

namespace {

using LobbyAgentGameClientProtocol::ChatMessageType;

/// In characters.
constexpr int64_t longestLine = 500;
/// How many lines are kept for each pair of friends.
constexpr int64_t mostPrivateLines = 50;
/// How many lines one sender can leave for a friend who is away.
constexpr int64_t mostUnseenLines = 20;
/// What an account keeps of all its conversations, in bytes.
constexpr size_t mostKeptText = 64 * 1024;
const std::string globalChannel = "Global_";

/// On one line and without blanks at the ends.
std::string Tidy(std::string text) {
    // The cast matters where `char` is signed: the bytes of characters beyond ASCII would be
    // negative there, and so count as less than a blank.
    for (char& character : text)
        if (uint8_t(character) < ' ' || character == '\x7F') character = ' ';
    // Line and paragraph separators of Unicode.
    for (const std::string_view separator : {"\xE2\x80\xA8", "\xE2\x80\xA9", "\xC2\x85"})
        for (size_t place; (place = text.find(separator)) != std::string::npos;)
            text.replace(place, separator.size(), " ");
    // For a text of nothing but blanks the search gives `npos`, and everything is erased. The next
    // line then adds 1 to `npos`, which wraps to 0 and is a valid position in the empty text.
    text.erase(0, text.find_first_not_of(' '));
    text.erase(text.find_last_not_of(' ') + 1);
    return text;
}

// Counts the bytes that begin a character in UTF-8 and passes over continuation bytes, 10xxxxxx in
// binary. An é, C3 A9, counts once.
int64_t CharactersOf(const std::string& text) {
    return std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
}

ToClient::ChatMessage NewLine(Community& people, const Account& sender, const FromClient::ChatMessage& request,
                              std::string text) {
    ToClient::ChatMessage line;
    line.MessageId = NewGuid().ToString();
    // Times strictly increase, even when two lines fall into one tick or the clock is set back:
    // with the last line at tick 1000 and the clock at 998, this one gets 1001.
    people.LastLineTime = std::max(Engine::Clock::UtcNow(), {people.LastLineTime.Ticks + 1});
    line.MessageTime = {people.LastLineTime};
    line.MessageType = request.MessageType;
    line.Addressee = request.Addressee;
    line.Sender = sender.FullName();
    line.Message = std::move(text);
    return line;
}

/// There must be one.
auto OldestWith(const AccountStore& accounts, int64_t accountId, int64_t friendId) {
    // Lines are ordered by number and new ones get higher numbers, so the first match is the
    // oldest.
    return std::ranges::find_if(accounts.LinesOf(accountId),
                                [&](const auto& entry) { return entry.second.FriendId == friendId; });
}

/// What is said with the friend who takes up most room goes first: nobody pushes out the words of others.
void ForgetWhatIsTooMuch(AccountStore& accounts, int64_t accountId) {
    // The fixed 100 makes short lines count as well. A line of 500 bytes counts 600, so 109 of
    // them fit into the 65536 bytes.
    const auto sizeOf = [](const PrivateLine& line) { return 100 + line.Text.size(); };
    size_t all = 0;
    std::map<int64_t, size_t> ofFriend;
    for (const auto& [number, line] : accounts.LinesOf(accountId)) {
        all += sizeOf(line);
        ofFriend[line.FriendId] += sizeOf(line);
    }
    while (all > mostKeptText) {
        // `most` refers into the map, so the subtraction below counts in the next round, and
        // another friend may then be the one with the most.
        auto& [friendId, most] =
            *std::ranges::max_element(ofFriend, {}, [](const auto& entry) { return entry.second; });
        const auto& [number, line] = *OldestWith(accounts, accountId, friendId);
        // Both sums are corrected before the removal, which destroys what `line` refers to.
        all -= sizeOf(line);
        most -= sizeOf(line);
        accounts.RemoveLine(accountId, number);
    }
}

// One line comes in, so taking out one is enough to hold the limit: the 51st with a friend pushes
// out the first.
void Keep(AccountStore& accounts, const PrivateLine& line) {
    accounts.AddLine(line);
    const auto isOfPair = [&](const auto& entry) { return entry.second.FriendId == line.FriendId; };
    if (std::ranges::count_if(accounts.LinesOf(line.AccountId), isOfPair) > mostPrivateLines)
        accounts.RemoveLine(line.AccountId, OldestWith(accounts, line.AccountId, line.FriendId)->first);
    ForgetWhatIsTooMuch(accounts, line.AccountId);
}

void SayInPrivate(LobbyAgent& agent, Session& session, const ToClient::ChatMessage& line) {
    const Account& sender = agent.AccountOf(session);
    const Account* addressee = agent.People.Find(line.Addressee);
    if (!addressee || !Contains(sender.Friends, addressee->Id)) return;
    const bool isThere = agent.People.IsOnline(addressee->Id);
    const auto isUnseen = [&](const auto& entry) {
        const PrivateLine& old = entry.second;
        return old.FriendId == sender.Id && !old.IsOwn && !old.Seen;
    };
    // Checked before anything is kept, so a refused line is not in the sender's history either.
    // With 20 unseen lines waiting, the next one is refused.
    if (!isThere && std::ranges::count_if(agent.Accounts.LinesOf(addressee->Id), isUnseen) >= mostUnseenLines)
        return agent.Clients.Send(session, ToClient::OfflineMessageLimitReached());

    const int64_t time = Common::Util::DateTimeToUnixTimestamp(line.MessageTime.Utc);
    PrivateLine kept{*line.MessageId, sender.Id, addressee->Id, true, time, *line.Message, true};
    Keep(agent.Accounts, kept);
    agent.Clients.Send(session, line);
    // The sender has his copy and the echo by now, and is not told that he is ignored.
    if (Contains(addressee->Ignored, sender.Id)) return;
    std::swap(kept.AccountId, kept.FriendId);
    kept.IsOwn = false;
    // A line that arrives during a match is sent at once but kept as unseen, until
    // `NotePrivateLinesSeen` is called for the account.
    kept.Seen = isThere && !agent.Matches.IsPlaying(addressee->Id);
    Keep(agent.Accounts, kept);
    if (isThere) agent.Clients.Notify(addressee->Id, Share(line));
}

/// To the sender too: his client shows only what it hears.
void SayToAll(LobbyAgent& agent, const Account& sender, const std::vector<int64_t>& listeners,
              const ToClient::ChatMessage& line) {
    const auto message = Share(line);
    for (const int64_t listener : listeners)
        if (!Contains(agent.Accounts.Get(listener).Ignored, sender.Id)) agent.Clients.Notify(listener, message);
}

std::vector<int64_t> GlobalListeners(const LobbyAgent& agent) {
    std::vector<int64_t> listeners = agent.Clients.Ready();
    // Applies to the global channels alone; lines to groups and friends are sent without asking
    // `KeepsUp`.
    std::erase_if(listeners, [&](int64_t accountId) { return !agent.Clients.KeepsUp(accountId); });
    return listeners;
}

bool MaySay(LobbyAgent& agent, const Session& session, const FromClient::ChatMessage& request) {
    // Lines to all must pass a second limit that goes by the client's address, so several accounts
    // behind one address share it. It is asked after the account's own limit has let the line
    // through.
    ActivityLimits& limits = agent.People.Limits;
    return limits.Take(Deed::Chat, *session.AccountId) &&
           (request.MessageType != ChatMessageType::Global || limits.Take(Deed::ChatWithAll, session.ClientAddress));
}

void Say(LobbyAgent& agent, Session& session, const FromClient::ChatMessage& request) {
    const Account& sender = agent.AccountOf(session);
    if (!MaySay(agent, session, request)) {
        // The notice has a limit of its own, or a flood of refused lines would cause as many
        // answers.
        if (agent.People.Limits.Take(Deed::TellOfChatLimit, sender.Id))
            agent.Clients.Send(session, With(&ToClient::NotifyRestriction::Restriction,
                                             Common::AccountRestriction::CannotCommunicate));
        return;
    }
    const std::string text = Tidy(request.Message.value_or(""));
    // Measured after tidying, so blanks at the ends do not count: 500 characters pass, 501 are
    // dropped without an answer.
    if (text.empty() || CharactersOf(text) > longestLine) return;
    const auto line = NewLine(agent.People, sender, request, text);
    const std::string addressee = request.Addressee.value_or("");
    switch (request.MessageType) {
        case ChatMessageType::Private:
            return SayInPrivate(agent, session, line);
        case ChatMessageType::Group: {
            const Group* group = agent.People.GroupOf(sender.Id);
            if (group && addressee == group->Id.ToString()) SayToAll(agent, sender, group->Members, line);
            return;
        }
        case ChatMessageType::Global:
            // Compared with the known languages, so a line to an invented channel goes nowhere.
            // The listeners are not chosen by language; the addressee in the line names the
            // channel.
            for (const std::string& language : agent.Records.Languages)
                if (addressee == globalChannel + language) SayToAll(agent, sender, GlobalListeners(agent), line);
    }
}

}  // namespace

void SendPrivateLines(LobbyAgent& agent, Session& session) {
    const Account& account = agent.AccountOf(session);
    // Accounts of a former version may have kept any amount.
    ForgetWhatIsTooMuch(agent.Accounts, account.Id);
    // A clock that was ahead may have left times to come.
    const Engine::DateTime latest = std::max(Engine::Clock::UtcNow(), agent.People.LastLineTime);
    Engine::DateTime last;
    for (const auto& [number, kept] : agent.Accounts.LinesOf(account.Id)) {
        // Lines with removed accounts or former friends are passed over but stay in the store.
        const auto other = agent.Accounts.All().find(kept.FriendId);
        if (other == agent.Accounts.All().end() || !Contains(account.Friends, kept.FriendId)) continue;
        ToClient::ChatMessage line;
        line.MessageId = kept.Id;
        // Clients sort by time: lines of the same second must keep their order.
        last = std::max(std::min(Common::Util::UnixTimestampToDateTime(kept.Time), latest), {last.Ticks + 1});
        // Three lines kept with the same second go out one tick apart, in the order of their
        // numbers.
        line.MessageTime = {last};
        line.Sender = kept.IsOwn ? account.FullName() : other->second.FullName();
        line.Addressee = kept.IsOwn ? other->second.FullName() : account.FullName();
        line.Message = kept.Text;
        // Only other lines get a badge.
        line.IsHistoric = kept.Seen;
        agent.Clients.Send(session, line);
    }
    // Moves the shared time past the repeated lines, so that the next new line sorts behind them.
    agent.People.LastLineTime = std::max(agent.People.LastLineTime, last);
}

// `EditLine` finds an existing number here and adds nothing, so the loop over the same map stays
// valid. Lines already seen are left alone, which saves writing them again.
void NotePrivateLinesSeen(LobbyAgent& agent, int64_t accountId) {
    for (const auto& [number, kept] : agent.Accounts.LinesOf(accountId))
        if (!kept.Seen) agent.Accounts.EditLine(accountId, number).Seen = true;
}

void AnswerChatRequests(LobbyAgent& agent) {
    agent.On<FromClient::ChatMessage>(
        [&agent](Session& session, const auto& request) { Say(agent, session, request); });
}

}  // namespace Vornholt::Dev
