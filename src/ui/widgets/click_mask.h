#pragma once

#include <string>
#include <vector>

#include "engine/ui/canvas.h"
#include "ui/framework/view.h"

namespace Vornholt::UI {

/// Covers its rectangle with four shades that leave a hole over one named object, and follows that object. A tutorial
/// whose object does not appear is aborted, so that nobody is locked in.
class ClickMask final : public ViewControl {
public:
    Bound<std::string> ClickableArea;
    Ref<Engine::Rectangle> Hole, Top, Bottom, Left, Right;  // directly below the mask
    Ref<Engine::CanvasGroup> Group;                         // unseen until the object is found
    std::vector<Ref<Engine::Rectangle>> Boxes;              // hints around the hole, which are kept on the screen
    /// For an object in a pop-up that opens late: lets touches through meanwhile, and gives up only when there has been
    /// no pop-up for some seconds.
    bool KeepsLooking = false;

    void SetClickableArea(const std::string& objectName);

    void OnWake() override;
    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Extends<ClickMask, ViewControl>);
        f(Member<&ClickMask::ClickableArea>);
        f(Member<&ClickMask::Hole>);
        f(Member<&ClickMask::Top>);
        f(Member<&ClickMask::Bottom>);
        f(Member<&ClickMask::Left>);
        f(Member<&ClickMask::Right>);
        f(Member<&ClickMask::Group>);
        f(Member<&ClickMask::Boxes>);
        f(Member<&ClickMask::KeepsLooking>);
    }

private:
    void CreateBindings() override;
    bool FindTarget();
    Engine::Routine Search();
    bool HasWaitedInVain();
    void PlaceHole(const Engine::Rect& hole);

    std::string targetName_;
    Ref<SceneObject> target_;
    Engine::RoutineHandle search_;
    float secondsWithoutPopUp_ = 0;
    std::vector<Vector2> boxPositions_;  // as in the layout
};

}  // namespace Vornholt::UI
