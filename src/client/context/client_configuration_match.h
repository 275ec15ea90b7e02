/*
 * Holds the data by which a match shows its messages: the kinds of banner, a priority for each
 * kind, and the times and sprites of `ClientConfigurationMatch`. Each struct passes its members to
 * a visitor through a static `Fields`, so generic code can walk them without knowing the type. The
 * priority list stands apart from the asset, whose only field is `MessageSettings`.
 */
#pragma once

#include <vector>

#include "engine/core/asset.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::Game::Client {

/// The banners of a match.
ENUM(StatusMessageType, int32_t, Captured, Defended, Destroyed, Devastating, Dominating, DoubleKill, FirstStrike,
     Invincible, Lost, PentaKill, QuadKill, Rampage, Terminated, TripleKill, Unstoppable);

struct StatusMessageTypePriority {
    StatusMessageType Type = StatusMessageType::Captured;
    int32_t Priority = 0;

    // `f` is any callable. It receives the member pointer as a template argument, so what it does
    // with the member is settled at compile time.
    static void Fields(auto&& f) {
        f(Member<&StatusMessageTypePriority::Type>);
        f(Member<&StatusMessageTypePriority::Priority>);
    }
};

struct StatusMessageTypePriorities {
    // Order matters when a type occurs twice: with {Lost, 2} before {Lost, 5}, `Priority` answers
    // 2. A listed priority of 0 cannot be told from a missing entry.
    std::vector<StatusMessageTypePriority> Priorities;

    /// The priority of the first entry for the type; 0 without one.
    int32_t Priority(StatusMessageType type) const;

    static void Fields(auto&& f) { f(Member<&StatusMessageTypePriorities::Priorities>); }
};

/// How the messages of a match are shown. Times are seconds.
struct MessageSettingsMatch {
    float StatusMessageDuration = 3, SystemMessageDuration = 3, GameMessageDuration = 3, AuxiliaryMessageDuration = 3;
    float StatusMessageFadeOut = 1, SystemMessageFadeOut = 1, GameMessageFadeOut = 1, AuxiliaryMessageFadeOut = 1;
    // One sprite for each `StatusMessageType`, in the same order. Nothing ties the two lists
    // together, so a new banner needs its value in the enum, its sprite here and its line in
    // `Fields`.
    Ref<Engine::Sprite> TextCaptured, TextDefended, TextDestroyed, TextDevastating, TextDominating, TextDoubleKill,
        TextFirstStrike, TextInvincible, TextLost, TextPentaKill, TextQuadKill, TextRampage, TextTerminated,
        TextTripleKill, TextUnstoppable;
    Ref<Engine::Sprite> BackgroundBlue, BackgroundRed, AuxiliaryTeamWipe, AuxiliaryBossKill;

    // Follows the order of declaration. A member left out here still compiles, but a visitor does
    // not learn of it.
    static void Fields(auto&& f) {
        f(Member<&MessageSettingsMatch::StatusMessageDuration>);
        f(Member<&MessageSettingsMatch::SystemMessageDuration>);
        f(Member<&MessageSettingsMatch::GameMessageDuration>);
        f(Member<&MessageSettingsMatch::AuxiliaryMessageDuration>);
        f(Member<&MessageSettingsMatch::StatusMessageFadeOut>);
        f(Member<&MessageSettingsMatch::SystemMessageFadeOut>);
        f(Member<&MessageSettingsMatch::GameMessageFadeOut>);
        f(Member<&MessageSettingsMatch::AuxiliaryMessageFadeOut>);
        f(Member<&MessageSettingsMatch::TextCaptured>);
        f(Member<&MessageSettingsMatch::TextDefended>);
        f(Member<&MessageSettingsMatch::TextDestroyed>);
        f(Member<&MessageSettingsMatch::TextDevastating>);
        f(Member<&MessageSettingsMatch::TextDominating>);
        f(Member<&MessageSettingsMatch::TextDoubleKill>);
        f(Member<&MessageSettingsMatch::TextFirstStrike>);
        f(Member<&MessageSettingsMatch::TextInvincible>);
        f(Member<&MessageSettingsMatch::TextLost>);
        f(Member<&MessageSettingsMatch::TextPentaKill>);
        f(Member<&MessageSettingsMatch::TextQuadKill>);
        f(Member<&MessageSettingsMatch::TextRampage>);
        f(Member<&MessageSettingsMatch::TextTerminated>);
        f(Member<&MessageSettingsMatch::TextTripleKill>);
        f(Member<&MessageSettingsMatch::TextUnstoppable>);
        f(Member<&MessageSettingsMatch::BackgroundBlue>);
        f(Member<&MessageSettingsMatch::BackgroundRed>);
        f(Member<&MessageSettingsMatch::AuxiliaryTeamWipe>);
        f(Member<&MessageSettingsMatch::AuxiliaryBossKill>);
    }
};

/// The resource "ClientConfigurationMatch".
struct ClientConfigurationMatch final : Engine::Asset {
    MessageSettingsMatch MessageSettings;

    // The visitor gets the settings as one member and has to descend through
    // `MessageSettingsMatch::Fields` itself to reach the times and sprites.
    static void Fields(auto&& f) { f(Member<&ClientConfigurationMatch::MessageSettings>); }
};

}  // namespace Vornholt::Game::Client
