/*
 * Carries the sign-in talk between the game client and the lobby agent: the version check, the
 * login, the creation or upgrade of an account, and the answers. Each message with content lists
 * its members with their numbers in a static Fields, which hands them to a visitor f, so one list
 * serves whatever walks the message. RequestLogin is one flat message with a method selector,
 * while Login is an abstract base whose subclasses add what one provider needs. CreateAccount and
 * UpgradeAccount hold such a Login by pointer, so each provider fits into the same field.
 */
#pragma once

#include "net/common/account.h"
#include "net/common/development_rights.h"
#include "protocol/lobby/base_message.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

// Login::Fields has to name these as subtypes before they can be defined, since each of them
// derives from Login.
struct GameCenterLogin;
struct GoogleLogin;
struct HalvorikOfficeLogin;
struct MicrosoftLogin;
struct GuestLogin;
struct FacebookLogin;

/// Asks whether these versions may log in.
struct PreLoginChecks : BaseMessage {
    Common::ClientType ClientType{};
    Text AppVersion;
    Text ContentVersion;

    // The number ties a member to its place in the message, not the order of declaration. Members
    // can be moved in the struct, but a changed number breaks the exchange with a peer that still
    // uses the old one.
    static void Fields(auto&& f) {
        f(1, Member<&PreLoginChecks::ClientType>);
        f(2, Member<&PreLoginChecks::AppVersion>);
        f(3, Member<&PreLoginChecks::ContentVersion>);
    }
};

/// Game Center's proof of the player's identity. Only the agent looks into it.
struct GameCenterLoginData {
    Text UserId;
    Text PublicKeyUrl;
    // Optional, like the salt, so that a missing value differs from an empty one.
    std::optional<Net::Bytes> Signature;
    std::optional<Net::Bytes> Salt;
    int64_t Timestamp = 0;

    static void Fields(auto&& f) {
        f(1, Member<&GameCenterLoginData::UserId>);
        f(2, Member<&GameCenterLoginData::PublicKeyUrl>);
        f(3, Member<&GameCenterLoginData::Signature>);
        f(4, Member<&GameCenterLoginData::Salt>);
        f(5, Member<&GameCenterLoginData::Timestamp>);
    }
};

/// The login of every sign-in method. Each one fills its own fields.
struct RequestLogin : BaseMessage {
    // The braces set it to the enum's zero value, so a sender that forgets to choose still sends
    // some method. Set it together with the fields that belong to it.
    Common::AuthenticationMethod AuthenticationMethod{};
    /// Absent: a new guest account is wanted.
    Text GuestToken;
    /// Name of the user at the operating system.
    Text HalvorikOfficeUser;
    /// The token that Google or Facebook gave.
    Text OAuthToken;
    // The member has the same name as its type. The type is qualified because a name may not
    // change its meaning within a class.
    std::optional<GameClientToLobbyAgent::GameCenterLoginData> GameCenterLoginData;
    Common::ClientType ClientType{};
    Text OperatingSystem;

    static void Fields(auto&& f) {
        f(1, Member<&RequestLogin::AuthenticationMethod>);
        f(2, Member<&RequestLogin::GuestToken>);
        f(3, Member<&RequestLogin::HalvorikOfficeUser>);
        f(4, Member<&RequestLogin::OAuthToken>);
        f(5, Member<&RequestLogin::GameCenterLoginData>);
        f(6, Member<&RequestLogin::ClientType>);
        f(7, Member<&RequestLogin::OperatingSystem>);
    }
};

/// The older login family: one class per provider. The client sends RequestLogin instead.
struct Login : BaseMessage {
    Text ClientAddress;
    Text OperatingSystem;
    Common::ClientType ClientType{};
    Text AppVersion;
    Text ContentVersion;
    Text Region;

    // Pure virtual, so a bare Login cannot be created: whoever holds a Login has one of its
    // subclasses and can ask it for the provider without a cast.
    virtual Common::AuthenticationProviderType Provider() const = 0;
    std::string ToString() const override;

    // Subtype numbers and member numbers share this one list, so they must not collide: the base
    // uses 1 to 6, the subclasses start at 10, and the subtypes begin at 200. A GuestLogin, for
    // example, is marked by 204, has its GuestId as 10 and shares the members 1 to 6. A new
    // provider needs a forward declaration above, a free number here and an Extends line in its
    // own Fields.
    static void Fields(auto&& f) {
        f(200, Net::Subtype<GameCenterLogin>);
        f(201, Net::Subtype<GoogleLogin>);
        f(202, Net::Subtype<HalvorikOfficeLogin>);
        f(203, Net::Subtype<MicrosoftLogin>);
        f(204, Net::Subtype<GuestLogin>);
        f(205, Net::Subtype<FacebookLogin>);
        f(1, Member<&Login::ClientAddress>);
        f(2, Member<&Login::OperatingSystem>);
        f(3, Member<&Login::ClientType>);
        f(4, Member<&Login::AppVersion>);
        f(5, Member<&Login::ContentVersion>);
        f(6, Member<&Login::Region>);
    }
};

