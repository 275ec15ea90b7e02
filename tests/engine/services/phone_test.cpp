/*
 * Checks three services close to the platform: which addresses may be opened, what is known about
 * the machine, and how several watchers share a signal. The signals are really raised in this
 * process.
 */
#include "engine/services/phone.h"

#include <gmock/gmock.h>

#include <atomic>
#include <csignal>
#include <thread>

#include "engine/services/device.h"
#include "engine/services/signal_watcher.h"

namespace Engine {
namespace {

TEST(PhoneServices, OpenNothingButWebPages) {
    PhoneServices phone;
    for (const char* address : {"HTTPS://example.org/a?b=c", "http://x", "file:///etc/passwd", "http", "https://a b",
                                "javascript:alert(1)", "--help", "", "App-Prefs:root=http://"})
        phone.OpenAddress(address);
    EXPECT_THAT(phone.Calls(), testing::ElementsAre("OpenAddress HTTPS://example.org/a?b=c", "OpenAddress http://x"));
}

TEST(Device, KnowsItsMachine) {
    const Device& device = Device::Current();
    EXPECT_FALSE(device.HostName.empty());
    EXPECT_FALSE(device.UserName.empty());
    EXPECT_THAT(device.System.operatingSystem, testing::StartsWith("Linux "));
    EXPECT_GT(device.System.systemMemorySize, 100);
    EXPECT_THAT(device.Arguments.at(0), testing::EndsWith("engine_services_test"));
}

TEST(SignalWatcher, HearsItsSignalsUntilItEnds) {
    std::atomic<int> usr1 = 0, hup = 0;
    // Signals may be reported late, so this waits for the expected count, for 5000 rounds at most.
    const auto wait = [](const std::atomic<int>& count, int expected) {
        for (int i = 0; i < 5000 && count != expected; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return count == expected;
    };
    SignalWatcher outer({SIGUSR1}, [&](int) { ++usr1; });
    {
        SignalWatcher inner({SIGUSR1, SIGHUP}, [&](int signal) { signal == SIGHUP ? ++hup : ++usr1; });
        std::raise(SIGUSR1);
        std::raise(SIGHUP);
        // Both watchers hear the one SIGUSR1, hence 2.
        EXPECT_TRUE(wait(usr1, 2));
        EXPECT_TRUE(wait(hup, 1));
    }
    // The end of the inner watcher must leave the outer one in place: by default SIGUSR1 ends the
    // process.
    std::raise(SIGUSR1);
    EXPECT_TRUE(wait(usr1, 3));
}

}  // namespace
}  // namespace Engine
