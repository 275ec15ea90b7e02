#include "ui/widgets/show_icon.h"

#include "engine/ui/image.h"
#include "ui/framework/adapters.h"

namespace Vornholt::UI {

void ShowIcon(Engine::Image& image, const Engine::Ref<Engine::Sprite>& sprite) {
    ShowSprite(image, sprite);
    image.SetEnabled(sprite != nullptr);
}

}  // namespace Vornholt::UI
