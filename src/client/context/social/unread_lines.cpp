#include "client/context/social/unread_lines.h"

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "protocol/lobby/chat.h"

namespace Vornholt::Game::Client {

namespace {

constexpr const char* friendBadges = "Chat/Friends/";

/// The ids, each between two blanks.
constexpr auto& remembered = CachedPrefs::Lobby::UnreadLines;

std::string EntryOf(const FromLobby::ChatMessage& line) {
    const std::string id = line.MessageId.value_or("");
    return id.empty() ? "" : ' ' + id + ' ';
}

void Remember(const std::string& entries) {
    if (entries == remembered()) return;
    remembered.Set(entries);
    CachedPrefs::Save();
}

}  // namespace

bool IsKnownAsUnread(const FromLobby::ChatMessage& line) {
    const std::string entry = EntryOf(line);
    return !entry.empty() && remembered().find(entry) != std::string::npos;
}

void MarkAsUnread(const FromLobby::ChatMessage& line) {
    ClientContext::Current().NotificationManager.AddNotification(friendBadges + line.Sender.value_or(""));
    if (!IsKnownAsUnread(line)) Remember(remembered() + EntryOf(line));
}

void MarkAsRead(const std::string& friendName) {
    ClientContext::Current().NotificationManager.RemoveNotification(friendBadges + friendName);
    if (remembered().empty()) return;
    // Those that the lobby keeps no longer are forgotten, too.
    std::string left;
    for (const auto& line : Data().ChatMessages)
        if (line->Sender != friendName && IsKnownAsUnread(*line)) left += EntryOf(*line);
    Remember(left);
}

}  // namespace Vornholt::Game::Client
