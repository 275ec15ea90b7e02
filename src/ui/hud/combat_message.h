#pragma once

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/math/color.h"
#include "engine/math/geometry.h"
#include "protocol/match/server_to_client/effects.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// One flying text. It is busy while its object is active.
class CombatMessage final : public Component {
public:
    CLASS_ENUM(textMovement, int32_t, fallingDownNormal, raisingUpNormal, fallingDownParabel, raisingUpParabel,
               scaleDown, scaleUp);

    float LifeTimeSec = 1;
    float SummingTimeSec = 0;  // for so long, further results of its kind are added to its number
    Vector2 Offset;
    Color DamageColor, RepairColor, DischargeColor, RechargeColor, CreditsColor, ResearchPointsColor;
    Color DamageTakenColor;  // at the player's own tank
    float FontSize = 25, CriticalFontSizeMultiplier = 2;
    float Velocity = 150, Gravity = 250;  // canvas units per second, and per second squared

    /// `Show` chooses it by the kind of the result.
    textMovement Movement = textMovement::fallingDownNormal;

    /// Rewards rise straight up; all else is thrown to one side.
    void Show(SceneObject& origin, const FromServer::CombatInfo& info, bool toTheLeft);
    /// False when the result needs a text of its own.
    bool TryAdd(const SceneObject& origin, const FromServer::CombatInfo& info);

    const SceneObject* OriginWorldObject() const { return origin_.Get(); }
    /// Hangs the text on the origin's point of the screen, with a random offset and a random angle in degrees.
    void CalculateScreenPosition(int xMin, int xMax, int yMin, int yMax, float angleMin, float angleMax);

    float Age() const;
    bool FliesLeft() const { return direction_.X < 0; }
    /// Where its letters stand, in the coordinates of its parent.
    Engine::Rect Place() const;
    /// When two texts meet in one place, the one with the higher number stays.
    float Importance() const;

    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&CombatMessage::LifeTimeSec>);
        f(Member<&CombatMessage::SummingTimeSec>);
        f(Member<&CombatMessage::Offset>);
        f(Member<&CombatMessage::DamageColor>);
        f(Member<&CombatMessage::DamageTakenColor>);
        f(Member<&CombatMessage::RepairColor>);
        f(Member<&CombatMessage::DischargeColor>);
        f(Member<&CombatMessage::RechargeColor>);
        f(Member<&CombatMessage::CreditsColor>);
        f(Member<&CombatMessage::ResearchPointsColor>);
        f(Member<&CombatMessage::FontSize>);
        f(Member<&CombatMessage::CriticalFontSizeMultiplier>);
        f(Member<&CombatMessage::Velocity>);
        f(Member<&CombatMessage::Gravity>);
    }

private:
    void Write();
    Vector2 DisplacementAt(float age) const;
    float ScaleAt(float age) const;

    Ref<SceneObject> origin_;
    FromServer::CombatMessageType type_{};
    float value_ = 0;
    bool isCritical_ = false;
    double creationTime_ = 0;
    Vector2 start_, direction_, size_;
};

}  // namespace Vornholt::UI
