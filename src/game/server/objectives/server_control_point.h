#pragma once

#include "game/server/objectives/server_captureable_object.h"

namespace Vornholt::Game::Core {
class HatchManager;
}

namespace Vornholt::Game::Server {

class SentryController;

/// Drains the other team's domination points while a team holds it. It cannot be captured while one of its sentries
/// lives.
class ServerControlPoint final : public ServerCaptureableObject {
public:
    ServerControlPoint(const Core::ControlPointSpecification& specification, const ObjectOrigin& origin);
    ~ServerControlPoint() override;
    void Init() override;

    std::optional<float> OverrideDominationLossPerSec, OverrideBotsOnlyDominationLossPerSec;
    std::optional<float> OverrideSentryBuildDurationSec;

    const Core::ControlPointSpecification& Specification() const override { return specification_; }
    // Each is the override, else the game mode's value, else that of its record.
    float CapturePointsPerSecondPerTank(Common::Team team) const override;
    float DominationLossPerSec() const;
    float BotsOnlyDominationLossPerSec() const;
    float DominationPoolPerTeam() const;
    float SentryBuildDurationSec() const;

    /// What the team has left to lose at this point.
    float GetDominationPointPool(Common::Team team) const;
    void SetDominationPointPool(Common::Team team, float value);
    /// For developers: as if the team had drained so many per cent of its enemy's pool.
    void SetControlPointState(Common::Team team, float percentage);

    // Sentries
    bool HasFreeSentrySlots() const;
    bool SentriesActive() const;
    void BuildSentryImmediately();
    /// None when the model has no hatches.
    const Core::HatchManager* HatchManager() const;
    /// The hatches have changed.
    void RequireSync() { syncRequired_ = true; }
    /// Tells those who see the point that a sentry comes out or folds in.
    void AnnounceSentry(const ServerSentry& sentry, bool activated) const;

private:
    void OnTick() override;
    void OnNetworkSync() override;
    void OnVisibilityChanged(Clients clients, bool visible) override;
    void InternOnDestroyEvent() override;
    bool CanBeCaptured() const override;
    void OnTeamChange(Common::Team before, Common::Team now) override;

    void Drain(Common::Team team);
    void AnnounceAttack(Common::Team controllingTeam) const;
    void AnnounceDefense(Common::Team controllingTeam, const PlayerIds& defenders) const;
    int32_t HatchOf(const ServerNpc& sentry) const;
    MessageToClient StateMessage() const;

    const Core::ControlPointSpecification& specification_;
    const Core::ControlPointSpecification::GameModeSpecification gameMode_;
    std::array<float, 4> dominationPointPool_{};  // by team
    bool syncRequired_ = false;
    std::unique_ptr<SentryController> sentries_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Game::Server
