#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "server/match/server_map_main.h"
#include "server/match/server_map_service.h"

// Small components for the server's scenes.
namespace Vornholt::Game::Server {

using Engine::Format;
using Engine::TextMesh;

namespace {

/// Shows how the match and its connections are doing. Each text may be left out.
struct ServerInfo final : Component {
    float UpdateInterval = 1;  // seconds
    Ref<TextMesh> TickText, GameStateText, PlayerAfkText, EventQueueSizeText, PendingMessageText, TrafficIn, TrafficOut;

    // As of the last update.
    double TrafficInValueKB = 0, TrafficOutValueKB = 0;  // per second
    int32_t PendingMessageValue = 0, EventQueueSizeValue = 0;

    void OnFixedStep() override {
        const ServerMapMain& host = ServerMapMain::Current();
        const ServerMapService* service = host.MapService();
        if (!service || Engine::Time::GameTime() < nextUpdateTime_) return;
        nextUpdateTime_ = Engine::Time::GameTime() + UpdateInterval;

        TrafficInValueKB = RateOf(host.GameServerBytesReceived(), lastBytesReceived_);
        TrafficOutValueKB = RateOf(host.GameServerBytesSent(), lastBytesSent_);
        EventQueueSizeValue = host.LastEventQueueSize();
        PendingMessageValue = host.ClientPendingMessages();

        Show(GameStateText,
             Format("GameState: {0}/{1}", service->GameState(), service->IsGameAbandoned() ? "abandoned" : "active"));
        Show(PlayerAfkText, "Players Afk: " + service->GetPlayersAfkStatusString());
        Show(TickText, Format("Tick: {0}", service->CurrentTick()));
        Show(EventQueueSizeText, Format("EventQueue Size: {0}", EventQueueSizeValue));
        Show(PendingMessageText, Format("Pending Message: {0}", PendingMessageValue));
        Show(TrafficIn, Format("Traffic In: {0}KB", TrafficInValueKB));
        Show(TrafficOut, Format("Traffic Out: {0}KB", TrafficOutValueKB));
    }

    static void Fields(auto&& f) {
        f(Member<&ServerInfo::UpdateInterval>);
        f(Member<&ServerInfo::TickText>);
        f(Member<&ServerInfo::GameStateText>);
        f(Member<&ServerInfo::PlayerAfkText>);
        f(Member<&ServerInfo::EventQueueSizeText>);
        f(Member<&ServerInfo::PendingMessageText>);
        f(Member<&ServerInfo::TrafficIn>);
        f(Member<&ServerInfo::TrafficOut>);
    }

private:
    double RateOf(int64_t bytes, int64_t& lastBytes) const {
        return std::round(static_cast<double>(bytes - std::exchange(lastBytes, bytes)) / UpdateInterval / 1024 * 100) /
               100;
    }
    static void Show(const Ref<TextMesh>& label, std::string text) {
        if (label) label->Text = std::move(text);
    }

    double nextUpdateTime_ = 0;
    int64_t lastBytesReceived_ = 0, lastBytesSent_ = 0;
};

/// For a server scene that a developer wants to look at.
struct MainCameraController final : Component {
    void OnStart() override {
        const SceneObject* camera = SceneObject::Find("MainCamera");
        if (!camera || !camera->GetComponent<Engine::Camera>()) {
            throw std::logic_error("Main Camera is not set up porperly. Please supply a MainCamera.");
        }
    }
};

/// Its object is seen while it is authored, and not in the game.
struct Hidden final : Component {
    void OnStart() override {
        if (auto* renderer = Object()->GetComponent<Engine::Renderer>()) renderer->SetEnabled(false);
    }
};

static_assert(Engine::Registered<ServerInfo, MainCameraController, Hidden>);

}  // namespace

}  // namespace Vornholt::Game::Server
