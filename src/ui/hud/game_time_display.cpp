#include "ui/hud/game_time_display.h"

#include <cmath>

#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "engine/ui/text.h"
#include "ui/hud/hud_context.h"

namespace Vornholt::UI {

using Common::ServerMapState;
using std::chrono::milliseconds;

namespace {
static_assert(Engine::Registered<GameTimeDisplay>);
}

milliseconds GameTimeDisplay::GetGameTime() { return GetGameTime(ClientContext::Current().CurrentPhaseTimeSec); }

milliseconds GameTimeDisplay::GetGameTime(float phaseTimeSec) {
    const ClientContext& context = ClientContext::Current();
    const float seconds = context.Phase == ServerMapState::InMatch            ? phaseTimeSec
                          : context.Phase == ServerMapState::PreparationPhase ? phaseTimeSec - context.PhaseDurationSec
                                                                              : 0;
    return milliseconds(Engine::ToInt(std::round(seconds * 1000)));
}

std::string GameTimeDisplay::FormatGameTime(milliseconds time) {
    const int64_t seconds = std::abs(time.count()) / 1000;
    return Game::Client::AddColorTags(
        Engine::Format("{0:00}:{1:00}", seconds / 60 % 60, seconds % 60),
        time.count() <= 0 ? Configuration().PreparationPhaseColor : Configuration().InMatchPhaseColor);
}

void GameTimeDisplay::OnFrame() {
    const ServerMapState phase = ClientContext::Current().Phase;
    const bool runs = phase == ServerMapState::PreparationPhase || phase == ServerMapState::InMatch;
    TextComponent->SetContent(runs ? FormatGameTime(GetGameTime()) : "--:--");
}

}  // namespace Vornholt::UI
