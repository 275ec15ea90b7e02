#pragma once

#include <string_view>

#include "engine/core/ref.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::Game::Client {

/// By country. A neutral flag stands for an unknown or empty code.
Engine::Ref<Engine::Sprite> GetPlayerFlag(std::string_view countryCode);
Engine::Ref<Engine::Sprite> GetFlagForLanguageCode(std::string_view languageCode);

}  // namespace Vornholt::Game::Client

namespace Vornholt::UI {
using Game::Client::GetFlagForLanguageCode;
using Game::Client::GetPlayerFlag;
}  // namespace Vornholt::UI
