/*
 * Gives a button's icon a sprite for its look state, and can swap the icon's sprites for those
 * from asset bundles.
 */
#include "ui/framework/extended_button.h"

#include "engine/core/field_table.h"
#include "engine/ui/image.h"
#include "game/core/loading/common_context.h"

namespace Vornholt::UI {

using Engine::Ref;
using Engine::Sprite;

namespace {
static_assert(Engine::Registered<ExtendedButton>);
}

void ExtendedButton::ShowState(LookState state) {
    Button::ShowState(state);
    // Indexed by the number of the state, so the order must match LookState. The null at 0 takes
    // the override away.
    const Ref<Sprite> sprites[] = {nullptr, IconHighlightedSprite, IconPressedSprite, IconDisabledSprite};
    if (Icon) Icon->SetOverrideSprite(sprites[static_cast<int>(state)]);
}

void ExtendedButton::GetIconsFromBundle() {
    const auto& context = Game::Core::CommonContext::Current();
    for (Ref<Sprite>* sprite : {&IconHighlightedSprite, &IconDisabledSprite, &IconPressedSprite}) {
        *sprite = context.GetSpriteFromBundle(*sprite);
    }
    if (Icon) Icon->SetSprite(context.GetSpriteFromBundle(Ref<Sprite>(Icon->Sprite())));
}

}  // namespace Vornholt::UI
