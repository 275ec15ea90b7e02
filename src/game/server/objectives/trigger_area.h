#pragma once

#include <memory>
#include <vector>

#include "engine/core/event.h"
#include "game/server/objects/object_kinds.h"

namespace Vornholt::Game::Core {
class CollisionCallbackHandler;
}

namespace Vornholt::Game::Server {

/// Collects the map objects that triggers report inside, until it is cleared.
class TriggerArea {
public:
    /// In place of those watched before. Entries may be none.
    void Watch(const std::vector<Core::CollisionCallbackHandler*>& triggers);
    /// Watches nothing and holds nothing any more.
    void Release();

    /// Each once, in the order in which they were first reported.
    const std::vector<std::shared_ptr<ServerMapObject>>& Inside() const { return inside_; }
    bool Contains(const ServerMapObject& object) const;
    void Clear() { inside_.clear(); }

private:
    std::vector<std::shared_ptr<ServerMapObject>> inside_;
    std::vector<Engine::Subscription> reports_;
};

}  // namespace Vornholt::Game::Server
