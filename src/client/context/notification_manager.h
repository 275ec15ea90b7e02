#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"

namespace Vornholt::UI {

/// The marks behind the lobby's badges. Ids are shaped like paths, "Chat/Friends/Ann.12", and counted and removed by
/// whole parts: "Chat/Friends" stands for all below it, but "Chat/Friends/Ann.1" not for "Chat/Friends/Ann.12".
class DefaultNotificationManager {
public:
    /// With the id or path of the change.
    Engine::Event<const std::string&> NotificationsChanged;

    int32_t GetNotifications(std::string_view path) const;
    /// This very id.
    bool HasNotification(std::string_view id) const;
    /// Every copy counts.
    void AddNotification(const std::string& id);
    void RemoveNotification(const std::string& path);
    /// One copy or none, whatever was there.
    void SetNotification(const std::string& id, bool isThere);
    /// Below the path, which ends with a slash, these and no others.
    void SetNotifications(const std::string& path, const std::vector<std::string>& names);
    /// The marks of a user who has another name now.
    void RenameNotification(const std::string& id, const std::string& newId);

private:
    std::vector<std::string> notifications_;
};

}  // namespace Vornholt::UI
