#pragma once

#include <chrono>
#include <string>
#include <utility>

#include "engine/math/color.h"
#include "game/core/modifiers/modifier_entries.h"
#include "net/common/account.h"
#include "net/common/rewards.h"
#include "net/common/tank.h"
#include "ui/widgets/badge_type.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::UI {

/// Texts and icons for the enumerations of the game, in the player's language. A value outside its enumeration gives
/// the empty text, no icon or 0.
struct UserInterfaceHelper {
    using AttributeType = Game::Core::AttributeType;
    using Pair = std::pair<std::string, std::string>;  // name in upper case, coloured value

    /// The number that players read: shares become per cent, the drive speed per cent of the base value.
    static float FloatAttributeModifierCalculatePercentage(AttributeType attributeType, float value, float baseValue);
    static bool FloatAttributeModifierIsPercentage(AttributeType attributeType);
    /// A negative vulnerability is called a reduction.
    static std::string AttributeTypeToLocalizedString(AttributeType type, float value);
    static Ref<Engine::Sprite> AttributeTypeToIcon(AttributeType type);

    static Pair FloatAttributeModifierToPair(AttributeType attributeType, float fixValue, bool negative);
    static std::string FloatAttributeModifierToLocalizedString(AttributeType attributeType, float fixValue,
                                                               bool negative);
    static Pair FloatAttributeMultiplierToPair(AttributeType modifier, AttributeType multiplier, float modifierValue,
                                               float multiplierValue);
    static std::string FloatAttributeMultiplierToLocalizedString(AttributeType modifier, AttributeType multiplier,
                                                                 float modifierValue, float multiplierValue);
    static std::string PairToLocalizedString(const Pair& pair);

    /// "1h 30m"
    static std::string TimeSpanToReadableString(std::chrono::milliseconds span, bool showSeconds);
    static std::string ItemTypeToLocalizedString(Common::ItemType itemType);
    /// Fails for a value that is no error.
    static std::string GetValidationErrorString(Common::ValidationError validationError);
    static std::string GetRewardTitle(Common::RewardTitle titleId);

    static std::string GetBadgeTitle(MatchReward::BadgeType badge);
    static std::string GetBadgeDescription(MatchReward::BadgeType badge);
    static Ref<Engine::Sprite> GetBadgeIcon(MatchReward::BadgeType badge);
    /// Higher ones are listed first.
    static int32_t GetBadgeSortValue(MatchReward::BadgeType badge);
};

struct UIConstants {
    static constexpr Color UIHighliteColor{1, 0, 1, 1}, UIForegroundColor{1, 1, 1, 1};
};

}  // namespace Vornholt::UI
