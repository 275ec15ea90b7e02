/*
 * Checks that a template, when instantiated, shows the sprites of a loaded asset bundle in place
 * of its own sprites of the same name. The test writes both kinds of sprite and the template to
 * files, adds the bundle, creates the object and then looks at its images and at its button.
 * Sprites of the bundle carry the atlas "new" and the others none, so the atlas name tells where a
 * picture came from.
 */
#include "ui/widgets/asset_bundle_texture_setter.h"

#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "engine/ui/image.h"
#include "game/core/files_world.h"
#include "game/core/loading/common_context.h"
#include "ui/framework/extended_button.h"

namespace Vornholt::UI {

class AssetBundleTextureSetterTest : public Game::Core::FilesWorld {};

TEST_F(AssetBundleTextureSetterTest, PicturesOfABundleTakeThePlaceOfThoseOfTheSameName) {
    Write({{"bundle/Star.asset", "<Sprite Name='Star' Atlas='new'/>"},
           {"bundle/Moon.asset", "<Sprite Name='Moon' Atlas='new'/>"},
           {"Star.xml", "<Sprite Name='Star'/>"},
           {"Moon.xml", "<Sprite Name='Moon'/>"},
           {"Sun.xml", "<Sprite Name='Sun'/>"},
           {"Sky.xml", R"(
                <template>
                  <object name="Sky">
                    <AssetBundleTextureSetter/>
                    <object name="plain"><Rectangle/><Image/></object>
                    <object name="hidden" active="false"><Rectangle/><Image Sprite="Star"/></object>
                    <object name="button">
                      <Rectangle/><Image Sprite="Sun"/>
                      <ExtendedButton PressedSprite="Sun" DisabledSprite="Moon" Icon="#icon" IconPressedSprite="Moon"/>
                    </object>
                    <object name="icon"><Rectangle/><Image Sprite="Star"/></object>
                  </object>
                </template>)"}});
    // Has to come before the object is created, as the pictures are compared right after that.
    Game::Core::CommonContext::Current().AddAssetBundle("sky.sd", *MakeBundle("sky.sd"));
    const Engine::SceneObject* sky = Engine::Instantiate(*Engine::Resources::Load<Engine::SceneObject>("Sky"));
    const auto image = [&](const char* name) { return sky->FindChild(name)->GetComponent<Engine::Image>(); };

    EXPECT_EQ(image("plain")->Sprite(), nullptr);
    // Images on inactive objects are replaced too.
    EXPECT_EQ(image("hidden")->Sprite()->AtlasName, "new");
    // The bundle has no Sun, so the image keeps its own sprite, whose atlas name is empty.
    EXPECT_EQ(image("button")->Sprite()->AtlasName, "");

    auto* button = sky->FindChild("button")->GetComponent<ExtendedButton>();
    EXPECT_EQ(button->PressedSprite->Name, "Sun") << "no bundle has it";
    EXPECT_EQ(button->DisabledSprite->AtlasName, "new");
    EXPECT_EQ(image("icon")->Sprite()->AtlasName, "new");

    Engine::PointerEvent pointer;
    button->OnPointerEnter(pointer);
    button->OnPointerDown(pointer);
    // The sprite for the pressed icon was replaced as well, not only the one shown at rest.
    // Releasing the button takes the override away again.
    EXPECT_EQ(image("icon")->OverrideSprite()->AtlasName, "new");
    button->OnPointerUp(pointer);
    EXPECT_EQ(image("icon")->OverrideSprite(), nullptr);
}

}  // namespace Vornholt::UI
