/*
 * Lends skins to controls and takes them back. `CreateSkin` uses a skin in place or makes a copy,
 * and `Return` resets a pooled copy to its original before the pool gets it. A copy must therefore
 * go back through the skin that made it.
 */
#include "ui/framework/skins.h"

#include "client/context/client_context.h"
#include "engine/core/field_table.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "nls/nls_text.h"

namespace Vornholt::UI {

namespace {

static_assert(
    Engine::Registered<ButtonSkin, BuyButtonSkin, InfoBoxSkin, InputFieldSkin, ListSkin, NLSTextSkin, TextSkin,
                       NotificationSkin, ProgressBarSkin, SliderSkin, ToggleSkin, CurrencyPanelSkin>);

// A label that the copy lacks is skipped, but where the copy has one the original must have one
// too.
void ResetLabel(const Ref<NLS::NLSText>& label, const Ref<NLS::NLSText>& original) {
    if (!label) return;
    label->OverrideText(original->Text().Content());
    label->SetResourceId(original->ResourceId());
}

}  // namespace

Game::Core::WorldObjectPoolManager* UiPool() {
    using Game::Client::ClientContext;
    return ClientContext::IsAvailable() ? ClientContext::Current().UiPool.get() : nullptr;
}

bool IsAlreadyInstantiated(const Component& component, const SceneObject* parent) {
    return parent && (component.Object() == parent || component.Object()->Parent() == parent);
}

ViewControlSkin& ViewControlSkin::CreateSkin(SceneObject& parent) {
    if (IsAlreadyInstantiated(*this, &parent)) return *this;
    // Without a pool even a pooled skin is simply instantiated.
    auto* pool = IsPooled() ? UiPool() : nullptr;
    const SceneObject* copy = pool ? pool->GetFreeObject(*Object(), &parent) : Instantiate(*Object(), &parent);
    return Engine::Require(copy->GetComponent<ViewControlSkin>());
}

void ViewControlSkin::Return(ViewControlSkin& copy) {
    if (!IsPooled() || !UiPool()) return;
    // `CreateSkin` resets nothing, so the next user relies on this happening before the return.
    copy.ResetTo(*this);
    // The original's object is the key under which `CreateSkin` asks for a copy.
    UiPool()->ReturnObject(Object(), copy.Object());
}

void ButtonSkin::ResetTo(const ViewControlSkin& original) {
    const auto& skin = static_cast<const ButtonSkin&>(original);
    ResetLabel(Label, skin.Label);
    if (Button) {
        // Otherwise a click would still reach the previous control's handlers.
        Button->Click.Clear();
        Button->SetInteractable(skin.Button->Interactable());
    }
    if (Icon) {
        Icon->SetSprite(skin.Icon->Sprite());
        Icon->SetEnabled(skin.Icon->Enabled());
    }
}

void InfoBoxSkin::ResetTo(const ViewControlSkin& original) {
    ResetLabel(Text, static_cast<const InfoBoxSkin&>(original).Text);
}

}  // namespace Vornholt::UI
