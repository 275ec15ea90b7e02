#pragma once

#include "dev/devlobby/account.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/tanks.h"

// An account as its client gets to see it.
namespace Vornholt::Dev {

ToClient::GlobalServerData GlobalServerDataOf(const Account& account);
ToClient::AccountInformation AccountInformationOf(const Account& account, const Catalogue& catalogue);
ToClient::UserTanks UserTanksOf(const Account& account, const Catalogue& catalogue);
/// The only message by which a client learns of new balances.
ToClient::UserAcquisitionClientData AcquisitionsOf(const Account& account, const Catalogue& catalogue);
/// The client's bar runs from the points before to those now.
ToClient::ProfileLevel ProfileLevelOf(const Progress& before, const Progress& now);

/// Keeps a result in the account until its client acknowledges it.
void SetPendingResult(Account& account, const ToClient::MatchFinished& result);
/// Null when there is none.
std::shared_ptr<ToClient::MatchFinished> PendingResultOf(const Account& account);

}  // namespace Vornholt::Dev
