#include "ui/widgets/attribute_list_item.h"

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/widgets/show_icon.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<AttributeListItem>);

constexpr int32_t shownLevels = 4;

bool IsMultiplier(Game::Core::AttributeType type) {
    using enum Game::Core::AttributeType;
    return type == AbilityDamageMultiplier || type == CooldownReduction || type == BasicDamageVulnerabilityMultiplier ||
           type == AbilityDamageVulnerabilityMultiplier || type == PureDamageVulnerabilityMultiplier;
}

}  // namespace

void AttributeListItem::PopulateUI(const std::any& data) {
    const auto* given = std::any_cast<const AttributeChange*>(&data);
    if (!given) return;
    const auto& [type, values, currentLevel] = **given;
    ShowIcon(*Icon, UserInterfaceHelper::AttributeTypeToIcon(type));
    Label->SetContent(UserInterfaceHelper::AttributeTypeToLocalizedString(type, Engine::At(values, currentLevel)));
    for (int32_t level = 0; level < shownLevels; ++level) {
        Engine::Text& text = *Engine::At(Values, level);
        const float value = Engine::At(values, level);
        text.SetContent(Engine::FormatLocal(IsMultiplier(type) ? "✕{0}" : "+{0}", value));
        text.SetColor(level == currentLevel ? Color{0, 1, 0, 1} : Color{0, 0, 0, 1});
        text.SetEnabled(value != 0);
    }
}

}  // namespace Vornholt::UI
