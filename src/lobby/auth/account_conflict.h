#pragma once

#include <functional>

namespace Vornholt::Common {
struct LinkRequestAccountInformation;
}

namespace Vornholt::Game::Client {

/// The dialogue for a sign-in method that belongs to another account: it shows both, asks three times, and then takes
/// the method from the other one. Closing any of its pop-ups ends it, and nothing is sent.
void ShowAccountConflict(const Common::LinkRequestAccountInformation& accountToOverride,
                         const Common::LinkRequestAccountInformation& keptAccount, std::function<void()> onLinked);

}  // namespace Vornholt::Game::Client
