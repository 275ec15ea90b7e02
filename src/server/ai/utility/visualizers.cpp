/*
 * Draws a bot's scores and targets over the running scene. Each visualizer first collects AI
 * contexts from the scene object of its fixed name; the option visualizers then supply the options
 * to be scored and receive them back as pairs of option and score. DrawGUI puts text on the
 * screen, and DrawGizmos puts shapes into the world. The drawing keeps no state, so colours and
 * order are worked out anew from the scores on each call.
 */
#include <algorithm>

#include "engine/core/text.h"
#include "engine/render/camera.h"
#include "engine/render/debug_draw.h"
#include "engine/utility_ai/ai_visualizer.h"
#include "server/ai/utility/bot_graph.h"

// Components with which a developer watches one bot think in a local match. Each shows the AI object of a fixed name.
namespace Vornholt::Game::Server {

using Engine::AIContext;
using Engine::Camera;
using Engine::DebugDraw;

namespace {

constexpr const char* defaultAI = "UlmorDefaultSkirmishAI(Clone)";
constexpr const char* batteringRamAI = "Tank002BotAIBatteringRam(Clone)";
constexpr Color black{0, 0, 0}, red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1};

// Appends to the list and leaves earlier entries alone. If no object of that name is in the scene
// nothing is added, and a provider without a context for aiId is skipped, so no null pointer gets
// in.
void AddContextsOf(const char* objectName, std::vector<AIContext*>& contexts, const std::string& aiId) {
    const SceneObject* object = SceneObject::Find(objectName);
    if (!object) return;
    for (auto* provider : object->GetComponents<Engine::IAIContextProvider>()) {
        if (AIContext* context = provider->GetContext(aiId)) contexts.push_back(context);
    }
}

// Drops the third component, so that directions and offsets between labels are worked out purely
// in screen coordinates.
Vector2 OnScreen(const Vector3& screenPoint) { return {screenPoint.X, screenPoint.Y}; }

/// A label for each strategic target, in a ring around the middle of the screen.
struct StrategicMovementVisualizer final : Engine::AIOptionVisualizer<PickStrategicTargetAction, ServerMapObject*> {
    int32_t LabelFontSize = 20;
    float LabelOffset = 200;

    void GetContextsToVisualize(std::vector<AIContext*>& contexts, const std::string& aiId) override {
        AddContextsOf(defaultAI, contexts, aiId);
    }
    std::vector<ServerMapObject*> GetOptions(AIContext& context) override {
        return OptionsAmong<ServerMapObject>(BotContext::Of(context, typeid(*this)).StrategicTargets);
    }
    void DrawGUI(const ScoredOptions& options) override {
        const Camera* camera = Camera::Main();
        // The check for empty options also guards ascending.back() below, which must not be called
        // on an empty list.
        if (!camera || options.empty()) return;
        ScoredOptions ascending = options;  // so that the best label lies on top
        // Sorts by score alone. The sort is stable, so targets with equal scores keep their order
        // and their labels do not swap places for that reason.
        std::ranges::stable_sort(ascending, {}, &ScoredOptions::value_type::second);
        const float highest = ascending.back().second;
        const Vector2 centre = OnScreen(camera->ViewportToScreen({0.5f, 0.5f, 0}));
        for (const auto& [target, score] : ascending) {
            // Only the direction of the target is kept, so near and far targets all sit at
            // LabelOffset from the middle. With the centre at (960, 540) and a target seen at
            // (1260, 540), the direction is (1, 0) and the label lands at (1160, 540).
            const Vector2 direction = (OnScreen(camera->WorldToScreen(target->Position())) - centre).Normalized();
            DebugDraw::Label(centre + direction * LabelOffset,
                             Engine::Format("{0}: {1:F1}", ClassNameOf(typeid(*target)), score),
                             score == highest ? green : Lerp(black, blue, score), static_cast<float>(LabelFontSize));
        }
    }
    void DrawGizmos(const ScoredOptions&) override {
        // Throws instead of quietly drawing nothing, so this visualizer must be used for its
        // labels only.
        throw std::logic_error("StrategicMovementVisualizer does not support gizmos.");
    }

