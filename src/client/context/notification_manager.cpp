#include "client/context/notification_manager.h"

#include <algorithm>
#include <iterator>

namespace Vornholt::UI {

namespace {

auto LiesAt(std::string_view path) {
    return [path](std::string_view id) {
        if (!id.starts_with(path)) return false;
        return id.size() == path.size() || path.empty() || path.ends_with('/') || id[path.size()] == '/';
    };
}

}  // namespace

int32_t DefaultNotificationManager::GetNotifications(std::string_view path) const {
    return static_cast<int32_t>(std::ranges::count_if(notifications_, LiesAt(path)));
}

bool DefaultNotificationManager::HasNotification(std::string_view id) const {
    return std::ranges::find(notifications_, id) != notifications_.end();
}

void DefaultNotificationManager::AddNotification(const std::string& id) {
    notifications_.push_back(id);
    NotificationsChanged.Raise(id);
}

void DefaultNotificationManager::RemoveNotification(const std::string& path) {
    if (std::erase_if(notifications_, LiesAt(path)) > 0) NotificationsChanged.Raise(path);
}

void DefaultNotificationManager::SetNotification(const std::string& id, bool isThere) {
    if (!isThere) return RemoveNotification(id);
    if (!HasNotification(id)) AddNotification(id);
}

void DefaultNotificationManager::SetNotifications(const std::string& path, const std::vector<std::string>& names) {
    std::vector<std::string> present, wanted;
    std::ranges::copy_if(notifications_, std::back_inserter(present), LiesAt(path));
    for (const std::string& name : names) wanted.push_back(path + name);
    if (present == wanted) return;
    std::erase_if(notifications_, LiesAt(path));
    std::ranges::move(wanted, std::back_inserter(notifications_));
    NotificationsChanged.Raise(path);
}

void DefaultNotificationManager::RenameNotification(const std::string& id, const std::string& newId) {
    if (!HasNotification(id)) return;
    std::ranges::replace(notifications_, id, newId);
    NotificationsChanged.Raise(newId);
}

}  // namespace Vornholt::UI
