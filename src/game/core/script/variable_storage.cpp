#include "game/core/script/variable_storage.h"

#include <utility>

#include "game/core/script/variable_container.h"

namespace Vornholt::Game::Core {

const VariableStorage::Container& VariableStorage::Add(const void* key, Container container, MatchScripts& scripts) {
    Join(scripts);
    return containers_.insert_or_assign(key, std::move(container)).first->second;
}

void VariableStorage::Clear() {
    // Whoever owns this storage may go with what it holds.
    const auto containers = std::exchange(containers_, {});
}

}  // namespace Vornholt::Game::Core
