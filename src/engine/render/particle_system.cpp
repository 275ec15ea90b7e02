/*
 * Keeps an effect's playback as two game times and a flag; its state is computed from these on
 * demand, so nothing needs an update each frame.
 */
#include "engine/render/particle_system.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace Engine {

namespace {
static_assert(Registered<ParticleSystem, ParticleEmitter>);
}  // namespace

void ParticleSystem::Play() {
    // A single round that ran out leaves playing_ set but no longer counts as playing, so Play
    // starts it again.
    if (IsPlaying()) return;
    playing_ = true;
    startedAt_ = Time::GameTime();
}

void ParticleSystem::Stop() {
    if (!playing_) return;
    playing_ = false;
    stoppedAt_ = Time::GameTime();
}

bool ParticleSystem::IsPlaying() const { return playing_ && (Loop || PlaybackTime() < Duration); }

bool ParticleSystem::IsAlive() const {
    if (IsPlaying()) return true;
    const double stopped = playing_ ? Time::GameTime() : stoppedAt_;
    // Emission ends at the stop or at the round's end, whichever is earlier. Without Loop, with
    // Duration 5 and Lifetime.Y 1, a playback begun at 0 and stopped at 8 is alive until 6.
    const double lastParticle = Loop ? stopped : std::min(stopped, startedAt_ + Duration);
    return startedAt_ < lastParticle && Time::GameTime() < lastParticle + Lifetime.Y;
}

float ParticleSystem::PlaybackTime() const { return (playing_ ? Time::GameTime() : stoppedAt_) - startedAt_; }

void ParticleSystem::SetPlaybackTime(float seconds) {
    startedAt_ = (playing_ ? Time::GameTime() : stoppedAt_) - seconds;
}

Bounds ParticleSystem::Bounds() const {
    const float fall = 0.5f * 9.81f * std::abs(Gravity) * Lifetime.Y * Lifetime.Y;
    const float reach = std::abs(Speed.Y) * Lifetime.Y + fall + StartSize.Y;
    const float source = Shape == Source::Cone ? SourceSize.X : SourceSize.Magnitude();
    return ToWorld(Bounds::Around({}, Vector3::One * (2 * (reach + source))));
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (fresh_ && PlayOnWake) Play();
    fresh_ = false;
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    // Keeping flag and times here lets the playback go on when the component returns.
    if (Object()->IsActive()) return;  // only the component was switched off
    fresh_ = true;
    playing_ = false;
    startedAt_ = stoppedAt_ = 0;
}

}  // namespace Engine