    static void Fields(auto&& f) {
        f(Extends<StrategicMovementVisualizer, AIOptionVisualizer>);
        f(Member<&StrategicMovementVisualizer::LabelFontSize>);
        f(Member<&StrategicMovementVisualizer::LabelOffset>);
    }
};

/// The score of each travel position, and a sphere on it from red for the worst to green, and blue for the best.
struct TacticalMovementVisualizer final : Engine::AIOptionVisualizer<TacticalMovement, Vector3> {
    // Font size and sphere size both start at 0, so they have to be set before labels and spheres
    // have any size.
    int32_t LabelFontSize = 0;
    float GizmoSize = 0;

    void GetContextsToVisualize(std::vector<AIContext*>& contexts, const std::string& aiId) override {
        AddContextsOf(batteringRamAI, contexts, aiId);
    }
    std::vector<Vector3> GetOptions(AIContext& context) override {
        return BotContext::Of(context, typeid(*this)).TravelPositions;
    }
    void DrawGUI(const ScoredOptions& options) override {
        const Camera* camera = Camera::Main();
        if (!camera) return;
        for (const auto& [position, score] : options) {
            // The colour shows only the sign of the score: red below zero, black at exactly zero,
            // blue above. This differs from the spheres, whose colours rank the positions against
            // each other.
            DebugDraw::Label(OnScreen(camera->WorldToScreen(position)), Engine::Format("{0:F1}", score),
                             score < 0    ? red
                             : score == 0 ? black
                                          : blue,
                             static_cast<float>(LabelFontSize));
        }
    }
    void DrawGizmos(const ScoredOptions& options) override {
        // minmax requires at least one element, so an empty list has to leave here.
        if (options.empty()) return;
        const auto [worst, best] = std::ranges::minmax(options, {}, &ScoredOptions::value_type::second);
        for (const auto& [position, score] : options) {
            // Testing for the best score first also avoids a division by zero: if all scores are
            // equal, each one is the best and turns blue. For scores 2, 4 and 6 the middle one
            // gets (4 - 2) / (6 - 2) = 0.5, halfway from red to green.
            DebugDraw::Sphere(
                position, GizmoSize,
                score == best.second ? blue : Lerp(red, green, (score - worst.second) / (best.second - worst.second)));
        }
    }

    static void Fields(auto&& f) {
        f(Extends<TacticalMovementVisualizer, AIOptionVisualizer>);
        f(Member<&TacticalMovementVisualizer::LabelFontSize>);
        f(Member<&TacticalMovementVisualizer::GizmoSize>);
    }
};

/// Draws nothing: `PickStrategicTargetAction` draws a line to its choice.
struct StrategicTargetVisualizer final : Engine::AIContextVisualizer {
    Color GizmoColor = black;

    void GetContextsToVisualize(std::vector<AIContext*>& contexts, const std::string& aiId) override {
        AddContextsOf(batteringRamAI, contexts, aiId);
    }
    void DrawGizmos(AIContext&) override {}

    static void Fields(auto&& f) {
        f(Extends<StrategicTargetVisualizer, AIContextVisualizer>);
        f(Member<&StrategicTargetVisualizer::GizmoColor>);
    }
};

struct DedicatedTargetVisualizer final : Engine::AIContextVisualizer {
    Color GizmoColor{1, 0, 1};
    float SphereSize = 5;

    void GetContextsToVisualize(std::vector<AIContext*>& contexts, const std::string& aiId) override {
        AddContextsOf(batteringRamAI, contexts, aiId);
    }
    void DrawGizmos(AIContext& context) override {
        // A bot without a dedicated target gets no sphere, and the position is read only after
        // this check.
        if (const auto& target = BotContext::Of(context, typeid(*this)).DedicatedTarget)
            DebugDraw::WireSphere(target->Position(), SphereSize, GizmoColor);
    }

    static void Fields(auto&& f) {
        f(Extends<DedicatedTargetVisualizer, AIContextVisualizer>);
        f(Member<&DedicatedTargetVisualizer::GizmoColor>);
        f(Member<&DedicatedTargetVisualizer::SphereSize>);
    }
};

// Names the four visualizers by hand, so a further one is checked only after it is added here.
static_assert(Engine::Registered<StrategicMovementVisualizer, TacticalMovementVisualizer, StrategicTargetVisualizer,
                                 DedicatedTargetVisualizer>);

}  // namespace

}  // namespace Vornholt::Game::Server
