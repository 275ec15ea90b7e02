/*
 * Checks the parts of rendering that need no graphics device: materials, textures, sprites,
 * bounds, particle timing, camera geometry and debug lines. The tests build objects in the world
 * of the fixture and move time on with Loop::Frame, whose argument is in seconds. Assets come from
 * a MemoryStore that maps file names to contents. The camera tests share a fixture that fixes the
 * screen and the camera, as their expected numbers depend on both.
 */
#include "engine/assets/memory_store.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/debug_draw.h"
#include "engine/render/particle_system.h"
#include "engine/render/sprite.h"
#include "engine/test_world.h"

namespace Engine {

using RenderTest = TestWorld;

TEST_F(RenderTest, OwnMaterialsAreCopiedOnceAndSharedOnesNever) {
    Material steel;
    steel.SetColor("_Color", {0, 0, 1, 1});
    auto* renderer = SceneObject::Create()->AddComponent<MeshRenderer>();
    renderer->SetMaterial(&steel);
    EXPECT_EQ(renderer->SharedMaterial(), &steel);

    // The first call makes the copy and puts it in the place of the shared material; later calls
    // return the same one. From then on SharedMaterial gives the copy as well.
    const Ref<Material> own = renderer->OwnMaterial();
    EXPECT_NE(own, &steel);
    EXPECT_EQ(renderer->OwnMaterial(), own);
    EXPECT_EQ(renderer->SharedMaterial(), own);
    own->SetColor("_Color", {1, 0, 0, 1});
    // The original must keep its blue, or each object that uses it would turn red too.
    EXPECT_EQ(steel.GetColor("_Color"), (Color{0, 0, 1, 1}));

    // Another material for a while, as a cloaked unit has; the copy is still this renderer's own.
    Material cloak;
    renderer->SetMaterial(&cloak);
    renderer->SetMaterial(own);
    EXPECT_EQ(renderer->OwnMaterial(), own);

    renderer->DestroyOwnMaterials();
    // The reference turns null when its material is destroyed, and the renderer goes back to the
    // material it was given first.
    EXPECT_EQ(own, nullptr);
    EXPECT_EQ(renderer->SharedMaterial(), &steel);
}

TEST_F(RenderTest, AMaterialKnowsItsPropertiesByName) {
    Material material;
    Texture tracks("tracks", 2, 2);
    material.SetTexture("_MainTex", &tracks);
    material.SetTextureOffset("_MainTex", {0.5f, 0});
    material.SetFloat("_UVThreshold", 0.3f);
    // Setting a property as the wrong kind or under an unknown name is ignored without an
    // exception: the colour below still has its default.
    material.SetFloat("_Color", 7);  // another kind of property
    material.SetFloat("_Unknown", 7);
    EXPECT_EQ(material.GetTexture("_MainTex"), &tracks);
    EXPECT_EQ(material.GetTextureOffset("_MainTex"), (Vector2{0.5f, 0}));
    EXPECT_EQ(material.GetFloat("_UVThreshold"), 0.3f);
    EXPECT_EQ(material.GetColor("_Color"), Color());
    EXPECT_FALSE(material.HasProperty("_Unknown"));
    material.SetShaderName("");
    EXPECT_FALSE(material.HasProperty("_Color"));
    EXPECT_THROW(material.SetShaderName("Plaid"), std::invalid_argument);
}

TEST_F(RenderTest, OnlyRunningRenderersAreListed) {
    SceneObject* object = SceneObject::Create();
    auto* renderer = object->AddComponent<MeshRenderer>();
    EXPECT_EQ(Renderer::All(), std::vector<Renderer*>{renderer});
    // Switching off the component and deactivating its object must each take the renderer off the
    // list.
    renderer->SetEnabled(false);
    EXPECT_TRUE(Renderer::All().empty());
    renderer->SetEnabled(true);
    object->SetActive(false);
    EXPECT_TRUE(Renderer::All().empty());
}

TEST_F(RenderTest, BoundsFollowPlacementAndScale) {
    SceneObject* object = SceneObject::Create();
    auto* renderer = object->AddComponent<MeshRenderer>();
    renderer->Size = {2, 1, 4};
    object->SetPlacement({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    object->SetLocalScale({2, 2, 2});
    // Scaled by 2, the size is 4 by 2 by 8, and the quarter turn swaps x and z to 8 by 2 by 4.
    // Half of that on each side of (10, 0, 0) gives x from 6 to 14 and z from -2 to 2.
    EXPECT_EQ(renderer->Bounds().Min, (Vector3{6, -1, -2}));
    EXPECT_EQ(renderer->Bounds().Max, (Vector3{14, 1, 2}));
}

TEST_F(RenderTest, ATextureTakesExactlyItsPixels) {
    Texture texture("bar", 2, 1);
    const uint32_t before = texture.Revision();
    const Pixel red[2] = {Pixel::Of({1, 0, 0, 1}), Pixel::Of({1, 0, 0, 1})};
    texture.SetPixels(red);
    // The revision is how a change of the pixels can be noticed, so it must differ after each
    // SetPixels.
    EXPECT_NE(texture.Revision(), before);
    EXPECT_EQ(texture.Pixels()[1], (Pixel{255, 0, 0, 255}));
    // One pixel for a texture of two: the count has to match width times height.
    EXPECT_THROW(texture.SetPixels({red, 1}), std::invalid_argument);
}

TEST_F(RenderTest, ASpriteAsksForItsAtlasOnceAndTakesALateAnswer) {
    const auto files = std::make_shared<MemoryStore>(std::map<std::string, std::string>{
        {"Icons.xml", R"(<Atlas Name="icons.hd"><Texture><Texture Width="64" Height="64"/></Texture>
                           <Sprite Name="flag" Rect="32 0 32 32"/></Atlas>)"}});
    const Ref<Atlas> icons = files->Load<Atlas>("Icons");
    // The loaded sprite's name ends in "(Clone)", yet the sprite called plain "flag" below must
    // still find it.
    EXPECT_EQ(icons->Sprites().front()->Name, "flag(Clone)");

    std::vector<std::pair<std::string, Atlas::Answer>> asked;
    const Subscription subscription =
        Atlas::Requested().Subscribe([&](const std::string& name, const Atlas::Answer& answer) {
            // Only stores the callback, so that the answer can come after RequireTexture has
            // returned.
            asked.push_back({name, answer});
        });
    Sprite flag("flag", nullptr, {});
    flag.AtlasName = "icons.hd";
    EXPECT_EQ(flag.RequireTexture(), nullptr);
    EXPECT_EQ(flag.RequireTexture(), nullptr);
    // Two calls without a texture lead to a single request; the second must not ask again while
    // the first is open.
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_EQ(asked[0].first, "icons.hd");
    asked[0].second(icons);
    EXPECT_EQ(flag.RequireTexture(), icons->Texture.Get());
    // The answer also fills in the rectangle, which was empty when the sprite was made.
    EXPECT_EQ(flag.Rect, (Rect{32, 0, 32, 32}));
}

TEST_F(RenderTest, AnEffectBeginsAnewWithItsObjectAndFinishesItsParticles) {
    SceneObject* object = SceneObject::Create();
    auto* smoke = object->AddComponent<ParticleSystem>();
    smoke->Lifetime = {1, 2};
    Loop::Frame(1);
    smoke->SetEnabled(false);
    // Switching the component off and on continues the effect, while deactivating its object
    // further down starts it from 0.
    smoke->SetEnabled(true);
    EXPECT_EQ(smoke->PlaybackTime(), 1);
    smoke->Stop();
    // Stopping ends only the emission. A particle born just before the stop at 1 s can live 2 s,
    // until 3 s, so the effect is alive at 2.5 s and over at 3.5 s.
    Loop::Frame(1.5);
    EXPECT_FALSE(smoke->IsPlaying());
    EXPECT_TRUE(smoke->IsAlive());
    Loop::Frame(1);
    EXPECT_FALSE(smoke->IsAlive());
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_TRUE(smoke->IsPlaying());
    EXPECT_EQ(smoke->PlaybackTime(), 0);
    smoke->Loop = false;
    // Without looping, the effect stops by itself after its duration, and its last particles live
    // on as they do after Stop.
    Loop::Frame(smoke->Duration);
    EXPECT_FALSE(smoke->IsPlaying());
    EXPECT_TRUE(smoke->IsAlive());
}

TEST_F(RenderTest, ReadsPicturesAndMaterialsFromFiles) {
    // The length of 24 is given because the text contains zero bytes, at the first of which the
    // string would otherwise end. These bytes hold only the start of a PNG, enough to read its
    // size of 64 by 256.
    const std::string png("\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\0\x40\0\0\1\0", 24);
    const auto files = std::make_shared<MemoryStore>(std::map<std::string, std::string>{
        {"Icons/flag.png", png},
        {"Icons/broken.png", "no picture"},
        {"Metal.xml", R"(<Material Name="Metal" Color="0.4 0.5 0.3" MainTex="Icons/flag" RenderQueue="2100"/>)"},
        {"Model.xml", R"(<template><object>
                           <MeshRenderer Shape="Cylinder" Size="1 3 1" Material="Metal"/>
                           <Camera Viewport="0 0 0.5 1"/>
                         </object></template>)"}});
    const Sprite* flag = files->Load<Sprite>("Icons/flag");
    EXPECT_EQ(flag->Name, "flag");
    EXPECT_EQ(flag->Rect, (Rect{0, 0, 64, 256}));
    // The texture keeps the file's bytes as they are, which is why a picture without any pixel
    // data can be loaded here.
    EXPECT_EQ(flag->Texture->Encoded, png);
    EXPECT_THROW(files->Load<Texture>("Icons/broken"), AssetError);

    const SceneObject* model = Instantiate(*files->Load<SceneObject>("Model"));
    const Ref<Material> metal = model->GetComponent<MeshRenderer>()->SharedMaterial();
    // Loading the same name again gives the same object, so the model and this test share one
    // material.
    EXPECT_EQ(metal, files->Load<Material>("Metal"));
    EXPECT_EQ(metal->GetTexture("_MainTex"), flag->Texture);
    EXPECT_EQ(metal->EffectiveRenderQueue(), 2100);
    EXPECT_EQ(model->GetComponent<Camera>()->Viewport.Width, 0.5f);
}

class CameraTest : public TestWorld {
protected:
    CameraTest() {
        // Twice as wide as high; the expected points and the edges of the frustum below follow
        // from this ratio.
        Screen::Width = 800, Screen::Height = 400;
        camera_ = SceneObject::Create("eye")->AddComponent<Camera>();
        // Camera::Main finds the camera by this tag.
        camera_->Object()->SetTag("MainCamera");
        camera_->FieldOfView = 90;
        camera_->Object()->SetPosition({0, 10, 0});
    }
    Camera* camera_;
};

TEST_F(CameraTest, TurnsPointsOfTheWorldIntoPointsOfTheScreenAndBack) {
    EXPECT_EQ(Camera::Main(), camera_);
    EXPECT_EQ(camera_->WorldToViewport({0, 10, 5}), (Vector3{0.5f, 0.5f, 5}));
    // At 90 degrees and twice as wide as high: 5 ahead one sees 5 up and 10 to the right.
    EXPECT_EQ(camera_->WorldToScreen({10, 15, 5}), (Vector3{800, 400, 5}));
    // A negative Z is the only sign that a point lies behind the camera.
    EXPECT_LT(camera_->WorldToViewport({0, 10, -5}).Z, 0);

    camera_->Object()->SetRotation(Quaternion::Euler(45, 0, 0));
    camera_->Viewport = {0.5f, 0, 0.5f, 1};
    // The viewport is the right half, x from 400 to 800, so (600, 200) is its middle. Looking down
    // at 45 degrees from a height of 10, the ray meets the ground 10 ahead.
    const Ray ray = camera_->ScreenRay({600, 200});
    const auto distance = ray.Hit(Plane());
    ASSERT_TRUE(distance);
    EXPECT_LT(Distance(ray.At(*distance), {0, 0, 10}), 1e-3f);
    const Vector3 seen = camera_->WorldToScreen({1, 2, 9});
    // The way back from the screen gives only a direction, so the test compares it with the one
    // from the camera to the point.
    EXPECT_GT(Dot(camera_->ScreenRay({seen.X, seen.Y}).Direction, (Vector3{1, 2, 9} - Vector3{0, 10, 0}).Normalized()),
              0.99999f);
}

TEST_F(CameraTest, SeesWhatStandsInItsFrustum) {
    const auto planes = camera_->Planes();
    // The boxes are cubes of side 1. Five ahead, the one at x = 10.5 begins at 10, while the view
    // reaches 11 at its far side of z = 5.5. The one at 12 begins at 11.5 and is out of sight.
    const struct {
        Vector3 Center;
        bool Seen;
    } cases[] = {{{0, 10, 5}, true},   {{10.5f, 10, 5}, true}, {{12, 10, 5}, false}, {{0, 16.5f, 5}, false},
                 {{0, 10, -2}, false}, {{0, 10, 1002}, false}, {{0, 10, 1000}, true}};
    for (const auto& [center, seen] : cases) {
        EXPECT_EQ(Camera::Sees(planes, Bounds::Around(center, Vector3::One)), seen) << center.X << " " << center.Z;
    }
}

TEST_F(RenderTest, DebugLinesFadeAndNeverPileUp) {
    for (int i = 0; i < 5000; ++i) DebugDraw::Line({}, {}, {}, 2);
    DebugDraw::Label({}, "short", {});
    // At most 1000 entries are kept and the oldest make way, so the label added last is there
    // together with 999 of the lines.
    EXPECT_EQ(DebugDraw::Visible().size(), 1000u);
    EXPECT_EQ(DebugDraw::Visible().back()->Text, "short");
    Loop::Frame(1);
    // The label had no duration and is gone after one frame; the lines of 2 s remain until the
    // next.
    EXPECT_EQ(DebugDraw::Visible().size(), 999u);
    Loop::Frame(2);
    EXPECT_TRUE(DebugDraw::Visible().empty());

    struct Drawer : Component {
        // Drawn without a duration from a fixed step, whose time lies before that of the frame.
        // The line must last until that frame has shown it.
        void OnFixedStep() override { DebugDraw::Line({}, {}, {}); }
    };
    SceneObject::Create("Drawer")->AddComponent<Drawer>();
    Loop::Frame(0.04);
    EXPECT_EQ(DebugDraw::Visible().size(), 1u) << "of a fixed step, 0.01 s before the frame";
}

}  // namespace Engine
