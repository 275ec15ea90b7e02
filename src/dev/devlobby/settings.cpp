#include "dev/devlobby/settings.h"

#include <stdexcept>

#include "engine/core/field_table.h"
#include "protocol/lobby/login.h"

namespace Vornholt::Dev {

namespace {

void Read(std::string_view argument, DevLobbySettings& settings) {
    const size_t equals = argument.find('=');
    const auto& fields = Engine::FieldTable::Of<DevLobbySettings>();
    const Engine::Field* field =
        argument.starts_with("--") && equals != argument.npos ? fields.Find(argument.substr(2, equals - 2)) : nullptr;
    if (!field) {
        std::string known;
        fields.Print(&settings, known);
        throw std::invalid_argument(std::string(argument) + " is no setting. Write --Name=value for one of " + known);
    }
    const std::string_view text = argument.substr(equals + 1);
    void* value = field->In(&settings);
    // Flags are given by their names, or as their sum.
    int32_t number = 0;
    if (field->Value->Kind == Engine::ValueKind::Flags && Engine::ValueTypeOf<int32_t>().Parse(text, &number)) {
        static_cast<const Engine::IntegerType*>(field->Value)->Set(value, number);
    } else if (!field->Value->Parse(text, value)) {
        throw std::invalid_argument(std::string(argument) + ": expected " + std::string(field->Value->Name));
    }
}

}  // namespace

DevLobbySettings DevLobbySettings::FromArguments(std::span<const std::string> arguments) {
    DevLobbySettings settings;
    for (const std::string& argument : arguments) Read(argument, settings);

    const auto isPort = [](int32_t number) { return 0 <= number && number <= 65535; };
    const auto isPause = [](float seconds) { return 0 <= seconds && seconds <= 3600; };
    using Verdict = LobbyAgentGameClientProtocol::LobbyAgentToGameClient::PreCheckResult;
    const std::pair<bool, const char*> rules[] = {
        {isPort(settings.AgentPort) && isPort(settings.CorePort), "A port is 0 to 65535."},
        {settings.Certificate.empty() == settings.PrivateKey.empty(), "Certificate and PrivateKey go together."},
        {settings.Matches == "auto" || settings.Matches == "dedicated", "Matches is auto or dedicated."},
        {settings.FreeTanks == "week" || settings.FreeTanks == "all", "FreeTanks is week or all."},
        {1 <= settings.TeamSize && settings.TeamSize <= 4, "TeamSize is 1 to 4."},
        {isPause(settings.MatchDelaySec) && isPause(settings.PvpWaitSec), "A pause is 0 to 3600 seconds."},
        {1 <= settings.SeasonHours && settings.SeasonHours <= 8760, "SeasonHours is 1 to 8760."},
        {settings.StartBattlePoints >= 0 && settings.StartBraskPoints >= 0, "A balance is not negative."},
        {Engine::IsDeclared(Verdict(settings.PreCheckResult)), "PreCheckResult is 0 to 4."},
    };
    for (const auto& [holds, text] : rules)
        if (!holds) throw std::invalid_argument(text);
    return settings;
}

}  // namespace Vornholt::Dev
