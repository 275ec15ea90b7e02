#pragma once

#include <string>

#include "protocol/lobby/social.h"

#include "client/context/lobby_messages.h"

namespace Vornholt::Game::Client {

class SocialServiceClientContext;

/// A user as the lobby last described him. Newer data makes a new record; only the social service changes one.
class UserDataItem {
public:
    UserDataItem(const SocialServiceClientContext& service, FromLobby::UserData data)
        : service_(service), data_(std::move(data)) {}
    virtual ~UserDataItem() = default;

    /// The full name.
    std::string Username() const { return Data().Username.value_or(""); }
    std::string Comment() const { return Data().Comment.value_or(""); }
    std::string AvatarImageKey() const { return Data().AvatarImageKey.value_or(""); }
    std::string CountryCode() const { return Data().CountryCode.value_or(""); }
    int32_t ProfileLevel() const { return Data().ProfileLevel; }
    bool IsSelf() const;

    bool IsFriend() const { return Data().IsFriend; }
    bool IsIgnored() const { return Data().IsIgnored; }
    // An inviter has asked the player and waits for the answer; an invitee was asked by the player.
    bool IsFriendInviter() const { return Data().IsFriendInviter; }
    bool IsFriendInvitee() const { return Data().IsFriendInvitee; }
    bool IsGroupInviter() const { return isGroupInviter_; }
    bool IsGroupInvitee() const { return isGroupInvitee_; }

    Common::UserOnlineStatus OnlineStatus() const { return Data().OnlineStatus; }
    /// Exactly `Online`: not while `Playing`.
    bool IsOnline() const { return OnlineStatus() == Common::UserOnlineStatus::Online; }
    bool IsInQueueOrMatch() const { return Data().IsInQueueOrMatch; }

    Net::Guid ActiveGroupId() const { return Data().ActiveGroupId; }
    virtual bool IsInOwnGroup() const;
    bool IsInOtherGroup() const { return ActiveGroupId() != Net::Guid{} && !IsInOwnGroup(); }
    bool IsGroupBoss() const { return Data().IsGroupBoss; }
    std::string ActiveTankId() const { return Data().ActiveTankId.value_or(""); }
    Common::GameMode ActiveGameMode() const { return Data().ActiveGameMode; }
    bool IsReadyForMatch() const { return Data().IsReadyForMatch; }
    bool IsInGroupSelectionProcess() const { return data_.IsInGroupSelectionProcess; }

protected:
    virtual const FromLobby::UserData& Data() const { return data_; }

    const SocialServiceClientContext& service_;

private:
    friend class SocialServiceClientContext;

    FromLobby::UserData data_;
    bool isGroupInviter_ = false, isGroupInvitee_ = false;
};

/// The player himself, for lists of the group. It answers what holds at the moment of asking.
class SelfUserDataItem final : public UserDataItem {
public:
    explicit SelfUserDataItem(const SocialServiceClientContext& service) : UserDataItem(service, {}) {}

    bool IsInOwnGroup() const override { return true; }

private:
    const FromLobby::UserData& Data() const override;

    mutable FromLobby::UserData present_;
};

}  // namespace Vornholt::Game::Client
