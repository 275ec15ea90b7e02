#pragma once

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "net/common/team.h"

// Components that do nothing, and by which the client finds parts of models and maps.
namespace Vornholt::Game::Core {

/// Its renderer shows the progress of a capture.
class ControlProgressColorCloner final : public Component {};

// Models and scenes may carry these; nothing looks for them.
class IClientExplosion final : public Component {};
class DroneSlotsLevelUp final : public Component {};

ENUM(CameraPointType, int32_t, EndGameFocus);

/// Where the camera looks when that team has won.
class CameraPoint final : public Component {
public:
    CameraPointType PointType = CameraPointType::EndGameFocus;
    Common::Team WinningTeam = Common::Team::TeamNeutral;

    static void Fields(auto&& f) {
        f(Member<&CameraPoint::PointType>);
        f(Member<&CameraPoint::WinningTeam>);
    }
};

}  // namespace Vornholt::Game::Core
