/*
 * Checks what item records make of their XML: prices, skills, customized copies, preloading and
 * the texts for players. The fixture writes a small catalogue, installs plain texts in place of
 * localized ones and loads Motor, an item of three levels on which most tests work. The expected
 * strings follow from the marks that the plain texts add, so a change there changes the last test
 * too.
 */
#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "game/core/files_world.h"
#include "game/core/items/bag.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/records/preload_pass.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {

/// Says what it was asked for.
struct PlainTexts final : IModifierTexts {
    // Cuts the value to a whole number and marks a negative modifier with "!", so a HullRepair of
    // -1 reads "HullRepair: -1!".
    Pair FloatAttributeModifierToPair(AttributeType attribute, float fixValue, bool negative) const override {
        return {std::string(Engine::NameOf(attribute)), std::to_string(int(fixValue)) + (negative ? "!" : "")};
    }
    Pair FloatAttributeMultiplierToPair(AttributeType modifier, AttributeType multiplier, float,
                                        float multiplierValue) const override {
        return {std::string(Engine::NameOf(modifier)) + "/" + std::string(Engine::NameOf(multiplier)),
                std::to_string(int(multiplierValue))};
    }
    std::string ToLocalizedString(const Pair& pair) const override { return pair.first + ": " + pair.second; }
    std::string Localize(const NLSStaticStringResource& text) const override { return "text of " + text.ResourceId; }
    std::string SkillValues(const SkillSpecification& skill) const override { return skill.Id + "\n"; }
    std::string Cooldown(const UserTriggeredSkillSpecification&) const override { return "cooldown\n"; }
    // The prefixes "m:" and "s:" show in the expected texts which of the two overloads filled a
    // part.
    std::string Fill(const std::string& text, const IModifierSpecification&) const override { return "m:" + text; }
    std::string Fill(const std::string& text, const UserTriggeredSkillSpecification&) const override {
        return "s:" + text;
    }
};

