#pragma once

#include <memory>
#include <string>

#include "engine/core/component.h"
#include "engine/math/color.h"
#include "engine/math/quaternion.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// A bar above a unit. This base shows nothing, and stands in for a bar that a template leaves out.
class StatusBar : public Component {
public:
    virtual StatusBar& AdjustMax(int32_t) { return *this; }
    virtual StatusBar& AdjustCurrent(int32_t) { return *this; }
    virtual StatusBar& ChangeBarColor(const Color&) { return *this; }
    virtual StatusBar& Show(bool) { return *this; }
    /// Forgets the unit that it showed before it went back to the pool.
    virtual void Reset() {}

    static void Fields(auto&&) {}
};
using NoStatusBar = StatusBar;

/// Name and level above a unit. This base shows nothing.
class PlayerInformation : public Component {
public:
    virtual PlayerInformation& ChangeDisplayedName(const std::string&) { return *this; }
    virtual PlayerInformation& ChangeTankLevel(int32_t) { return *this; }

    static void Fields(auto&&) {}
};
using NoPlayerInformation = PlayerInformation;

/// All that floats above a unit. It keeps the offset and the rotation of its template, however the unit turns.
class CombiHealthBar final : public Component {
public:
    /// Puts the bar below the unit's object, hidden until `Show`.
    CombiHealthBar& Init(IClientDestructibleObject& unit, const std::string& playerName, bool playersTeam);
    CombiHealthBar& Show(bool show);

    StatusBar& HealthBar() const { return *healthBar_; }
    StatusBar& EnergyBar() const { return *energyBar_; }
    StatusBar& TokenBar() const { return *tokenBar_; }
    UI::PlayerInformation& PlayerInformation() const { return *playerInfo_; }

    /// For developers: off hides all bars.
    static void ToggleShowHealthbarsDevButton(bool show) { shownForDevelopers_ = show; }

    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&CombiHealthBar::healthBar_>);
        f(Member<&CombiHealthBar::energyBar_>);
        f(Member<&CombiHealthBar::tokenBar_>);
        f(Member<&CombiHealthBar::playerInfo_>);
    }

private:
    static inline bool shownForDevelopers_ = true;

    Ref<StatusBar> healthBar_, energyBar_, tokenBar_;
    Ref<UI::PlayerInformation> playerInfo_;
    std::weak_ptr<IClientDestructibleObject> unit_;
    Ref<Engine::CanvasGroup> canvasGroup_;
    Vector3 offset_;
    Quaternion rotation_;
    bool shouldBeShown_ = false;
};

}  // namespace Vornholt::UI
