#pragma once

#include <memory>
#include <optional>

#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "net/common/skeleton_point_type.h"

namespace Vornholt::Game::Server {

class ServerMapObject;

/// What one activation of a skill is aimed at. The skill's targeting type says which member counts.
struct SkillTarget {
    std::optional<Vector3> TargetPoint{}, TargetDirection{};
    std::shared_ptr<ServerMapObject> TargetUnit{};
    std::optional<Common::SkeletonPointType> TargetUnitPoint{};
};

}  // namespace Vornholt::Game::Server
