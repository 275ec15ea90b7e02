#pragma once

#include "engine/render/renderer.h"

namespace Engine {

/// Smoke, sparks, fire. This is what the particles do and whether they do it; moving the single ones is the device's
/// work, so that a server's effects cost nothing.
class ParticleSystem : public Renderer {
public:
    CLASS_ENUM(Source, int32_t, Cone, Sphere, Box);

    // How it looks.
    float Duration = 5;  // seconds of emission in one round
    bool Loop = true;
    bool PlayOnWake = true;
    float Rate = 10;                                             // particles per second
    int Burst = 0;                                               // at once, at the start of every round
    int MaxParticles = 200;                                      // at the same time
    Vector2 Lifetime{1, 1}, Speed{1, 1}, StartSize{1, 1}, Spin;  // least and most; seconds, m/s, m, degrees/s
    Source Shape = Source::Cone;
    Vector3 SourceSize{0.5f, 25, 0.5f};  // metres; of a cone: y is the angle in degrees
    float Gravity = 0;                   // times 9.81 m/s²
    float Drag = 0;                      // share of the speed lost per second
    bool InWorld = true;                 // particles stay behind when the object moves
    Color StartColor;
    Gradient ColorOverLife;  // multiplied; empty: as started, fading out
    Curve SizeOverLife;      // multiplied; empty: 1

    /// Begins a new playback; one that plays goes on.
    void Play();
    /// No new particles; those in the air finish.
    void Stop();
    /// Played, and a single round is not over.
    bool IsPlaying() const;
    /// Playing, or with particles still in the air.
    bool IsAlive() const;

    /// Switches the new particles off and on, while the time goes on.
    bool Emission = true;
    /// Seconds since the playback began; stands still once stopped.
    float PlaybackTime() const;
    void SetPlaybackTime(float seconds);

    Engine::Bounds Bounds() const override;
    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f(Extends<ParticleSystem, Renderer>);
        f(Member<&ParticleSystem::Duration>);
        f(Member<&ParticleSystem::Loop>);
        f(Member<&ParticleSystem::PlayOnWake>);
        f(Member<&ParticleSystem::Rate>);
        f(Member<&ParticleSystem::Burst>);
        f(Member<&ParticleSystem::MaxParticles>);
        f(Member<&ParticleSystem::Lifetime>);
        f(Member<&ParticleSystem::Speed>);
        f(Member<&ParticleSystem::StartSize>);
        f(Member<&ParticleSystem::Spin>);
        f(Member<&ParticleSystem::Shape>);
        f(Member<&ParticleSystem::SourceSize>);
        f(Member<&ParticleSystem::Gravity>);
        f(Member<&ParticleSystem::Drag>);
        f(Member<&ParticleSystem::InWorld>);
        f(Member<&ParticleSystem::StartColor>);
        f(Member<&ParticleSystem::ColorOverLife>);
        f(Member<&ParticleSystem::SizeOverLife>);
        f(Member<&ParticleSystem::Emission>);
    }

private:
    bool playing_ = false;
    bool fresh_ = true;                     // its object was inactive: on activation the effect begins anew
    double startedAt_ = 0, stoppedAt_ = 0;  // game time
};

/// The older kind, which is ruled by `Emission` alone.
class ParticleEmitter final : public ParticleSystem {
public:
    static void Fields(auto&& f) { f(Extends<ParticleEmitter, ParticleSystem>); }
};

}  // namespace Engine
