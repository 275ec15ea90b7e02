// Gives the records of items, modules and supplies the words that only the user interface has.
#include "engine/core/text.h"
#include "game/core/items/i_modifier_texts.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/skill/skill_specification.h"
#include "nls/nls_string_resource.h"
#include "nls/skill_value_texts.h"
#include "ui/widgets/tooltip_formatter.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

namespace {

using namespace Game::Core;

// Answers the text requests of the game core by forwarding them to the formatters of the user
// interface. The core needs to know only `IModifierTexts` and reaches this object through
// `Installed`.
class ModifierTexts final : public IModifierTexts {
public:
    ModifierTexts() { Installed = this; }

    Pair FloatAttributeModifierToPair(AttributeType attribute, float fixValue, bool negative) const override {
        return UserInterfaceHelper::FloatAttributeModifierToPair(attribute, fixValue, negative);
    }

    Pair FloatAttributeMultiplierToPair(AttributeType modifier, AttributeType multiplier, float modifierValue,
                                        float multiplierValue) const override {
        return UserInterfaceHelper::FloatAttributeMultiplierToPair(modifier, multiplier, modifierValue,
                                                                   multiplierValue);
    }

    std::string ToLocalizedString(const Pair& pair) const override {
        return UserInterfaceHelper::PairToLocalizedString(pair);
    }

    std::string Localize(const NLSStaticStringResource& text) const override { return NLS::Localize(text); }

    std::string SkillValues(const SkillSpecification& skill) const override {
        // The cast gives null both for a skill without values and for values of another kind;
        // either way the text is empty.
        const auto* rows = dynamic_cast<const ToolTipSkillValues*>(skill.SkillValues.Get());
        return rows ? NLS::ToString(rows->skillValues) : "";
    }

    std::string Cooldown(const UserTriggeredSkillSpecification& skill) const override {
        if (!skill.SkillValues) return {};
        // A table of a single row, so that the cooldown goes through the same formatter as the
        // other skill values.
        const SkillDescriptionData row[] = {
            {SkillDescriptionValueType::Cooldown, Engine::FormatLocal("{0}", skill.GetCooldownSec(0))}};
        return NLS::ToString(row);
    }

    std::string Fill(const std::string& text, const IModifierSpecification& modifier) const override {
        // The pointer type picks the overload of `GetVariables`, so an item level has to be
        // recognised here; passed as a plain modifier it would get the variables of the general
        // case.
        const auto* itemLevel = dynamic_cast<const ItemLevelSpecification*>(&modifier);
        return TooltipFormatter::Describe(text, itemLevel ? TooltipFormatter::GetVariables(0, itemLevel)
                                                          : TooltipFormatter::GetVariables(0, &modifier, 0));
    }

    std::string Fill(const std::string& text, const UserTriggeredSkillSpecification& skill) const override {
        return TooltipFormatter::Describe(text, TooltipFormatter::GetVariables(0, &skill));
    }
};

// Constructing this object is what installs the texts, so it is needed although nothing refers to
// it by name. It lives until the program ends, which keeps `Installed` valid. Initializers of
// static objects in other source files cannot rely on it, as their order relative to this one is
// not fixed.
const ModifierTexts installed;

}  // namespace

}  // namespace Vornholt::UI
