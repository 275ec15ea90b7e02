#pragma once

#include "client/context/data_context_service_impl.h"
#include "client/context/social/social_service.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/sprite.h"
#include "nls/static_string_resource.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/pending_request.h"
#include "ui/framework/screen_table.h"

// What the source file of nearly every screen needs.
namespace Vornholt::UI {

namespace Strings = StaticStringResource;
using Engine::Sprite;

Game::Client::DataContextServiceImpl& Records();
inline Game::Client::SocialServiceClientContext& Social() { return Data().SocialService(); }
// These two fail outside the lobby.
ILobby& Lobby();
IScreenSwitcher& Screens();

/// Its one button closes it; then comes the action, if there is one.
void ShowError(NLS::StaticString header, NLS::StaticString text, std::function<void()> afterwards = {});
/// Each answer closes the question; then its action runs, if it has one.
void AskYesOrNo(NLS::StaticString title, const std::string& question, std::function<void()> onYes,
                std::function<void()> onNo = {});

/// The id of the design that the player has chosen for a tank; none when he has chosen none.
std::optional<std::string> ChosenDesignOf(std::string_view tankId);
/// The design that the player has chosen for a tank, else the tank's default design.
std::string DesignOf(std::string_view tankId);

/// A part of a whole, for bars: 0 of nothing.
float ShareOf(int64_t part, int64_t whole);

/// Acts again and again, until the screen has gone or the routine is stopped.
Engine::Routine Every(float seconds, std::weak_ptr<GenericViewModel> screen, std::function<void()> act);

/// Once a second, for as long as it runs. The answers tell the round trip.
Engine::Routine PingLobby();

/// Begins those of the lobby's guided tutorials that are due.
void StartLobbyTutorials();

}  // namespace Vornholt::UI
