/*
 * Looks names up under their English words, with the prefix "Name:" before them; a bot's suffix
 * comes off first.
 */
#include "nls/english_names.h"

#include "engine/core/text.h"
#include "nls/nls_adapter.h"

namespace Vornholt::NLS {

namespace {

/// tools/make-translations files every name under its English words too.
std::string FindName(const std::string& english, const std::string& otherwise) {
    return NLSAdapter::LocalizationManager().GetLocalizedStringWithDefault("Name:" + english, otherwise);
}

}  // namespace

std::string LocalizeName(const std::string& english) { return FindName(english, english); }

std::string LocalizePlayerName(const std::string& name) {
    constexpr std::string_view botSuffix = " Bot";
    if (!name.ends_with(botSuffix)) return name;
    // "Behemoth Bot" is looked up as "Name:Behemoth". A person whose name merely ends in " Bot"
    // finds no entry and keeps it whole.
    const std::string tank = FindName(name.substr(0, name.size() - botSuffix.size()), "");
    return tank.empty() ? name : Engine::Format(Localize("hud.botname"), tank);
}

}  // namespace Vornholt::NLS
