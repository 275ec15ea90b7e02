#pragma once

#include "engine/core/enum.h"
#include "game/core/records/catalogue_record.h"

namespace Engine {
class AudioClip;
}

namespace Vornholt::Game::Core {

/// Who plays it. The announcer does not interrupt himself: what comes meanwhile is dropped.
ENUM(AudioSourceId, int32_t, Default, Announcer);

/// A sound that is played by its id.
struct SoundEffectSpecification final : CatalogueRecord {
    Ref<Engine::AudioClip> SoundFile;
    Core::AudioSourceId AudioSourceId = Core::AudioSourceId::Default;

    static void Fields(auto&& f) {
        f(Extends<SoundEffectSpecification, CatalogueRecord>);
        f(Member<&SoundEffectSpecification::SoundFile>);
        f(Member<&SoundEffectSpecification::AudioSourceId>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

}  // namespace Vornholt::Game::Core
