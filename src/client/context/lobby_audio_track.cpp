#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "engine/audio/audio_source.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/core/time.h"

namespace Vornholt::Game::Client {

namespace {

/// The music of the lobby. It plays on through changes of the scene until it is faded out; a second one removes itself.
class LobbyAudioTrack final : public Component {
public:
    Ref<Engine::AudioSource> source;
    float fadeOutDurationSec = 3;

    void FadeOut() { fadeLeft_ = fadeOutDurationSec; }

    void OnWake() override {
        LobbyAudioTrack* first = SceneObject::FindComponent<LobbyAudioTrack>();
        if (first == this) return SetVolume(1);
        first->fadeLeft_.reset();  // the match that it made way for did not come about
        Engine::Destroy(Object());
    }
    void OnStart() override { Engine::Scenes::KeepAlive(Object()); }
    void OnFrame() override {
        // Else it would end with a jump after the long frame that loads the map.
        constexpr float longestStep = 0.1f;
        if (fadeLeft_ && (*fadeLeft_ -= std::min(Engine::Time::FrameTime(), longestStep)) <= 0)
            return Engine::Destroy(Object());
        SetVolume(fadeLeft_ ? *fadeLeft_ / fadeOutDurationSec : 1);
    }

    static void Fields(auto&& f) {
        f(Member<&LobbyAudioTrack::source>);
        f(Member<&LobbyAudioTrack::fadeOutDurationSec>);
    }

private:
    void SetVolume(float share) {
        source->Volume = share * CachedPrefs::Sound::MusicVolume() * Configuration().MusicVolume;
    }

    std::optional<float> fadeLeft_;  // seconds
};

/// Ends the music of the lobby, and then its own object.
class FadeoutLobbyAudioTrack final : public Component {
public:
    void OnStart() override {
        if (auto* track = SceneObject::FindComponent<LobbyAudioTrack>()) track->FadeOut();
        Engine::Destroy(Object());
    }
};

static_assert(Engine::Registered<LobbyAudioTrack, FadeoutLobbyAudioTrack>);

}  // namespace

}  // namespace Vornholt::Game::Client
