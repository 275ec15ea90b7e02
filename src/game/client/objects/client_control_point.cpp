/*
 * Turns the server's messages about capturable objects and control points into colors, lights and
 * progress displays. The handlers registered in the constructors store the state in members and
 * then repaint from them, so the colors can be painted again after a model change and the hatch
 * lights after a change of activation state. A control point adds hatches, sentries and domination
 * pools to the capturing part. Model parts are looked up anew on each model change and may be
 * missing, which the painting code has to tolerate.
 */
#include "game/client/objects/client_control_point.h"

#include <algorithm>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "client/context/data_context.h"
#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "engine/render/renderer.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_npcs.h"
#include "game/client/objects/effect_origin.h"
#include "game/core/models/model_components.h"
#include "game/core/visuals/markers.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Client {

using Common::Team;

namespace {

constexpr Color filledHatchColor{0, 0.714f, 0.004f, 1}, freeHatchColor{1, 0.51f, 0.016f, 1},
    drainedPoolColor{0, 1, 0, 1};

// Counts the objects of type `T` that stand before this one in the service's list, so the result
// depends on that order. In a list of station, point, station, point, the second point gets 1,
// because stations fail the cast.
template <class T>
int32_t IndexAmongItsKind(const T& object) {
    int32_t index = 0;
    for (const auto& other : object.MapService().AllCapturableObjects()) {
        if (other.get() == &object) break;
        if (dynamic_cast<const T*>(other.get())) ++index;
    }
    return index;
}

}  // namespace

// --- Capturing

ClientCaptureableObject::ClientCaptureableObject(ClientMapService& mapService,
                                                 const Core::CaptureableObjectSpecification& specification)
    : ClientMapObject(mapService, specification), specification_(specification) {
    Handle(&ClientCaptureableObject::OnCaptureableState);
}

// Both lists are emptied before the base class swaps the model, so no renderer of the old one is
// kept. The stored team and capture level are painted on at the end, since a new model has seen
// none of the earlier messages.
void ClientCaptureableObject::InternChangeModel(SceneObject* modelTemplate) {
    teamObjectRenderers_.clear();
    progressRenderers_.clear();
    ClientMapObject::InternChangeModel(modelTemplate);
    if (!modelObject_) return;
    for (const SceneObject* child : modelObject_->Children()) {
        if (child->Name().find("TeamColorObject") == std::string::npos) continue;
        for (auto* renderer : child->GetComponents<Engine::Renderer>()) teamObjectRenderers_.emplace_back(renderer);
    }
    for (const auto* marker : modelObject_->GetComponentsInChildren<Core::ControlProgressColorCloner>()) {
        if (auto* renderer = marker->Object()->GetComponent<Engine::Renderer>())
            progressRenderers_.emplace_back(renderer);
    }
    UpdateTeamColors();
}

void ClientCaptureableObject::OnCaptureableState(const FromServer::CaptureableObjectState& message) {
    captureLevel_ = message.CapturingState;
    capturingTeam_ = message.CapturingTeam;
    // Has to be worked out before `SetTeam` overwrites the old team. A change from one player team
    // to the other shows the effect; a repeated message for the same team does not.
    const bool isTaken = message.Team != Team() && Common::Teams::IsPlayerTeam(message.Team);
    SetTeam(message.Team);
    UpdateTeamColors();
    if (isTaken) ShowEffectOf(*this, *Engine::Resources::Load<SceneObject>("Effects/Capture"), Position());
}

void ClientCaptureableObject::UpdateTeamColors() {
    const Color owner = ClientStatics::GetTeamColorMapObjects(Team());
    for (const auto& renderer : teamObjectRenderers_) renderer->OwnMaterial()->Color = owner;
    for (const auto& renderer : progressRenderers_) {
        Engine::Material& material = *renderer->OwnMaterial();
        material.Color = owner;
        material.AlternateColor = ClientStatics::GetTeamColorMapObjects(capturingTeam_);
        material.UVThreshold = captureLevel_;
    }
}

int32_t ClientResearchStation::ResearchStationIndex() const { return IndexAmongItsKind(*this); }

// --- Control points

ClientControlPoint::ClientControlPoint(ClientMapService& mapService,
                                       const Core::ControlPointSpecification& specification)
    : ClientCaptureableObject(mapService, specification), specification_(specification) {
    Handle(&ClientControlPoint::OnControlPointStateUpdate);
}

int32_t ClientControlPoint::ControlPointIndex() const { return IndexAmongItsKind(*this); }

// A pool size set for the current game mode wins over the point's general one. NaN in the mode's
// entry means that it sets none, just like a missing entry.
float ClientControlPoint::DominationPoolPerTeam() const {
    const auto* mode = specification_.GetGameModeSpecification(mapService_.GameMode());
    const bool modeDecides = mode && !std::isnan(mode->DominationPoolPerTeam);
    return modeDecides ? mode->DominationPoolPerTeam : specification_.DominationPoolPerTeam;
}

