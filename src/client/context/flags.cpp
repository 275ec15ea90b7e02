/*
 * Picks flag sprites from the client configuration by country code, ignoring case, with a fallback
 * for codes that match nothing.
 */
#include "client/context/flags.h"

#include "client/context/client_configuration.h"
#include "engine/core/text.h"
#include "engine/render/sprite.h"

namespace Vornholt::Game::Client {

Ref<Engine::Sprite> GetPlayerFlag(std::string_view countryCode) {
    for (const PlayerFlagData& flag : Configuration().PlayerFlags)
        if (!countryCode.empty() && Engine::EqualIgnoringCase(flag.CountryCode, countryCode)) return flag.Sprite;
    return Configuration().FallbackFlag;
}

Ref<Engine::Sprite> GetFlagForLanguageCode(std::string_view languageCode) {
    // Languages whose code differs from that of the country: "vi" looks up "vn". Others are used
    // as country codes unchanged, so "de" looks up "de".
    constexpr std::pair<std::string_view, std::string_view> countries[] = {{"en", "gb"}, {"vi", "vn"}, {"ms", "my"}};
    for (const auto& [language, country] : countries)
        if (Engine::EqualIgnoringCase(languageCode, language)) return GetPlayerFlag(country);
    return GetPlayerFlag(languageCode);
}

}  // namespace Vornholt::Game::Client
