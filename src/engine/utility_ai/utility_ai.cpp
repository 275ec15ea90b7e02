/*
 * Counts an interval down in fixed steps and, when it has run out, asks the provider on the object
 * or above it for a context and runs the graph on that.
 */
#include "engine/utility_ai/utility_ai.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace Engine {

namespace {
static_assert(Registered<UtilityAI>);
}

void UtilityAI::OnStart() {
    // Bots that start together do not all think in the same step.
    secondsLeft_ = Random::Game().Range(0.f, std::max(Interval, 0.f));
}

void UtilityAI::OnFixedStep() {
    secondsLeft_ -= Time::StepLength();
    if (secondsLeft_ > 0) return;
    // Adding to the remainder keeps the overshoot: -0.01 plus 0.5 gives 0.49. With an interval
    // shorter than a step the clamp gives 0, so the next step thinks again.
    secondsLeft_ = std::max(secondsLeft_ + Interval, 0.f);
    auto* provider = Object()->GetComponentInParent<IAIContextProvider>();
    AIContext* context = provider ? provider->GetContext(Id) : nullptr;
    if (context && Graph) Graph->Execute(*context);
}

}  // namespace Engine
