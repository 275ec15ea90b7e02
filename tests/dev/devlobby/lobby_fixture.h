#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <deque>

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/dev_lobby.h"
#include "net/link/generic_client.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"

namespace Vornholt::Dev {

using Status = ToClient::MatchMakeResponse::MMStatus;

/// The far end of a TCP connection to the lobby, driven by the test.
class Peer {
public:
    Peer(DevLobby& lobby, Net::LinkProtocol protocol, int32_t port);
    virtual ~Peer() { link_->Close(); }

    void Send(auto message) { link_->Send(Share(std::move(message))); }
    /// The very next message. Throws when it is of another class or does not come.
    template <class T>
    T Expect() {
        return dynamic_cast<const T&>(*Next(Net::TypeOf<T>()));
    }
    /// The same after any number of others.
    template <class T>
    T ExpectLast() {
        for (;;) {
            const auto message = Next();
            if (Net::TypeOf(*message) == Net::TypeOf<T>()) return dynamic_cast<const T&>(*message);
        }
    }
    /// All that has come since the last time.
    std::deque<std::shared_ptr<const Net::Message>> TakeReceived() { return std::exchange(received_, {}); }
    bool IsConnected() const { return link_->ConnectionState() == Net::ClientConnectionState::Connected; }
    void WaitUntilClosed();
    void StepUntil(const std::function<bool()>& done, const std::string& what);

protected:
    DevLobby& lobby_;

private:
    std::shared_ptr<const Net::Message> Next(Net::MessageType expected = nullptr);

    std::shared_ptr<Net::GenericClient> link_;
    std::deque<std::shared_ptr<const Net::Message>> received_;
};

struct ScriptedClient : Peer {
    int64_t AccountId = 0;
    std::string Token;

    explicit ScriptedClient(DevLobby& lobby);

    ToClient::RequestLoginResponse TryLogin(const std::string& token);
    /// Logs in, and says that it has all it needs.
    ScriptedClient& LogIn(const std::string& token = "");
    /// The lobby has handled all that was sent, and has nothing more to say.
    void ExpectNothing();
    const Account& Stored() const { return lobby_.Accounts().Get(AccountId); }

    void RequestMatch(Common::GameMode mode, const std::string& tankId = "Tank024");
    /// Returns the last one.
    ToClient::MatchMakeResponse ExpectStatus(std::initializer_list<Status> statuses);
    /// Returns the result of a victory that has brought nothing.
    FromServer::PlayerResult BeginLocalMatch(const std::string& tankId = "Tank024");
    /// With the seconds that the match says it has lasted.
    void Report(const FromServer::PlayerResult& result, double seconds = 0);
    /// With all that comes before it.
    ToClient::MatchFinished ExpectFinished(bool withLevelUp = false);
};

struct ScriptedGameServer : Peer {
    /// Registers.
    explicit ScriptedGameServer(DevLobby& lobby, int32_t playerPort = 7100,
                                const std::string& address = "some-machine");

    void ExpectNothing();
    /// The first team has won.
    void Report(const ToServer::BeginMatch& match);
};

/// A lobby with a file of its own, whose clocks stand still.
class DevLobbyTest : public testing::Test {
protected:
    DevLobbyTest();
    ~DevLobbyTest() override;

    DevLobby& Lobby() { return *lobby_; }
    void Restart();
    void Pass(double seconds);
    /// Copies what the next lobby would find if this one were killed now.
    void CopyDataFile(const std::string& copy) const;
    Account AfterAKill(int64_t accountId) const;

    const std::string folder_ = testing::TempDir() + "devlobby-" + std::to_string(getpid());
    DevLobbySettings settings_;
    std::optional<DevLobby> lobby_;
};

}  // namespace Vornholt::Dev
