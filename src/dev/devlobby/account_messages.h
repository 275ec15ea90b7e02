#pragma once

#include "dev/devlobby/account.h"
#include "dev/devlobby/catalogue.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"

// An account as its client gets to see it.
namespace Vornholt::Dev {

ToClient::GlobalServerData GlobalServerDataOf(const Account& account, const Catalogue& catalogue);
ToClient::AccountInformation AccountInformationOf(const Account& account, const Catalogue& catalogue);
ToClient::UserTanks UserTanksOf(const Account& account, const Catalogue& catalogue);
ToClient::UserPremiumData PremiumOf(const Account& account);
ToClient::UserDrones DronesOf(const Account& account);
ToClient::UserConfigs ConfigsOf(const Account& account);
ToClient::UserRecommendations RecommendationsOf(const Account& account);
/// The only message by which a client learns of new balances.
ToClient::UserAcquisitionClientData AcquisitionsOf(const Account& account, const Catalogue& catalogue);
/// The client's bar runs from the points before to those now.
ToClient::ProfileLevel ProfileLevelOf(const Progress& before, const Progress& now);

bool HasDesign(const Account& account, const Catalogue::Design& design);

/// The six items of a recommendation, in both directions.
template <class T>
inline constexpr std::array UpgradeSlots{&T::Slot1UpgradeId, &T::Slot2UpgradeId, &T::Slot3UpgradeId,
                                         &T::Slot4UpgradeId, &T::Slot5UpgradeId, &T::Slot6UpgradeId};

/// Keeps a result in the account until its client acknowledges it.
void SetPendingResult(Account& account, const ToClient::MatchFinished& result);
/// Null when there is none.
std::shared_ptr<ToClient::MatchFinished> PendingResultOf(const Account& account);

}  // namespace Vornholt::Dev
