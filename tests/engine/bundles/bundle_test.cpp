/*
 * Packs a small folder of assets into a real bundle with the command line tool, then opens,
 * damages, downloads and caches it. The fixture writes the source files, runs the tool and makes a
 * fresh cache current, all below one temporary folder. Two tests read assets and scenes from the
 * bundle, one feeds broken files and paths to the opening code, and the last serves the bundle
 * over a local HTTP listener to follow it through the cache.
 */
#include "engine/bundles/bundle.h"

#include <gmock/gmock.h>

#include <fstream>
#include <thread>

#include "engine/bundles/bundle_cache.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/services/http_listener.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

struct Crate : Asset {
    int Weight = 0;
    Ref<Crate> Next;
    static void Fields(auto&& f) {
        f(Member<&Crate::Weight>);
        f(Member<&Crate::Next>);
    }
};
static_assert(Registered<Crate>);

class BundleTest : public TestWorld {
protected:
    BundleTest() {
        // Heavy lies in the resource folder and not among the bundled files, so the link from Box
        // has to lead out of the bundle.
        Write("assets/Yard/Heavy.xml", "<Crate Weight='9'/>");
        Write("files/Assets/Yard/Box.asset", "<Crate Weight='2' Next='Yard/Heavy'/>");
        Write("files/Assets/Yard/Light.asset", "<Crate Weight='1' Next='Yard/Box'/>");
        Write("files/Assets/Scenes/Hall.xml", "<scene><object name='hall'/></scene>");
        Write("files/Assets/Greeting card.txt", "Hello");
        Resources::SetFolder(folder_ / "assets");
        // The tool's path is relative, so the tests must run from the folder that contains tools.
        // The bundle arrives through standard output.
        const std::string command =
            "tools/make-bundle yard.sd " + (folder_ / "files").string() + " > " + (folder_ / "yard").string();
        EXPECT_EQ(std::system(command.c_str()), 0);
        BundleCache::Create(folder_ / "cache").MakeCurrent();
    }
    // Every test of this fixture uses the same folder name, so files left behind would reach the
    // next one.
    ~BundleTest() override { std::filesystem::remove_all(folder_); }

    void Write(const std::string& path, std::string_view text) {
        std::filesystem::create_directories((folder_ / path).parent_path());
        std::ofstream(folder_ / path) << text;
    }
    std::string Read(const std::filesystem::path& path) {
        std::ifstream file(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    const std::filesystem::path folder_ = testing::TempDir() + "bundle_test";
};

}  // namespace

TEST_F(BundleTest, FindsAssetsByPathOrNameInAnyCase) {
    const Ref<Bundle> bundle = Bundle::Open(folder_ / "yard");
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->Name(), "yard.sd");
    EXPECT_THAT(bundle->AssetNames(), testing::ElementsAre("assets/greeting card.txt", "assets/scenes/hall.xml",
                                                           "assets/yard/box.asset", "assets/yard/light.asset"));
    // Another spelling of the same path gives the bundle that is already open, not a second one.
    EXPECT_EQ(Bundle::Open(folder_ / "." / "yard"), bundle);

    const Ref<Crate> light = bundle->Load<Crate>("Assets/Yard/Light.asset");
    ASSERT_TRUE(light);
    // A bare name without folder or extension is enough, and the same asset object comes back.
    EXPECT_EQ(bundle->Load<Crate>("LIGHT"), light.Get());
    EXPECT_EQ(bundle->Load<TextAsset>("light.asset")->Text, "<Crate Weight='1' Next='Yard/Box'/>");
    EXPECT_EQ(light->Next, bundle->Load<Crate>("box"));
    EXPECT_EQ(light->Next->Next, Resources::Load<Crate>("Yard/Heavy"));
    // Box and Light count, but Heavy does not, although Box links to it.
    EXPECT_EQ(bundle->LoadAll<Crate>().size(), 2u);
    EXPECT_EQ(bundle->Load<TextAsset>("greeting card")->Text, "Hello");
    EXPECT_FALSE(bundle->Contains("Yard/Heavy"));
    // A name has to match whole: the tail of "light" finds nothing.
    EXPECT_EQ(bundle->Load<Crate>("ight"), nullptr);

    // With true, the assets that were loaded from the bundle go too, so both references turn
    // empty.
    bundle->Unload(true);
    EXPECT_FALSE(bundle);
    EXPECT_FALSE(light);
}

TEST_F(BundleTest, LeavesWhatWasTakenAndOpensScenes) {
    const auto request = Bundle::OpenAsync(folder_ / "yard");
    // Even a local file is not ready inside the call; the request is filled by the next step.
    EXPECT_EQ(request->Get<Bundle>(), nullptr);
    Step();
    const Ref<Bundle> bundle = request->Get<Bundle>();
    ASSERT_TRUE(bundle);
    EXPECT_TRUE(bundle->HoldsScenes());
    Scenes::Load("Hall");
    Step();
    EXPECT_TRUE(SceneObject::Find("hall"));

    const Ref<Crate> light = bundle->Load<Crate>("light");
    // With false, loaded assets outlive the bundle, including Box, which was reached only through
    // the link of Light.
    bundle->Unload(false);
    EXPECT_FALSE(bundle);
    EXPECT_EQ(light->Next->Weight, 2);
}

