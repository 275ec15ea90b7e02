/*
 * Looks up a scene object by name and lays the shades around its bounds in every late frame that
 * has a target. A new name is tried at once; after a failure either a routine repeats the lookup
 * over the next frames or, with KeepsLooking, the late-frame step does. That step also shows the
 * group and pulls the hint boxes onto the canvas.
 */
#include "ui/widgets/click_mask.h"

#include "client/context/client_context.h"
#include "client/context/navigation.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "ui/widgets/custom_canvas_scaler.h"

namespace Vornholt::UI {

using Engine::Rect;
using Engine::Rectangle;

namespace {

static_assert(Engine::Registered<ClickMask>);

constexpr int attempts = 20;  // one in each frame
constexpr float mostSecondsWithoutPopUp = 5;

}  // namespace

// Box positions must be recorded here, before late frames shift them. Without KeepsLooking the
// mask blocks touches from the start, though still invisible, and the empty hole lets the top and
// bottom shades meet.
void ClickMask::OnWake() {
    Group->SetAlpha(0);
    Group->SetBlocksRays(!KeepsLooking);
    for (const Ref<Rectangle>& box : Boxes) boxPositions_.push_back(box->AnchoredPosition());
    PlaceHole({});
}

void ClickMask::CreateBindings() {
    Bind(ClickableArea, [this](const std::string& name) { SetClickableArea(name); });
}

void ClickMask::SetClickableArea(const std::string& objectName) {
    // A search left running would have spent some of its attempts on the former name.
    search_.Stop();
    targetName_ = objectName;
    if (!FindTarget() && !KeepsLooking) search_ = StartRoutine(Search());
}

bool ClickMask::FindTarget() {
    SceneObject* found = targetName_.empty() ? nullptr : SceneObject::Find(targetName_);
    if (found) target_ = found;
    return found;
}

Engine::Routine ClickMask::Search() {
    for (int attempt = 0; attempt < attempts; ++attempt) {
        co_await Engine::EndOfFrame();
        if (FindTarget()) co_return;
    }
    ClientContext::Current().HighlightManager.ClearHighlights();
}

// Adds up frame times, so it must run at most once a frame.
bool ClickMask::HasWaitedInVain() {
    const auto& popUps = ClientContext::Current().PopUpManager;
    const bool hasPopUp = popUps && !popUps->IsPopUpQueueEmpty();
    secondsWithoutPopUp_ = hasPopUp ? 0 : secondsWithoutPopUp_ + Engine::Time::FrameTime();
    return secondsWithoutPopUp_ > mostSecondsWithoutPopUp;
}

void ClickMask::OnLateFrame() {
    // The object may be built anew under the same name, with its screen.
    const bool hasTarget = (target_ && target_->IsActive()) || ((KeepsLooking || !search_.IsRunning()) && FindTarget());
    if (hasTarget || KeepsLooking) {
        Group->SetAlpha(hasTarget ? 1 : 0);
        Group->SetBlocksRays(hasTarget);
    } else if (Group->Alpha() > 0 && !search_.IsRunning()) {
        search_ = StartRoutine(Search());
    }
    if (!hasTarget) {
        if (KeepsLooking && HasWaitedInVain()) ClientContext::Current().HighlightManager.ClearHighlights();
        return;
    }

    PlaceHole(Rectangle::Of(*target_).BoundsIn(*Object()));
    const auto* scaler = Object()->GetComponentInParent<CustomCanvasScaler>();
    for (size_t i = 0; scaler && i < Boxes.size(); ++i) {
        if (!Boxes[i]->IsActive()) continue;
        // Starting from the layout position keeps the shifts of earlier frames from adding up.
        Boxes[i]->SetAnchoredPosition(boxPositions_[i]);
        scaler->KeepInside(*Boxes[i]);
    }
}

/// In the mask's own coordinates. The shades reach far beyond it, over the borders of a wide screen.
void ClickMask::PlaceHole(const Rect& hole) {
    constexpr float far = 4000;
    const auto place = [](Rectangle& part, const Rect& area) {
        part.SetSizeDelta({area.Width, area.Height});
        part.SetAnchoredPosition({area.X + area.Width / 2, area.Y + area.Height / 2});
    };
    place(*Hole, hole);
    // Left and right have just the hole's height, so the shades do not overlap. A hole from x 100
    // to 150 puts Left at -3900 to 100 and Right at 150 to 4150.
    place(*Top, {-far, hole.Y + hole.Height, 2 * far, far});
    place(*Bottom, {-far, hole.Y - far, 2 * far, far});
    place(*Left, {hole.X - far, hole.Y, far, hole.Height});
    place(*Right, {hole.X + hole.Width, hole.Y, far, hole.Height});
}

}  // namespace Vornholt::UI
