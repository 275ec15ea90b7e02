#include "ui/framework/adapters.h"

#include <cmath>

#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "game/core/loading/common_context.h"

namespace Vornholt::UI {

using Engine::Sprite;

Ref<Sprite> GetBundleSprite(const Ref<Sprite>& sprite) {
    if (!sprite) return nullptr;
    const auto& context = Game::Core::CommonContext::Current();
    if (Ref<Sprite> found = context.GetSpriteFromBundle(sprite->Name)) return found;
    if (Ref<Sprite> found = context.GetSpriteFromAtlas(sprite->Name)) return found;
    return sprite;
}

void ShowSprite(Engine::Image& image, const Ref<Sprite>& sprite) {
    const Sprite* shown = image.Sprite();
    if (sprite && shown && !sprite->Name.empty() && shown->Name == sprite->Name) return;
    image.SetSprite(GetBundleSprite(sprite));
}

void ShowProgressColor(Engine::Image& image, float progress) {
    if (progress >= 1) image.SetColor({0, 1, 0, 1});
}

std::string CurrencyString(int32_t amount) {
    constexpr std::pair<int32_t, const char*> units[] = {{1'000'000'000, "g"}, {1'000'000, "m"}, {1'000, "k"}};
    for (const auto& [size, suffix] : units) {
        if (amount > 9999 && amount >= size) return std::to_string(amount / size) + suffix;
    }
    return std::to_string(amount);
}

std::string PremiumTimeString(double secondsLeft) {
    if (!(secondsLeft > 0)) return "0d";
    constexpr std::pair<double, const char*> units[] = {{365 * 86'400, "y"}, {86'400, "d"}, {3'600, "h"}};
    for (const auto& [seconds, suffix] : units) {
        if (secondsLeft > seconds) return Engine::Format("{0:0}{1}", std::ceil(secondsLeft / seconds), suffix);
    }
    return Engine::Format("{0:0}m", std::ceil(secondsLeft / 60));
}

}  // namespace Vornholt::UI
