#pragma once

#include <string>

#include "client/context/generic_view_model.h"
#include "client/context/lobby_messages.h"

namespace Vornholt::LobbyAgentGameClientProtocol::LobbyAgentToGameClient {
struct MatchMakePlayer;
}

namespace Engine {
struct Material;
class Sprite;
}  // namespace Engine

namespace Vornholt::UI {

/// One place of a team, while a match is sought or loaded. Its owner announces changes.
class PlayerSlotViewModel final : public GenericViewModel {
public:
    /// The full name; empty while nobody fills the slot.
    std::string Name;
    std::string TankName;
    Ref<Engine::Sprite> TankIcon, Flag, TankLevel;
    bool Ready = false;
    /// The team has so many places.
    bool Show = false;

    void Fill(const FromLobby::MatchMakePlayer& player);
    /// An id that names no tank leaves the slot without one.
    void SetTank(std::string_view tankId);

    std::string FormattedName() const;
    /// Grey until the player is ready.
    Ref<Engine::Material> TankIconMaterial() const;

    static void Fields(auto&& f) {
        using Self = PlayerSlotViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Name>);
        f(Member<&Self::FormattedName>);
        f(Member<&Self::TankName>);
        f(Member<&Self::TankIcon>);
        f(Member<&Self::TankIconMaterial>);
        f(Member<&Self::Flag>);
        f(Member<&Self::TankLevel>);
        f(Member<&Self::Ready>);
        f(Member<&Self::Show>);
    }
};

using PlayerSlots = std::vector<std::shared_ptr<PlayerSlotViewModel>>;

/// The four empty slots of a team.
PlayerSlots MakeTeamSlots();
/// Shows as many as a match for so many players has on one side.
void ShowSlotsFor(int32_t neededPlayers, const PlayerSlots& slots);

}  // namespace Vornholt::UI
