#pragma once

#include "engine/core/enum.h"
#include "game/core/records/catalogue_record.h"

namespace Vornholt::Game::Core {

/// A sound that is played by its id.
struct SoundEffectSpecification final : CatalogueRecord {
    CLASS_ENUM(AudioSourceId, int32_t, Default, Announcer);

    AudioSourceId Source = AudioSourceId::Default;

    static void Fields(auto&& f) {
        f(Extends<SoundEffectSpecification, CatalogueRecord>);
        f("AudioSourceId", &SoundEffectSpecification::Source);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

}  // namespace Vornholt::Game::Core
