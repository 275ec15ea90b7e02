#pragma once

#include <optional>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/ui/pointer_event.h"
#include "game/core/engine_names.h"

namespace Engine {
class Rectangle;
class ScrollView;
}  // namespace Engine

namespace Vornholt::UI {

/// What the two kinds of hand-filled lists share: rows made from a template, a scroll view, and finding the clicked
/// row.
class RowList : public Component, public Engine::PointerClickHandler {
public:
    Ref<SceneObject> ListItemObjectTemplate;
    Ref<Engine::ScrollView> ScrollRect;  // none: the list does not scroll
    Ref<SceneObject> ContentTransform;  // the parent of the rows; none: the scroll view's content, else the list itself
    float ScrollToItemAnimationTime = 1;
    bool PlayClickSoundOnItemSelect = true;

    /// Scrolls smoothly and just so far that the row is in view.
    void ScrollToItem(SceneObject* row);
    /// At the end of the frame, when the rows are laid out.
    void ScrollToTop();

    void OnPointerClick(Engine::PointerEvent& event) override;

    static void Fields(auto&& f) {
        f(Member<&RowList::ListItemObjectTemplate>);
        f(Member<&RowList::ScrollRect>);
        f(Member<&RowList::ContentTransform>);
        f(Member<&RowList::ScrollToItemAnimationTime>);
        f(Member<&RowList::PlayClickSoundOnItemSelect>);
    }

protected:
    /// An index that names no shown item clears the selection.
    virtual void SetItemSelected(int index) = 0;
    virtual size_t ShownCount() const = 0;

    /// Makes rows from the template, or destroys the last ones.
    void ResizeRows(size_t count);

    std::vector<Ref<SceneObject>> rows_;

private:
    Engine::Routine LateScrollTo(float targetY);
    Engine::Routine LateScrollToTop();
};

}  // namespace Vornholt::UI
