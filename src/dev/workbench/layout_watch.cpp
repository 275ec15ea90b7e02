/*
 * Notices when a layout or picture on disk has changed and brings the new content onto the screen.
 * HasChanged compares the sum of all file times with the one it kept from the call before.
 * ReloadLayouts rereads the same two folders and then either reopens the scene of an example or
 * has each presenter show its content anew.
 */
#include "dev/workbench/layout_watch.h"

#include <filesystem>
#include <utility>

#include "dev/workbench/dev_scenes.h"
#include "dev/workbench/examples.h"
#include "engine/assets/resources.h"
#include "engine/core/scene_object.h"
#include "ui/framework/presenters.h"

namespace Vornholt::Dev {

namespace {

constexpr std::string_view layoutFolders[] = {"UserInterface/", "Workbench/"};

}  // namespace

void ReloadLayouts() {
    // Comes first, so that whatever is shown again below is built from the new content.
    for (const std::string_view folder : layoutFolders) Engine::Resources::Store().Reread(folder);
    if (HasExample()) return ReopenDevScene();
    for (auto* presenter : SceneObject::FindComponents<UI::PresenterControl>()) presenter->ShowAnew();
}

LayoutWatch::LayoutWatch() : known_(SumOfTimes()) {}

bool LayoutWatch::HasChanged() {
    const uint64_t times = SumOfTimes();
    // Stores the new sum and compares the old one, so a change is reported once and the next call
    // starts from it.
    return std::exchange(known_, times) != times;
}

uint64_t LayoutWatch::SumOfTimes() {
    // Addition makes the order in which the files are found irrelevant, and unsigned overflow
    // merely wraps.
    uint64_t sum = 0;
    for (const std::string_view folder : layoutFolders) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(Engine::Resources::Folder() / folder)) {
            // Editors keep files of their own beside them while one types.
            if (const auto kind = file.path().extension(); kind != ".xml" && kind != ".png") continue;
            std::error_code gone;  // an editor may replace it just now
            const auto time = file.last_write_time(gone);
            // A file whose time can't be read is left out of the sum, which itself counts as a
            // change until it is back.
            if (!gone) sum += uint64_t(time.time_since_epoch().count());
        }
    }
    return sum;
}

}  // namespace Vornholt::Dev
