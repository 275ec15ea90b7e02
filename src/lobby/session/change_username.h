#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "client/context/i_lobby.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Client {

class LauncherPopupView;

/// The prefix is what stands before the first ".", the suffix what stands behind the last; without one both are the
/// whole name.
void SetUsername(FromLobby::AccountInformation& account, std::string_view fullName);

/// Asks the player for a name until the lobby accepts one, which clears `ClientContext::ForceNameChange`.
struct ForceEnterUserName {
    std::shared_ptr<ILobby> Lobby;
    Ref<LauncherPopupView> PopupView;

    /// A guest begins with an empty field.
    static std::string GetPresetUsername(std::string_view currentName);

    /// When the lobby does not answer a name in time, the player is asked again.
    Engine::Routine Run(float answerTimeoutSec);
};

}  // namespace Vornholt::Game::Client
