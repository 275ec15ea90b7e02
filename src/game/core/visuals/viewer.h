#pragma once

#include <optional>

#include "engine/core/event.h"
#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"

// The components of this folder only change how things look and sound. They stand in this layer because models and maps
// name them, and a server reads the same files as a client.
namespace Vornholt::Game::Core {

/// Whose something is, for the player who watches. What belongs to no team is a foe's.
enum class Side { Own, Friend, Foe };

/// What those components ask about the player who watches. A client installs its own; a server has none.
struct Viewer {
    static inline Viewer* Current = nullptr;

    /// The side of the map object to which the scene object belongs, or whose effect it is; none on the server.
    virtual std::optional<Side> SideOf(const SceneObject& object) const = 0;
    /// The colour of that side.
    virtual std::optional<Color> TeamColorOf(const SceneObject& object) const = 0;
    /// None while the player has no tank.
    virtual std::optional<Vector3> TankPosition() const = 0;
    virtual float SfxVolume() const = 0;
    virtual Engine::Event<>& SoundSettingsChanged() = 0;

protected:
    ~Viewer() = default;
};

}  // namespace Vornholt::Game::Core
