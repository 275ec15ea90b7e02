#pragma once

#include <vector>

#include "engine/core/component.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct CombatInfo;
}

namespace Vornholt::UI {

class CombatMessage;

/// The numbers that fly from a unit that is hit or repaired; on the object "CombatMessages". Texts are pooled.
/// To stay readable under fire, results in quick succession share a number, the texts of a unit fly to the left and to
/// the right in turn, and of two that meet the less important one goes.
class CombatMessageController final : public Component {
public:
    static constexpr int Order = 10;  // after the texts have moved

    Ref<SceneObject> CombatMessageObjectTemplate;

    static CombatMessageController& Current();

    /// Shows nothing when the player's settings or the sampling say so.
    void ShowCombatMessage(SceneObject* origin, const FromServer::CombatInfo& combatInfo);
    void HideCombatMessages(const SceneObject* origin);

    void OnStart() override;
    void OnLateFrame() override;

    static void Fields(auto&& f) { f(Member<&CombatMessageController::CombatMessageObjectTemplate>); }

private:
    void OnCombatInfo(const FromServer::CombatInfo& combatInfo);
    CombatMessage& AddMessage();
    CombatMessage& FreeMessage();

    std::vector<Ref<CombatMessage>> messages_;
};

}  // namespace Vornholt::UI
