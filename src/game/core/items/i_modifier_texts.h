#pragma once

#include <string>
#include <utility>

#include "game/core/modifiers/modifier_entries.h"
#include "game/core/records/nls_resource.h"

namespace Vornholt::Game::Core {

struct IModifierSpecification;
struct SkillSpecification;
struct UserTriggeredSkillSpecification;

/// What the user interface knows and records need to speak to players: names of attributes, languages, colours and
/// formulas. Only a client has it.
struct IModifierTexts {
    using Pair = std::pair<std::string, std::string>;  // name, value

    virtual ~IModifierTexts() = default;
    virtual Pair FloatAttributeModifierToPair(AttributeType attribute, float fixValue, bool negative) const = 0;
    virtual Pair FloatAttributeMultiplierToPair(AttributeType modifier, AttributeType multiplier, float modifierValue,
                                                float multiplierValue) const = 0;
    /// An attribute and its value in one line, without a line break.
    virtual std::string ToLocalizedString(const Pair& pair) const = 0;
    virtual std::string Localize(const NLSStaticStringResource& text) const = 0;
    // The rows that the skill's tooltip shows, and one with its cooldown at level 0, each with a line break at its end.
    // A skill without such rows has neither.
    virtual std::string SkillValues(const SkillSpecification& skill) const = 0;
    virtual std::string Cooldown(const UserTriggeredSkillSpecification& skill) const = 0;
    /// Puts the numbers that a record has at level 0 into a text and calculates its formulas. An item level also knows
    /// those of its skill.
    virtual std::string Fill(const std::string& text, const IModifierSpecification& modifier) const = 0;
    virtual std::string Fill(const std::string& text, const UserTriggeredSkillSpecification& skill) const = 0;

    /// Set by the user interface when it starts.
    static inline const IModifierTexts* Installed = nullptr;
    /// Fails where there is none.
    static const IModifierTexts& Current();
};

/// The text in the player's language; the English one of the record where there is no user interface.
std::string Localized(const NLSStaticStringResource& text);

}  // namespace Vornholt::Game::Core
