#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/skill/tool_tip_skill_values.h"

// The value rows of skill tooltips in the player's language. Rows meant for the lobby are left out elsewhere.
namespace Vornholt::NLS {

using SkillValueRows = std::span<const Game::Core::SkillDescriptionData>;
using LabelledValue = std::pair<std::string, std::string>;

/// None for a number that is no value type.
std::optional<std::string> SkillValueTypeToLocalizedString(Game::Core::SkillDescriptionValueType type,
                                                           std::string_view resourceType = {});
/// Labels in capitals, values in colour.
std::vector<LabelledValue> StringValues(SkillValueRows rows);
/// "LABEL: value" and a line break for each row, so two results can be joined.
std::string ToString(SkillValueRows rows);

}  // namespace Vornholt::NLS
