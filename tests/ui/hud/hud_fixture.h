#pragma once

#include <gmock/gmock.h>

#include "client/context/cached_prefs.h"
#include "engine/core/text.h"
#include "support/player/match_fixture.h"
#include "ui/hud/hud_manager.h"

namespace Vornholt::UI {

using Game::Client::ControlType;
using Game::Server::ServerTank;

/// A match, with the steps that several tests of the HUD take.
class HudFixture : public Game::Client::MatchFixture {
protected:
    /// Through the menu.
    void Open(std::string_view button);
    /// On the settings screen.
    void ChooseControls(ControlType type);
    void TurnAutobuyOff();
    /// The enemy's shot, as the recap tells it.
    void GetKilled();
    void Win();
    /// As if the account had these drones.
    void OfferDrones(const std::vector<std::string>& names);
    /// Puts it on the first button, with enough energy.
    static void GiveSkill(const std::string& skillId);

    static bool IsHudVisible();
};

}  // namespace Vornholt::UI
