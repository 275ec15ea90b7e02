/*
 * Tests a scoring decision engine on graphs written as XML. Small types play the game's part: a
 * context that records what was done, scorers that rate it or a place, and an action that writes
 * to it. A graph is either executed directly or given to a UtilityAI component that thinks while
 * the loop steps. Both ways end in the same list, Done, which has to be emptied between two
 * measurements.
 */
#include "engine/utility_ai/utility_ai.h"

#include "engine/assets/memory_store.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/math/vector.h"
#include "engine/test_world.h"
#include "engine/utility_ai/ai_visualizer.h"

namespace Engine {

namespace {

struct Bot : AIContext {
    float Hull = 1;
    std::vector<std::string> Done;
};

struct Hull : AIScorer {
    float Score(AIContext& context) const override { return dynamic_cast<Bot&>(context).Hull * score; }
    static void Fields(auto&& f) { f(Extends<Hull, AIScorer>); }
};
static_assert(Registered<Hull>);

struct Say : AIAction {
    std::string Text;
    void Execute(AIContext& context) const override {
        // Thrown before anything is recorded, so a failing action leaves no text of its own in
        // Done.
        if (Text == "fail") throw std::runtime_error("an action failed");
        dynamic_cast<Bot&>(context).Done.push_back(Text);
    }
    static void Fields(auto&& f) {
        f(Extends<Say, AIAction>);
        f(Member<&Say::Text>);
    }
};
static_assert(Registered<Say>);

struct Nearness : AIOptionScorer<Vector3> {
    float Weight = 1;
    // The sign makes near places win: 2 away gives -2, which beats -5 for a place 5 away. A
    // negative Weight turns the order round.
    float Score(AIContext&, const Vector3& place) const override { return -place.Magnitude() * Weight; }
    static void Fields(auto&& f) {
        f(Extends<Nearness, AIOptionScorer<Vector3>>);
        f(Member<&Nearness::Weight>);
    }
};
static_assert(Registered<Nearness>);

struct PickPlace : AIActionWithOptions<Vector3> {
    void Execute(AIContext&) const override {}
    static void Fields(auto&& f) { f(Extends<PickPlace, AIActionWithOptions<Vector3>>); }
};
static_assert(Registered<PickPlace>);

struct Host : Component, IAIContextProvider {
    Bot* Context = nullptr;
    AIContext* GetContext(const std::string&) override { return Context; }
};

struct PlaceVisualizer : AIOptionVisualizer<PickPlace, Vector3> {
    Bot* Context = nullptr;
    void GetContextsToVisualize(std::vector<AIContext*>& contexts, const std::string&) override {
        contexts.push_back(Context);
    }
    std::vector<Vector3> GetOptions(AIContext&) override { return {{1, 0, 0}, {0, 3, 0}}; }
    void DrawGUI(const ScoredOptions& options) override {
        for (const auto& [place, score] : options) Context->Done.push_back(std::to_string(int(score)));
    }
    void DrawGizmos(const ScoredOptions&) override { Context->Done.push_back("gizmo"); }
};

class UtilityAITest : public TestWorld {
protected:
    template <class T>
    T& Read(const std::string& text) {
        // The store stays in a member because the caller keeps a reference and not the pointer
        // from Load. A second call replaces it.
        store_ = std::make_shared<MemoryStore>(std::map<std::string, std::string>{{"Graph.xml", text}});
        return *store_->Load<T>("Graph");
    }
    std::vector<std::string> Run(const AIAction& graph) {
        graph.Execute(bot_);
        return std::exchange(bot_.Done, {});
    }
    using Texts = std::vector<std::string>;

