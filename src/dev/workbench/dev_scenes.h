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

/// Shows the changed layouts of the open screens and pop-ups, which stay as they are otherwise. Elsewhere the scene
/// begins anew.
void ReloadLayouts();

/// Notices that a file of a layout was written.
class LayoutWatch {
public:
    LayoutWatch();
    bool HasChanged();

private:
    /// When the newest of them was written.
    static int64_t LatestChange();
    int64_t known_;
};

}  // namespace Vornholt::Dev
