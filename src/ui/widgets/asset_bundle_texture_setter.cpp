#include "ui/widgets/asset_bundle_texture_setter.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/image.h"
#include "game/core/loading/common_context.h"
#include "ui/framework/extended_button.h"

namespace Vornholt::Client::UI {

using Engine::Include;
using Engine::Ref;
using Engine::Sprite;

namespace {
static_assert(Engine::Registered<AssetBundleTextureSetter>);
}

void AssetBundleTextureSetter::ReloadTextures() {
    const auto& context = Game::Core::CommonContext::Current();
    for (auto* image : Object()->GetComponentsInChildren<Engine::Image>(Include::Inactive)) {
        image->SetSprite(context.GetSpriteFromBundle(Ref<Sprite>(image->Sprite())));
    }
    for (auto* button : Object()->GetComponentsInChildren<Engine::Button>(Include::Inactive)) {
        for (Ref<Sprite>* sprite : {&button->HighlightedSprite, &button->PressedSprite, &button->DisabledSprite}) {
            *sprite = context.GetSpriteFromBundle(*sprite);
        }
        if (auto* extended = dynamic_cast<Vornholt::UI::ExtendedButton*>(button)) extended->GetIconsFromBundle();
    }
}

}  // namespace Vornholt::Client::UI
