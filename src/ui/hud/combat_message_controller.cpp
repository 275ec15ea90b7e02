#include "ui/hud/combat_message_controller.h"

#include <cmath>
#include <numbers>
#include <optional>

#include "client/context/audio_controller.h"
#include "client/context/cached_prefs.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/field_table.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "engine/ui/text.h"
#include "game/core/records/sound_effect_specification.h"
#include "nls/static_string_resource.h"
#include "protocol/match/server_to_client/effects.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

using FromServer::CombatMessageType;

/// One flying text. It is busy while its object is active.
class CombatMessage final : public Component {
public:
    float LifeTimeSec = 1;
    Vector2 Offset;
    Color DamageColor, RepairColor, DischargeColor, RechargeColor, CreditsColor, ResearchPointsColor;
    float FontSize = 25, CriticalFontSizeMultiplier = 2;
    float Velocity = 150, Gravity = 250;  // canvas units per second, and per second squared

    void Show(SceneObject& origin, const FromServer::CombatInfo& info);
    const SceneObject* Origin() const { return origin_.Get(); }

    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&CombatMessage::LifeTimeSec>);
        f(Member<&CombatMessage::Offset>);
        f(Member<&CombatMessage::DamageColor>);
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
    Ref<SceneObject> origin_;
    float startTime_ = 0;
    Vector2 start_, velocity_;
    float gravity_ = 0;
};

namespace {

const Engine::Register<CombatMessageController, CombatMessage> registered;

constexpr int preparedMessages = 25;

struct Look {
    CombatMessageType Type;
    Color CombatMessage::*Tint;
    bool ShowsValue;
    std::optional<NLS::StaticString> Words{};
    /// Rewards rise straight up from this height; all else is thrown in a random arc.
    std::optional<float> RisesFrom{};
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
static_assert(Engine::RowsFollowEnum(looks, &Look::Type));

void PlaySoundOf(const FromServer::CombatInfo& info) {
    const auto& sounds = Configuration().SoundEffects;
    const bool isHit =
        info.MessageType == CombatMessageType::Damage || info.MessageType == CombatMessageType::Protected;
    const auto* sound = info.MessageType == CombatMessageType::Ricochet ? sounds.AttackRicochet.Get()
                        : isHit && info.Critical                        ? sounds.AttackCritical.Get()
                                                                        : nullptr;
    auto* audio = Game::Client::AudioController::Current();
    if (sound && audio) audio->PlaySoundEffect(sound->SoundFile);
}

}  // namespace

void CombatMessage::Show(SceneObject& origin, const FromServer::CombatInfo& info) {
    const Look& look = Engine::At(looks, info.MessageType);
    const bool isCritical = info.Critical && info.MessageType == CombatMessageType::Damage;
    std::string words = look.ShowsValue ? std::to_string(Engine::ToInt(std::abs(info.Value))) : "";
    if (look.Words) words += (*look.Words)();
    if (isCritical) words += StaticStringResource::CombatMessageCritical();
    auto& text = Engine::Require(Object()->GetComponent<Engine::Text>());
    text.SetContent(words);
    text.SetColor(this->*look.Tint);
    text.SetSize(isCritical ? std::trunc(FontSize * CriticalFontSizeMultiplier) : FontSize);

    if (look.RisesFrom) {
        start_ = Offset + Vector2{0, *look.RisesFrom};
        velocity_ = {0, Velocity / 2};
        gravity_ = 0;
    } else {
        Engine::Random& random = Engine::Random::Effects();
        const float angle = random.Range(50.f, 130.f) * std::numbers::pi_v<float> / 180;
        start_ = Offset + Vector2{random.Range(-20.f, 20.f), random.Range(0.f, 25.f)};
        velocity_ = Vector2{std::cos(angle), std::sin(angle)} * Velocity;
        gravity_ = Gravity;
    }
    const Vector3 onScreen = Engine::Require(Engine::Camera::Main()).WorldToViewport(origin.Position());
    Engine::Rectangle::Of(*Object()).SetAnchors({onScreen.X, onScreen.Y}, {onScreen.X, onScreen.Y});
    origin_ = &origin;
    startTime_ = Engine::Time::GameTime();
    Object()->SetActive(true);
}

void CombatMessage::OnLateFrame() {
    const float age = std::max(Engine::Time::GameTime() - startTime_, 0.f);
    if (!origin_ || age >= LifeTimeSec) return Object()->SetActive(false);
    Engine::Rectangle::Of(*Object()).SetAnchoredPosition(start_ + velocity_ * age - Vector2{0, gravity_ * age * age});
}

CombatMessageController& CombatMessageController::Current() {
    return RequireSceneSingleton(FindSceneSingleton<CombatMessageController>("CombatMessages"),
                                 "No CombatMessageController found");
}

void CombatMessageController::OnStart() {
    while (std::ssize(messages_) < preparedMessages) AddMessage();
}

CombatMessage& CombatMessageController::AddMessage() {
    SceneObject* object = Engine::Instantiate(*CombatMessageObjectTemplate, Object());
    object->SetActive(false);
    return *messages_.emplace_back(object->GetComponent<CombatMessage>());
}

CombatMessage& CombatMessageController::FreeMessage() {
    for (const auto& message : messages_) {
        if (!message->Object()->ActiveSelf()) return *message;
    }
    return AddMessage();
}

void CombatMessageController::ShowCombatMessage(SceneObject* origin, const FromServer::CombatInfo& combatInfo) {
    const CombatMessageType type = combatInfo.MessageType;
    const bool isReward = type == CombatMessageType::Credits || type == CombatMessageType::ResearchPoints;
    if (!isReward && !CachedPrefs::Game::ShowCombatMessages()) return;
    if (!ClientContext::Current().ShowCombatMessages.ShowNext()) return;
    if (!origin || !Engine::IsDeclared(type)) return;
    if (type == CombatMessageType::Repair && std::abs(combatInfo.Value) < 1) return;  // it would read "0"
    FreeMessage().Show(*origin, combatInfo);
    PlaySoundOf(combatInfo);
}

void CombatMessageController::HideCombatMessages(const SceneObject* origin) {
    for (const auto& message : messages_) {
        if (message->Origin() == origin) message->Object()->SetActive(false);
    }
}

}  // namespace Vornholt::UI
