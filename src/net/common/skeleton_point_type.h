#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

/// Attachment point of a unit's model, for effects, projectiles and forces. None is the object itself.
ENUM(SkeletonPointType, int32_t, None, Pivot, TracksLeft, TracksRight, Turret, GunLeftSpawnPoint, GunCenterSpawnPoint,
     GunRightSpawnPoint, EffectLeftSpawnPoint, EffectCenterSpawnPoint, EffectTopSpawnPoint, EffectRightSpawnPoint,
     CustomEffect1SpawnPoint, CustomEffect2SpawnPoint, CustomEffect3SpawnPoint, CustomEffect4SpawnPoint,
     CustomEffect5SpawnPoint, CustomEffect6SpawnPoint, CustomEffect7SpawnPoint, CustomEffect8SpawnPoint,
     CustomEffect9SpawnPoint, CustomEffect10SpawnPoint, EffectBackSpawnPoint, TracksLeftFront = 50, TracksRightFront,
     TracksLeftBack, TracksRightBack, TracksSecondLeftFront, TracksSecondRightFront, TracksSecondLeftBack,
     TracksSecondRightBack, ImpactPoint = 100, DroneSpawnPoint = 110, ExplosionPoint = 120);

}  // namespace Vornholt::Common
