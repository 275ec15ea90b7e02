#pragma once

#include "engine/core/ref.h"

namespace Engine {
class Image;
class Sprite;
}  // namespace Engine

namespace Vornholt::UI {

/// Shows the sprite, or the one of its name from the asset bundles. Without a sprite the image is switched off, since
/// it would be a white square.
void ShowIcon(Engine::Image& image, const Engine::Ref<Engine::Sprite>& sprite);

}  // namespace Vornholt::UI
