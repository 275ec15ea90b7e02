/*
 * Merges the player's recommended items for a tank with the tank's own and sends changes to the
 * lobby. Reading starts from the tank's list and overlays the slots that the player has filled.
 * Recommend starts from that merged list, so its request also carries defaults that the player
 * never chose. It does not touch the local data; later reads depend on UserRecommendations.
 */
#include "ui/lobby/workshop/recommendations.h"

#include "client/context/client_context.h"
#include "client/context/user_tank.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_specification.h"
#include "protocol/lobby/garage.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

namespace {

// No value means that the player has no list for this tank. That differs from a list with empty
// slots, for which IsRecommended does not fall back on the tank's own items.
std::optional<RecommendedIds> ChosenIdsOf(std::string_view tankId) {
    if (!Data().UserRecommendations) return {};
    for (const auto& chosen : Data().UserRecommendations->Recommendations)
        if (chosen.TankId == tankId) return Game::Client::UpgradeRecommendation(chosen).UpgradeIds;
    return {};
}

RecommendedIds DefaultIdsOf(std::string_view tankId) {
    RecommendedIds ids;
    const auto* tank = Records().GetTankSpecification(tankId);
    if (!tank) return ids;
    // The shorter length is the limit: a tank with four items leaves the last two slots empty, and
    // items beyond the sixth are ignored.
    for (size_t slot = 0; slot < std::min(ids.size(), tank->RecommendedItems.size()); ++slot)
        ids[slot] = tank->RecommendedItems[slot]->Id;
    return ids;
}

}  // namespace

RecommendedIds RecommendedIdsOf(std::string_view tankId) {
    RecommendedIds ids = DefaultIdsOf(tankId);
    const RecommendedIds chosen = ChosenIdsOf(tankId).value_or(RecommendedIds());
    for (size_t slot = 0; slot < ids.size(); ++slot)
        if (!chosen[slot].empty()) ids[slot] = chosen[slot];
    return ids;
}

/// A slot that the player's list leaves empty recommends nothing.
bool IsRecommended(std::string_view tankId, std::string_view itemId) {
    const auto chosen = ChosenIdsOf(tankId);
    return std::ranges::count(chosen ? *chosen : DefaultIdsOf(tankId), itemId) > 0;
}

void Recommend(const std::string& tankId, const Game::Core::ItemConfigurationSpecification& item, size_t slot) {
    std::vector<std::string> ids;
    for (const std::string& id : RecommendedIdsOf(tankId)) {
        const auto* other = Context().ResourceManager().GetItemConfiguration(id);
        // Items of the same type drop out, and an id without a configuration keeps its place.
        // Putting N into slot 4 of A, X, B, C, D, E, where X has its type, gives A, B, C, D, N, E.
        if (!other || other->Type != item.Type) ids.push_back(id);
    }
    // The position is capped at the end of the list, which may have shrunk. If no item was dropped
    // there are now seven ids, and the resize cuts the last; if several were, it pads with empty
    // ones.
    ids.insert(ids.begin() + std::min(std::ptrdiff_t(slot), std::ssize(ids)), item.Id);
    ids.resize(recommendedSlots);

    ToLobby::SetUserRecommendation request;
    request.TankId = tankId;
    request.Slot1UpgradeId = ids[0];
    request.Slot2UpgradeId = ids[1];
    request.Slot3UpgradeId = ids[2];
    request.Slot4UpgradeId = ids[3];
    request.Slot5UpgradeId = ids[4];
    request.Slot6UpgradeId = ids[5];
    Lobby().Send(request);
}

}  // namespace Vornholt::UI
