#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "game/core/modifiers/modifier_entries.h"

namespace Vornholt::Game::Core {
struct EventTriggeredSkillSpecification;
struct IModifierSpecification;
struct ItemLevelSpecification;
}  // namespace Vornholt::Game::Core

namespace Vornholt::UI {

/// Puts the numbers of a record into its description. In a description `{Name}` stands for a variable and
/// `!{Damage * 2}` for a formula over the variables that are numbers:
///
///     TooltipFormatter::Describe(text, TooltipFormatter::GetVariables(level, &skill))
///
/// A record that is null adds no variables. Of two variables of one name the first holds.
struct TooltipFormatter {
    using Value = std::variant<std::string, float, int32_t>;
    using Variables = std::map<std::string, Value, std::less<>>;

    /// Team colours, names of attributes and states, the player's hull points.
    static Variables GetBaseVariables();
    static Variables GetVariables(int32_t level, const Game::Core::EventTriggeredSkillSpecification* spec);
    static Variables GetVariables(int32_t level, const Game::Core::IModifierSpecification* spec, int32_t stacks);
    static Variables GetVariables(int32_t level, const Game::Core::ItemLevelSpecification* spec);
    static void AddVariables(int32_t level, const Game::Core::EventTriggeredSkillSpecification* spec,
                             Variables& variables);
    static void AddVariables(int32_t level, const Game::Core::IModifierSpecification* spec, Variables& variables,
                             int32_t stacks);

    /// Names that are no variables stay in the text.
    static std::string Fill(const std::string& input, const Variables& variables);
    /// One bad formula is logged and leaves the whole text as it is.
    static std::string Calculate(const std::string& input, const Variables& variables);
    /// `Fill`, then `Calculate`.
    static std::string Describe(const std::string& input, const Variables& variables);
    static std::string RemoveColorTags(std::string text);

    /// The coloured value of one level; empty when there is no such level.
    static std::string FloatArrayToString(std::span<const float> values, int32_t level, Game::Core::AttributeType type,
                                          bool showSign);
    /// In the lobby the values of all levels, "5 / 7".
    static std::string FloatArrayToString(std::span<const float> values, int32_t level);
};

}  // namespace Vornholt::UI