    std::shared_ptr<MemoryStore> store_;
    Bot bot_;
};

}  // namespace

// With Hull at 1 the sum is 1 + 1 = 2, as the disabled 9 stays out, and beats the fixed 1. The
// Hull without a score voids the 5 beside it, which would otherwise win. With Hull at 0.5 the sum
// is 1, a tie that goes to the default.
TEST_F(UtilityAITest, TheHighestScoreWinsAndTheFirstOnATie) {
    const auto& graph = Read<AISelector>(R"(
        <AISelector>
          <DefaultQualifier FixedScore="1"><Say Text="wait"/></DefaultQualifier>
          <SumOfScorers>
            <Hull score="1"/><Hull score="1"/><Hull score="9" Disabled="true"/>
            <Say Text="aim"/><Say Text="fire"/>
          </SumOfScorers>
          <AllOrNothing>
            <Hull score="5"/><Hull/>
            <Say Text="never"/>
          </AllOrNothing>
        </AISelector>)");
    EXPECT_EQ(Run(graph), (Texts{"aim", "fire"}));
    bot_.Hull = 0.5f;
    EXPECT_EQ(Run(graph), (Texts{"wait"}));
}

TEST_F(UtilityAITest, AQualifierLeadsToAnotherSelector) {
    const auto& graph = Read<AISelector>(R"(
        <AISelector>
          <DefaultQualifier>
            <Say Text="look"/>
            <AISelector><DefaultQualifier><Say Text="drive"/></DefaultQualifier></AISelector>
          </DefaultQualifier>
        </AISelector>)");
    EXPECT_EQ(Run(graph), (Texts{"look", "drive"}));
}

// The places score -5, -2 and -2, so the second wins the tie with the third. Were the disabled
// scorer counted, it would add 45, 18 and 18, and the first would win with 40.
TEST_F(UtilityAITest, TheBestOptionIsTheFirstWithTheHighestSum) {
    const auto& pick = Read<PickPlace>(R"(<PickPlace><Nearness/><Nearness Weight="-9" Disabled="true"/></PickPlace>)");
    const Vector3 places[] = {{5, 0, 0}, {0, 0, 2}, {2, 0, 0}};
    EXPECT_EQ(pick.GetBest(bot_, places), places[1]);
    EXPECT_EQ(pick.GetBest(bot_, {}), Vector3());
    std::vector<std::pair<Vector3, float>> scores;
    pick.GetAllScores(bot_, places, scores);
    ASSERT_EQ(scores.size(), 3u);
    EXPECT_EQ(scores[0], std::pair(places[0], -5.f));

    // Nothing is better than the lowest number there is.
    PickPlace hopeless;
    hopeless.Scorers.push_back(std::make_unique<Nearness>());
    // Each place now scores minus infinity, as none of them lies at the origin.
    static_cast<Nearness&>(*hopeless.Scorers[0]).Weight = INFINITY;
    EXPECT_EQ(hopeless.GetBest(bot_, places), Vector3());
}

// During the first 32 steps the host has no context, and nothing is recorded. The next 64 bring
// four thoughts, one in 16 steps. Each is cut short by the exception, so "never" is missing, yet
// the next one still comes.
TEST_F(UtilityAITest, ThinksOncePerIntervalAndGoesOnAfterAFailure) {
    const auto& graph = Read<AISelector>(R"(
        <AISelector>
          <DefaultQualifier><Say Text="think"/><Say Text="fail"/><Say Text="never"/></DefaultQualifier>
        </AISelector>)");
    SceneObject* object = SceneObject::Create();
    auto* host = object->AddComponent<Host>();
    auto* ai = object->AddComponent<UtilityAI>();
    ai->Graph = const_cast<AISelector*>(&graph);
    Step(32);
    host->Context = &bot_;
    Step(64);
    EXPECT_EQ(bot_.Done, (Texts(4, "think")));
    bot_.Done.clear();
    ai->SetEnabled(false);
    Step(32);
    EXPECT_TRUE(bot_.Done.empty());
}

// Thinking together, the hundred bots would leave 100 texts in one frame; spread evenly over 16
// steps it would be about 6. The limit of 30 leaves room for an uneven spread.
TEST_F(UtilityAITest, BotsThatStartTogetherThinkInDifferentFrames) {
    const auto& graph =
        Read<AISelector>(R"(<AISelector><DefaultQualifier><Say Text="think"/></DefaultQualifier></AISelector>)");
    for (int i = 0; i < 100; ++i) {
        SceneObject* object = SceneObject::Create();
        object->AddComponent<Host>()->Context = &bot_;
        object->AddComponent<UtilityAI>()->Graph = const_cast<AISelector*>(&graph);
    }
    for (int frame = 0; frame < 20; ++frame) {
        Step();
        EXPECT_LT(bot_.Done.size(), 30u);
        bot_.Done.clear();
    }
}

// Without a UtilityAI on the object there is no graph to search, so the first step shows nothing.
// Then the PickPlace behind the Say is found, and its scorer rates the two options, 1 and 3 away.
TEST_F(UtilityAITest, AVisualizerShowsTheScoresOfTheActionInTheGraph) {
    const auto& graph = Read<AISelector>(
        R"(<AISelector><DefaultQualifier><Say/><PickPlace><Nearness/></PickPlace></DefaultQualifier></AISelector>)");
    SceneObject* object = SceneObject::Create();
    object->AddComponent<PlaceVisualizer>()->Context = &bot_;
    Step();
    EXPECT_EQ(bot_.Done, Texts());
    object->AddComponent<UtilityAI>()->Graph = const_cast<AISelector*>(&graph);
    Step();
    EXPECT_EQ(bot_.Done, (Texts{"-1", "-3"}));
}

// A thought in every second step makes 32 in 64 steps. At 8 steps to a frame there are only 8
// frames, so thinking once a frame would give 8.
TEST_F(UtilityAITest, ThinksInTheSameStepsAtAnyFrameRate) {
    const auto& graph =
        Read<AISelector>(R"(<AISelector><DefaultQualifier><Say Text="think"/></DefaultQualifier></AISelector>)");
    const auto thoughtsWith = [&](int stepsPerFrame) {
        SceneObject* object = SceneObject::Create();
        object->AddComponent<Host>()->Context = &bot_;
        auto* ai = object->AddComponent<UtilityAI>();
        ai->Graph = const_cast<AISelector*>(&graph);
        ai->Interval = 2 * Time::StepLength();
        for (int step = 0; step < 64; step += stepsPerFrame) Loop::Frame(stepsPerFrame * Time::StepLength());
        // A bot left alive would go on thinking into the list that the second count uses.
        DestroyNow(object);
        return std::exchange(bot_.Done, {}).size();
    };
    EXPECT_EQ(thoughtsWith(1), 32u);
    EXPECT_EQ(thoughtsWith(8), 32u);
}

}  // namespace Engine
