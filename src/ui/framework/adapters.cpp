#include "ui/framework/adapters.h"

#include <cmath>

#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "game/core/loading/common_context.h"
#include "nls/nls_adapter.h"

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
    // A player compares his balance with prices, so it has all digits while these have room.
    if (amount < 10'000'000) return std::to_string(amount);
    constexpr int32_t million = 1'000'000, billion = 1'000 * million;
    if (amount >= billion) return Engine::Format(NLS::Localize("ui.billions"), amount / billion);
    return Engine::Format(NLS::Localize("ui.millions"), amount / million);
}

std::string PremiumTimeString(double secondsLeft) {
    if (!(secondsLeft > 0)) return Engine::Format(NLS::Localize("ui.days"), 0);
    constexpr std::pair<double, const char*> units[] = {
        {365 * 86'400, "ui.years"}, {86'400, "ui.days"}, {3'600, "ui.hours"}};
    for (const auto& [seconds, textId] : units) {
        if (secondsLeft > seconds) return Engine::Format(NLS::Localize(textId), std::ceil(secondsLeft / seconds));
    }
    return Engine::Format(NLS::Localize("ui.minutes"), std::ceil(secondsLeft / 60));
}

}  // namespace Vornholt::UI
