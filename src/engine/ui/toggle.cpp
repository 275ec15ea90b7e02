/*
 * Keeps a toggle's state, its mark and the other toggles of its group in step. A toggle joins the
 * group's list when enabled and leaves it when disabled, so only listed ones are switched off by
 * others. SetOn raises its event last, when the mark and the group are already settled.
 */
#include "engine/ui/toggle.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/graphic.h"

namespace Engine {

namespace {
static_assert(Registered<Toggle>);
static_assert(Registered<ToggleGroup>);
}  // namespace

void Toggle::ShowMark() {
    if (mark_) mark_->SetEnabled(isOn_);
}

void Toggle::SetSilently(bool on) {
    isOn_ = on;
    ShowMark();
    SwitchOffOthers();
}

void Toggle::SetOn(bool on) {
    if (on == isOn_) return;
    SetSilently(on);
    Changed.Raise(on);
}

void Toggle::SwitchOffOthers() {
    if (!isOn_ || !group_ || !IsActive()) return;
    // A copy, since SetOn raises the other's event, and its listeners may change the group's list.
    // The other one is off by then, so it does not come back here.
    const std::vector<Toggle*> toggles = group_->toggles_;
    for (Toggle* other : toggles) {
        if (other != this) other->SetOn(false);
    }
}

void Toggle::SetGroup(const Ref<ToggleGroup>& group) {
    if (group_) std::erase(group_->toggles_, this);
    group_ = group;
    if (IsActive()) Join();
}

void Toggle::Join() {
    if (!group_) return;
    group_->toggles_.push_back(this);
    SwitchOffOthers();
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (!Interactable() || (isOn_ && group_ && !group_->AllowNone)) return;
    SetOn(!isOn_);
}

void Toggle::OnEnable() {
    Control::OnEnable();
    ShowMark();
    Join();
}

void Toggle::OnDisable() {
    Control::OnDisable();
    if (group_) std::erase(group_->toggles_, this);
}

Toggle* ToggleGroup::Active() const {
    const auto on = std::ranges::find_if(toggles_, &Toggle::IsOn);
    return on == toggles_.end() ? nullptr : *on;
}

}  // namespace Engine
