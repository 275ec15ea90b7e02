#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "dev/devlobby/dev_lobby.h"
#include "engine/core/event.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "net/common/match.h"

// The real client in the test's process, against the real stand-in of the lobby, in a player's hands:
//
//     TestPlayer player;
//     player.EnterLobby();                       // launcher, guest login, main screen
//     player.Tap("SettingsButton");
//     player.WaitForText("Music");
//     player.Picture("settings");                // drawn when PICTURES names a folder
//
//     TestPlayer player;
//     player.EnterMatch("Tank002");              // straight into a local match
//     player.Drag("VirtualJoystick", {0, 80});
//
// Time passes only in his calls, in frames of one fixed step. What he cannot do or does not get to see ends the test
// and leaves a picture; so does an error in the log, unless `ExpectError` announced it. VERBOSE=1 shows the whole log.
// There is one player at a time.
namespace Vornholt::Game::Client {

struct ClientConfiguration;

class TestPlayer {
public:
    /// A lobby with no accounts runs, and the client is installed but not started.
    TestPlayer();
    ~TestPlayer();
    TestPlayer(const TestPlayer&) = delete;

    // The world around him

    /// Its settings and accounts may be changed at any time. His account is number 1, from his first login on.
    Dev::DevLobby& Lobby() { return *lobby_; }
    void StopLobby();
    /// On the same port and with the same accounts.
    void StartLobby(const std::function<void(Dev::DevLobbySettings&)>& change = {});
    /// A copy of "ClientConfigurationFixed" for this test. Its first public lobby agent is read at each start.
    ClientConfiguration& Configuration() { return *configuration_; }
    const std::string& Folder() const { return folder_; }
    /// Frames then take their real time, as another process needs it.
    bool KeepsRealTime = false;
    /// Called before every frame, for peers that the test runs itself.
    std::function<void()> BeforeFrame;

    // The application

    /// Before his first login. He then follows the guided tutorials of the lobby; else he knows it from the start.
    void BeNewcomer() { firstLogin_.Reset(); }
    /// Opens the launcher.
    void Start();
    void Quit();
    /// Like `Quit`, but nothing is saved.
    void Kill();
    /// Waits for the launcher's question and answers it. A first start does not ask.
    void ChooseGuest();
    /// From wherever the start-up stands to the main screen, with the greeting pop-ups closed.
    void EnterLobby();
    /// Logs in without launcher and lobby scene.
    void LogInDirectly();
    /// Gives him the tank, asks for a match and waits until he sees his tank there. Logs in directly where necessary.
    /// `Lobby().Settings().TeamSize` says how many bots there are.
    void EnterMatch(const std::string& tankId = "Tank024", Common::GameMode mode = Common::GameMode::Solo);
    /// The same, up to the moment when the scene "MapLoader" is asked for.
    void RequestMatch(const std::string& tankId = "Tank024", Common::GameMode mode = Common::GameMode::Solo);

    // His eyes. An object is named by its name, or by several from above: "Shop/BuyButton". Of equal ones the oldest
    // counts that is shown: active, and not hidden by a canvas or a canvas group.

    /// Null when none is shown.
    SceneObject* Find(std::string_view name) const;
    bool Sees(std::string_view name) const { return Find(name) != nullptr; }
    /// All texts on the screen, without their tags.
    std::vector<std::string> Texts() const;
    /// All texts on an object and below it, joined by blanks.
    std::string TextOf(std::string_view name) const;
    /// Some text on the screen contains these words.
    bool Reads(std::string_view words) const;
    /// The middle of an element or a thing in the world, in pixels.
    Vector2 PlaceOf(const SceneObject& object) const;
    void Picture(const std::string& name);

    // His hands. They wait a little for the object to show and to be uncovered, and scroll its list.

    void Tap(std::string_view name);
    /// Both taps come in one frame.
    void TapTwice(std::string_view name);
    /// What these very words are written on.
    void TapText(std::string_view words);
    void TapAt(Vector2 pixel);
    /// Presses, moves by so many pixels, and lets go.
    void Drag(std::string_view name, Vector2 pixels);
    // The same step by step, with any finger.
    void Press(std::string_view name, int finger = 0);
    void PressAt(Vector2 pixel, int finger = 0);
    void MoveBy(Vector2 pixels, int finger = 0);
    void Release(int finger = 0);
    /// Holds it for so long, and at least for a frame.
    void PressKey(std::string_view key, float seconds = 0);
    void Type(std::string_view text);

    // His patience, in seconds of the game

    void Wait(float seconds);
    void WaitUntil(const std::function<bool()>& condition, float seconds = 10, std::string_view what = "the condition");
    SceneObject& WaitFor(std::string_view name, float seconds = 10);
    void WaitForText(std::string_view words, float seconds = 10);
    void WaitForScene(std::string_view name, float seconds = 10);
    /// Until the loading screen of a match has gone and his tank is there.
    void WaitForOwnTank();

    /// From now on errors with these words are in order. With the empty text all are.
    void ExpectError(std::string words);
    /// How many errors with these words there have been.
    int ErrorsWith(std::string_view words) const;

private:
    void Boot();
    void Frame();
    void LetLobbyAnswer();
    void ReportErrors();
    void WritePicture(const std::string& path);
    /// False when the time is up.
    bool Await(const std::function<bool()>& condition, float seconds);
    Vector2 Reach(const std::function<SceneObject*()>& find, std::string_view what);
    [[noreturn]] void Fail(const std::string& why) const;

    const std::string folder_;
    Dev::DevLobbySettings lobbySettings_;
    std::unique_ptr<Dev::DevLobby> lobby_;
    std::unique_ptr<ClientConfiguration> configuration_;
    bool isRunning_ = false, hasWindow_ = false;
    std::map<int, Vector2> fingers_;

    int framesSinceAnswers_ = 0;
    int32_t answeredRequests_ = 0;
    double nextFrameAt_ = 0;  // real seconds

    mutable std::mutex errorsMutex_;
    std::vector<std::string> errors_, expectedErrors_;
    size_t checkedErrors_ = 0;
    int reportedErrors_ = 0;
    std::shared_ptr<void> listening_;
    Engine::Subscription firstLogin_;
};

}  // namespace Vornholt::Game::Client

namespace Vornholt {
using Game::Client::TestPlayer;
}
