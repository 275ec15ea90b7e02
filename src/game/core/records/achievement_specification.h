/*
 * Describes one achievement as a loaded record, found by the id that it inherits from
 * CatalogueRecord.
 */
#pragma once

#include <string>

#include "game/core/records/catalogue_record.h"
#include "game/core/records/nls_resource.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::Game::Core {

struct AchievementSpecification final : CatalogueRecord {
    std::string Name;
    NLSStaticStringResource Description;
    Ref<Engine::Sprite> IconTexture;

    // Names the base first, so that Id belongs to the fields as well; a new member has to be added
    // here too.
    static void Fields(auto&& f) {
        f(Extends<AchievementSpecification, CatalogueRecord>);
        f(Member<&AchievementSpecification::Name>);
        f(Member<&AchievementSpecification::Description>);
        f(Member<&AchievementSpecification::IconTexture>);
    }
};

}  // namespace Vornholt::Game::Core
