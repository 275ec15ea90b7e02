#pragma once

#include <memory>
#include <string>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/math/color.h"
#include "engine/math/geometry.h"
#include "engine/math/quaternion.h"
#include "engine/render/active_list.h"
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

/// Name and level above a unit. This base shows nothing.
class PlayerInformation : public Component {
public:
    /// Takes the name that the server gives the player; a bot's name is shown in the player's language.
    virtual PlayerInformation& ChangeDisplayedName(const std::string&) { return *this; }
    virtual PlayerInformation& ChangeTankLevel(int32_t) { return *this; }
    /// Around the letters, in the coordinates of the health bar.
    virtual Engine::Rect NameRect() const { return {}; }
    virtual void SetNameAlpha(float) {}

    static void Fields(auto&&) {}
};

/// All that floats above a unit, as long as that is in the match. It keeps the offset and the rotation of its template,
/// however the unit turns, and its size on the screen, however far away the unit is.
class CombiHealthBar final : public Component, public Engine::ActiveList<CombiHealthBar> {
public:
    static constexpr float ScreenHeight = 750;  // in its canvas units

    /// How it makes room for other bars.
    struct Arrangement {
        float Lift = 0;  // canvas units up the screen
        float Alpha = 1, NameAlpha = 1;
    };

    /// Puts the bar below the unit's object.
    void Init(ClientDestructibleObject& unit, const std::string& playerName, bool playersTeam);

    UI::PlayerInformation& PlayerInformation() const { return *playerInfo_; }

    /// Null while the bar is hidden.
    std::shared_ptr<ClientDestructibleObject> ShownUnit() const;
    /// From the unit, in metres.
    const Vector3& Offset() const { return offset_; }
    /// Around all but the name, in its own coordinates.
    const Engine::Rect& PlateRect() const { return plateRect_; }
    /// The bar glides to its new place.
    void SetArrangement(const Arrangement& arrangement) { wanted_ = arrangement; }

    /// For developers: off hides all bars.
    static void ToggleShowHealthbarsDevButton(bool show) { shownForDevelopers_ = show; }

    void OnEnable() override { Add(this); }
    void OnDisable() override { Remove(this); }
    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&CombiHealthBar::healthBar_>);
        f(Member<&CombiHealthBar::energyBar_>);
        f(Member<&CombiHealthBar::tokenBar_>);
        f(Member<&CombiHealthBar::playerInfo_>);
        f(Member<&CombiHealthBar::plate_>);
    }

private:
    struct Points {
        int32_t Current = 0, Maximum = 0;
        bool operator==(const Points&) const = default;
    };

    void ShowStateOf(ClientDestructibleObject& unit);
    void ReturnToPool();
    void Place(const Vector3& position);

    static inline bool shownForDevelopers_ = true;

    Ref<StatusBar> healthBar_, energyBar_, tokenBar_;
    Ref<UI::PlayerInformation> playerInfo_;
    Ref<Engine::Rectangle> plate_;  // none: the bar's own rectangle
    Engine::Rect plateRect_;
    Arrangement wanted_, shown_;
    std::weak_ptr<ClientDestructibleObject> unit_;
    Engine::Subscription unitRemoved_;
    Points hull_;         // as shown
    int32_t level_ = -1;  // as shown
    Ref<Engine::CanvasGroup> canvasGroup_;
    Vector3 offset_;
    Quaternion rotation_;
};

}  // namespace Vornholt::UI
