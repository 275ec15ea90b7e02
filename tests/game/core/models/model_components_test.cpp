#include "game/core/models/model_components.h"

#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "game/core/files_world.h"
#include "game/core/models/unit_effect_link.h"
#include "game/core/models/unit_material_manager.h"
#include "game/core/pool/world_object_pool_manager.h"

namespace Vornholt::Game::Core {

namespace {

class ModelComponentsTest : public FilesWorld {
protected:
    SceneObject* Make(const std::string& text) {
        Write({{"Model.xml", "<template>" + text + "</template>"}});
        return Engine::Instantiate(*Engine::Resources::Load<SceneObject>("Model"));
    }
};

}  // namespace

TEST_F(ModelComponentsTest, EveryFieldOfASkeletonIsAPoint) {
    const SceneObject* model = Make(R"(
        <object><UnitSkeletonSpecificationLink Turret="#tower"/><object name="tower"/></object>)");
    const auto points = model->GetComponent<UnitSkeletonSpecificationLink>()->Points();
    ASSERT_EQ(points.size(), Engine::MembersOf<Common::SkeletonPointType>.size() - 1) << "all but None";
    EXPECT_EQ(points[3].Type, Common::SkeletonPointType::Turret);
    EXPECT_EQ(points[3].LinkedWorldObject, model->FindChild("tower"));
    EXPECT_EQ(points[4].LinkedWorldObject, nullptr);
}

TEST_F(ModelComponentsTest, AUnitIsCloakedColouredAndDressed) {
    Write({{"Steel.xml", "<Material Name='Steel 2' Color='#ff0000'/>"}});
    const SceneObject* model = Make(R"(
        <object>
          <UnitMaterialManager IgnoredRenderers="#flag"/>
          <object name="hull"><MeshRenderer Material="Steel"/></object>
          <object name="flag"><MeshRenderer Material="Steel"/></object>
        </object>)");
    auto& manager = *model->GetComponent<UnitMaterialManager>();
    auto& hull = *model->FindChild("hull")->GetComponent<Engine::MeshRenderer>();
    auto& flag = *model->FindChild("flag")->GetComponent<Engine::MeshRenderer>();

    manager.ChangeMaterials({.CustomProperty = "_Color", .Hue = 1.f / 3});
    EXPECT_EQ(hull.SharedMaterial()->Color, Color(0, 1, 0, 1));
    EXPECT_EQ(flag.SharedMaterial()->Color, Color(1, 0, 0, 1));

    Engine::Material cloak, gold, plain;
    const auto own = hull.SharedMaterial();
    manager.ExchangeMaterials(&gold);
    manager.ExchangeMaterials(&cloak);
    EXPECT_EQ(hull.SharedMaterial(), &cloak);
    manager.RestoreOriginalMaterials();
    EXPECT_EQ(hull.SharedMaterial(), own);

    plain.Name = "Steel";
    gold.Name = "Gold";
    manager.ReplaceMaterial(plain, gold);
    EXPECT_EQ(hull.SharedMaterial()->Name, "Gold");
    EXPECT_EQ(flag.SharedMaterial()->Name, "Steel 2");
}

TEST_F(ModelComponentsTest, AnEffectEndsAfterItsTimeAndGoesHome) {
    Write({{"Fire.xml", "<template><object><UnitEffectLink LifeTimeSec='2'/></object></template>"}});
    SceneObject* root = SceneObject::Create();
    WorldObjectPoolManager pool(root);
    for (int i = 0; i < 2; ++i) {
        auto* fire = pool.GetFreeObject(*Engine::Resources::Load<SceneObject>("Fire"), {}, {});
        auto* effect = fire->GetComponent<UnitEffectLink>();
        int ended = 0;
        const auto subscription = effect->OnEffectDestroyed.Subscribe([&](UnitEffectLink&) { ++ended; });
        effect->FastForward(1.5f);
        Step(15);
        EXPECT_EQ(ended, 0);
        Step(2);
        EXPECT_EQ(ended, 1);
        EXPECT_EQ(fire->Parent(), root);
    }
}

}  // namespace Vornholt::Game::Core
