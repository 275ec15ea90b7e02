#pragma once

#include <limits>
#include <string>

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Core {

/// Stands for a number that a record leaves to another one: it is not a number.
inline constexpr float Unset = std::numeric_limits<float>::quiet_NaN();

struct PreloadPass;

/// What a match needs to have ready before it starts.
struct Preloadable {
    virtual ~Preloadable() = default;
    /// Warms up all that comes with it, once in a pass: records lead to each other in circles.
    void Preload(PreloadPass& pass) const;

protected:
    virtual void InternPreload(PreloadPass&) const {}
};

/// A record that the catalogue finds by its id: the file "GameData/MapObjects/Tank024.xml" holds the one of the tank
/// "Tank024". Records are shared by all matches of the process and never change once they are loaded.
struct CatalogueRecord : Asset, Preloadable {
    /// Unless a file says otherwise, the file's name, or the `id` of the element within a scene.
    std::string Id;

    void OnLoaded() override;

    static void Fields(auto&& f) { f(Member<&CatalogueRecord::Id>); }
};

}  // namespace Vornholt::Game::Core
