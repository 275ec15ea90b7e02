#pragma once

#include <string>

// The match server knows no languages: it calls skills and bots by their English names.
namespace Vornholt::NLS {

/// The name of a record in the player's language. Other words stay as they are.
std::string LocalizeName(const std::string& english);

/// Translates the name of a bot, "Behemoth Bot". A person's name stays as it is.
std::string LocalizePlayerName(const std::string& name);

}  // namespace Vornholt::NLS
