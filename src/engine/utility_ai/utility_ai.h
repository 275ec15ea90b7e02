#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/utility_ai/ai_graph.h"

namespace Engine {

/// A component beside the AI, or above it, that knows its context.
class IAIContextProvider {
public:
    virtual ~IAIContextProvider() = default;
    /// None while there is nothing to think about.
    virtual AIContext* GetContext(const std::string& aiId) = 0;
};

/// Runs a graph every so many seconds, counted in fixed steps: so one seed gives one match, at any frame rate.
class UtilityAI final : public Component {
public:
    std::string Id;  // a GUID
    Ref<AIAction> Graph;
    float Interval = 0.5f;  // seconds

    void OnStart() override;
    /// A failing action ends this evaluation only.
    void OnFixedStep() override;

    static void Fields(auto&& f) {
        f(Member<&UtilityAI::Id>);
        f(Member<&UtilityAI::Graph>);
        f(Member<&UtilityAI::Interval>);
    }

private:
    float secondsLeft_ = 0;
};

}  // namespace Engine
