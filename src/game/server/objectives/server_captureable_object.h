#pragma once

#include <map>
#include <optional>

#include "game/core/records/objective_specifications.h"
#include "game/server/objectives/trigger_area.h"
#include "game/server/objects/server_map_object.h"

namespace Vornholt::Game::Server {

/// An objective that a team takes by keeping its tanks, and no others, inside the trigger of its model.
class ServerCaptureableObject : public ServerMapObject {
public:
    using PlayerIds = std::vector<int32_t>;

    ServerCaptureableObject(const Core::CaptureableObjectSpecification& specification, const ObjectOrigin& origin);
    void Init() override;

    /// The new controlling team, and its players who took part.
    Engine::Event<Common::Team, const PlayerIds&> OnCaptured;
    /// The capturing team and the controlling team.
    Engine::Event<Common::Team, Common::Team> OnAttacked;
    /// The capturing team, the controlling team, and its players who repelled the attack in time.
    Engine::Event<Common::Team, Common::Team, const PlayerIds&> OnDefended;

    std::optional<float> OverrideCapturePointsPerSecondPerTank;

    const Core::CaptureableObjectSpecification& Specification() const override { return specification_; }
    const std::string& DisplayName() const { return specification_.DisplayName; }
    /// `TeamNeutral` while nobody captures.
    Common::Team CapturingTeam() const { return capturingTeam_; }
    /// The team holds it, and another one is capturing it.
    bool IsContestedFor(Common::Team team) const {
        return Team() == team && capturingTeam_ != team && capturingTeam_ != Common::Team::TeamNeutral;
    }
    /// The progress of the capturing team, 0 to 1.
    float CaptureLevel() const { return captureLevel_; }
    virtual float CapturePointsPerSecondPerTank(Common::Team team) const;
    /// The tanks that were reported inside since the object's last tick.
    std::vector<std::shared_ptr<ServerTank>> TanksInRadius() const;
    /// Hands it over without a capture.
    void ChangeTeam(Common::Team team);

    void ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId = {}) override;

protected:
    void OnTick() override;
    void OnVisibilityChanged(Clients clients, bool visible) override;
    void InternOnDestroyEvent() override;
    virtual bool CanBeCaptured() const { return true; }
    virtual void OnTeamChange(Common::Team before, Common::Team now);

private:
    /// True when the clients must be told.
    bool StepCapture();
    void Repel();
    void CompleteCapture();
    PlayerIds CreditedPlayers(Common::Team team) const;
    MessageToClient StateMessage() const;

    const Core::CaptureableObjectSpecification& specification_;
    Common::Team capturingTeam_ = Common::Team::TeamNeutral;
    float captureLevel_ = 0;
    uint32_t lastAttackStartedTick_ = 0;
    std::map<int32_t, uint32_t> lastTickInside_;  // by client id
    TriggerArea area_;
    Engine::Subscription teamChanges_;
};

}  // namespace Vornholt::Game::Server
