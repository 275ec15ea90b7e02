/*
 * Turns a ping into a text and one of four pictures, anew in each frame. PingMilliseconds picks
 * the source by whether the client is in the lobby, and OnFrame maps the value to an index into
 * the array from Qualities.
 */
#include <cmath>

#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/client/client_map_main.h"
#include "game/client/client_map_service.h"
#include "game/core/scene/in_lobby.h"
#include "nls/nls_adapter.h"
#include "ui/framework/adapters.h"

namespace Vornholt::Game::Client {

/// Shows the ping to the lobby agent in the lobby, and to the game server in a match.
class ConnectionStatus final : public Component {
public:
    Ref<Engine::Image> ConnectionQualityGood, ConnectionQualityMedium, ConnectionQualityPoor, ConnectionQualityBad;
    Ref<Engine::Text> PingText;

    void OnWake() override {
        // Each picture gets the bundle's counterpart of the sprite it was set up with.
        for (Engine::Image* image : Qualities()) image->SetSprite(UI::GetBundleSprite(image->Sprite()));
    }

    void OnFrame() override {
        const float ping = PingMilliseconds();
        PingText->SetContent(std::isnan(ping) ? "" : Engine::Format(NLS::Localize("ui.ping"), ping));
        // The upper bounds are inclusive: 100 gives 0, 150 gives 1, 301 gives 3. NaN fails each
        // comparison and so ends at 3, with an empty text.
        const size_t quality = ping <= 100 ? 0 : ping <= 200 ? 1 : ping <= 300 ? 2 : 3;
        const auto images = Qualities();
        for (Engine::Image* image : images) image->SetEnabled(image == images[quality]);
    }

    static void Fields(auto&& f) {
        f(Member<&ConnectionStatus::ConnectionQualityGood>);
        f(Member<&ConnectionStatus::ConnectionQualityMedium>);
        f(Member<&ConnectionStatus::ConnectionQualityPoor>);
        f(Member<&ConnectionStatus::ConnectionQualityBad>);
        f(Member<&ConnectionStatus::PingText>);
    }

private:
    // The order is that of the quality index in OnFrame, from best to worst; the two must change
    // together.
    std::array<Engine::Image*, 4> Qualities() const {
        return {&*ConnectionQualityGood, &*ConnectionQualityMedium, &*ConnectionQualityPoor, &*ConnectionQualityBad};
    }

    static float PingMilliseconds() {
        if (Core::IsInLobby()) {
            const auto& lobby = ClientContext::Current().Lobby();
            return lobby ? lobby->Ping() : 0;
        }
        const ClientMapService* match = ClientMapMain::FindService();
        // The simulation reports seconds, so 0.12 becomes 120. Without a match service the ping is
        // 0.
        return match ? match->SimulationPing() * 1000 : 0;
    }
};

namespace {
static_assert(Engine::Registered<ConnectionStatus>);
}

}  // namespace Vornholt::Game::Client