// Holds the same five values as GameCenterLoginData, but numbers them 10 to 14 instead of 1 to 5,
// so the two lists cannot stand in for each other.
struct GameCenterLogin : Login {
    Text GameCenterUserId;
    Text PublicKeyUrl;
    std::optional<Net::Bytes> Signature;
    std::optional<Net::Bytes> Salt;
    int64_t Timestamp = 0;

    GameCenterLogin() = default;
    // Signature and salt are present after this constructor, even if the given bytes are empty;
    // only the default constructor leaves them absent. The members of Login are not set here, so
    // the caller fills in the address, client type and versions afterwards.
    GameCenterLogin(Text gameCenterUserId, Text publicKeyUrl, Net::Bytes signature, Net::Bytes salt, int64_t timestamp)
        : GameCenterUserId(std::move(gameCenterUserId)),
          PublicKeyUrl(std::move(publicKeyUrl)),
          Signature(std::move(signature)),
          Salt(std::move(salt)),
          Timestamp(timestamp) {}
    Common::AuthenticationProviderType Provider() const override {
        return Common::AuthenticationProviderType::GameCenter;
    }

    static void Fields(auto&& f) {
        // Names the base class instead of repeating its members. It has to agree with the subtype
        // entry for this class in Login::Fields.
        f(Engine::Extends<GameCenterLogin, Login>);
        f(10, Member<&GameCenterLogin::GameCenterUserId>);
        f(11, Member<&GameCenterLogin::PublicKeyUrl>);
        f(12, Member<&GameCenterLogin::Signature>);
        f(13, Member<&GameCenterLogin::Salt>);
        f(14, Member<&GameCenterLogin::Timestamp>);
    }
};

struct GoogleLogin : Login {
    Text AccountId;
    Text OAuthToken;

    GoogleLogin() = default;
    // Sets the token only; AccountId keeps its default. It is explicit, like the other
    // constructors with one argument, so that a mere Text never turns into a login unnoticed.
    explicit GoogleLogin(Text oAuthToken) : OAuthToken(std::move(oAuthToken)) {}
    Common::AuthenticationProviderType Provider() const override { return Common::AuthenticationProviderType::Google; }

    static void Fields(auto&& f) {
        f(Engine::Extends<GoogleLogin, Login>);
        f(10, Member<&GoogleLogin::AccountId>);
        f(11, Member<&GoogleLogin::OAuthToken>);
    }
};

// Identifies the user by name alone; there is no token or signature among its members.
struct HalvorikOfficeLogin : Login {
    Text HalvorikUser;

    HalvorikOfficeLogin() = default;
    explicit HalvorikOfficeLogin(Text halvorikUser) : HalvorikUser(std::move(halvorikUser)) {}
    Common::AuthenticationProviderType Provider() const override {
        return Common::AuthenticationProviderType::HalvorikOffice;
    }

    static void Fields(auto&& f) {
        f(Engine::Extends<HalvorikOfficeLogin, Login>);
        f(10, Member<&HalvorikOfficeLogin::HalvorikUser>);
    }
};

// Adds no member of its own: the subtype number 203 and the answer of Provider() are all that sets
// it apart from the other logins.
struct MicrosoftLogin : Login {
    Common::AuthenticationProviderType Provider() const override {
        return Common::AuthenticationProviderType::Microsoft;
    }

    static void Fields(auto&& f) { f(Engine::Extends<MicrosoftLogin, Login>); }
};

// A guest has one value only. RequestLogin carries its guest value under the name GuestToken and
// the number 2, here it is GuestId with the number 10.
struct GuestLogin : Login {
    Text GuestId;

    GuestLogin() = default;
    explicit GuestLogin(Text guestId) : GuestId(std::move(guestId)) {}
    Common::AuthenticationProviderType Provider() const override { return Common::AuthenticationProviderType::Guest; }

    static void Fields(auto&& f) {
        f(Engine::Extends<GuestLogin, Login>);
        f(10, Member<&GuestLogin::GuestId>);
    }
};

// Has the same members and numbers as GoogleLogin, so only the subtype number, 205 against 201,
// tells the two apart. There is no constructor for the token: both members are assigned after
// creation.
struct FacebookLogin : Login {
    Text AccountId;
    Text OAuthToken;

