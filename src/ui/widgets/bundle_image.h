#pragma once

#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "game/core/engine_names.h"

namespace Vornholt::UI {

/// An image whose sprite gives way to the one of the same name in the asset bundles, once these are loaded.
class BundleImage final : public Engine::Image {
public:
    void OnWake() override;

    static void Fields(auto&& f) { f(Extends<BundleImage, Engine::Image>); }

private:
    void UseBundleSprite();

    ImageType originalType_ = ImageType::Simple;
    Engine::Subscription bundlesLoaded_;
};

/// A sprite for code to read; it is looked up in the bundles when the object wakes.
struct BundleSprite final : Component {
    Ref<Engine::Sprite> Sprite;

    void OnWake() override;

    static void Fields(auto&& f) { f(Member<&BundleSprite::Sprite>); }
};

}  // namespace Vornholt::UI
