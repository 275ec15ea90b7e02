/*
 * Puts a ring and a tap collider below a unit's model and fits them to its size, side and team.
 * Show takes an instance from the pool only if the model has none yet, and sets size, texture and
 * colour anew at each call, so it can be repeated after a change.
 */
#include "game/client/objects/unit_marks.h"

#include "client/context/client_configuration.h"
#include "client/context/client_statics.h"
#include "engine/assets/resources.h"
#include "engine/core/field_table.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "engine/render/renderer.h"
#include "engine/render/silhouette.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_tank.h"
#include "game/client/objects/effect_origin.h"
#include "game/client/objects/pooled_objects.h"

namespace Vornholt::Game::Client {

namespace {

static_assert(Engine::Registered<UnitMarks>);

/// The camera looks north, so a wall hides much of a tank that stands against its far side.
void ShowThroughScenery(SceneObject& marks, bool show, const Color& color) {
    auto* silhouette = marks.GetComponent<Engine::Silhouette>();
    // An instance from the pool may bring a silhouette from earlier use, so one is added only if
    // missing, and it is switched off explicitly for units other than tanks.
    if (!silhouette) silhouette = marks.AddComponent<Engine::Silhouette>();
    silhouette->SetEnabled(show);
    silhouette->Color = color;
}

}  // namespace

SceneObject& UnitMarks::Template() { return *Engine::Resources::Load<SceneObject>("Match/UnitMarks"); }

void UnitMarks::Show(ClientDestructibleObject& object) {
    SceneObject* model = object.ModelObject();
    if (!model) return;
    UnitMarks* marks = model->GetComponentInChildren<UnitMarks>();
    if (!marks) {
        SceneObject& added = TakeFromPoolBelow(object.MapService(), Template(), *object.UnitObject());
        // The search above looks below the model, so the marks must move there or the next call
        // would add a second set.
        added.SetParent(model);
        marks = added.GetComponent<UnitMarks>();
    }

    // With the default margins and an attackable radius of 2, a tank gets a ring of radius 4, thus
    // 8 across, and a tap radius of 3.3. For other units both radii are 3.3.
    const float radius = object.AttackableRadius() + (object.AsTank() ? marks->TankMargin : marks->Margin);
    marks->TapCollider->SetRadius(object.AttackableRadius() + marks->Margin);
    marks->Ring->Size = {2 * radius, 1, 2 * radius};

    const bool isOwnTank = object.Mine() && object.AsTank();
    Color color =
        isOwnTank ? Configuration().PlayerColorMapObjects : ClientStatics::GetTeamColorMapObjects(object.Team());
    ShowThroughScenery(*marks->Object(), object.AsTank() != nullptr, color);
    Engine::Material& material = *marks->Ring->OwnMaterial();
    const bool isFoe = SideOf(object) == Core::Side::Foe;
    material.Textures[Engine::Material::MainTex] = isOwnTank ? marks->OwnRing
                                                   : isFoe   ? marks->FoeRing
                                                             : marks->FriendRing;
    // Changed only after the silhouette took the colour, which therefore keeps its configured
    // alpha.
    color.A = object.AsTank() ? 1 : marks->Opacity;
    material.Color = color;
}

}  // namespace Vornholt::Game::Client
