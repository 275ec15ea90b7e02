#pragma once

#include <string>

#include "engine/core/asset.h"
#include "engine/core/fields.h"

namespace Engine {

/// A sound file, .wav or .ogg.
class AudioClip final : public Asset {
public:
    AudioClip() = default;
    AudioClip(std::string name, std::string encoded);

    std::string Name;
    /// The bytes of the file. The device that plays it decodes them.
    std::string Encoded;

    /// In seconds; 0 when the bytes are no sound.
    float Length() const { return length_; }

    static void Fields(auto&& f) { f(Member<&AudioClip::Name>); }

private:
    float length_ = 0;
};

/// Sounds that are made louder and softer together.
struct AudioMixerGroup final : Asset {
    std::string Name;
    float Volume = 1;

    static void Fields(auto&& f) {
        f(Member<&AudioMixerGroup::Name>);
        f(Member<&AudioMixerGroup::Volume>);
    }
};

}  // namespace Engine
