#pragma once

#include <functional>
#include <string>

namespace Vornholt::UI {

/// Asks a question of yes or no in a pop-up, in the lobby or in a match.
void AskForConfirmation(std::string title, std::string question, std::function<void()> onYes);

}  // namespace Vornholt::UI
