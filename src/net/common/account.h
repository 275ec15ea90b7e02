#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

/// Login method of a request; the device remembers it for the next silent login.
ENUM(AuthenticationMethod, int32_t, None, Guest, HalvorikOffice, Google, GameCenter, Facebook);

/// Provider of an account, in answers. Numbered differently from AuthenticationMethod: never cast between the two.
ENUM(AuthenticationProviderType, int32_t, HalvorikOffice, GameCenter, Google, Microsoft, Guest, Facebook);

ENUM(LoginRequestResult, uint8_t, Success, InternalError, AccountCreationLimitExceeded, AccountTerminated,
     InvalidAuthToken, ForbiddenIpAddress, InvalidGameCenterLoginData);

ENUM(LinkRequestResult, uint8_t, Success, AuthMethodAlreadyInUse, InternalError, InvalidAuthToken);

ENUM(OverrideAccountRequestResult, uint8_t, Success, AccountAuthMethodToOverrideNotFound);

ENUM(ClientType, int32_t, ClientTypeIOS, ClientTypeAndroid, ClientTypeStandAloneWindows, ClientTypeStandAloneLinux,
     ClientTypeEditorWindows, ClientTypeMonitoring, Unknown);

/// Restriction announced to the player, or the one that made a request fail.
ENUM(AccountRestriction, int32_t, IsTerminated, CannotPlayRanked, CannotPlayMultiplayer, CannotPlay, CannotChangeName,
     CannotChangeAvatar, CannotManageFriends, CannotCommunicate, CannotPost, CannotContactSupport, CannotPayRegularly,
     CannotPay);

/// Why a user name or another text was rejected.
ENUM(ValidationError, int32_t, TooShort, TooLong, IllegalCharactersGeneral, IllegalCharactersUsername,
     ReservedUsername);

/// The player's answer to the store-rating prompt.
ENUM(AndroidStoreRatingResponseType, int32_t, Never, NotNow, RateNow);

}  // namespace Vornholt::Common
