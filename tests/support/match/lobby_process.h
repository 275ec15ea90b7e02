#pragma once

#include "support/match/program_process.h"

namespace Vornholt {

/// The real program `devlobby`, listening on the loopback address.
class LobbyProcess : public ProgramProcess {
public:
    /// With settings such as "--TeamSize=2". It chooses its ports, unless these name them.
    explicit LobbyProcess(std::vector<std::string> settings);

    /// For clients.
    int32_t AgentPort() const { return PortAfter("AgentPort="); }
    /// For game servers.
    int32_t CorePort() const { return PortAfter("CorePort="); }

private:
    int32_t PortAfter(const std::string& name) const;
};

}  // namespace Vornholt