    Common::AuthenticationProviderType Provider() const override {
        return Common::AuthenticationProviderType::Facebook;
    }

    static void Fields(auto&& f) {
        f(Engine::Extends<FacebookLogin, Login>);
        f(10, Member<&FacebookLogin::AccountId>);
        f(11, Member<&FacebookLogin::OAuthToken>);
    }
};

/// Not sent by the client.
struct CreateAccount : BaseMessage {
    Text OperatingSystem;
    /// A text here, not the enum.
    Text ClientType;
    Text ClientAddress;
    Text Username;
    // A pointer, because Login is abstract and a copy by value would cut off the provider's own
    // members. It is null until someone sets it, so test it before calling Provider().
    std::shared_ptr<Login> AuthenticationMethod;
    // Each key occurs once, and the entries are walked in the order of their keys. A key is a
    // plain string, while its value is a Text and may be absent.
    std::map<std::string, Text> AdditionalInfo;
    Text UserDisplayLanguage;

    static void Fields(auto&& f) {
        f(1, Member<&CreateAccount::OperatingSystem>);
        f(2, Member<&CreateAccount::ClientType>);
        f(3, Member<&CreateAccount::ClientAddress>);
        f(4, Member<&CreateAccount::Username>);
        f(5, Member<&CreateAccount::AuthenticationMethod>);
        f(6, Member<&CreateAccount::AdditionalInfo>);
        f(7, Member<&CreateAccount::UserDisplayLanguage>);
    }
};

/// Replaces the token of a guest account by another sign-in. Not sent by the client.
struct UpgradeAccount : BaseMessage {
    Text Username;
    Text GuestToken;
    // Null until set, as in CreateAccount. The guest token above belongs to the old sign-in, this
    // one describes the new.
    std::shared_ptr<Login> NewAuthenticationMethod;
    std::map<std::string, Text> AdditionalInfo;

    static void Fields(auto&& f) {
        f(1, Member<&UpgradeAccount::Username>);
        f(2, Member<&UpgradeAccount::GuestToken>);
        f(3, Member<&UpgradeAccount::NewAuthenticationMethod>);
        f(4, Member<&UpgradeAccount::AdditionalInfo>);
    }
};

// Has no content: the tag 101 says it all.
struct Logout : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

// No values are written out, so the position of a name decides its number: add new names at the
// end. The names shared with LoginResult stand elsewhere there, as MAINTENANCE is fifth here and
// tenth there, so never cast one enum to the other.
ENUM(PreCheckResult, int32_t, SUCCESS, WRONG_VERSION, WRONG_CONTENTVERSION, USE_REVIEWENVIRONMENT, MAINTENANCE);

// Takes in the version and maintenance outcomes of PreCheckResult as well, so a client that passed
// the check before must still handle them after the login.
ENUM(LoginResult, int32_t, FAILURE, ACCOUNT_TERMINATED, SUCCESS, DENIED, BANISHED, NOT_FOUND, WRONG_VERSION,
     WRONG_CONTENTVERSION, USE_REVIEWENVIRONMENT, MAINTENANCE);

ENUM(AccountCreationResult, int32_t, FAILURE, SUCCESS, CREATION_LIMIT_EXCEEDED, INVALID_USERNAME, ALREADY_LOGGED_IN);

// Separate from AccountCreationResult although both begin with FAILURE and SUCCESS: the third name
// differs in meaning, so the two must not be mixed.
ENUM(UpgradeAccountResult, int32_t, FAILURE, SUCCESS, ALREADY_EXISTS);

struct PreLoginChecksResponse : BaseMessage {
    // The namespace is written out since the member takes the name of its enum; the same holds for
    // LoginResult in LoginResponse.
    LobbyAgentToGameClient::PreCheckResult PreCheckResult{};

    static void Fields(auto&& f) { f(1, Member<&PreLoginChecksResponse::PreCheckResult>); }
};

// Answers RequestLogin with a result type from Common; LoginResult above belongs to the older
// LoginResponse. Besides the outcome it names the account by number, where LoginResponse gives a
// user name.
struct RequestLoginResponse : BaseMessage {
    Common::LoginRequestResult Result{};
    int64_t AccountId = 0;
    /// The whole credential of a guest account; the device keeps it.
    Text GuestToken;
    /// The user must choose a name before going on.
    bool ForceNameChange = false;

    static void Fields(auto&& f) {
        f(1, Member<&RequestLoginResponse::Result>);
        f(2, Member<&RequestLoginResponse::AccountId>);
        f(3, Member<&RequestLoginResponse::GuestToken>);
        f(4, Member<&RequestLoginResponse::ForceNameChange>);
    }
};

