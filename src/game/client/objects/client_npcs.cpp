/*
 * Gives destructible buildings their unit marks, colours the range indicator of towers, and
 * answers whether a sentry shows its health bar and whether a creep aims at a team. A tower finds
 * its indicator anew with each model; server state messages then recolour it from the player
 * tank's distance and the tower's targets.
 */
#include "game/client/objects/client_npcs.h"

#include <algorithm>

#include "engine/render/renderer.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_tank.h"
#include "game/client/objects/unit_marks.h"
#include "game/core/motors/unit_targeting_motor.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Client {

namespace {
// A tower's range: it would shoot at creeps; it would shoot at the player if he came in; it is shooting at him.
constexpr Color safe{0, 1, 0, 1}, warning{1, 235 / 255.f, 4 / 255.f, 1}, danger{1, 0, 0, 1};
}  // namespace

void ClientDestructibleBuilding::InternChangeModel(SceneObject* modelTemplate) {
    ClientDestructibleObject::InternChangeModel(modelTemplate);
    UnitMarks::Show(*this);
}

ClientControlTower::ClientControlTower(ClientMapService& mapService,
                                       const Core::ControlTowerSpecification& specification)
    : ClientUnit(mapService, specification), specification_(specification) {
    Handle(&ClientControlTower::OnControlTowerStateUpdate);
}

void ClientControlTower::InternChangeModel(SceneObject* modelTemplate) {
    ClientUnit::InternChangeModel(modelTemplate);
    SceneObject* indicator = modelObject_ ? modelObject_->FindDescendant("RangeIndicator") : nullptr;
    rangeIndicator_ = indicator ? indicator->GetComponent<Engine::Renderer>() : nullptr;
    // Without an indicator the reference stays null, which OnControlTowerStateUpdate checks before
    // it colours anything; ColorRangeIndicator itself relies on that.
    if (!rangeIndicator_) return;
    indicator->SetActive(Team() != mapService_.PlayerTeam());
    ColorRangeIndicator(warning);
}

void ClientControlTower::OnControlTowerStateUpdate(const FromServer::ControlTowerState& message) {
    const auto& tank = mapService_.PlayerTank();
    if (!rangeIndicator_ || !tank) return;
    if (Distance(tank->Position(), Position()) > specification_.AttackRange) {
        return ColorRangeIndicator(message.MarchingCreepsInRange ? safe : warning);
    }
    // Within range, marching creeps protect the tank only while it is not a preferred target. With
    // creeps and no preference the colour is safe; with creeps and a preference, or with no creeps
    // at all, it is danger.
    const bool isPreferred = std::ranges::count(message.PreferredTargets, tank->InstanceId()) > 0;
    ColorRangeIndicator(message.MarchingCreepsInRange && !isPreferred ? safe : danger);
}

void ClientControlTower::ColorRangeIndicator(const Color& color) {
    Engine::Material& material = *rangeIndicator_->OwnMaterial();
    material.TintColor = color;
    material.Color = {color.R, color.G, color.B, material.Color.A};  // as transparent as authored
}

bool ClientSentry::ShowsHealthBar() const {
    // One open way of targeting is enough; the bar goes only when all three are closed.
    const bool canBeTargeted =
        !UntargetableByAutoAttacks() || !UntargetableByFriendlySkills() || !UntargetableByHostileSkills();
    return canBeTargeted && ClientUnit::ShowsHealthBar();
}

bool ClientCreep::IsAttackingTeam(Common::Team team) const {
    // A creep may lack a main gun, and a gun may have no target; both count as not attacking.
    const Core::UnitTargetingMotor* gun = TargetingMotor(Common::TargetingSystem::Main);
    return gun && gun->TargetObject() && gun->TargetObject()->Team() == team;
}

}  // namespace Vornholt::Game::Client