class ItemSpecificationsTest : public FilesWorld {
protected:
    ItemSpecificationsTest() {
        // The pointer is shared by all code that makes texts and leads into this fixture, so the
        // destructor has to clear it before the next test.
        IModifierTexts::Installed = &texts_;
        // One plain value, one attribute with multipliers but no fixed value, and one negative
        // value. Motor0, Cog and Horn share them, which makes their texts comparable.
        const std::string entries =
            "<FloatAttributeModifierEntry Attribute='DriveSpeed' FixValue='2'/>"
            "<FloatAttributeModifierEntry Attribute='Damage' Negative='true'>"
            "  <FloatAttributedMultiplierEntry Multiplier='3' MultiplierAttribute='Armor'/>"
            "  <FloatAttributedMultiplierEntry Multiplier='4' MultiplierAttribute='Shield'/>"
            "</FloatAttributeModifierEntry>"
            "<FloatAttributeModifierEntry Attribute='HullRepair' FixValue='-1' Negative='true'/>";
        // The gaps are deliberate cases: Motor1 has a description but no skill, Motor2 has a skill
        // but no entries, and the third level of Motor names no component.
        Write({{"GameData/Skills/Boost.xml", "<UserTriggeredSkillSpecification/>"},
               {"GameData/Skills/Jump.xml", "<UserTriggeredSkillSpecification/>"},
               {"GameData/Skills/Hum.xml", "<EventTriggeredSkillSpecification/>"},
               {"GameData/Modifiers/Motor0.xml", "<ItemLevelSpecification ActivateableSkill='GameData/Skills/Boost'>" +
                                                     entries + "</ItemLevelSpecification>"},
               {"GameData/Modifiers/Motor1.xml",
                "<ItemLevelSpecification><Description Id='M1'/></ItemLevelSpecification>"},
               {"GameData/Modifiers/Motor2.xml", "<ItemLevelSpecification ActivateableSkill='GameData/Skills/Jump'/>"},
               {"GameData/Components/Cog.xml",
                "<ComponentSpecification Level='3'>" + entries + "</ComponentSpecification>"},
               {"GameData/Components/Belt.xml",
                "<ComponentSpecification><Description Id='B' Text='Belt: 1'/></ComponentSpecification>"},
               {"GameData/Modules/Horn.xml", "<ModuleSpecification ModifierSkill='GameData/Skills/Hum'>" + entries +
                                                 "<Description Id='H' Text='Loud'/></ModuleSpecification>"},
               {"GameData/DefaultItemConfigurations/Motor.xml", R"(
                <ItemConfigurationSpecification Type="Engine" DevConfiguration="true" MaxQuantitiy="3">
                  <BaseName Id="Motor.Name" Text="Motor"/>
                  <ItemLevelConfigurationSpecification Price="99.9" ItemSpecification="GameData/Modifiers/Motor0"
                      ComponentSpecification="GameData/Components/Cog"/>
                  <ItemLevelConfigurationSpecification Price="100.5" ItemSpecification="GameData/Modifiers/Motor1"
                      ComponentSpecification="GameData/Components/Cog"/>
                  <ItemLevelConfigurationSpecification Price="7" ItemSpecification="GameData/Modifiers/Motor2"/>
                </ItemConfigurationSpecification>)"}});
        // The loader is built before the constructor body writes the files, so a record can be
        // asked for only from here on.
        motor_ = loader_.GetItemConfiguration("Motor");
    }
    ~ItemSpecificationsTest() override { IModifierTexts::Installed = nullptr; }

    const PlainTexts texts_;
    CachedResourceLoader loader_{nullptr, nullptr};
    const ItemConfigurationSpecification* motor_;
};

}  // namespace

// Price cuts each level to whole credits before adding, 99 + 100 + 7 = 206, while AccumulatedPrice
// keeps the fractions and gives 207.4.
TEST_F(ItemSpecificationsTest, WhatATankHoldsNeedsNotBePaidAgain) {
    Bag bag;
    const auto& levels = motor_->Levels;
    EXPECT_EQ(motor_->Price(), 99 + 100 + 7);
    EXPECT_FLOAT_EQ(levels[2].AccumulatedPrice(bag), 99.9f + 100.5f + 7);
    EXPECT_EQ(motor_->SellPrice(bag, 0.5f), 0);
    // Two pieces at level 1. That level includes level 0, so two are owned there but none at level
    // 2, and only the last step of 7 remains to be paid. Selling at half price gives (99 + 100) *
    // 0.5 * 2 = 199.
    bag.Slots = {{motor_, 1, 2}};
    EXPECT_EQ(levels[0].NumOwned(bag), 2);
    EXPECT_EQ(levels[2].NumOwned(bag), 0);
    EXPECT_EQ(levels[2].AccumulatedPrice(bag), 7);
    EXPECT_EQ(motor_->SellPrice(bag, 0.5f), 99 + 100);
}

// Level 1 has no skill of its own and falls back to Boost of level 0. Below the first level there
// is none, and a level far beyond the last counts as the last; INT32_MAX would also expose a
// search that adds one to it.
TEST_F(ItemSpecificationsTest, TheHighestLevelWithASkillGivesIt) {
    const struct {
        int32_t Level;
        const char* Skill;
    } cases[] = {{-1, nullptr}, {0, "Boost"}, {1, "Boost"}, {2, "Jump"}, {INT32_MAX, "Jump"}};
    for (const auto& expected : cases) {
        const auto* skill = motor_->GetActivateableSkill(expected.Level);
        EXPECT_EQ(skill ? skill->Id : "", expected.Skill ? expected.Skill : "") << expected.Level;
    }
}

TEST_F(ItemSpecificationsTest, CustomizedCopiesHaveThePlayersComponents) {
    const ComponentSpecification* cog = loader_.GetComponentSpecification("Cog");
    const ComponentSpecification* belt = loader_.GetComponentSpecification("Belt");
    // Shorter than the three levels on purpose: null keeps the default Cog, Belt replaces it, and
    // the level without an entry keeps what it had, here nothing.
    const ComponentSpecification* custom[] = {nullptr, belt};
    const auto copy = motor_->Customize(custom);
    EXPECT_EQ(copy->Id, "Motor");
    EXPECT_EQ(copy->Name(), "Motor");
    EXPECT_FALSE(copy->DefaultConfiguration);
    EXPECT_FALSE(copy->DevConfiguration);
    // A customized copy is limited to one, although the record allows three.
    EXPECT_EQ(copy->MaxQuantitiy, 1);
    EXPECT_EQ(copy->UpgradeLevel(), 3);
    ASSERT_EQ(copy->Levels.size(), 3u);
    EXPECT_EQ(copy->Levels[0].ComponentSpecification, cog);
    EXPECT_EQ(copy->Levels[1].ComponentSpecification, belt);
    EXPECT_EQ(copy->Levels[2].ComponentSpecification, nullptr);
    // Each level points back to its item. In a copy that must be the copy itself, or its levels
    // would lead back to the record.
    EXPECT_EQ(copy->Levels[1].ItemConfig, copy.get());
    EXPECT_EQ(motor_->Levels[1].ComponentSpecification, cog) << "the record stays as it was";
    // The two differ in component and owner and are still equal, so neither counts in the
    // comparison.
    EXPECT_TRUE(copy->Levels[1] == motor_->Levels[1]);
    EXPECT_FALSE(copy->Levels[1] == motor_->Levels[0]);
}

// Takes the first letter of each skill that the pass has done. The matcher ignores the order but
// not the number, so Boost, Jump and Hum must each come exactly once, even though Motor's middle
// level has no skill.
TEST_F(ItemSpecificationsTest, PreloadTheSkillsOfAllLevels) {
    WorldObjectPoolManager pool(SceneObject::Create());
    PreloadPass pass{loader_, pool};
    motor_->Preload(pass);
    loader_.GetModuleSpecification("Horn")->Preload(pass);
    std::string skills;
    for (const Preloadable* done : pass.Done) {
        if (const auto* skill = dynamic_cast<const SkillSpecification*>(done)) skills += skill->Id[0];
    }
    EXPECT_THAT(skills, testing::UnorderedElementsAre('B', 'J', 'H'));
}

TEST_F(ItemSpecificationsTest, TellPlayersWhatTheyDo) {
    // Damage has no line of its own, since it has no fixed value; each of its multipliers gives
    // one.
    const std::string attributes = "DriveSpeed: 2\nDamage/Armor: 3\nDamage/Shield: 4\nHullRepair: -1!";
    const auto textOf = [&](const char* id) {
        return dynamic_cast<const PermanentModifierSpecification*>(loader_.GetModifierSpecification(id))
            ->DescriptionString();
    };
    EXPECT_EQ(textOf("Motor0"), "m:" + attributes + "\ns:cooldown\n");
    EXPECT_EQ(textOf("Motor1"), "m:text of M1\n");
    // With neither entries nor a description the modifier part drops out entirely, without an
    // empty "m:" line.
    EXPECT_EQ(textOf("Motor2"), "s:cooldown\n");
    // A component with entries gives them bare, without prefix or final line break, unlike the
    // same entries in Motor0.
    EXPECT_EQ(textOf("Cog"), attributes);
    EXPECT_EQ(textOf("Belt"), "m:text of B");
    // A module lists fixed values before multipliers, so HullRepair moves ahead of Damage. Hum is
    // not triggered by the user and therefore has no cooldown line.
    EXPECT_EQ(textOf("Horn"), "DriveSpeed: 2\nHullRepair: -1!\nDamage/Armor: 3\nDamage/Shield: 4\nm:Hum\ntext of H\n");
    EXPECT_EQ(motor_->Levels[0].ItemSpecification->SkillValues(), "s:cooldown\nBoost\n");
}

}  // namespace Vornholt::Game::Core
