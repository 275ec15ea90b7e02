#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <functional>
#include <mutex>

#include "game/server/i_server_map_service.h"
#include "game/server/server_configuration.h"
#include "protocol/match/client_to_server/base_message.h"
#include "protocol/match/server_to_client/base_message.h"

namespace Vornholt::Net {
class GenericClient;
}

// A real match in the test's process, on the real map, stepped by hand:
//
//     MatchHarness match;
//     ScriptedClient& anna = match.AddPlayer(Team::Team01, "Tank024");
//     match.AddBot(Team::Team02, "Tank001");                // stands still unless it is given `BotMode::UtilityAI`
//     match.Play();                                          // loads, logs in, skips the preparation phase
//     anna.Tank().SetPosition({250, 0, 200});
//     anna.Command(FromClient::Buyback{});                   // addressed to her tank
//     match.Run(2.5);                                        // seconds
//     EXPECT_EQ(anna.Last<ToClient::TankItems>().Credits, 400);
//
// An error in the log fails the test, unless `ExpectError` announced it.
namespace Vornholt::Game::Server {

class MatchHarness;

/// Keeps the messages that came over a connection.
class Inbox {
public:
    std::vector<std::shared_ptr<const Net::Message>> Messages;

    /// The messages of this class, the oldest first.
    template <class T>
    std::vector<const T*> Received() const {
        std::vector<const T*> found;
        for (const auto& message : Messages) {
            if (const auto* match = dynamic_cast<const T*>(message.get())) found.push_back(match);
        }
        return found;
    }
    /// The messages of this class about one object.
    template <class T>
    std::vector<const T*> Received(int32_t instanceId) const {
        std::vector<const T*> found = Received<T>();
        std::erase_if(found, [&](const T* message) { return message->InstanceId != instanceId; });
        return found;
    }
    /// Fails the test when there is none.
    template <class T, class... InstanceId>
    const T& Last(InstanceId... instanceId) const {
        const auto found = Received<T>(instanceId...);
        if (found.empty()) throw std::runtime_error("No " + Net::ShortName(&typeid(T)) + " was received.");
        return *found.back();
    }
    void Clear() { Messages.clear(); }
};

/// A game client that does what the test says. What it sends reaches the match in the next step.
class ScriptedClient : public Inbox {
public:
    ScriptedClient(MatchHarness& match, std::string token);
    ~ScriptedClient();

    std::string Token;

    /// Opens a new connection, and takes a step.
    void Connect();
    /// Connects anew, logs in, and takes a step.
    void Login(bool asSpectator = false);
    void Disconnect();
    bool IsConnected() const;

    template <class T>
    void Send(T message) {
        SendShared(std::make_shared<const T>(std::move(message)));
    }
    /// Sends it to the client's own tank.
    template <class T>
    void Command(T message) {
        message.InstanceId = TankId();
        Send(std::move(message));
    }

    /// The server's side of this client.
    ServerMapPlayer& Player() const;
    ServerTank& Tank() const { return *Player().Tank; }
    int32_t TankId() const;

private:
    friend class MatchHarness;
    void SendShared(std::shared_ptr<const FromClient::BaseMessage> message);

    MatchHarness& match_;
    std::shared_ptr<Net::GenericClient> connection_;
};

class MatchHarness {
public:
    using Entry = ServerMapPlayer::Entry;

    explicit MatchHarness(int32_t seed = 1);
    ~MatchHarness();

    // To be changed before the start

    /// A skirmish in `NormalPvp`, which adds no bots. `Solo` and `TestMatch` fill the teams up to `TeamSize`.
    FromLobbyCore::BeginMatch Setup;
    /// A copy of the authored one, in which nobody is ever idle for too long. It may also be changed later.
    ServerConfiguration Configuration;
    /// Runs when the map is loaded and the match is not yet built.
    std::function<void()> OnMapLoaded;
    /// Leaves out the spawners of the map, and with them towers, creeps, bases and all other objectives, but for those
    /// of which this says true. A test that is not about them is then neither slowed nor shot by them.
    void KeepOnlyMapObjects(std::function<bool(const Core::MapObjectSpecification&)> keep = nullptr);

    /// His entry is the last of `Setup.Players`.
    ScriptedClient& AddPlayer(Common::Team team, const std::string& tankId = "Tank024");
    Entry& AddBot(Common::Team team, const std::string& tankId = "Tank024",
                  Common::BotMode mode = Common::BotMode::None);
    /// A client without an entry: a spectator with a player's token, or an intruder.
    ScriptedClient& AddClient(std::string token);

    // Running

    /// Loads the map; the match then waits for its players.
    void Start();
    /// Starts, and logs in all who were added as players; the preparation phase has then begun.
    void Prepare();
    /// Prepares, and begins the match proper at once.
    void Play();

    /// Runs after every step.
    std::function<void()> AfterStep;
    void Step(int steps = 1);
    void Run(double seconds);
    /// False when it has not come true within so many seconds.
    [[nodiscard]] bool RunUntil(const std::function<bool()>& condition, double seconds);

    IServerMapService& Service() const { return IServerMapService::Current(); }
    /// The tank of `Setup.Players[index]`, human or bot.
    ServerTank& Tank(size_t index) const;
    /// An object of the catalogue or of the map, without owner.
    std::shared_ptr<ServerMapObject> Spawn(const std::string& specificationId, Common::Team team,
                                           const Vector3& position);

    // The log

    /// Errors that hold this text do not fail the test; that none comes does.
    void ExpectError(std::string text);
    std::vector<std::string> Warnings() const;

private:
    void OnLog(const std::string& text, bool isError);

    std::deque<ScriptedClient> clients_;
    std::vector<ScriptedClient*> players_;
    std::shared_ptr<void> logSubscription_;
    mutable std::mutex logMutex_;
    std::map<std::string, bool> expectedErrors_;  // and whether it came
    std::vector<std::string> warnings_;
    int errors_ = 0;
};

}  // namespace Vornholt::Game::Server
