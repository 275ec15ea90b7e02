#include "ui/hud/tutorial_input_layer.h"

#include <algorithm>

#include "client/context/audio_controller.h"
#include "engine/core/field_table.h"
#include "engine/render/screen.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

using Engine::PointerEvent;
using Engine::PointerHit;

namespace {

static_assert(Engine::Registered<TutorialInputLayer>);

std::vector<PointerHit> AllHits(const PointerEvent& event) {
    std::vector<PointerHit> hits;
    Engine::EventSystem::RaycastAll(event, hits);
    return hits;
}

bool LiesIn(const SceneObject* object, const SceneObject* ancestor) {
    while (object && object != ancestor) object = object->Parent();
    return object != nullptr;
}

}  // namespace

TutorialInputLayer& TutorialInputLayer::Current() {
    return RequireSceneSingleton(FindSceneSingleton<TutorialInputLayer>("TutorialLayer"), "No TutorialLayer found");
}

bool TutorialInputLayer::LayerEnabled() const { return Canvas->ActiveSelf(); }

void TutorialInputLayer::SetLayerEnabled(bool enabled) {
    Canvas->SetActive(enabled);
    if (TutorialMask) TutorialMask->Object()->SetActive(enabled);
}

bool TutorialInputLayer::ShowMask() const { return TutorialMask && TutorialMask->Enabled(); }

void TutorialInputLayer::SetShowMask(bool show) {
    if (TutorialMask) TutorialMask->SetEnabled(show);
}

SceneObject* TutorialInputLayer::AllowedWorldObject() const { return allowedWorldObject_.Get(); }

void TutorialInputLayer::SetAllowedWorldObject(SceneObject* control) {
    if (allowedWorldObject_ != control) allowedPointers_.clear();
    allowedWorldObject_ = control;
    FitMask();
}

/// The control may move, and the window may be resized.
void TutorialInputLayer::OnLateFrame() {
    if (LayerEnabled()) FitMask();
}

/// Lays the mask's picture exactly over the control; its dark edge covers the rest of the screen.
void TutorialInputLayer::FitMask() {
    if (!TutorialMask) return;
    if (Engine::Texture* picture = TutorialMask->Texture()) picture->Wrap = Engine::Texture::WrapMode::Clamp;
    const auto* control = allowedWorldObject_ ? allowedWorldObject_->GetComponent<Engine::Rectangle>() : nullptr;
    const auto corners = control ? control->WorldCorners() : std::array<Vector3, 4>();
    Engine::Bounds bounds{corners[0], corners[0]};
    for (const Vector3& corner : corners) bounds.Include(corner);
    const Vector3 size = bounds.Size();
    if (!(size.X > 0 && size.Y > 0)) return TutorialMask->SetTextureRect({});
    TutorialMask->SetTextureRect({-bounds.Min.X / size.X, -bounds.Min.Y / size.Y,
                                  static_cast<float>(Engine::Screen::Width) / size.X,
                                  static_cast<float>(Engine::Screen::Height) / size.Y});
}

void TutorialInputLayer::FireOnUserInput(PointerEvent* event) { OnUserInput.Raise(*this, event); }

void TutorialInputLayer::ForceEndDrag() {
    if (lastDragEvent_) OnEndDrag(*lastDragEvent_);
}

/// For events that begin something: admits the pointer if it hits the allowed control.
bool TutorialInputLayer::CheckLimits(bool limit, const PointerEvent& event) {
    if (!allowedWorldObject_) return false;
    if (!LimitEvents || !limit) return true;
    const auto isAllowed = [this](const PointerHit& hit) {
        return LiesIn(hit.Object.Get(), allowedWorldObject_.Get());
    };
    allowedPointers_.erase(event.Id);
    if (std::ranges::any_of(AllHits(event), isAllowed)) allowedPointers_.insert(event.Id);
    return allowedPointers_.contains(event.Id);
}

bool TutorialInputLayer::IsAllowedPointer(bool limit, const PointerEvent& event) const {
    return !LimitEvents || !limit || allowedPointers_.contains(event.Id);
}

/// To the first object, from the allowed control downwards, that handles such events.
template <class Handler>
void TutorialInputLayer::Forward(void (Handler::*handle)(PointerEvent&), PointerEvent& event) {
    Handler* handler = allowedWorldObject_ ? allowedWorldObject_->GetComponentInChildren<Handler>() : nullptr;
    if (handler) Engine::EventSystem::Execute(dynamic_cast<Component&>(*handler).Object(), handle, event);
}

void TutorialInputLayer::OnPointerDown(PointerEvent& event) {
    if (!PointerDownEnabled || !CheckLimits(LimitPointerDown, event)) return;
    Forward(&PointerDownHandler::OnPointerDown, event);
    if (WaitEvent == WaitEventType::PointerDown) FireOnUserInput(&event);
}

void TutorialInputLayer::OnPointerUp(PointerEvent& event) {
    if (!PointerUpEnabled || !IsAllowedPointer(LimitPointerUp, event)) return;
    Forward(&PointerUpHandler::OnPointerUp, event);
    if (WaitEvent == WaitEventType::PointerUp) FireOnUserInput(&event);
}

void TutorialInputLayer::OnPointerClick(PointerEvent& event) {
    if (!PointerClickEnabled || (DisableClickDuringDrag && isDragging_) || !CheckLimits(LimitPointerClick, event))
        return;
    const std::vector<PointerHit> hits = AllHits(event);
    const auto ownHit = std::ranges::find(hits, allowedWorldObject_, &PointerHit::Object);
    if (ownHit != hits.end()) event.Hit = *ownHit;
    Forward(&PointerClickHandler::OnPointerClick, event);
    if (WaitEvent != WaitEventType::PointerClick && WaitEvent != WaitEventType::PointerClickOrEndDrag) return;
    PlayClickSound();
    FireOnUserInput(&event);
}

void TutorialInputLayer::OnBeginDrag(PointerEvent& event) {
    isDragging_ = true;
    lastDragEvent_ = &event;
    if (!BeginDragEnabled || !CheckLimits(LimitBeginDrag, event)) return;
    Forward(&BeginDragHandler::OnBeginDrag, event);
    if (WaitEvent == WaitEventType::BeginDrag) FireOnUserInput(&event);
}

void TutorialInputLayer::OnDrag(PointerEvent& event) {
    lastDragEvent_ = &event;
    if (!DragEnabled || !IsAllowedPointer(LimitDrag, event)) return;
    Forward(&DragHandler::OnDrag, event);
    if (WaitEvent == WaitEventType::Drag) FireOnUserInput(&event);
}

void TutorialInputLayer::OnEndDrag(PointerEvent& event) {
    if (!std::exchange(isDragging_, false) || !EndDragEnabled || !IsAllowedPointer(LimitEndDrag, event)) return;
    Forward(&EndDragHandler::OnEndDrag, event);
    if (WaitEvent == WaitEventType::EndDrag || WaitEvent == WaitEventType::PointerClickOrEndDrag)
        FireOnUserInput(&event);
}

}  // namespace Vornholt::UI
