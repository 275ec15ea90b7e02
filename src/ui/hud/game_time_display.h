#pragma once

#include <chrono>
#include <string>

#include "engine/core/component.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// The clock of the match.
class GameTimeDisplay final : public Component {
public:
    Ref<Engine::Text> TextComponent;

    /// Negative during the preparation, counting up to its end; zero before it and after the match.
    static std::chrono::milliseconds GetGameTime();
    static std::chrono::milliseconds GetGameTime(float phaseTimeSec);
    /// "01:15", in the colour of its phase.
    static std::string FormatGameTime(std::chrono::milliseconds time);

    void OnFrame() override;

    static void Fields(auto&& f) { f(Member<&GameTimeDisplay::TextComponent>); }
};

}  // namespace Vornholt::UI
