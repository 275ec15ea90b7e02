/*
 * Runs one flying text from the result that starts it to the end of its lifetime. A table with a
 * row for each kind of result decides the colour, whether the number is written, which words
 * follow, and whether the text rises or is thrown aside. Show resets the state, writes the text
 * and fixes start and direction; after that each late frame computes place and scale from the age
 * alone, so the frame rate does not bend the path. Results added later rewrite the number but
 * change neither the flight nor the clock.
 */
#include "ui/hud/combat_message.h"

#include <cmath>
#include <limits>
#include <numbers>
#include <optional>

#include "engine/core/field_table.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "engine/ui/text.h"
#include "nls/static_string_resource.h"
#include "ui/hud/hud_context.h"

namespace Vornholt::UI {

using FromServer::CombatMessageType;

namespace {

static_assert(Engine::Registered<CombatMessage>);

struct Look {
    CombatMessageType Type;
    // A pointer to a member, so that the table can be constant while the colours themselves are
    // set on each message.
    Color CombatMessage::*Tint;
    bool ShowsValue;
    std::optional<NLS::StaticString> Words{};
    // Having a height at all is what marks a reward, not its value: credits start at 0 and still
    // rise. Research points start 30 higher, which keeps them apart from credits shown at the same
    // point.
    std::optional<int> RisesFrom{};  // the height at which a reward starts
};

constexpr Look looks[] = {
    {CombatMessageType::Damage, &CombatMessage::DamageColor, true},
    {CombatMessageType::Repair, &CombatMessage::RepairColor, true},
    {CombatMessageType::Discharge, &CombatMessage::DischargeColor, true},
    {CombatMessageType::Recharge, &CombatMessage::RechargeColor, true},
    {CombatMessageType::Credits, &CombatMessage::CreditsColor, true, StaticStringResource::CombatMessageCredits, 0},
    {CombatMessageType::Protected, &CombatMessage::DamageColor, false, StaticStringResource::CombatMessageProtected},
    {CombatMessageType::Ricochet, &CombatMessage::DamageColor, false, StaticStringResource::CombatMessageRicochet},
    {CombatMessageType::Invincible, &CombatMessage::DamageColor, false, StaticStringResource::CombatMessageInvincible},
    {CombatMessageType::ResearchPoints, &CombatMessage::ResearchPointsColor, true,
     StaticStringResource::CombatMessageResearchPoints, 30},
};
// Rows are looked up by their type, so a new kind of result needs its row at the matching place.
static_assert(Engine::RowsFollowEnum(looks, &Look::Type));

bool IsCriticalHit(const FromServer::CombatInfo& info) {
    return info.Critical && info.MessageType == CombatMessageType::Damage;
}

}  // namespace

// A pooled text still carries its last use, so all that Write reads is replaced before it is
// called.
void CombatMessage::Show(SceneObject& origin, const FromServer::CombatInfo& info, bool toTheLeft) {
    origin_ = &origin;
    type_ = info.MessageType;
    value_ = std::abs(info.Value);
    isCritical_ = IsCriticalHit(info);
    creationTime_ = Engine::Time::GameTime();
    Object()->SetActive(true);
    Write();

    const std::optional<int> height = Engine::At(looks, type_).RisesFrom;
    Movement = height ? textMovement::raisingUpNormal : textMovement::fallingDownParabel;
    // Angles are in degrees, counted from the right: 50 to 65 flies up and to the right, 115 to
    // 130 up and to the left, 90 straight up.
    if (height) {
        CalculateScreenPosition(0, 0, *height, *height, 90, 90);
    } else if (toTheLeft) {
        CalculateScreenPosition(-20, -14, 0, 25, 115, 130);
    } else {
        CalculateScreenPosition(15, 20, 0, 25, 50, 65);
    }
}

// Critical hits are never merged, neither as the old text nor as the new result, so each keeps its
// own large number. The age counts from Show and additions do not renew it, so steady fire begins
// a new text every SummingTimeSec; at 0 nothing is ever added.
bool CombatMessage::TryAdd(const SceneObject& origin, const FromServer::CombatInfo& info) {
    const bool isAlike = origin_ == &origin && type_ == info.MessageType && !isCritical_ && !IsCriticalHit(info);
    if (!isAlike || Age() >= SummingTimeSec) return false;
    value_ += std::abs(info.Value);
    Write();
    return true;
}

void CombatMessage::Write() {
    const Look& look = Engine::At(looks, type_);
    std::string words = look.ShowsValue ? std::to_string(Engine::ToInt(value_)) : "";
    if (look.Words) words += (*look.Words)();
    if (isCritical_) words += StaticStringResource::CombatMessageCritical();
    const ClientTank* tank = FindPlayerTank();
    const bool hurtsPlayer = type_ == CombatMessageType::Damage && tank && origin_ == tank->UnitObject();

    auto& text = Engine::Require(Object()->GetComponent<Engine::Text>());
    text.SetContent(words);
    text.SetColor(hurtsPlayer ? DamageTakenColor : this->*look.Tint);
    text.SetSize(isCritical_ ? std::trunc(FontSize * CriticalFontSizeMultiplier) : FontSize);
    // Measured last, since the width depends on the content and the size set above.
    size_ = {text.PreferredWidth(), text.Size() * 0.75f};  // digits fill neither the top nor the bottom of a line
}

void CombatMessage::CalculateScreenPosition(int xMin, int xMax, int yMin, int yMax, float angleMin, float angleMax) {
    Engine::Random& random = Engine::Random::Effects();
    const float angle = random.Range(angleMin, angleMax) * std::numbers::pi_v<float> / 180;
    start_ = Offset + Vector2{float(random.Range(xMin, xMax)), float(random.Range(yMin, yMax))};
    direction_ = {std::cos(angle), std::sin(angle)};

    // The point on the screen is taken once. The text does not follow if the origin or the camera
    // moves afterwards.
    const Vector3 onScreen = Engine::Require(Engine::Camera::Main()).WorldToViewport(origin_->Position());
    Engine::Rectangle& rectangle = Engine::Rectangle::Of(*Object());
    rectangle.SetAnchors({onScreen.X, onScreen.Y}, {onScreen.X, onScreen.Y});
    rectangle.SetAnchoredPosition(start_);
}

float CombatMessage::Age() const { return std::max(Engine::Time::GameTime() - creationTime_, 0.0); }

// The scale is left out, which fits the movements that Show chooses, as both keep it at 1.
Engine::Rect CombatMessage::Place() const {
    const Vector3 middle = Object()->LocalPosition();
    return {middle.X - size_.X / 2, middle.Y - size_.Y / 2, size_.X, size_.Y};
}

// Rewards outrank every number, so a hit cannot push them out.
float CombatMessage::Importance() const {
    return Engine::At(looks, type_).RisesFrom ? std::numeric_limits<float>::max() : value_;
}

Vector2 CombatMessage::DisplacementAt(float age) const {
    // With the default speeds, at 0.5 seconds the rise is 37.5, the flight 75 along its direction
    // and the fall 62.5. A text thrown at 60 degrees has then climbed about 65 and is almost back
    // at its starting height.
    const Vector2 rise{0, age * Velocity / 2}, flight = direction_ * (age * Velocity), fall{0, -age * age * Gravity};
    switch (Movement) {
        case textMovement::fallingDownNormal:
            return rise + fall;
        case textMovement::raisingUpNormal:
            return rise;
        case textMovement::fallingDownParabel:
            return flight + fall;
        case textMovement::raisingUpParabel:
            return flight * -0.5f - fall;
        default:
            return {};
    }
}

float CombatMessage::ScaleAt(float age) const {
    // Grows from 0 to 2 over the lifetime: scaleDown shrinks from 2.5 to 0.5 at the very end,
    // while scaleUp reaches full size after a quarter of it.
    const float growth = 2 * age / LifeTimeSec;
    if (Movement == textMovement::scaleDown) return std::max(0.5f, 2.5f - growth);
    return Movement == textMovement::scaleUp ? std::min(1.f, 0.5f + growth) : 1;
}

void CombatMessage::OnLateFrame() {
    const float age = Age();
    // Switching the object off is also what gives the text back to the pool.
    if (!origin_ || age >= LifeTimeSec) return Object()->SetActive(false);
    Engine::Rectangle::Of(*Object()).SetAnchoredPosition(start_ + DisplacementAt(age));
    Object()->SetLocalScale(Vector3::One * ScaleAt(age));
}

}  // namespace Vornholt::UI
