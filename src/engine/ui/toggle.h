#pragma once

#include <vector>

#include "engine/ui/control.h"
#include "engine/ui/widget_event.h"

namespace Engine {

class ToggleGroup;

/// On or off.
class Toggle : public Control, public PointerClickHandler {
public:
    bool IsOn() const { return isOn_; }
    void SetOn(bool on);
    /// Without an event of its own.
    void SetSilently(bool on);

    /// The new state, changed by the player or by code.
    WidgetEvent<bool> Changed;

    ToggleGroup* Group() const { return group_.Get(); }
    void SetGroup(const Ref<ToggleGroup>& group);

    void OnPointerClick(PointerEvent& event) override;
    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f(Extends<Toggle, Control>);
        f(Member<&Toggle::isOn_>);
        f(Member<&Toggle::mark_>);
        f(Member<&Toggle::group_>);
        f(Member<&Toggle::Changed>);
    }

private:
    void ShowMark();
    void Join();
    void SwitchOffOthers();

    bool isOn_ = false;
    Ref<Graphic> mark_;  // seen while it is on
    Ref<ToggleGroup> group_;
};

/// At most one of its toggles is on: the one switched on last.
class ToggleGroup final : public Component {
public:
    bool AllowNone = false;  // else the one that is on can only be switched off by another one

    /// The one that is on.
    Toggle* Active() const;

    static void Fields(auto&& f) { f(Member<&ToggleGroup::AllowNone>); }

private:
    friend class Toggle;
    std::vector<Toggle*> toggles_;
};

}  // namespace Engine
