#pragma once

#include <gmock/gmock.h>

#include "client/context/cached_prefs.h"
#include "engine/core/text.h"
#include "protocol/lobby/local_match.h"
#include "support/player/match_fixture.h"
#include "ui/hud/hud_manager.h"

namespace Vornholt::UI {

class CombiHealthBar;
using Game::Client::ControlType;
using Game::Server::ServerTank;

/// A match, with the steps that several tests of the HUD take.
class HudFixture : public Game::Client::MatchFixture {
protected:
    using MatchSetup = LobbyCoreGameServerProtocol::LobbyCoreToGameServer::BeginMatch;

    /// Like `PlayInPeace`, in a match that the stand-in of the lobby would not offer. He is its first player.
    void EnterChangedMatch(int32_t teamSize, const std::function<void(MatchSetup&)>& change);
    /// Through the menu.
    void Open(std::string_view button);
    /// On the settings screen.
    void ChooseControls(ControlType type);
    void TurnAutobuyOff();
    /// The enemy's shot, as the recap tells it.
    void GetKilled();
    void Win();
    void Lose();
    /// As if the account had these drones.
    void OfferDrones(const std::vector<std::string>& names);
    /// Puts it on the first button, with enough energy.
    static void GiveSkill(const std::string& skillId);

    static CombiHealthBar& HealthBarOf(const Game::Client::ClientTank& tank);
    static bool IsHudVisible();
    /// Counts those of the screen's canvas, and of the health bars, which share theirs.
    static size_t DrawCalls();
    /// Its texts, joined by blanks.
    static std::string WordsOn(const SceneObject& object);

    /// How many of them since his login.
    template <class Message>
    static int32_t SentToLobby() {
        return SentToLobby(Net::TypeOf(Message()));
    }

private:
    static int32_t SentToLobby(Net::MessageType type);
    void DestroyPowerSource(Common::Team team);
};

struct Hands {
    ControlType Controls;
    bool UsesKeysAndMouse;
};

/// Plays in both control types, with fingers or with keys and the mouse.
class HandsFixture : public HudFixture, public testing::WithParamInterface<Hands> {
public:
    static auto AllHands() {
        return testing::Values(Hands{ControlType::Thumb, false}, Hands{ControlType::Thumb, true},
                               Hands{ControlType::Touch, false}, Hands{ControlType::Touch, true});
    }
    static std::string NameOf(const testing::TestParamInfo<Hands>& test);

protected:
    static bool HasStick() { return GetParam().Controls == ControlType::Thumb; }
    static bool HasKeys() { return GetParam().UsesKeysAndMouse; }
    static int Pointer();

    void Click(std::string_view name);
    void Click(Vector2 pixel);
    /// By its key, where he has keys.
    void Use(std::string_view button, std::string_view key);
};

}  // namespace Vornholt::UI
