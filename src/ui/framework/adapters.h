#pragma once

#include <cstdint>
#include <string>

#include "engine/core/ref.h"
#include "game/core/engine_names.h"

namespace Engine {
class Image;
class Sprite;
}  // namespace Engine

// Ways to put a value into a widget that take more than one call of a setter.
namespace Vornholt::UI {

/// The sprite of the same name from the asset bundles or the common atlases, else the sprite itself.
Ref<Engine::Sprite> GetBundleSprite(const Ref<Engine::Sprite>& sprite);
/// Shows what `GetBundleSprite` gives. Nothing is looked up while the image shows a sprite of that name.
void ShowSprite(Engine::Image& image, const Ref<Engine::Sprite>& sprite);
/// Turns the image green once the progress is complete; it stays so.
void ShowProgressColor(Engine::Image& image, float progress);

/// "9999999", "10m", "2b": cut, never rounded up.
std::string CurrencyString(int32_t amount);
/// "2y", "30d", "24h", "1m": a unit that has begun counts.
std::string PremiumTimeString(double secondsLeft);

}  // namespace Vornholt::UI
