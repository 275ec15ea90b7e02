#pragma once

#include <cstdint>

#include "engine/core/ref.h"
#include "game/core/skill/i_tooltip_provider.h"

namespace Vornholt::UI {

/// The tooltip of an amount of points.
class CurrencyTooltipProvider final : public Engine::Referable, public ITooltipProvider {
public:
    enum class CurrencyType { BattlePoints, BraskPoints, ProfilePoints };

    CurrencyTooltipProvider(CurrencyType type, int32_t amount) : type_(type), amount_(amount) {}

    Engine::Sprite* TooltipIcon() const override;
    std::string NameString() const override;
    std::string DescriptionString() const override { return NameString(); }

private:
    const CurrencyType type_;
    const int32_t amount_;
};

}  // namespace Vornholt::UI
