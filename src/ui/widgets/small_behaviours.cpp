#include "ui/widgets/small_behaviours.h"

#include <cmath>

#include "client/context/client_statics.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/render/screen.h"
#include "engine/ui/event_system.h"
#include "engine/ui/layout.h"
#include "engine/ui/raycaster.h"
#include "engine/ui/text.h"
#include "game/core/app_info.h"

namespace Vornholt::UI {

using Engine::EventSystem;
using Engine::PointerEvent;
using Engine::Time;

namespace {

static_assert(
    Engine::Registered<RotateUI, VersionText, Shrink, AnimationEventForwarder, PositionMarkerAnimator, FitToSpriteSize,
                       ClickToggleActive, DynamicHeightButton, ForwardClickEvents, ForwardDragEvents>);
const Engine::AnimationOperation forward("OnAnimationEvent", &AnimationEventForwarder::OnAnimationEvent);

/// The target may be a part of a control, such as its label.
template <class Handler>
void Forward(SceneObject* target, void (Handler::*handle)(PointerEvent&), PointerEvent& event) {
    EventSystem::Execute(EventSystem::Receiver<Handler>(target), handle, event);
}

}  // namespace

void RotateUI::OnFrame() {
    const float angle = Object()->LocalRotation().EulerAngles().Z - Speed * Time::FrameTime();
    Object()->SetLocalRotation(Quaternion::Euler({0, 0, angle}));
}

void VersionText::OnStart() {
    Engine::Require(Object()->GetComponent<Engine::Text>()).SetContent(Game::Core::AppInfo::publicVersionShort());
}

void Shrink::OnFrame() {
    const float middle = float(Engine::Screen::Width) / 2;
    const float distance = std::abs(Object()->Position().X - middle) / middle;
    Object()->SetLocalScale(Vector3::One * Engine::Lerp(1, ShrunkSize, distance));
}

float& PositionMarkerAnimator::Along(Vector3& position) const {
    return WhichAxis == TransformAlongAxis::X   ? position.X
           : WhichAxis == TransformAlongAxis::Y ? position.Y
                                                : position.Z;
}

void PositionMarkerAnimator::OnStart() {
    Vector3 position = Object()->LocalPosition();
    start_ = Along(position);
}

void PositionMarkerAnimator::OnLateFrame() {
    seconds_ += Time::FrameTime();
    Vector3 position = Object()->LocalPosition();
    Along(position) = start_ * (1 - 0.5f * std::sin(Speed * seconds_));
    Object()->SetLocalPosition(position);
}

void FitToSpriteSize::OnFrame() {
    const Engine::Sprite* sprite = ReferenceImage ? ReferenceImage->Sprite() : nullptr;
    if (!sprite) return;
    Vector2 size{sprite->Rect.Width, sprite->Rect.Height};
    if (size.X == 0 && sprite->Texture) size = {float(sprite->Texture->Width()), float(sprite->Texture->Height())};
    size = size + Vector2{Margin, Margin};
    const float shorter = std::min(size.X, size.Y);
    if (shorter > 0) Engine::Rectangle::Of(*Object()).SetSizeDelta(size * (TargetSize / shorter));
}

void DynamicHeightButton::OnStart() {
    const float height = std::max(Game::Client::ClientStatics::ConvertMillimeterToEngineUnits(5), 50.f);
    auto& element = Engine::Require(Object()->GetComponent<Engine::LayoutElement>());
    element.SetMinimum(Engine::Axis::Vertical, height);
    element.SetPreferred(Engine::Axis::Vertical, height);
}

void ForwardClickEvents::CreateBindings() {
    Bind(Before, [this](const Command& command) { before_ = command; });
}

SceneObject* ForwardClickEvents::FindTarget(PointerEvent& event) {
    auto* raycaster = Object()->GetComponentInParent<Engine::CanvasRaycaster>();
    if (Target || !raycaster) return Target.Get();
    std::vector<Engine::PointerHit> hits;
    raycaster->Raycast(event, hits);
    const auto behind = std::ranges::find_if(hits, [this](const auto& hit) { return hit.Object != Object(); });
    if (behind == hits.end() || !EventSystem::Receiver<Engine::PointerClickHandler>(behind->Object.Get()))
        return nullptr;
    event.Hit = *behind;
    Target = behind->Object;
    return Target.Get();
}

void ForwardClickEvents::OnPointerDown(PointerEvent& event) {
    Forward(FindTarget(event), &PointerDownHandler::OnPointerDown, event);
}

void ForwardClickEvents::OnPointerUp(PointerEvent& event) {
    Forward(FindTarget(event), &PointerUpHandler::OnPointerUp, event);
}

void ForwardClickEvents::OnPointerClick(PointerEvent& event) {
    const Ref<SceneObject> target = FindTarget(event);
    if (!target) return;  // the finger met a gap between buttons
    if (const Command before = before_) before->Execute();
    Forward(target.Get(), &PointerClickHandler::OnPointerClick, event);
}

void ForwardDragEvents::OnBeginDrag(PointerEvent& event) {
    EventSystem::Execute(Target.Get(), &BeginDragHandler::OnBeginDrag, event);
}

void ForwardDragEvents::OnDrag(PointerEvent& event) { EventSystem::Execute(Target.Get(), &DragHandler::OnDrag, event); }

void ForwardDragEvents::OnEndDrag(PointerEvent& event) {
    EventSystem::Execute(Target.Get(), &EndDragHandler::OnEndDrag, event);
}

}  // namespace Vornholt::UI
