/*
 * Scores the qualifiers of a selector and runs the actions of the best one. An action may be a
 * selector itself, so Execute can descend through a whole graph.
 */
#include "engine/utility_ai/ai_graph.h"

#include "engine/core/field_table.h"

namespace Engine {

namespace {
static_assert(Registered<DefaultQualifier, SumOfScorers, AllOrNothing, AISelector>);
}  // namespace

float SumOfScorers::Score(AIContext& context) const {
    float sum = 0;
    for (const auto& scorer : Scorers) {
        if (!scorer->Disabled) sum += scorer->Score(context);
    }
    return sum;
}

float AllOrNothing::Score(AIContext& context) const {
    float sum = 0;
    for (const auto& scorer : Scorers) {
        if (scorer->Disabled) continue;
        const float score = scorer->Score(context);
        // A score equal to the threshold fails too. With a threshold of 0, scores of 3, 0 and 5
        // give 0, and the third scorer is not asked.
        if (!(score > Threshold)) return 0;
        sum += score;
    }
    return sum;
}

void AISelector::Execute(AIContext& context) const {
    const AIQualifier* best = nullptr;
    // The lowest float rather than 0, so that a negative score can win as well.
    float highest = std::numeric_limits<float>::lowest();
    for (const auto& qualifier : Qualifiers) {
        const float score = qualifier->Score(context);
        if (score > highest) {
            highest = score;
            best = qualifier.get();
        }
    }
    if (!best) return;
    for (const auto& action : best->Actions) action->Execute(context);
}

}  // namespace Engine
