#include "dev/workbench/layout_watch.h"

#include <algorithm>
#include <filesystem>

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
    for (const std::string_view folder : layoutFolders) Engine::Resources::Store().Reread(folder);
    if (HasExample()) return ReopenDevScene();
    for (auto* presenter : SceneObject::FindComponents<UI::PresenterControl>()) presenter->ShowAnew();
}

LayoutWatch::LayoutWatch() : known_(LatestChange()) {}

bool LayoutWatch::HasChanged() {
    const int64_t latest = LatestChange();
    return std::exchange(known_, latest) != latest;
}

int64_t LayoutWatch::LatestChange() {
    int64_t latest = INT64_MIN;  // the clock of files counts from the future
    for (const std::string_view folder : layoutFolders) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(Engine::Resources::Folder() / folder)) {
            std::error_code gone;  // an editor may replace it just now
            const auto time = file.last_write_time(gone);
            if (!gone) latest = std::max(latest, int64_t(time.time_since_epoch().count()));
        }
    }
    return latest;
}

}  // namespace Vornholt::Dev
