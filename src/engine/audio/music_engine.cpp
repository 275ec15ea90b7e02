#include "engine/audio/music_engine.h"

#include <algorithm>
#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/time.h"

namespace Engine {

namespace {

static_assert(Registered<MusicEngine>);

constexpr float fallPerSecond = 1 / 30.f, changePerSecond = 1 / 4.f;

std::vector<MusicEngine*>& Running() {
    static auto& running = *new std::vector<MusicEngine*>;
    return running;
}

}  // namespace

MusicEngine& MusicEngine::Current() {
    static auto& silent = *new MusicEngine;
    return Running().empty() ? silent : *Running().front();
}

void MusicEngine::AddIntensity(float amount) { intensity_ = std::clamp(intensity_ + amount, 0.f, 1.f); }

void MusicEngine::Stop() {
    if (Calm) Calm->Stop();
    if (Tense) Tense->Stop();
}

void MusicEngine::OnEnable() { Running().push_back(this); }
void MusicEngine::OnDisable() { std::erase(Running(), this); }

void MusicEngine::OnFrame() {
    const float seconds = Time::FrameTime();
    if (!holds_) intensity_ = std::max(intensity_ - seconds * fallPerSecond, 0.f);
    heard_ += std::clamp(intensity_ - heard_, -seconds * changePerSecond, seconds * changePerSecond);
    // Equally loud at every mixture.
    if (Calm) Calm->Volume = Volume * std::sqrt(1 - heard_);
    if (Tense) Tense->Volume = Volume * std::sqrt(heard_);
}

}  // namespace Engine
