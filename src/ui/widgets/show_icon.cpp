#include "ui/widgets/show_icon.h"

#include "engine/ui/image.h"
#include "game/core/loading/common_context.h"

namespace Vornholt::UI {

void ShowIcon(Engine::Image& image, const Engine::Ref<Engine::Sprite>& sprite) {
    image.SetSprite(Game::Core::CommonContext::Current().GetSpriteFromBundle(sprite));
    image.SetEnabled(sprite != nullptr);
}

}  // namespace Vornholt::UI
