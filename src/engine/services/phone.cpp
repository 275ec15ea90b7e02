/*
 * Holds the one service object of the process, made on first use, which a platform can replace
 * with its own. Web addresses are checked here before the virtual ShowPage gets them.
 */
#include "engine/services/phone.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Engine {

namespace {
std::unique_ptr<PhoneServices>& Installed() {
    static auto services = std::make_unique<PhoneServices>();
    return services;
}
}  // namespace

PhoneServices& PhoneServices::Current() { return *Installed(); }

void PhoneServices::Install(std::unique_ptr<PhoneServices> services) {
    Installed() = services ? std::move(services) : std::make_unique<PhoneServices>();
}

void PhoneServices::OpenAddress(const std::string& address) {
    const std::string scheme = ToLower(address.substr(0, address.find("://")));
    const bool isPlain = std::none_of(address.begin(), address.end(), [](unsigned char c) { return c <= ' '; });
    // Without "://" the search finds nothing and the scheme is the whole address, so the
    // comparison of sizes refuses a bare "http".
    if ((scheme == "http" || scheme == "https") && scheme.size() < address.size() && isPlain)
        ShowPage(address);
    else
        Logger::Get("PhoneServices").Warn("Not a web address: " + address);
}

void PhoneServices::RequestPushId(const std::function<void(const PushId&)>& answer) {
    Note("RequestPushId");
    answer({false, "", "This device receives no push notifications."});
}

}  // namespace Engine
