#include "support/match/lobby_process.h"

#include <stdexcept>

namespace Vornholt {

namespace {

std::vector<std::string> WithChosenPorts(std::vector<std::string> settings) {
    settings.insert(settings.begin(), {"--AgentPort=0", "--CorePort=0"});
    return settings;
}

}  // namespace

LobbyProcess::LobbyProcess(std::vector<std::string> settings)
    : ProgramProcess("devlobby", WithChosenPorts(std::move(settings))) {
    constexpr double patience = 120;  // for a busy machine
    if (!WaitForLog(" CorePort=", patience)) throw std::runtime_error("The lobby does not start.");
}

int32_t LobbyProcess::PortAfter(const std::string& name) const {
    const std::string log = Log();
    return std::stoi(log.substr(log.find(name) + name.size()));
}

}  // namespace Vornholt
