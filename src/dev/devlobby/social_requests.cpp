/*
 * Answers what clients ask about players: new names, countries, social data, profiles, searches
 * and reports. `AnswerSocialRequests` registers one handler for each kind of request; most of them
 * replace a missing field by an empty text and leave the work to a helper above. Changes go
 * through `agent.Edit`, and only then does `agent.People` tell other players, so that they learn
 * the new state. Renaming, searching, reporting and viewing a profile each draw on
 * `agent.People.Limits`, whose refusal changes the answer or drops the log line but throws
 * nothing.
 */
#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/account_store.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/tokens.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/common/global_statics.h"
#include "net/common/util.h"
#include "protocol/lobby/account_settings.h"

// What players show of themselves, and how others find them.
namespace Vornholt::Dev {

namespace {

const Engine::Logger reportLog = Engine::Logger::Get("LobbyAgent");

constexpr size_t shortestSearch = 3, mostSearchResults = 20;
constexpr size_t tanksInProfile = 3;
/// The flag of those who name no country.
constexpr std::string_view noCountry = "- ";

// Collects every fault instead of stopping at the first, so that "a!" yields both `TooShort` and
// `IllegalCharactersUsername`. An empty name is only `TooShort`, since `all_of` holds for an empty
// range. An empty result means that the name may be used.
std::vector<Common::ValidationError> FaultsOfName(const std::string& name) {
    using enum Common::ValidationError;
    std::vector<Common::ValidationError> faults;
    if (name.size() < 3) faults.push_back(TooShort);
    if (name.size() > 16) faults.push_back(TooLong);
    // The `uint8_t` parameter keeps bytes above 127 from turning negative, for which
    // `std::isalnum` is undefined. The comparison with 128 leaves only ASCII letters and digits,
    // whatever the locale.
    if (!std::ranges::all_of(name, [](uint8_t character) { return character < 128 && std::isalnum(character); }))
        faults.push_back(IllegalCharactersUsername);
    if (Engine::EqualIgnoringCase(name, Common::GlobalStatics::GuestUsername)) faults.push_back(ReservedUsername);
    return faults;
}

void Rename(LobbyAgent& agent, Session& session, const std::string& name) {
    Account& account = agent.Edit(session);
    // Taken before the prefix changes, because the comparison at the end and `TellOthers` both
    // need the former name.
    const std::string oldName = account.FullName();
    ToClient::ChangeUsernameResponse response;
    response.OldUsername = oldName;
    response.validationErrors = FaultsOfName(name);
    if (response.validationErrors.empty()) {
        // Reached only by a name without faults, so a mistyped one does not draw on the limit.
        // With faults, the result field keeps its default and the error list tells the client why.
        const bool mayRename = agent.People.Limits.Take(Deed::Rename, account.Id);
        if (mayRename) account.Prefix = name;
        response.changeUsernameResult =
            mayRename ? ToClient::ChangeUsernameResult::SUCCESS : ToClient::ChangeUsernameResult::RESTRICTED;
    }
    // The client takes this name over even from a refusal.
    response.NewUsername = account.FullName();
    agent.Clients.Send(session, response);
    // Ends here after a refusal, and also when the accepted name is the one the account already
    // had: nobody else has anything to learn then.
    if (account.FullName() == oldName) return;
    agent.People.TellOthers(account, oldName);
    agent.People.TellGroupOf(account.Id);
}

// Takes exactly two ASCII letters of either case, so "DE" and "de" pass while "D1" and an empty
// text do not. `noCountry` needs its own comparison because neither of its characters is a letter.
bool IsCountry(const std::string& code) {
    return code == noCountry || (code.size() == 2 && std::ranges::all_of(code, [](uint8_t character) {
                                     return character < 128 && std::isalpha(character);
                                 }));
}

// Reads nothing but the account, so it also works on a default one. It leaves `UserName` to the
// caller.
ToClient::UserProfile ProfileOf(const Account& account) {
    ToClient::UserProfile profile;
    profile.ProfileLevel = Share(ProfileLevelOf(account.Profile, account.Profile));
    // A copy, because sorting must not change the order of the tanks in the account itself.
    std::vector<AccountTank> tanks = account.Tanks;
    // The pair compares levels first and points only between equal levels: level 5 with 10 points
    // comes before level 4 with 900. Full ties keep the order they have in the account.
    std::ranges::stable_sort(tanks, std::greater(), [](const AccountTank& tank) {
        return std::pair(tank.Experience.Level, tank.Experience.Points);
    });
    // Without `std::min`, `resize` would pad a shorter list with empty tanks; two tanks stay two.
    tanks.resize(std::min(tanks.size(), tanksInProfile));
    for (const AccountTank& tank : tanks) profile.BestTanks.push_back({tank.Id, tank.Experience.Level});
    profile.TotalMatches = account.TotalMatches;
    profile.TotalWins = account.TotalWins;
    for (const PlayedMatch& match : account.History) {
        // Tutorials are missing from the list only. The totals above are copied as they stand, so
        // they need not match the number of entries.
        if (Common::GameModeExtensions::IsTutorial(match.GameMode)) continue;
        profile.MatchHistory.push_back({.TankId = match.TankId,
                                        .GameMode = match.GameMode,
                                        .MatchWasWon = match.Won,
                                        .MatchStartDate = {Common::Util::UnixTimestampToDateTime(match.Begin)},
                                        .MatchEndDate = {Common::Util::UnixTimestampToDateTime(match.End)},
                                        .Kills = match.Kills,
                                        .Deaths = match.Deaths,
                                        .Assists = match.Assists});
    }
    return profile;
}

// Finds players whose full name begins with the term, ignoring case. The order is that of
// `Accounts.All()`, without any ranking.
ToClient::SearchUserResponse Search(LobbyAgent& agent, const Account& account, const std::string& term) {
    using Response = ToClient::SearchUserResponse;
    const std::string beginning = Engine::ToLower(term);
    const std::string guests = Engine::ToLower(Common::GlobalStatics::IgnoredGuestUsernameMatch);
    // Asks whether the guest text begins with the term, not the reverse. The limit comes last, so
    // terms that are too short or point at guests are refused without drawing on it.
    if (term.size() < shortestSearch || guests.starts_with(beginning) ||
        !agent.People.Limits.Take(Deed::Search, account.Id))
        return With(&Response::Result, Response::ResponseResult::InvalidRequest);
    Response response;
    response.Result = Response::ResponseResult::Success;
    for (const auto& [id, player] : agent.Accounts.All()) {
        // Tested before each candidate, so the walk over the accounts stops as soon as the list is
        // full.
        if (response.PlayerData.size() == mostSearchResults) break;
        if (id != account.Id && Engine::ToLower(player.FullName()).starts_with(beginning))
            response.PlayerData.push_back(agent.People.UserDataOf(player, account));
    }
    return response;
}

/// It is for those who run the lobby; by itself it changes nothing. False when there is nobody to report.
bool Report(LobbyAgent& agent, const Session& session, const std::optional<std::string>& name, std::string_view fault) {
    const Account* player = agent.People.Find(name);
    // Reporting oneself counts as reporting nobody.
    if (!player || player->Id == session.AccountId) return false;
    // The limit is kept for the pair of reporter and reported, so reports on different players do
    // not use up each other's share. A report beyond it is not logged but still returns true, and
    // the reporter gets the same answer as before.
    if (agent.People.Limits.Take(Deed::Report, *session.AccountId, player->Id) && agent.Clients.MayLog(session))
        reportLog.Info(
            Engine::Format("Account {0} reports {1} for {2}.", session.AccountId, player->FullName(), fault));
    return true;
}

}  // namespace

// The handlers hold `agent` by reference, so it has to outlive them.
void AnswerSocialRequests(LobbyAgent& agent) {
    agent.On<FromClient::ChangeUsername>(
        [&agent](Session& session, const auto& request) { Rename(agent, session, request.NewUsername.value_or("")); },
        std::make_shared<ToClient::ChangeUsernameResponse>());
    agent.On<FromClient::ChangeCountryCode>([&agent](Session& session, const auto& request) {
        const std::string code = request.CountryCode.value_or("");
        // An invalid code is dropped without an answer, and the account keeps its country.
        if (!IsCountry(code)) return;
        agent.Edit(session).Country = code;
        // Gets only the id, so the account must already hold the new country.
        agent.People.Announce(*session.AccountId);
    });
    agent.Tell<FromClient::RequestSocialData>(
        [&agent](const Account& account) { return agent.People.SocialDataOf(account); });
    agent.On<FromClient::RequestProfileData>([&agent](Session& session, const auto& request) {
        // The client waits for the name that it has asked for, whoever has it.
        const bool mayAsk = agent.People.Limits.Take(Deed::ViewProfile, *session.AccountId);
        // An exhausted limit and an unknown name lead to the same answer: the profile of an empty
        // account under the requested name.
        const Account* player = mayAsk ? agent.People.Find(request.UserName) : nullptr;
        auto profile = ProfileOf(player ? *player : Account());
        profile.UserName = request.UserName;
        agent.Clients.Send(session, profile);
    });
    agent.On<FromClient::SearchUserRequest>(
        [&agent](Session& session, const auto& request) {
            agent.Clients.Send(session, Search(agent, agent.AccountOf(session), request.Match.value_or("")));
        },
        std::make_shared<ToClient::SearchUserResponse>());
    agent.On<FromClient::ReportNameViolation>([&agent](Session& session, const auto& request) {
        using Response = ToClient::ReportNameViolationResponse;
        using enum Response::ReportNameViolationResult;
        const bool isKnown = Report(agent, session, request.ReportedName, "his name");
        agent.Clients.Send(session, With(&Response::Result, isKnown ? Success : InvalidUser));
    });
    agent.On<FromClient::ReportUser>([&agent](Session& session, const auto& request) {
        // The result is ignored, as this request gets no answer, unlike `ReportNameViolation`.
        Report(agent, session, request.Membername, Engine::NameOf(request.Reason));
    });
}

}  // namespace Vornholt::Dev
