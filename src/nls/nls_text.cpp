/*
 * Keeps a text widget in step with the language: from waking to destruction the component listens
 * to the store and writes the text of its id again at a change. An empty id means that the
 * widget's words are left alone.
 */
#include "nls/nls_text.h"

#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/ui/text.h"
#include "nls/nls_adapter.h"

namespace Vornholt::NLS {

namespace {

static_assert(Engine::Registered<NLSText>);

std::string PathOf(const Engine::SceneObject& object) {
    return object.Parent() ? PathOf(*object.Parent()) + " > " + object.Name() : object.Name();
}

}  // namespace

void NLSText::SetResourceId(std::string_view resourceId) {
    resourceId_ = resourceId;
    UpdateDisplay();
}

void NLSText::OverrideText(const std::string& text) {
    // Without this the next change of language would overwrite the given words.
    resourceId_.clear();
    Text().SetContent(text);
}

void NLSText::UpdateDisplay() {
    if (!resourceId_.empty()) Text().SetContent(Localize(resourceId_));
}

Engine::Text& NLSText::Text() const {
    if (auto* text = Object()->GetComponent<Engine::Text>()) return *text;
    throw std::logic_error(
        Engine::Format("NativeLanguageSupportText can only be used in connection with a text component. Worldobject "
                       "'{0}' does not have a text component.",
                       PathOf(*Object())));
}

void NLSText::OnWake() {
    // An id that came in through `Fields` hasn't passed `SetResourceId`, so it is first shown
    // here.
    UpdateDisplay();
    NLSAdapter::LocalizationManager().PrimaryLanguageChanged.Add(this, &NLSText::UpdateDisplay);
}

void NLSText::OnDestroy() {
    NLSAdapter::LocalizationManager().PrimaryLanguageChanged.Remove(this, &NLSText::UpdateDisplay);
}

}  // namespace Vornholt::NLS
