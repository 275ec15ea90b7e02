#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Vornholt::Dev {

struct Account;
struct Catalogue;
struct DevLobbySettings;

/// The tanks that everybody may drive at present, beside his own.
std::vector<std::string> FreeTanks(const DevLobbySettings& settings, const Catalogue& catalogue);

/// Whether the tank is the account's own, or free.
bool MayDrive(const Account& account, std::string_view tankId, const DevLobbySettings& settings,
              const Catalogue& catalogue);

}  // namespace Vornholt::Dev
