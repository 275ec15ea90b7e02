#include "ui/hud/world_raycast.h"

#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/ui/raycaster.h"

namespace Vornholt::UI {

std::vector<Engine::PointerHit> RaycastWorld(const Engine::PointerEvent& event) {
    std::vector<Engine::PointerHit> hits;
    const Engine::Camera* camera = Engine::Camera::Main();
    if (auto* raycaster = camera ? camera->Object()->GetComponent<Engine::Raycaster>() : nullptr) {
        raycaster->Raycast(event, hits);
    }
    return hits;
}

}  // namespace Vornholt::UI
