#include "game/core/modifiers/modifier_specification.h"

#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "game/core/files_world.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/records/preload_pass.h"

namespace Vornholt::Game::Core {

class ModifierSpecificationTest : public FilesWorld {
protected:
    CachedResourceLoader loader_{nullptr, nullptr};
};

TEST_F(ModifierSpecificationTest, ReadsItsLevelsAndGoesOnWithTheLast) {
    Write({{"GameData/Modifiers/Frost.xml", R"(
        <ModifierSpecification DurationSecLevels="2 3" ModifierCategory="BuffDebuff">
          <FloatAttributeModifierList>
            <FloatAttributeModifierEntry Attribute="Armor" FixValue="-5"/>
          </FloatAttributeModifierList>
          <FloatAttributeModifierList>
            <FloatAttributeModifierEntry Attribute="Armor" FixValue="-8">
              <FloatAttributedMultiplierEntry Multiplier="-0.1" MultiplierAttribute="Armor"/>
            </FloatAttributeModifierEntry>
          </FloatAttributeModifierList>
          <BoolAttributeModifierList/>
          <BoolAttributeModifierList Entries="Detected Anchored"/>
        </ModifierSpecification>)"}});
    const IModifierSpecification& frost = *loader_.GetModifierSpecification("Frost");
    EXPECT_EQ(frost.ModifierCategory(), ModifierCategory::BuffDebuff);
    const struct {
        int32_t Level;
        float Duration;
        std::vector<float> Armor;
        bool IsCrowdControl;
    } cases[] = {{0, 2, {-5}, false}, {1, 3, {-8}, true}, {7, 3, {-8}, true}, {-1, INFINITY, {}, false}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.Level);
        EXPECT_EQ(frost.GetDurationSec(expected.Level), expected.Duration);
        EXPECT_EQ(frost.GetMaxStackSize(expected.Level), 1);
        EXPECT_FALSE(frost.GetDescription(expected.Level));
        std::vector<float> armor;
        for (const auto& entry : frost.GetFloatAttributeModifiers(expected.Level)) armor.push_back(entry.FixValue);
        EXPECT_EQ(armor, expected.Armor);
        EXPECT_EQ(frost.IsCrowdControlModifier(expected.Level), expected.IsCrowdControl);
    }
}

TEST_F(ModifierSpecificationTest, AnyChangeOfDriveSpeedIsCrowdControl) {
    ModifierSpecification haste;
    haste.FloatAttributeModifiersLevels = {{{{AttributeType::DriveSpeed, 3}}}};
    EXPECT_TRUE(haste.IsCrowdControlModifier(0));
}

TEST_F(ModifierSpecificationTest, ComponentsKeepTheirEffectsAtLowQuality) {
    Write({{"Glow.xml", "<template><object name='Glow'/></template>"},
           {"Rays.xml", "<template><object name='Rays'/></template>"},
           {"GameData/Modifiers/Sun.xml",
            "<ModifierSpecification>"
            "  <ModifierEffect Effect='Glow'/><ModifierEffect Effect='Rays' DisableAtLowQualitySetting='true'/>"
            "  <ModifierEffect/>"
            "  <StackDependingEffectsEntry MinStacks='2'><ModifierEffect Effect='Glow'/></StackDependingEffectsEntry>"
            "</ModifierSpecification>"},
           {"GameData/Components/Lamp.xml",
            "<ComponentSpecification>"
            "  <ModifierEffect Effect='Rays' DisableAtLowQualitySetting='true'/>"
            "</ComponentSpecification>"}});
    const auto pooled = [&](const char* id, CommonStatics::QualitySettingsLevel quality) {
        SceneObject* root = SceneObject::Create();
        WorldObjectPoolManager pool(root);
        PreloadPass pass{loader_, pool, false, quality};
        for (int i = 0; i < 2; ++i) loader_.GetModifierSpecification(id)->Preload(pass);
        return root->Children().size();
    };
    EXPECT_EQ(pooled("Sun", CommonStatics::ClientFantastic), 3u);
    EXPECT_EQ(pooled("Sun", CommonStatics::ClientFastest), 2u);
    EXPECT_EQ(pooled("Lamp", CommonStatics::ClientFastest), 1u);
}

}  // namespace Vornholt::Game::Core