/// Answer to Login.
struct LoginResponse : BaseMessage {
    Text Username;
    Engine::DateTime LastLoginTime;
    LobbyAgentToGameClient::LoginResult LoginResult{};
    Common::AuthenticationProviderType AuthenticationProvider{};
    /// Set while the player is still in a match.
    Text TankIdInMatch;
    Text UserSettings;
    // A vector of pairs keeps the order in which the regions were sent and would also keep
    // duplicates, which a map would not. Look entries up by walking the list.
    std::vector<std::pair<Text, Text>> availableRegions;
    // The level requirements are spread over this struct in the order of their numbers, and they
    // compare with different things: some with the level of the profile, others with the level of
    // a tank.
    int32_t ItemCustomizationProfileLevelRequirement = 0;
    /// The service offered to resolve a suspension.
    std::optional<int64_t> ServiceToResolveSuspension;
    int32_t RegularPvpProfileLevelRequirement = 0;
    int32_t RankedPvpTankLevelRequirement = 0;
    int32_t CoopProfileLevelRequirement = 0;
    Common::DevelopmentRights DevelopmentRights{};
    /// By component level.
    std::vector<int32_t> ComponentTankLevelRequirements;
    int32_t SoloProfileLevelRequirement = 0;
    int32_t RankedPvpProfileLevelRequirement = 0;
    int32_t PlayWithFriendsProfileLevelRequirement = 0;
    Text Region;
    Text CountryCode;
    bool ReturnedWeek1 = false;

    static void Fields(auto&& f) {
        f(1, Member<&LoginResponse::Username>);
        f(2, Member<&LoginResponse::LastLoginTime>);
        f(3, Member<&LoginResponse::LoginResult>);
        f(4, Member<&LoginResponse::AuthenticationProvider>);
        f(5, Member<&LoginResponse::TankIdInMatch>);
        // The numbers jump from 5 to 9 here. Leave the gap as it is: closing it would renumber the
        // members that follow, and a peer with the old numbers would misread them.
        f(9, Member<&LoginResponse::UserSettings>);
        f(10, Member<&LoginResponse::availableRegions>);
        f(11, Member<&LoginResponse::ItemCustomizationProfileLevelRequirement>);
        f(12, Member<&LoginResponse::ServiceToResolveSuspension>);
        f(13, Member<&LoginResponse::RegularPvpProfileLevelRequirement>);
        f(14, Member<&LoginResponse::RankedPvpTankLevelRequirement>);
        f(15, Member<&LoginResponse::CoopProfileLevelRequirement>);
        f(16, Member<&LoginResponse::DevelopmentRights>);
        f(17, Member<&LoginResponse::ComponentTankLevelRequirements>);
        f(18, Member<&LoginResponse::SoloProfileLevelRequirement>);
        f(19, Member<&LoginResponse::RankedPvpProfileLevelRequirement>);
        f(20, Member<&LoginResponse::PlayWithFriendsProfileLevelRequirement>);
        f(21, Member<&LoginResponse::Region>);
        f(22, Member<&LoginResponse::CountryCode>);
        f(23, Member<&LoginResponse::ReturnedWeek1>);
    }
};

// Result and validation errors travel side by side, so a refusal can list several reasons at once.
// The guest token comes back here, as the account is new.
struct AccountCreationResponse : BaseMessage {
    Text Username;
    Text GuestToken;
    AccountCreationResult accountCreationResult{};
    std::vector<Common::ValidationError> validationErrors;
    Common::AuthenticationProviderType AuthenticationProvider{};

    static void Fields(auto&& f) {
        f(1, Member<&AccountCreationResponse::Username>);
        f(2, Member<&AccountCreationResponse::GuestToken>);
        f(3, Member<&AccountCreationResponse::accountCreationResult>);
        f(4, Member<&AccountCreationResponse::validationErrors>);
        f(5, Member<&AccountCreationResponse::AuthenticationProvider>);
    }
};

// Resembles AccountCreationResponse but is numbered differently: the provider is 3 here and 5
// there, while the validation errors are 4 in both. It has no guest token.
struct UpgradeAccountResponse : BaseMessage {
    Text Username;
    UpgradeAccountResult upgradeAccountResult{};
    Common::AuthenticationProviderType authenticationProvider{};
    std::vector<Common::ValidationError> validationErrors;

    static void Fields(auto&& f) {
        f(1, Member<&UpgradeAccountResponse::Username>);
        f(2, Member<&UpgradeAccountResponse::upgradeAccountResult>);
        f(3, Member<&UpgradeAccountResponse::authenticationProvider>);
        f(4, Member<&UpgradeAccountResponse::validationErrors>);
    }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