void ClientControlPoint::InternChangeModel(SceneObject* modelTemplate) {
    ClientCaptureableObject::InternChangeModel(modelTemplate);
    // In the other play modes nobody wins by them.
    const bool showsPools =
        mapService_.UseDominationPointPool() && ClientContext::Current().PlayMode == Common::GamePlayMode::Domination;
    // Finds one part by name, shows or hides its object and stores the component, whose type
    // follows from the `Ref` passed in. If model or object is missing, the `Ref` becomes null
    // instead of pointing into the previous model.
    const auto find = [&]<class T>(Ref<T>& part, std::string_view name) {
        SceneObject* object = modelObject_ ? modelObject_->FindDescendant(name) : nullptr;
        if (object) object->SetActive(showsPools);
        part = object ? object->GetComponent<T>() : nullptr;
    };
    find(own_.HalfMoon, "HalfMoon_Circle_Own");
    find(own_.Percentage, "DomPointPoolOwnText");
    find(enemy_.HalfMoon, "HalfMoon_Circle_Enemy");
    find(enemy_.Percentage, "DomPointPoolEnemyText");
    hatchManager_ = modelObject_ ? modelObject_->GetComponentInChildren<Core::HatchManager>() : nullptr;
}

void ClientControlPoint::ApplyActivationState() {
    ClientCaptureableObject::ApplyActivationState();
    ShowHatchLights();
}

void ClientControlPoint::OnControlPointStateUpdate(const FromServer::ControlPointState& message) {
    Team1DominationPointPool = message.Team1DominationPointPool;
    Team2DominationPointPool = message.Team2DominationPointPool;
    // Without a hatch count the message says nothing about hatches, so both the count and the
    // filled list keep their former values.
    if (message.NumActivatedHatches) {
        activatedHatches_ = *message.NumActivatedHatches;
        filledHatches_ = message.FilledHatches;
        ShowHatchLights();
    }
    if (message.AnimateHatch && message.SentryInstanceId && message.Activated) {
        SwitchSentry(*message.SentryInstanceId, *message.AnimateHatch, *message.Activated);
    }
    if (mapService_.UseDominationPointPool()) ShowDominationPools();
}

// `filledHatches_` holds indices, not a count. On a drawn point of a player team with two
// activated hatches and the list {0}, light 0 shows the filled color, light 1 the free one, and
// light 2 is off.
void ClientControlPoint::ShowHatchLights() {
    if (!hatchManager_) return;
    for (int32_t hatch = 0; const auto& light : hatchManager_->HatchLights) {
        if (light) {
            light->SetEnabled(IsDrawn() && hatch < activatedHatches_ && Common::Teams::IsPlayerTeam(Team()));
            light->OwnMaterial()->TintColor =
                std::ranges::count(filledHatches_, hatch) ? filledHatchColor : freeHatchColor;
        }
        // Empty entries count too, or the lights after them would be matched with the wrong hatch
        // numbers.
        ++hatch;
    }
}

void ClientControlPoint::SwitchSentry(int32_t sentryId, int32_t hatch, bool activated) {
    SentriesActive = activated;
    if (const auto sentry = mapService_.Find<ClientSentry>(sentryId)) {
        sentry->PlayUnitAnimation(Core::AnimatorType::DefaultAnimator, activated ? "Activate" : "Deactivate");
    }
    // The hatch number comes from the server and need not fit this model, so it is checked before
    // it is used as an index.
    if (!hatchManager_ || hatch < 0 || hatch >= std::ssize(hatchManager_->Hatches)) return;
    if (const auto& lid = hatchManager_->Hatches[hatch]) lid->SetTrigger("HatchAnimation");
}

// Each side's progress is read from the other side's pool. For a player of Team02, with 300 per
// team, Team 1 at 75 and Team 2 at 300, `enemyLeft` is 0.25 and `ownLeft` 1, so the own display
// reads 75 and the enemy's 0.
void ClientControlPoint::ShowDominationPools() {
    const bool isFirstTeam = mapService_.PlayerTeam() == Team::Team01;
    const float enemyLeft =
        (isFirstTeam ? Team2DominationPointPool : Team1DominationPointPool) / DominationPoolPerTeam();
    const float ownLeft = (isFirstTeam ? Team1DominationPointPool : Team2DominationPointPool) / DominationPoolPerTeam();

    ClientContext& context = ClientContext::Current();
    own_.Show(enemyLeft, context.ClientConfigurationFixed->MyTeamColorMapObjects);
    enemy_.Show(ownLeft, context.ClientConfigurationFixed->OtherTeamColorMapObjects);

    DataContext& data = context.DataContext;
    const std::array own{&data.ControlPointOwnProgressA, &data.ControlPointOwnProgressB,
                         &data.ControlPointOwnProgressC};
    const std::array enemy{&data.ControlPointEnemyProgressA, &data.ControlPointEnemyProgressB,
                           &data.ControlPointEnemyProgressC};
    // Picks one of the three slots. `at` throws for a value beyond them, and then the change event
    // is not raised.
    const auto letter = static_cast<size_t>(specification_.LogicalName);
    *own.at(letter) = 1 - enemyLeft;
    *enemy.at(letter) = 1 - ownLeft;
    data.ControlPointStateChanged.Raise();
}

void ClientControlPoint::PoolDisplay::Show(float left, const Color& color) const {
    if (HalfMoon) {
        Engine::Material& material = *HalfMoon->OwnMaterial();
        material.UVThreshold = left;
        // At 0 the opposing team has made full progress, which gets a color of its own.
        material.Color = left > 0 ? color : drainedPoolColor;
    }
    // Without the thousandth, 1 - 0.8 would read "19".
    if (Percentage) Percentage->Text = Engine::ToText(Engine::ToInt((1 - left) * 100 + 0.001f));
}

}  // namespace Vornholt::Game::Client
