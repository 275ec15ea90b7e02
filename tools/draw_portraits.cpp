// Draws every tank design and every drone from its model, into assets/Icons/Tanks.xml and its sheet:
//     ninja -C build/release draw_portraits && build/release/bin/draw_portraits
#include <algorithm>
#include <cstdlib>
#include <fstream>

#include "engine/assets/resources.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/device/window.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "game/core/models/unit_material_manager.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"

namespace {

using namespace Engine;
using Vornholt::Game::Core::TankDesignSpecification;
using Vornholt::Game::Core::TankDroneSpecification;

constexpr int cell = 256, columns = 4, samples = 4;  // pixels of an icon; icons in a row; drawn pixels for one of them

void PlaceTank(const TankDesignSpecification& design) {
    SceneObject* tank = Instantiate(design.ReplacementModel ? *design.ReplacementModel : *design.Tank->Model);
    for (const auto& entry : design.MaterialReplacements) {
        tank->GetComponent<Vornholt::Game::Core::UnitMaterialManager>()->ReplaceMaterial(*entry.OriginalMaterial,
                                                                                         *entry.ReplacementMaterial);
    }
    tank->GetComponent<BlobShadow>()->SetEnabled(false);
}

Camera& SetUpStudio(const std::string& id) {
    Loop::Reset();
    const auto* drone = Resources::Load<TankDroneSpecification>(id);
    if (drone) {
        Instantiate(*drone->Model);
    } else {
        PlaceTank(Require(Resources::Load<TankDesignSpecification>(id)));
    }
    Bounds bounds{{0, 1, 0}, {0, 1, 0}};
    for (const auto* part : SceneObject::FindComponents<MeshRenderer>()) bounds.Include(part->Bounds().Center());

    SceneObject* sun = SceneObject::Create("Sun");
    sun->SetRotation(Quaternion::Euler(50, 170, 0));
    auto* light = sun->AddComponent<Light>();
    light->Intensity = 1.3f;
    light->Ambient = {0.62f, 0.66f, 0.74f, 1};

    SceneObject* eye = SceneObject::Create("Eye");
    eye->SetRotation(Quaternion::Euler(32, 218, 0));
    eye->SetPosition(drone ? Vector3(0, 0.2f, 0) - eye->Forward() * 5.2f
                           : Vector3(0, 1.2f, bounds.Max.Z / 4) - eye->Forward() * (13 + bounds.Max.Z / 3));
    auto* camera = eye->AddComponent<Camera>();
    camera->FieldOfView = 28;
    if (drone) Loop::Frame(0.2f);  // what opens is open then
    return *camera;
}

Picture DrawBefore(Camera& camera, float brightness) {
    camera.Background = {brightness, brightness, brightness, 1};
    Loop::Frame(0);
    return Window::Capture();
}

/// How much of the background shows through is the difference between the two pictures.
Pixel Blend(const Picture& onBlack, const Picture& onWhite, int x, int y) {
    int red = 0, green = 0, blue = 0, covered = 0;
    for (int i = 0; i < samples * samples; ++i) {
        const int atX = x * samples + i % samples, atY = y * samples + i / samples;
        const Pixel pixel = onBlack.At(atX, atY);
        if (onWhite.At(atX, atY).G - pixel.G > 64) continue;
        red += pixel.R, green += pixel.G, blue += pixel.B, ++covered;
    }
    if (covered == 0) return {0, 0, 0, 0};
    return {uint8_t(red / covered), uint8_t(green / covered), uint8_t(blue / covered),
            uint8_t(255 * covered / (samples * samples))};
}

}  // namespace

int main() {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window::Open({.Width = cell * samples, .Height = cell * samples, .DrawsEveryFrame = false});
    Quality::SetLevel(7);

    auto ids = Resources::Store().Ids("GameData/TankDesigns/");
    std::ranges::copy(Resources::Store().Ids("GameData/TankDrones/"), std::back_inserter(ids));
    const int rows = (int(ids.size()) + columns - 1) / columns;
    Picture sheet{columns * cell, rows * cell, std::vector<Pixel>(size_t(columns * rows * cell * cell), {0, 0, 0, 0})};
    std::string atlas =
        "<!-- Written by tools/draw_portraits.cpp. -->\n<Atlas Name=\"Tanks\" Texture=\"Icons/TankSheet\">\n";
    for (int index = 0; index < int(ids.size()); ++index) {
        Camera& camera = SetUpStudio(ids[index]);
        const Picture onBlack = DrawBefore(camera, 0), onWhite = DrawBefore(camera, 1);
        const int left = index % columns * cell, bottom = index / columns * cell;
        for (int i = 0; i < cell * cell; ++i) {
            sheet.Pixels[(bottom + i / cell) * sheet.Width + left + i % cell] =
                Blend(onBlack, onWhite, i % cell, i / cell);
        }
        const std::string name = ids[index].substr(ids[index].rfind('/') + 1);
        atlas += Format("  <Sprite id=\"{0}\" Name=\"{0}\" Rect=\"{1} {2} {3} {3}\"/>\n", name, left, bottom, cell);
    }
    WritePicture(sheet, Resources::Folder() / "Icons/TankSheet.png");
    std::ofstream(Resources::Folder() / "Icons/Tanks.xml") << atlas << "</Atlas>\n";
    Loop::Reset();
    Window::Close();
}
