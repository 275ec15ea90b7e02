/*
 * Checks the shared context, which finds pictures in bundles and tells when these are loaded, and
 * the invoker, which brings work from other threads into the frame loop. Both are reached through
 * Current, and Step plays one frame.
 */
#include "game/core/loading/common_context.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/render/sprite.h"
#include "game/core/files_world.h"
#include "game/core/loading/engine_invoker.h"

namespace Vornholt::Game::Core {

namespace {

using CommonContextTest = FilesWorld;

}

TEST_F(CommonContextTest, FindsPicturesInTheBundlesOfAnyQuality) {
    Write({{"bundle/Boom.asset", "<Sprite Name='Boom'><Texture><Texture Name='Boom'/></Texture></Sprite>"},
           {"bundle/Icons.spriteatlas", R"(
                <Atlas>
                  <Texture><Texture Name="Icons"/></Texture>
                  <Sprite Name="Star" Rect="0 0 8 8"/><Sprite Name="Star" Rect="8 0 8 8"/>
                </Atlas>)"}});
    CommonContext& context = CommonContext::Current();
    context.AddAssetBundle("1.5/hud.hd", *MakeBundle("hud.hd"));
    context.AddAssetBundle("1.5/hud.sd", *MakeBundle("hud.sd"));
    // The bundle was added with a path before its name and is found without it.
    EXPECT_TRUE(context.HasAssetBundle("hud.sd"));

    // The ending that copied objects carry is ignored: the asset is called just "Boom".
    const auto boom = context.GetSpriteFromBundle("Boom(Clone)");
    ASSERT_TRUE(boom);
    EXPECT_EQ(boom->Texture->Name, "Boom");
    EXPECT_EQ(context.GetSpriteFromBundle("Moon"), nullptr);
    EXPECT_THROW(context.GetTexture("Boom"), std::exception) << "it is no texture";

    Engine::Sprite star;
    // A name is enough for the search. The atlas holds two stars, at X 0 and X 8, and the first is
    // expected.
    star.Name = "Star";
    EXPECT_EQ(context.GetSprite(&star)->Rect.X, 0) << "of two in an atlas the first one counts";
    EXPECT_EQ(context.GetSprite(boom), boom);

    star.AtlasName = "Icons";
    ASSERT_TRUE(star.RequireTexture());
    EXPECT_EQ(star.Texture->Name, "Icons");
}

// Neither the repeated true nor the change back to false may call the subscriber again.
TEST_F(CommonContextTest, TellsOnceThatTheBundlesAreThere) {
    CommonContext& context = CommonContext::Current();
    int told = 0;
    const auto subscription = context.OnAssetBundlesLoaded.Subscribe([&] { ++told; });
    context.SetAssetBundlesLoaded(true);
    context.SetAssetBundlesLoaded(true);
    context.SetAssetBundlesLoaded(false);
    EXPECT_EQ(told, 1);
}

TEST_F(CommonContextTest, TheInvokerRunsWorkOfOtherThreadsInTheNextFrame) {
    EngineInvoker& invoker = EngineInvoker::Current();
    std::string calls;
    // Joined before the checks, so all three calls are queued by then. They run on the test's own
    // thread, which is why the string needs no lock.
    std::thread([&] {
        invoker.Invoke([&] { calls += "a"; });
        // Must not keep the callback behind it from running.
        invoker.Invoke([] { throw std::runtime_error("a callback that fails"); });
        invoker.Invoke([&] {
            calls += "b";
            // Queued while the queue is being worked off, so it belongs to the next frame. The
            // join would hang if the invoker held a lock during callbacks that Invoke needs too.
            std::thread([&] { invoker.Invoke([&] { calls += "c"; }); }).join();
        });
    }).join();
    // On the main thread the call runs at once, ahead of the work that was queued earlier.
    invoker.Invoke([&] { calls += "now "; });
    EXPECT_EQ(calls, "now ");
    Step();
    EXPECT_EQ(calls, "now ab");
    Step();
    EXPECT_EQ(calls, "now abc");
}

}  // namespace Vornholt::Game::Core
