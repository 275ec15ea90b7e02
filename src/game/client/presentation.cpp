/*
 * Supplies what depends on the local player, and conducts the music of a match. The static
 * `player` installs itself as the current Viewer while statics are initialised, so code that knows
 * only the Viewer interface can ask for sides, colours, the tank's position and sound settings.
 * MapAudio runs a single routine that passes through three intensities in a fixed order and polls
 * the match state to decide when to move on.
 */
#include "client/context/audio_controller.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "engine/audio/music_engine.h"
#include "engine/core/field_table.h"
#include "game/client/client_behaviour.h"
#include "game/client/objects/client_tank.h"
#include "game/client/objects/effect_origin.h"
#include "game/core/visuals/viewer.h"

// Sights and sounds of a match that depend on the player.
namespace Vornholt::Game::Client {

namespace {

struct Player final : Core::Viewer {
    Player() { Current = this; }

    std::optional<Core::Side> SideOf(const SceneObject& object) const override { return Client::SideOf(object); }
    std::optional<Color> TeamColorOf(const SceneObject& object) const override {
        const std::optional<Core::Side> side = SideOf(object);
        // An object without a side has no team colour either. Below, every side but Foe gets the
        // colour of the player's own team.
        if (!side) return {};
        const ClientConfiguration& colors = Configuration();
        return side == Core::Side::Foe ? colors.OtherTeamColorMapObjects : colors.MyTeamColorMapObjects;
    }
    std::optional<Vector3> TankPosition() const override {
        const auto tank = ClientBehaviour::PlayerTank();
        return tank ? std::optional(tank->Position()) : std::nullopt;
    }
    float SfxVolume() const override { return CachedPrefs::Sound::SfxVolume(); }
    Engine::Event<>& SoundSettingsChanged() override { return CachedPrefs::SoundSettingsChanged; }
} player;

/// Leads the music of a match: calm at first, and tense once a team is beyond half of its domination.
class MapAudio final : public Component {
public:
    float IntroIntensity = 0.2f, EarlyGameIntensity = 0.2f, LateGameIntensity = 1;
    float LateGameProgressThreshold = 0.5f;
    float UpdateIntervalSec = 5;

    void OnStart() override {
        Engine::MusicEngine& music = Engine::MusicEngine::Current();
        const ClientContext& context = ClientContext::Current();
        // Without music no routine is started, so nothing raises the intensity later.
        if (!EnableMusic()) return music.Stop();
        // The player's setting scales the configured volume: 0.5 of 0.8 gives 0.4.
        music.Volume = CachedPrefs::Sound::MusicVolume() * context.ClientConfigurationFixed->MusicVolume;
        music.HoldIntensity(true);
        StartMapAutio();
    }

    /// From the intro on.
    void StartMapAutio() {
        // Ends a routine that is still running, or two would set the intensity in turns after a
        // second call.
        StopRoutines();
        StartRoutine(Conduct());
    }

    static void Fields(auto&& f) {
        f(Member<&MapAudio::IntroIntensity>);
        f(Member<&MapAudio::EarlyGameIntensity>);
        f(Member<&MapAudio::LateGameIntensity>);
        f(Member<&MapAudio::LateGameProgressThreshold>);
        f(Member<&MapAudio::UpdateIntervalSec>);
    }

private:
    Engine::Routine Conduct() {
        // The phases only go forward: once the late game has begun, the music stays tense even if
        // the progress falls below the threshold again.
        co_await Hold(IntroIntensity, &MapAudio::IsPreparationDone);
        co_await Hold(EarlyGameIntensity, &MapAudio::IsLateGame);
        co_await Hold(LateGameIntensity, nullptr);
    }

    /// At least for one interval, and for ever without a test.
    Engine::Routine Hold(float intensity, bool (MapAudio::*isOver)() const) {
        for (bool over = false; !over;) {
            // Without a living tank a pass waits one interval more, so with the defaults it takes
            // 10 seconds instead of 5. The tank is not checked again after that wait.
            const bool isAway = !ClientBehaviour::PlayerTank() || ClientBehaviour::PlayerTank()->IsDead();
            if (isAway) co_await Engine::Seconds(UpdateIntervalSec);
            // Tested before the intensity is set, but the loop still finishes this pass. A phase
            // that is already over therefore sounds for one interval before the next begins.
            over = isOver && (this->*isOver)();
            Engine::MusicEngine& music = Engine::MusicEngine::Current();
            music.HoldIntensity(false);
            // AddIntensity takes a difference: to go from 0.2 to 1 it gets 0.8. The hold is lifted
            // just for this change.
            music.AddIntensity(intensity - music.Intensity());
            music.HoldIntensity(true);
            co_await Engine::Seconds(UpdateIntervalSec);
        }
    }

    bool IsPreparationDone() const { return ClientContext::Current().Phase == Common::ServerMapState::InMatch; }
    bool IsLateGame() const {
        const DataContext& data = ClientContext::Current().DataContext;
        const float own = data.ControlPointOwnProgressA + data.ControlPointOwnProgressB + data.ControlPointOwnProgressC;
        const float enemy =
            data.ControlPointEnemyProgressA + data.ControlPointEnemyProgressB + data.ControlPointEnemyProgressC;
        // The stronger team decides, by its mean over three control points: 0.9, 0.6 and 0.3 give
        // 0.6, which is beyond 0.5. A mean of exactly 0.5 is not, and without a player tank the
        // answer is false.
        return ClientBehaviour::PlayerTank() && std::max(own, enemy) / 3 > LateGameProgressThreshold;
    }
};

static_assert(Engine::Registered<MapAudio>);

}  // namespace

}  // namespace Vornholt::Game::Client
