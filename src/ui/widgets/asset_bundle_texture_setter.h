#pragma once

#include "engine/core/component.h"

namespace Vornholt::Client::UI {

/// Gives all images and buttons below it the pictures of the same names from the asset bundles. Those that no bundle
/// has stay as authored.
class AssetBundleTextureSetter final : public Engine::Component {
public:
    /// Loads the textures again, for bundles that came later.
    void ReloadTextures();

    void OnWake() override { ReloadTextures(); }

    static void Fields(auto&&) {}
};

}  // namespace Vornholt::Client::UI
