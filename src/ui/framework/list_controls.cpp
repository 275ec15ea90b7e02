/*
 * Fills lists with one entry per element; subclasses change the template choice through
 * `TemplateOf` and react to the finished entries through `OnShown`.
 */
#include "ui/framework/list_controls.h"

#include <stdexcept>

#include "engine/animation/animator.h"
#include "engine/core/field_table.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<ListControl, AnimatedListControl, ExtendedListControl>);
}

void ListControl::CreateBindings() {
    Bind(Elements, [this](const BoundList& elements) {
        entries_.Show(elements, SkinInstance() ? *SkinInstance()->Content : *Object(),
                      [this](const BindingSource& element) -> SceneObject& { return TemplateOf(element); });
        OnShown(entries_);
    });
}

auto AnimatedListControl::AnimatorsChanged()
    -> Engine::Event<AnimationAction, const std::vector<Ref<Engine::Animator>>&>& {
    // One event serves every `AnimatedListControl`, so listeners tell the lists apart by the
    // action.
    static Engine::Event<AnimationAction, const std::vector<Ref<Engine::Animator>>&> event;
    return event;
}

void AnimatedListControl::OnShown(const EntryList& entries) {
    std::vector<Ref<Engine::Animator>> animators;
    // An entry without animator still adds a null, which keeps positions equal to those of the
    // entries.
    for (const SceneObject* entry : entries.Objects()) animators.emplace_back(entry->GetComponent<Engine::Animator>());
    AnimatorsChanged().Raise(Action, animators);
}

SceneObject& ExtendedListControl::TemplateOf(const BindingSource& element) const {
    const std::string id = Engine::Require(element.As<ITemplateViewModel>()).TemplateId();
    // The first definition with the id wins if there are duplicates. An element that is no
    // `ITemplateViewModel` fails in `Require` above.
    const auto found = std::ranges::find(ItemTemplates, id, &ItemTemplateDefinition::TemplateId);
    if (found == ItemTemplates.end()) throw std::invalid_argument(Describe(*this) + " has no template \"" + id + '"');
    return *found->Template;
}

}  // namespace Vornholt::UI
