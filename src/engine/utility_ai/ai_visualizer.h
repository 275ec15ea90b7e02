#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/core/scene_object.h"
#include "engine/utility_ai/utility_ai.h"

// Components with which a developer watches bots think. What they draw goes to `DebugDraw`.
namespace Engine {

/// Hands the contexts to show to its drawing, in every frame.
class AIContextVisualizer : public Component {
public:
    std::string AIId;  // of the AI that matters

    virtual void GetContextsToVisualize(std::vector<AIContext*>& contexts, const std::string& aiId) = 0;
    virtual void DrawGizmos(AIContext& context) = 0;

    void OnFrame() override {
        std::vector<AIContext*> contexts;
        GetContextsToVisualize(contexts, AIId);
        for (AIContext* context : contexts) DrawGizmos(*context);
    }

    static void Fields(auto&& f) { f(Member<&AIContextVisualizer::AIId>); }
};

/// Rates the options of a context as the first action of class Action does that any AI has in its graph.
template <class Action, class Option>
class AIOptionVisualizer : public Component {
public:
    using ScoredOptions = std::vector<std::pair<Option, float>>;

    std::string AIId;
    bool ShowGUI = true, ShowGizmos = false;

    virtual void GetContextsToVisualize(std::vector<AIContext*>& contexts, const std::string& aiId) = 0;
    virtual std::vector<Option> GetOptions(AIContext& context) = 0;
    virtual void DrawGUI(const ScoredOptions& options) = 0;
    virtual void DrawGizmos(const ScoredOptions& options) = 0;

    void OnFrame() override {
        const Action* action = nullptr;
        for (const UtilityAI* ai : SceneObject::FindComponents<UtilityAI>()) {
            if (!action && ai->Graph) action = FindAction<Action>(*ai->Graph);
        }
        if (!action) return;
        std::vector<AIContext*> contexts;
        GetContextsToVisualize(contexts, AIId);
        ScoredOptions scores;
        for (AIContext* context : contexts) {
            action->GetAllScores(*context, GetOptions(*context), scores);
            if (ShowGUI) DrawGUI(scores);
            if (ShowGizmos) DrawGizmos(scores);
        }
    }

    static void Fields(auto&& f) {
        f(Member<&AIOptionVisualizer::AIId>);
        f(Member<&AIOptionVisualizer::ShowGUI>);
        f(Member<&AIOptionVisualizer::ShowGizmos>);
    }
};

}  // namespace Engine
