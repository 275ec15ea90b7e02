#pragma once

#include <array>
#include <string>

#include "engine/render/sprite.h"
#include "game/core/engine_names.h"

namespace Vornholt::LobbyAgentGameClientProtocol::LobbyAgentToGameClient {
struct UserDrone;
}

namespace Vornholt::UI {

/// One of the drones between which the player chooses in a match, as the lobby told of it last.
struct TankDrone {
    static constexpr int32_t MaxDrones = 10, ModuleSlots = 3;

    std::string TankId;
    int32_t Slot = 0;

    /// Null while the lobby has none for this slot.
    const LobbyAgentGameClientProtocol::LobbyAgentToGameClient::UserDrone* Record() const;
    /// The first one comes with the tank.
    bool IsOwned() const;
    /// Where none is chosen, the tank's default one.
    std::string ModelId() const;
    /// The player's own name for it, or a numbered one.
    std::string Name() const;
    /// Empty where none is installed.
    std::string ModuleId(int32_t moduleSlot) const;

    /// An empty name stands for the numbered one, which follows the player's language.
    void Save(const std::string& modelId, const std::string& name) const;
    /// As `Save` takes it.
    std::string OwnName() const;
};

std::string DefaultDroneOf(std::string_view tankId);
Ref<Engine::Sprite> IconOfDroneModel(std::string_view modelId);

}  // namespace Vornholt::UI
