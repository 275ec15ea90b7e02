#include "dev/devlobby/account.h"
#include "dev/devlobby/lobby_agent.h"
#include "engine/core/text.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/profile.h"

namespace Vornholt::Dev {

namespace {

std::vector<Common::ValidationError> FaultsOfName(const std::string& name) {
    using enum Common::ValidationError;
    std::vector<Common::ValidationError> faults;
    if (name.size() < 3) faults.push_back(TooShort);
    if (name.size() > 16) faults.push_back(TooLong);
    if (!std::ranges::all_of(name, [](uint8_t character) { return character < 128 && std::isalnum(character); }))
        faults.push_back(IllegalCharactersUsername);
    if (Engine::EqualIgnoringCase(name, Common::GlobalStatics::GuestUsername)) faults.push_back(ReservedUsername);
    return faults;
}

ToClient::ChangeUsernameResponse Rename(Account& account, const std::string& name) {
    ToClient::ChangeUsernameResponse response;
    response.OldUsername = account.FullName();
    response.validationErrors = FaultsOfName(name);
    if (response.validationErrors.empty()) {
        account.Prefix = name;
        response.changeUsernameResult = ToClient::ChangeUsernameResult::SUCCESS;
    }
    // The client takes this name over even from a refusal.
    response.NewUsername = account.FullName();
    return response;
}

}  // namespace

void AnswerSocialRequests(LobbyAgent& agent) {
    agent.On<FromClient::ChangeUsername>(
        [&agent](Session& session, const auto& request) {
            agent.Clients.Send(session, Rename(agent.Edit(session), request.NewUsername.value_or("")));
        },
        std::make_shared<ToClient::ChangeUsernameResponse>());
}

}  // namespace Vornholt::Dev
