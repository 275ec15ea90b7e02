#include "ui/framework/currency_tooltip_provider.h"

#include "engine/core/require.h"
#include "nls/static_string_resource.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::UI {

namespace {

using Resources = MetaGameInterfaceResources;

/// In the order of `CurrencyType`.
constexpr struct {
    Ref<Engine::Sprite> Resources::*Icon;
    NLS::StaticString Amount;
} currencies[] = {
    {&Resources::battlePointsIconSprite, StaticStringResource::BattlePointsTextFormatAmount},
    {&Resources::braskPointsIconSprite, StaticStringResource::BraskPointsTextFormatAmount},
    {&Resources::profilePointsIconSprite, StaticStringResource::ProfilePointsTextFormatAmount},
};

}  // namespace

Engine::Sprite* CurrencyTooltipProvider::TooltipIcon() const {
    return (*Resources::Instance().*Engine::At(currencies, type_).Icon).Get();
}

std::string CurrencyTooltipProvider::NameString() const { return Engine::At(currencies, type_).Amount(amount_); }

}  // namespace Vornholt::UI
