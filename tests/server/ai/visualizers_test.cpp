/*
 * Checks what the AI visualizers draw for bots in a running match. A test names a visualizer,
 * which is put on a camera object for a moment; the match steps, and the debug items of one kind
 * are handed back for checks on place, color and text. The match goes on between such calls, so
 * positions are compared with some tolerance.
 */
#include "engine/assets/memory_store.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/debug_draw.h"
#include "engine/render/screen.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "server/ai/bot_fixture.h"

namespace Vornholt::Game::Server {
namespace {

using Engine::DebugDraw;

/// Two bots of the kinds that the visualizers look for stand face to face, below a camera.
class VisualizerTest : public testing::Test {
protected:
    VisualizerTest() {
        // The player takes index 0, which makes the bots 1 and 2 in the calls below.
        match.AddPlayer(Team::Team01);
        match.AddBot(Team::Team01, "Tank002", Common::BotMode::UtilityAI);
        match.AddBot(Team::Team02, "Tank024", Common::BotMode::UtilityAI);
        match.Play();
        for (const size_t bot : {1, 2}) {
            // No skill shall keep them from thinking.
            for (const UnitSkillSlot& slot : match.Tank(bot).Skills())
                slot.Skill()->SetCooldownFinishedTime(UINT32_MAX);
        }
        // The tanks stand 20 units apart, 10 to each side of the point that the camera in Drawn
        // looks straight down on.
        match.Tank(1).SetPosition({250, 0.05f, 190});
        match.Tank(2).SetPosition({250, 0.05f, 210});
        // Gives the bots time to think, so that there are goals and targets to draw.
        match.Run(4.5);
    }

    /// What the visualizer draws of this kind in a frame.
    std::vector<DebugDraw::Item> Drawn(const std::string& visualizer, DebugDraw::Kind kind) {
        // The text lands inside a tag, so it may carry attributes, in single quotes. The member
        // keeps the store alive while the watcher made from it exists.
        store_ = std::make_shared<Engine::MemoryStore>(std::map<std::string, std::string>{
            {"Watcher.xml", "<template><object tag='MainCamera' position='250 60 200' rotation='90 0 0'><Camera/><" +
                                visualizer + "/></object></template>"}});
        SceneObject* watcher = Engine::Instantiate(*store_->Load<SceneObject>("Watcher"));
        // The first step lets the new object start up. Clearing after it leaves only what the
        // second step draws.
        match.Step();
        DebugDraw::Clear();
        match.Step();
        std::vector<DebugDraw::Item> items;
        for (const DebugDraw::Item* item : DebugDraw::Visible()) {
            if (item->Kind == kind) items.push_back(*item);
        }
        // Without this, a second call in the same test would find two cameras with the same tag
        // and the drawings of both visualizers.
        Engine::DestroyNow(watcher);
        return items;
    }

    MatchHarness match;

private:
    std::shared_ptr<Engine::MemoryStore> store_;
};

TEST_F(VisualizerTest, LabelsTheGoalsInARingWithTheBestLastAndGreen) {
    const auto labels = Drawn("StrategicMovementVisualizer LabelOffset='100'", DebugDraw::Kind::Label);
    ASSERT_GT(labels.size(), 7u);
    const Vector3 middle(static_cast<float>(Engine::Screen::Width) / 2, static_cast<float>(Engine::Screen::Height) / 2,
                         0);
    // The distance includes depth, so the labels must also lie at a z close to 0.
    for (const auto& label : labels) EXPECT_NEAR(Distance(label.A, middle), 100, 0.1) << label.Text;
    EXPECT_THAT(labels.back().Text, testing::MatchesRegex(R"(Server[A-Za-z]+: [0-9]\.[0-9])"));
    EXPECT_EQ(labels.back().Color, Color(0, 1, 0));
    EXPECT_NE(labels.front().Color, Color(0, 1, 0));

    // Announced before the frame that raises it. The drawn items do not matter here.
    match.ExpectError("StrategicMovementVisualizer does not support gizmos.");
    Drawn("StrategicMovementVisualizer ShowGizmos='true'", DebugDraw::Kind::Sphere);
}

TEST_F(VisualizerTest, MarksTheTravelPositionsFromRedToBlue) {
    const std::string visualizer = "TacticalMovementVisualizer ShowGizmos='true' GizmoSize='0.5'";
    const auto spheres = Drawn(visualizer, DebugDraw::Kind::Sphere);
    // This loop would pass with no spheres at all; the two checks for exact red and blue make sure
    // that there are some.
    for (const auto& sphere : spheres) EXPECT_LT(Distance(sphere.A, match.Tank(1).Position()), 13);
    EXPECT_THAT(spheres, testing::Contains(testing::Field(&DebugDraw::Item::Color, Color(1, 0, 0))));
    EXPECT_THAT(spheres, testing::Contains(testing::Field(&DebugDraw::Item::Color, Color(0, 0, 1))));
    EXPECT_GT(Drawn(visualizer, DebugDraw::Kind::Label).size(), 4u);
}

TEST_F(VisualizerTest, RingsTheDedicatedTargetWhileTheBotExists) {
    EXPECT_THAT(Drawn("StrategicTargetVisualizer", DebugDraw::Kind::WireSphere), testing::IsEmpty());
    const auto rings = Drawn("DedicatedTargetVisualizer", DebugDraw::Kind::WireSphere);
    // Two bots are in the match, yet a single ring is expected, around the target of the first.
    ASSERT_EQ(rings.size(), 1u);
    EXPECT_LT(Distance(rings[0].A, match.Tank(2).Position()), 1);
    EXPECT_EQ(rings[0].Radius, 5);

    // Removes the AI object of the first bot by its name. The ring must go with it, although the
    // tank it surrounded is still there.
    Engine::DestroyNow(SceneObject::Find("Tank002BotAIBatteringRam(Clone)"));
    EXPECT_THAT(Drawn("DedicatedTargetVisualizer", DebugDraw::Kind::WireSphere), testing::IsEmpty());
}

}  // namespace
}  // namespace Vornholt::Game::Server
