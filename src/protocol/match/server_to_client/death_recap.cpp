/*
 * Numbers the death recap and turns it into text, entry by entry.
 */
#include "protocol/match/server_to_client/death_recap.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

// The five kinds of entry have no row: DeathRecapEntry::Fields tells them apart by its numbers 100
// to 104.
constinit const Net::MessageRows deathRecapRows = {
    Tag<DeathRecap>(148),
};

// Not virtual, so every kind of entry prints alike, without its amount.
std::string DeathRecap::DeathRecapEntry::ToString() const {
    return Engine::Format("DeathRecapEntry {0} {1}", SourceName, SourceSkill);
}

std::string DeathRecap::ToString() const {
    std::vector<std::string> entries;
    for (const auto& entry : CombatHistory) entries.push_back(entry->ToString());
    return Engine::Format("DeathRecap {{ CombatHistory: {0} }}", Engine::Join(", ", entries));
}

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
