#pragma once

#include <sys/types.h>

#include <filesystem>
#include <string>

namespace Vornholt::Game::Server {

/// The real program `gameserver`, in a folder of its own, listening on the loopback address.
class GameServerProcess {
public:
    /// With the text of its configuration file.
    GameServerProcess(const std::string& configuration, int32_t port);
    ~GameServerProcess();

    /// The text of a configuration file that names only the lobby core, at this port of the loopback address.
    static std::string ConfigurationFor(int32_t lobbyCorePort);
    /// A port that was free a moment ago.
    static int32_t FreePort();

    /// All that it has written so far.
    std::string Log() const { return File("console.log"); }
    std::string File(const std::string& name) const;
    void Terminate() const;
    /// Its exit code; -1 when it was killed, or still runs after so many seconds.
    int Wait(double seconds);
    double ResidentMegabytes() const;

private:
    std::filesystem::path folder_;
    pid_t process_ = -1;
};

}  // namespace Vornholt::Game::Server
