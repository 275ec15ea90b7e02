#pragma once

#include <string>

#include "client/context/command.h"

namespace Vornholt::UI {

/// What the screen `UpdateClientScreen` is opened with: it tells the player that he needs a newer client.
struct UpdateClientNotice {
    std::string Title, ContentMessageText, RedirectToAppDownloadLabel;
    Command RedirectToAppDownloadCommand;
    bool ShowBackButton = false, ShowTitle = false, ShowCurrencyPanel = false, ShowChatButton = false;
    bool Fullscreen = false;
};

}  // namespace Vornholt::UI
