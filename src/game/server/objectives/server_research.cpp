/*
 * Lets teams earn research points at stations and spend them at spots. A station pays its holder
 * at fixed intervals during the match. A spot collects the objects in its trigger area between
 * ticks, and a purchase checks ownership, position, availability, the unit's condition and the
 * price, in this order, before it changes anything. It then takes the points, creates the skill,
 * announces it and activates it on the buying unit. The spot keeps that skill to block another
 * purchase while it is active and to tell clients when it starts or stops running.
 */
#include "game/server/objectives/server_research.h"

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "game/core/scene/callback_handlers.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/research.h"

namespace Vornholt::Game::Server {

using Common::ResearchType;

namespace {
const ServerObjectEntry<ServerResearchStation, Core::ResearchStationSpecification> stationEntry;
const ServerObjectEntry<ServerResearchSpot, Core::ResearchSpotSpecification> spotEntry;
}  // namespace

// --- ServerResearchStation

ServerResearchStation::ServerResearchStation(const Core::ResearchStationSpecification& specification,
                                             const ObjectOrigin& origin)
    : ServerCaptureableObject(specification, origin), specification_(specification) {
    AddKind<ServerResearchStation>();
}

void ServerResearchStation::OnTick() {
    ServerCaptureableObject::OnTick();
    // The payment tick starts at 0, so the first tick of the match is already due.
    if (MapService().GameState() != Common::ServerMapState::InMatch || CurrentTick() < nextPaymentTick_) return;
    // Moves on even when nobody holds the station. A team that captures it waits for the rest of
    // the running interval and gets nothing for the time before.
    nextPaymentTick_ = MapService().TickIn(specification_.ResearchPointsIntervalS);
    if (!Common::Teams::IsPlayerTeam(Team())) return;
    // The rate is per second but paid per interval: 2 points per second at an interval of 5
    // seconds make one payment of 10.
    MapService().AddResearchPoints(Team(), specification_.ResearchPointsPerS * specification_.ResearchPointsIntervalS,
                                   ResearchPointsChangeContext::ResearchStation);
}

// --- ServerResearchSpot

ServerResearchSpot::ServerResearchSpot(const Core::ResearchSpotSpecification& specification, const ObjectOrigin& origin)
    : ServerMapObject(specification, origin), specification_(specification) {
    AddKind<ServerResearchSpot>();
}

void ServerResearchSpot::ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId) {
    ServerMapObject::ChangeModel(modelTemplate, clientModelId);
    // Watch alone would replace the subscriptions but keep the objects collected so far, and it is
    // not called at all without a model.
    area_.Release();
    if (ModelObject()) area_.Watch(ModelObject()->GetComponentsInChildren<Core::CollisionCallbackHandler>());
}

void ServerResearchSpot::InternOnDestroyEvent() {
    area_.Release();
    skill_ = nullptr;
    ServerMapObject::InternOnDestroyEvent();
}

void ServerResearchSpot::OnTick() {
    ServerMapObject::OnTick();
    // Trigger reports fill the area again until the next tick, so IsInRadius covers only objects
    // reported since this point. Without this, a unit that has left could still buy.
    area_.Clear();
    const bool running = skill_ && skill_->State() != UserTriggeredSkillState::Idle;
    // Stores the new value and compares the old one in a single step, so clients get a message
    // only when the skill starts or stops running.
    if (std::exchange(skillWasRunning_, running) == running) return;
    auto message = NewMessage<ToClient::ResearchSpotState>();
    message->SkillActive = running;
    MapService().SendToAll(message);
}

std::shared_ptr<ServerCaptureableObject> ServerResearchSpot::CapturableObject() const {
    // Only a successful search is kept. While the objective is not found, each call searches
    // again.
    if (!capturableObject_ && specification_.CapturableObject) {
        const auto objects = MapService().All<ServerCaptureableObject>();
        const auto found =
            std::ranges::find(objects, specification_.CapturableObject->Id, &ServerMapObject::SpecificationId);
        if (found != objects.end()) capturableObject_ = *found;
    }
    return capturableObject_;
}

// Tests only the state of the match and the objective. Price, position and the condition of the
// unit are left to PurchaseResearch.
bool ServerResearchSpot::IsResearchActivateable(const Core::ResearchSkillSpecification& research,
                                                Common::Team team) const {
    if (MapService().GetCurrentNumUpgrade(research.Type, team) >= research.MaxNumUpgrades) return false;
    if (skill_ && skill_->State() == UserTriggeredSkillState::Active) return false;
    // Stays null when the objective is no control point, which rules out both sentry skills below.
    const auto point = Server::As<ServerControlPoint>(CapturableObject());
    switch (research.Type) {
        case ResearchType::SkillSentryInvulnerability:
            return point && point->SentriesActive();
        case ResearchType::SkillBuildSentry:
            return point && point->CaptureLevel() == 0 && point->HasFreeSentrySlots();
        default:
            return true;
    }
}

void ServerResearchSpot::PurchaseResearch(ServerMapPlayer& player, ServerUnit& unit, std::string_view researchId) {
    const Common::Team team = player.Team();
    const auto objective = CapturableObject();
    // This call to CapturableObject also fills the cached objective from which AnnounceResearch
    // takes the name.
    if ((objective && objective->Team() != team) || !IsInRadius(unit)) return;
    const auto offer =
        std::ranges::find_if(specification_.Research, [&](const auto& link) { return link && link->Id == researchId; });
    if (offer == specification_.Research.end()) return;
    const Core::ResearchSkillSpecification& research = **offer;
    if (!IsResearchActivateable(research, team)) return;
    // The team must not pay for a skill that cannot start.
    if (unit.IsDead() || (unit.CastsDisabled() && !research.CanNotBeDisabled)) return;
    if (MapService().GetResearchPoints(team) < research.Price()) {
        MapService().SendTo(
            &player, std::make_shared<ToClient::ShowSystemMessage>(ToClient::SystemMessage::NotEnoughResearchPoints));
        return;
    }

    // From here on the purchase is paid for, so every check that can refuse it has to stand above.
    MapService().AddResearchPoints(team, -research.Price(), ResearchPointsChangeContext::Purchase,
                                   unit.As<ServerTank>());
    skill_ = std::dynamic_pointer_cast<ServerUserTriggeredSkill>(research.CreateServerSkillManager(unit.Shared()));
    Engine::Require(skill_).SetLevel(0);
    skill_->OnAttach(unit);
    // Announced before the activation, because the level in the message is worked out from the
    // number of upgrades that the team has so far.
    AnnounceResearch(research, player);
    unit.ActivateUnitSkill(*skill_, {}, objective ? std::optional(objective->InstanceId()) : std::nullopt);
}

void ServerResearchSpot::AnnounceResearch(const Core::ResearchSkillSpecification& research,
                                          const ServerMapPlayer& player) const {
    auto message = std::make_shared<ToClient::ResearchExecuted>();
    message->Type = research.Type;
    message->PlayerId = player.ClientId;
    message->ControlPointName = capturableObject_ ? capturableObject_->DisplayName() : "";
    // The level that the skill is about to reach. Players count levels from 1; the number of sentries starts there.
    message->Level = MapService().GetCurrentNumUpgrade(research.Type, player.Team()) +
                     (research.Type == ResearchType::UpgradeSentryCount ? 1 : 2);
    MapService().SendTo(player.Team(), message);
}

}  // namespace Vornholt::Game::Server
