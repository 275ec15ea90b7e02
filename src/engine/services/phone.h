#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/event.h"

namespace Engine {

/// What a phone's system does for an application. This one stands in where there is none: it notes each call and does
/// nothing else. A real platform derives from it.
class PhoneServices {
public:
    static PhoneServices& Current();
    /// With nothing, back to a new stand-in.
    static void Install(std::unique_ptr<PhoneServices> services);

    virtual ~PhoneServices() = default;

    /// Shows a web page outside the application. Addresses come from downloaded documents: all but http and https are
    /// refused, with a line in the log.
    void OpenAddress(const std::string& address);

    virtual void OpenStorePage(const std::string& applicationId) { Note("OpenStorePage " + applicationId); }
    virtual void OpenGameCenterSettings() { Note("OpenGameCenterSettings"); }
    virtual void KeepScreenOn(bool on) { Note(on ? "KeepScreenOn" : "LetScreenSleep"); }
    /// Whether the on-screen keyboard may move or resize the window.
    virtual void SetSoftInputMode(int mode) { Note("SetSoftInputMode " + std::to_string(mode)); }
    virtual void EnableImmersiveMode() { Note("EnableImmersiveMode"); }

    struct PushId {
        bool Succeeded = false;
        std::string DeviceId, Text;  // the text is for logs
    };
    /// The answer comes on the main thread, perhaps within the call.
    virtual void RequestPushId(const std::function<void(const PushId&)>& answer);

    /// The system wants memory back.
    Event<> OnLowMemory;

    const std::vector<std::string>& Calls() const { return calls_; }

protected:
    virtual void ShowPage(const std::string& address) { Note("OpenAddress " + address); }
    void Note(std::string call) { calls_.push_back(std::move(call)); }

private:
    std::vector<std::string> calls_;
};

}  // namespace Engine
