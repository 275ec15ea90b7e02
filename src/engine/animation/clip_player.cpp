/*
 * Carries a position through a clip and runs the events it passes on the way. Start sets where to
 * begin, Advance cuts the frame at each end of the clip, and RunEvents walks one such piece. An
 * event may start another clip on the same player, so Advance goes on only after RunEvents has
 * found everything as it was.
 */
#include "engine/animation/clip_player.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/animation_operation.h"
#include "engine/core/component.h"

namespace Engine {

void ClipPlayer::Start(const Engine::Clip* clip, float time) {
    ++starts_;
    clip_ = clip;
    time_ = time;
    nextEvent_ = 0;
    if (!clip) return;
    // A clip that starts later than 0 has not passed what stands at its first moment.
    while (time > 0 && nextEvent_ < clip->Events.size() && clip->Events[nextEvent_].Time <= time) ++nextEvent_;
}

float ClipPlayer::Advance(float seconds, const Component& owner) {
    while (clip_) {
        const float length = clip_->Length;
        if (time_ + seconds < length) {
            const float until = time_ + seconds;
            if (RunEvents(until, owner)) time_ = until;
            return 0;
        }
        const float left = seconds - std::max(length - time_, 0.f);
        if (!RunEvents(length, owner)) return 0;
        time_ = length;
        if (!clip_->Loop) return left;
        if (length <= 0) return 0;
        time_ = 0;
        nextEvent_ = 0;
        // Without events whole rounds can be skipped: 2.5 seconds from 0.8 on in a clip of 1 leave
        // 2.3, which becomes 0.3.
        seconds = clip_->Events.empty() ? std::fmod(left, length) : left;
    }
    return 0;
}

bool ClipPlayer::RunEvents(float until, const Component& owner) {
    const uint32_t starts = starts_;
    while (nextEvent_ < clip_->Events.size() && clip_->Events[nextEvent_].Time <= until) {
        // The call may end the clip and its texts with it.
        const AnimationEvent event = clip_->Events[nextEvent_++];
        AnimationOperation::Run(*owner.Object(), event.Operation, event.Text);
        if (starts != starts_ || !clip_ || !owner.IsActive()) return false;
    }
    return true;
}

}  // namespace Engine
