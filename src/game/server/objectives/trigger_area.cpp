/*
 * Gathers objects from the stay events of several triggers into one list without duplicates, which
 * grows until the owner clears it, usually once for each period it wants to look at.
 */
#include "game/server/objectives/trigger_area.h"

#include <algorithm>

#include "game/core/scene/callback_handlers.h"
#include "game/server/objects/server_map_object.h"

namespace Vornholt::Game::Server {

void TriggerArea::Watch(const std::vector<Core::CollisionCallbackHandler*>& triggers) {
    reports_.clear();
    for (Core::CollisionCallbackHandler* trigger : triggers) {
        if (!trigger) continue;
        reports_.push_back(trigger->OnTriggerStayEvent.Subscribe([this](auto&, Engine::Collider& collider) {
            ServerMapObject* object = GetServerMapObject(collider);
            // Stay events repeat, and triggers may overlap, so the same object can be reported
            // many times. The shared pointer keeps it alive until the list is cleared.
            if (object && !Contains(*object)) inside_.push_back(object->Shared());
        }));
    }
}

void TriggerArea::Release() {
    reports_.clear();
    inside_.clear();
}

bool TriggerArea::Contains(const ServerMapObject& object) const {
    return std::ranges::any_of(inside_, [&](const auto& reported) { return reported.get() == &object; });
}

}  // namespace Vornholt::Game::Server
