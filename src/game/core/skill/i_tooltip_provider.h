#pragma once

#include <string>

namespace Engine {
class Sprite;
}

namespace Vornholt::UI {

/// Has something to say, in the player's language, when he holds his finger on it.
struct ITooltipProvider {
    virtual ~ITooltipProvider() = default;
    /// Null when it has no picture.
    virtual Engine::Sprite* TooltipIcon() const = 0;
    virtual std::string NameString() const = 0;
    virtual std::string DescriptionString() const = 0;
};

}  // namespace Vornholt::UI