TEST_F(BundleTest, RefusesDamagedFilesAndPathsThatLeadOut) {
    const std::string whole = Read(folder_ / "yard");
    // In turn: nothing, a wrong start, a header without its end, a cut in the header, a missing
    // last byte, a size beyond 64 bits, a negative size, a line without a size, two names that
    // differ only in case, and an overlong path.
    for (const std::string& content :
         {std::string(), std::string("PK"), std::string("bundle x"), whole.substr(0, 20),
          whole.substr(0, whole.size() - 1), std::string("bundle x\n99999999999999999999 a\n\n"),
          std::string("bundle x\n-1 a\n\n"), std::string("bundle x\nfar\n\n"), std::string("bundle x\n1 a\n1 A\n\nbb"),
          "bundle x\n0 " + std::string(5000, '/') + "\n\n"}) {
        Write("bad", content);
        EXPECT_EQ(Bundle::Open(folder_ / "bad"), nullptr) << content;
    }
    EXPECT_EQ(Bundle::Open(folder_ / "nothing"), nullptr);

    EXPECT_EQ(Bundle::PathBelow("/data", "1.5.7401/yard.sd"), "/data/1.5.7401/yard.sd");
    // Refused are the empty name, absolute paths, backslashes, drive letters and dot parts, while
    // dots inside a part, as in 1.5.7401, are allowed.
    for (const char* name : {"", "/etc/passwd", "../yard", "a/../../b", "a\\b", "c:/b", "a/.", "a//../b"}) {
        EXPECT_EQ(Bundle::PathBelow("/data", name), std::nullopt) << name;
    }
}

TEST_F(BundleTest, DownloadsOnceAndTrustsOnlyTheHash) {
    // Port 0 lets the system choose a free port, which is then read back for the address.
    HttpListener listener(0);
    const std::string address = "http://127.0.0.1:" + std::to_string(listener.Port()) + "/../evil/yard";
    std::string content = Read(folder_ / "yard");
    int answers = 0;
    // The lambda holds content by reference, so changing that string later changes what the server
    // answers.
    const auto download = [&](const BundleKey& key) {
        const auto started = BundleDownload::Start(address, key);
        EXPECT_FALSE(started->Done);
        // Listener and world share this thread, so each round has to serve both. The limit ends a
        // stuck download after 10,000 rounds of at least a millisecond.
        for (int i = 0; i < 10'000 && !started->Done; ++i) {
            listener.Poll([&](const HttpListener::Request&) { return ++answers, content; });
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Step();
        }
        return started;
    };

    const Digest hash = Digest::Of(content);
    EXPECT_EQ(Digest::Parse(hash.ToString()), hash);
    const auto first = download(hash);
    ASSERT_EQ(first->Error, "");
    EXPECT_EQ(first->Bundle->Name(), "yard.sd");
    EXPECT_EQ(download(hash)->Bundle, first->Bundle);
    // The second download was met from the cache, so the server was asked just once.
    EXPECT_EQ(answers, 1);

    EXPECT_NE(download(Digest())->Error, "");

    BundleCache& cache = BundleCache::Current();
    // A key of name and version carries no hash, and its name need not match the one inside the
    // bundle. The cache keeps "../yard.hd" as it is written and does not shorten it to "yard.hd".
    EXPECT_EQ(download({"../yard.hd", 0})->Error, "");
    EXPECT_THAT(cache.Versions("../yard.hd"), testing::ElementsAre(0u));
    EXPECT_THAT(cache.Versions("yard.hd"), testing::IsEmpty());

    const std::filesystem::path file = cache.Find(hash).value();
    EXPECT_EQ(file.parent_path(), cache.Folder());
    // One more byte changes the hash, so Find has to compare the content and not just look for the
    // file.
    std::ofstream(file, std::ios::app) << "!";
    EXPECT_EQ(cache.Find(hash), std::nullopt) << "it was damaged";

    // The server now answers with a web page, as a captive network does. It must fail as a bundle
    // and leave no entry for this key.
    const std::string bundle = std::exchange(content, "<html>Please log in to this network</html>");
    EXPECT_NE(download({"yard.sd", 1})->Error, "");
    content = bundle;
    EXPECT_EQ(download({"yard.sd", 1})->Error, "") << "the page did not stay in the cache";
    cache.Clear();
    EXPECT_TRUE(std::filesystem::is_empty(cache.Folder()));
}

}  // namespace Engine
