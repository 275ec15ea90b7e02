#pragma once

#include "game/server/objectives/server_captureable_object.h"

namespace Vornholt::Game::Core {
struct ResearchSkillSpecification;
}

namespace Vornholt::Game::Server {

class ServerUserTriggeredSkill;

/// Pays research points to the team that holds it.
class ServerResearchStation final : public ServerCaptureableObject {
public:
    ServerResearchStation(const Core::ResearchStationSpecification& specification, const ObjectOrigin& origin);

private:
    void OnTick() override;

    const Core::ResearchStationSpecification& specification_;
    uint32_t nextPaymentTick_ = 0;
};

/// Where a tank spends its team's research points.
class ServerResearchSpot final : public ServerMapObject {
public:
    ServerResearchSpot(const Core::ResearchSpotSpecification& specification, const ObjectOrigin& origin);

    const Core::ResearchSpotSpecification& Specification() const override { return specification_; }
    /// The objective that a team must hold to buy here; none when the spot is open to all.
    std::shared_ptr<ServerCaptureableObject> CapturableObject() const;
    bool IsInRadius(const ServerMapObject& object) const { return area_.Contains(object); }
    bool IsResearchActivateable(const Core::ResearchSkillSpecification& research, Common::Team team) const;
    /// Only a lack of research points is told to the player.
    void PurchaseResearch(ServerMapPlayer& player, ServerUnit& unit, std::string_view researchId);

    void ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId = {}) override;

private:
    void OnTick() override;
    void InternOnDestroyEvent() override;
    void AnnounceResearch(const Core::ResearchSkillSpecification& research, const ServerMapPlayer& player) const;

    const Core::ResearchSpotSpecification& specification_;
    mutable std::shared_ptr<ServerCaptureableObject> capturableObject_;  // found at its first use
    std::shared_ptr<ServerUserTriggeredSkill> skill_;                    // of the last purchase
    bool skillWasRunning_ = false;
    TriggerArea area_;
};

}  // namespace Vornholt::Game::Server
