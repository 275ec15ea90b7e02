#pragma once

#include <span>
#include <string_view>

// What the workbench shows. A new scene is a row of the table in dev_scenes.cpp.
namespace Vornholt::Dev {

struct DevScene {
    std::string_view Name;
    /// For the list.
    std::string_view Shows;
    /// Where it takes place: "ClientLobby" with the sample player of a `LobbyMock`, or another scene of assets/Scenes/.
    std::string_view Place;
    /// Once that scene stands. Null when there is nothing left to do.
    void (*Open)() = nullptr;
};

/// In alphabetical order of their names.
std::span<const DevScene> DevScenes();
/// Null for an unknown name.
const DevScene* FindDevScene(std::string_view name);

/// Loads its place anew, and then shows it.
void OpenDevScene(const DevScene& scene);
/// The last one, if there is one.
void ReopenDevScene();

}  // namespace Vornholt::Dev
