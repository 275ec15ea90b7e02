#pragma once

#include "engine/animation/animation_set.h"

namespace Engine {

class Component;

/// Moves through a clip and calls its events, each once whenever its moment is passed, however long the frame.
class ClipPlayer {
public:
    void Start(const Clip* clip, float time = 0);
    /// The seconds left over when the clip has ended. An event that starts another clip or switches the owner off ends
    /// the advance: nothing is left then.
    float Advance(float seconds, const Component& owner);

    const Engine::Clip* Clip() const { return clip_.Get(); }
    float Time() const { return time_; }
    bool HasEnded() const { return !clip_ || (time_ >= clip_->Length && (!clip_->Loop || clip_->Length == 0)); }

private:
    /// Up to that moment; false when it ended the advance.
    bool RunEvents(float until, const Component& owner);

    Ref<const Engine::Clip> clip_;
    float time_ = 0;
    size_t nextEvent_ = 0;
    uint32_t starts_ = 0;
};

}  // namespace Engine
