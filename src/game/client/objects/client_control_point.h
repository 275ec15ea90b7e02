#pragma once

#include <optional>
#include <vector>

#include "game/client/objects/client_map_object.h"
#include "game/core/records/objective_specifications.h"

namespace Engine {
class Renderer;
class TextMesh;
}  // namespace Engine

namespace Vornholt::Game::Core {
class HatchManager;
}

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct CaptureableObjectState;
struct ControlPointState;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::Game::Client {

/// Teams capture it by standing there. Its model shows who has it, who is taking it, and how far that has come.
class ClientCaptureableObject : public ClientMapObject, public IMiniMapInstance {
public:
    ClientCaptureableObject(ClientMapService& mapService, const Core::CaptureableObjectSpecification& specification);

    const Core::CaptureableObjectSpecification& Specification() const override { return specification_; }
    Engine::Sprite* MiniMapIconTexture() const override { return specification_.IconTexture.Get(); }
    Common::Team ControllingTeam() const { return Team(); }
    /// `TeamNeutral` while no team captures.
    Common::Team CapturingTeam() const { return capturingTeam_; }
    /// 0 to 1.
    float CaptureLevel() const { return captureLevel_; }

protected:
    void InternChangeModel(SceneObject* modelTemplate) override;

private:
    void OnCaptureableState(const FromServer::CaptureableObjectState& message);
    void UpdateTeamColors();

    const Core::CaptureableObjectSpecification& specification_;
    Common::Team capturingTeam_ = Common::Team::TeamNeutral;
    float captureLevel_ = 0;
    std::vector<Ref<Engine::Renderer>> teamObjectRenderers_, progressRenderers_;
};

class ClientObserverSpot final : public ClientCaptureableObject {
public:
    using ClientCaptureableObject::ClientCaptureableObject;
};

class ClientResearchStation final : public ClientCaptureableObject {
public:
    using ClientCaptureableObject::ClientCaptureableObject;

    /// How many research stations were created before it.
    int32_t ResearchStationIndex() const;
};

/// Each team has a pool of domination points here, which drains while the other team holds the point. So a team's
/// progress is what is missing from the pool of its enemy.
class ClientControlPoint final : public ClientCaptureableObject {
public:
    ClientControlPoint(ClientMapService& mapService, const Core::ControlPointSpecification& specification);

    bool SentriesActive = false;
    float Team1DominationPointPool = 0, Team2DominationPointPool = 0;

    const Core::ControlPointSpecification& Specification() const override { return specification_; }
    /// How many control points were created before it.
    int32_t ControlPointIndex() const;
    bool HasFreeSentrySlots() const { return std::ssize(filledHatches_) < activatedHatches_; }
    float DominationPoolPerTeam() const;

private:
    struct PoolDisplay {
        Ref<Engine::Renderer> HalfMoon;
        Ref<Engine::TextMesh> Percentage;

        /// `left` is the share of the pool that has not drained yet.
        void Show(float left, const Color& color) const;
    };

    void InternChangeModel(SceneObject* modelTemplate) override;
    void OnControlPointStateUpdate(const FromServer::ControlPointState& message);
    void ApplyActivationState() override;
    void ShowHatchLights();
    void SwitchSentry(int32_t sentryId, int32_t hatch, bool activated);
    void ShowDominationPools();

    const Core::ControlPointSpecification& specification_;
    Ref<Core::HatchManager> hatchManager_;
    PoolDisplay own_, enemy_;
    int32_t activatedHatches_ = 0;
    std::vector<int32_t> filledHatches_;
};

}  // namespace Vornholt::Game::Client
