#pragma once

#include <functional>

#include "game/server/skills/skill_signals.h"

namespace Vornholt::Game::Server {

/// What graphs can wait for at a map object. The table in the source file tells what each kind carries.
ENUM(MapObjectEventType, int32_t, Never, OnHit, OnAutoAttackDamage, OnRepair, OnRecharge, OnDischarge, OnKill, OnAssist,
     OnCast, OnAutoAttack, OnCastOnEnemyUnit, OnDeath, OnRevive, OnDestroy, OnMove, OnAutoAttackHit, OnInterruptSkills,
     OnTokensAdded, OnTokensRemoved, OnBasicDamage, OnAbilityDamage, OnPureDamage, OnDamage, OnAnchored, OnCastSkill,
     OnCastRecall, OnCastSupply, OnCastAccessory, OnBeforeAutoAttackDamage, OnBeforeBasicDamage, OnBeforeAbilityDamage,
     OnBeforePureDamage, OnBeforeDamage, OnDamageBlocked, OnAutoAttackDamageBlocked, OnBasicDamageBlocked,
     OnAbilityDamageBlocked, OnPureDamageBlocked, OnModifierRejected, OnFriendlyModifierRejected,
     OnHostileModifierRejected, OnCrowdControlPrevented, OnTutorialResponse, OnTeamChanged, OnEnemyUnitSkillPrevented,
     OnKilled, OnInterruptRecall, OnInterruptAccessories, OnCaptured, OnNpcActivate, OnNpcDeactivate, OnCastConsumable,
     OnCastAttachment);

using OccurrenceListener = std::function<void(const Occurrence&)>;

/// An object of a kind that has no such event never calls the listener.
Engine::Subscription SubscribeToEvent(MapObjectEventType type, ServerMapObject& object, OccurrenceListener listener);

}  // namespace Vornholt::Game::Server
