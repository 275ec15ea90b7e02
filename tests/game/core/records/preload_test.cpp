/*
 * Writes small XML records into a world of files, runs a preload pass over the record "Mole" and
 * compares the names of the objects that then hang below the pool's root. Each call of the helper
 * builds its own root, pool and loader, so no run sees what another has made. The files must be
 * written before the helper is called, since it looks "Mole" up by its id. The last test needs no
 * files and checks how tank roles become unit roles.
 */
#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "game/core/files_world.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/records/preload_pass.h"
#include "game/core/records/unit_specification.h"

namespace Vornholt::Game::Core {

namespace {

class PreloadTest : public FilesWorld {
protected:
    /// The names of what lies ready in the pool.
    std::vector<std::string> Preload(bool server, CommonStatics::QualitySettingsLevel qualityLevel) {
        SceneObject* root = SceneObject::Create();
        WorldObjectPoolManager pool(root);
        CachedResourceLoader loader(nullptr, nullptr);
        PreloadPass pass{loader, pool, server, qualityLevel};
        // The same record goes through the same pass twice, so an object made a second time would
        // show up as a second name in the list.
        for (const char* id : {"Mole", "Mole"}) loader.GetMapObjectSpecification(id)->Preload(pass);
        std::vector<std::string> names;
        for (const SceneObject* object : root->Children()) names.push_back(object->Name());
        return names;
    }
};

}  // namespace

TEST_F(PreloadTest, MakesWhatTheSideNeedsOnce) {
    // The skill is reached twice from "Mole", by SkillIds and by EventTriggeredSkills, and it also
    // names itself as a dependency, so the pass has to end in spite of the circle.
    Write({{"Hull.xml", "<template><object name='Hull'/></template>"},
           {"Box.xml", "<template><object name='Box'/></template>"},
           {"GameData/Skills/Dig.xml",
            "<EventTriggeredSkillSpecification><Dependencies>"
            "<DependencySpecification DependentMapObjects='GameData/MapObjects/Dust' "
            "DependentSkills='GameData/Skills/Dig'/>"
            "</Dependencies></EventTriggeredSkillSpecification>"},
           {"GameData/MapObjects/Mole.xml",
            "<TankSpecification Model='Hull' ServerModel='Box' SkillIds='Dig' "
            "EventTriggeredSkills='GameData/Skills/Dig'/>"},
           {"GameData/MapObjects/Dust.xml",
            "<MapEffectSpecification Model='Box' UseServerModel='true' DisableAtLowQualitySetting='true'/>"}});
    EXPECT_THAT(Preload(false, CommonStatics::ClientFantastic), testing::ElementsAre("Hull(Clone)", "Box(Clone)"));
    // "Box" comes from the effect "Dust", which is switched off at low quality, so only the model
    // of "Mole" is left.
    EXPECT_THAT(Preload(false, CommonStatics::ClientFastest), testing::ElementsAre("Hull(Clone)"));
    EXPECT_THAT(Preload(true, CommonStatics::ClientFantastic), testing::ElementsAre("Hull(Clone)"))
        << "no server model, no model";
}

TEST_F(PreloadTest, EndsWithTheErrorOfAMissingSkill) {
    Write({{"GameData/MapObjects/Mole.xml", "<TankSpecification SkillIds='Dig'/>"}});
    EXPECT_THROW(Preload(true, CommonStatics::Server), std::exception);
}

TEST(UnitSpecification, RolesOfTanksKeepTheirNames) {
    EXPECT_EQ(UnitSpecification::TankRoleAsRole(Common::TankRole::Predator), UnitSpecification::Role::Predator);
    // Any names no single role, so it becomes None.
    EXPECT_EQ(UnitSpecification::TankRoleAsRole(Common::TankRole::Any), UnitSpecification::Role::None);
}

}  // namespace Vornholt::Game::Core
