/*
 * Decides for each combat result from the match whether it becomes a new flying text, joins one
 * already in the air, or is dropped. A result is first checked against its unit, then against the
 * settings and the sampling, and only then looks for a text of the same origin. The pool grows
 * when it runs out and never shrinks; an entry is free when its object is inactive, so a text that
 * ends by itself needs to tell nobody. A late pass over the pool clears overlaps.
 */
#include "ui/hud/combat_message_controller.h"

#include <algorithm>
#include <cmath>

#include "client/context/audio_controller.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/field_table.h"
#include "engine/ui/overlap.h"
#include "game/core/records/sound_effect_specification.h"
#include "ui/hud/combat_message.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

using FromServer::CombatMessageType;

namespace {

static_assert(Engine::Registered<CombatMessageController>);

constexpr int preparedMessages = 25;

void PlaySoundOf(const FromServer::CombatInfo& info) {
    const auto& sounds = Configuration().SoundEffects;
    const bool isHit =
        info.MessageType == CombatMessageType::Damage || info.MessageType == CombatMessageType::Protected;
    // A ricochet has its sound whether critical or not. Of the hits only critical ones are heard,
    // including those that protection stopped; all other results are silent here.
    const auto* sound = info.MessageType == CombatMessageType::Ricochet ? sounds.AttackRicochet.Get()
                        : isHit && info.Critical                        ? sounds.AttackCritical.Get()
                                                                        : nullptr;
    auto* audio = Game::Client::AudioController::Current();
    if (sound && audio) audio->PlaySoundEffect(sound->SoundFile);
}

bool IsReward(CombatMessageType type) {
    return type == CombatMessageType::Credits || type == CombatMessageType::ResearchPoints;
}

bool IsBusy(const CombatMessage& message) { return message.Object()->ActiveSelf(); }

}  // namespace

CombatMessageController& CombatMessageController::Current() {
    return RequireSceneSingleton(FindSceneSingleton<CombatMessageController>("CombatMessages"),
                                 "No CombatMessageController found");
}

void CombatMessageController::OnStart() {
    while (std::ssize(messages_) < preparedMessages) AddMessage();
    MatchClient().OnMessage<FromServer::CombatInfo>().Add(this, &CombatMessageController::OnCombatInfo);
}

void CombatMessageController::OnCombatInfo(const FromServer::CombatInfo& combatInfo) {
    const auto unit = MatchClient().Find<ClientDestructibleObject>(combatInfo.InstanceId);
    if (!unit) return;
    const CombatMessageType type = combatInfo.MessageType;
    const bool needsNoValue = type == CombatMessageType::Ricochet || type == CombatMessageType::Invincible;
    // Rewards still show at a dead unit. Ricochets and invincibility may come without a value, but
    // a protected hit of 0 is dropped.
    if ((unit->IsDead() && !IsReward(type)) || (combatInfo.Value <= 0 && !needsNoValue)) return;
    ShowCombatMessage(unit->UnitObject(), combatInfo);
}

CombatMessage& CombatMessageController::AddMessage() {
    SceneObject* object = Engine::Instantiate(*CombatMessageObjectTemplate, Object());
    object->SetActive(false);
    // The reference is to the component, not to its slot in the vector, so it outlives a later
    // growth of the pool.
    return *messages_.emplace_back(object->GetComponent<CombatMessage>());
}

CombatMessage& CombatMessageController::FreeMessage() {
    for (const auto& message : messages_) {
        if (!IsBusy(*message)) return *message;
    }
    return AddMessage();
}

void CombatMessageController::ShowCombatMessage(SceneObject* origin, const FromServer::CombatInfo& combatInfo) {
    const CombatMessageType type = combatInfo.MessageType;
    if (!IsReward(type) && !CachedPrefs::Game::ShowCombatMessages()) return;
    // Asked after the settings, so results the player has hidden do not use up a turn of the
    // sampling. Rewards skip the setting but not this.
    if (!ClientContext::Current().ShowCombatMessages.ShowNext()) return;
    // An undeclared type would have no row in the table of looks.
    if (!origin || !Engine::IsDeclared(type)) return;
    if (type == CombatMessageType::Repair && std::abs(combatInfo.Value) < 1) return;  // it would read "0"
    // Played before the search below, so a hit that only raises an existing number is heard too.
    PlaySoundOf(combatInfo);

    const CombatMessage* latest = nullptr;
    for (const auto& message : messages_) {
        if (!IsBusy(*message) || message->OriginWorldObject() != origin) continue;
        if (message->TryAdd(*origin, combatInfo)) return;
        // Remembers the youngest text of this origin; at equal age the later one in the pool
        // counts.
        if (!latest || message->Age() <= latest->Age()) latest = message.Get();
    }
    // Goes left only if the youngest text flies right, so the first text of a unit goes right.
    FreeMessage().Show(*origin, combatInfo, latest && !latest->FliesLeft());
}

void CombatMessageController::HideCombatMessages(const SceneObject* origin) {
    for (const auto& message : messages_) {
        if (message->OriginWorldObject() == origin) message->Object()->SetActive(false);
    }
}

void CombatMessageController::OnLateFrame() {
    for (auto one = messages_.begin(); one != messages_.end(); ++one) {
        // Meets each pair once, and stops as soon as the outer text has itself been hidden.
        for (auto other = messages_.begin(); other != one && IsBusy(**one); ++other) {
            if (!IsBusy(**other) || !Overlap((*one)->Place(), (*other)->Place())) continue;
            // Of 40 and 25 the 25 goes. On a tie, as between two rewards, min returns its first
            // argument, so the text later in the pool is hidden.
            std::ranges::min(*one, *other, {}, &CombatMessage::Importance)->Object()->SetActive(false);
        }
    }
}

}  // namespace Vornholt::UI
