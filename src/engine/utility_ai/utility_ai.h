#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/utility_ai/ai_graph.h"

namespace Engine {

/// A component beside the AI that knows its context.
class IAIContextProvider {
public:
    virtual ~IAIContextProvider() = default;
    /// None while there is nothing to think about.
    virtual AIContext* GetContext(const std::string& aiId) = 0;
};

/// Runs a graph every so many seconds, in the frame; what it commands takes effect from the next tick on.
class UtilityAI final : public Component {
public:
    std::string Id;  // a GUID
    Ref<AIAction> Graph;
    float Interval = 0.5f;  // seconds

    void OnStart() override;
    /// A failing action ends this evaluation only.
    void OnFrame() override;

    static void Fields(auto&& f) {
        f("Id", &UtilityAI::Id);
        f("Graph", &UtilityAI::Graph);
        f("Interval", &UtilityAI::Interval);
    }

private:
    float due_ = 0;  // game time
};

}  // namespace Engine
