#pragma once

#include <string>

#include "support/match/program_process.h"

namespace Vornholt::Game::Server {

/// The real program `gameserver`, listening on the loopback address.
class GameServerProcess : public ProgramProcess {
public:
    /// With the text of its configuration file.
    GameServerProcess(const std::string& configuration, int32_t port);

    /// The text of a configuration file that names only the lobby core, at this port of the loopback address.
    static std::string ConfigurationFor(int32_t lobbyCorePort);
    /// A port that was free a moment ago.
    static int32_t FreePort();
};

}  // namespace Vornholt::Game::Server
