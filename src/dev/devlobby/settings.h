#pragma once

#include <span>
#include <string>

#include "engine/core/fields.h"
#include "net/common/development_rights.h"

namespace Vornholt::Dev {

/// Each is given on the command line as `--Name=value`.
struct DevLobbySettings {
    // Port 0 lets the system choose. The core's link knows no authentication: keep it on loopback.
    std::string AgentAddress = "127.0.0.1";
    int32_t AgentPort = 7102;
    std::string CoreAddress = "127.0.0.1";
    int32_t CorePort = 7120;
    /// Files; with them clients must speak TLS.
    std::string Certificate, PrivateKey;
    /// Empty: "devlobby.db" in the user's data folder.
    std::string DataFile;

    /// "auto": matches against bots run in the player's client; "dedicated": on a game server, like all others but the
    /// training.
    std::string Matches = "auto";
    int32_t TeamSize = 4;
    bool UseUdp = false;
    /// The pause between a request and its match.
    float MatchDelaySec = 2;
    /// The seconds after the last request until bots take the places that nobody came for.
    float PvpWaitSec = 20;
    bool ShutdownAfterMatch = false;
    /// For tests: the result of a local match counts however soon it comes.
    bool ShortMatches = false;

    /// How long a season of the leaderboards lasts.
    int32_t SeasonHours = 720;

    /// Whoever signs in at Google or Facebook with the token "dev:NAME" is NAME there. Anybody can, so it is for tests.
    bool DevSignIn = false;
    /// A new player begins with the tutorial.
    bool Tutorial = false;
    /// A new account must choose a name.
    bool ForceNameChange = false;
    /// What everybody may do from his next login on.
    Common::DevelopmentRights DevelopmentRights{};
    /// What new accounts begin with.
    int32_t StartBattlePoints = 1000;
    int32_t StartBraskPoints = 100;
    /// "week": two tanks in turn are free for a week; "all": every tank is.
    std::string FreeTanks = "week";

    /// The verdict on every client's version, as the number of a `PreCheckResult`.
    int32_t PreCheckResult = 0;

    /// Without the program's name. Throws for what is no setting or no value of it.
    static DevLobbySettings FromArguments(std::span<const std::string> arguments);

    static void Fields(auto&& f) {
        using Engine::Member;
        using S = DevLobbySettings;
        f(Member<&S::AgentAddress>);
        f(Member<&S::AgentPort>);
        f(Member<&S::CoreAddress>);
        f(Member<&S::CorePort>);
        f(Member<&S::Certificate>);
        f(Member<&S::PrivateKey>);
        f(Member<&S::DataFile>);
        f(Member<&S::Matches>);
        f(Member<&S::TeamSize>);
        f(Member<&S::UseUdp>);
        f(Member<&S::MatchDelaySec>);
        f(Member<&S::PvpWaitSec>);
        f(Member<&S::ShutdownAfterMatch>);
        f(Member<&S::ShortMatches>);
        f(Member<&S::SeasonHours>);
        f(Member<&S::DevSignIn>);
        f(Member<&S::Tutorial>);
        f(Member<&S::ForceNameChange>);
        f(Member<&S::DevelopmentRights>);
        f(Member<&S::StartBattlePoints>);
        f(Member<&S::StartBraskPoints>);
        f(Member<&S::FreeTanks>);
        f(Member<&S::PreCheckResult>);
    }
};

}  // namespace Vornholt::Dev
