#pragma once

#include <limits>
#include <span>
#include <utility>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"

// What a bot does is a graph: selectors choose among qualifiers by score, and the best one's actions run.
//
//     <AISelector>
//       <DefaultQualifier FixedScore="1"><StopMovement/></DefaultQualifier>
//       <SumOfScorers>
//         <EnemiesInRange score="5"/>
//         <HullPointsThreshold score="3"/>
//         <PickDedicatedTargetAction><LowHullPoints NormScore="2"/></PickDedicatedTargetAction>
//         <TacticalAttack/>
//       </SumOfScorers>
//     </AISelector>
//
// Graphs are assets that all bots share, so nothing in them keeps a state. Actions and scorers are classes of the game.
namespace Engine {

/// What a bot knows: the game derives its own.
class AIContext {
public:
    virtual ~AIContext() = default;
};

/// Answers one number about the context.
struct AIScorer : Asset {
    float score = 0;  // for scorers that test a condition: the answer when it holds
    bool Disabled = false;

    virtual float Score(AIContext& context) const = 0;

    static void Fields(auto&& f) {
        f(Member<&AIScorer::score>);
        f(Member<&AIScorer::Disabled>);
    }
};

struct AIAction : Asset {
    virtual void Execute(AIContext& context) const = 0;

    static void Fields(auto&&) {}
};

/// Leads to its actions, which run in order; one of them may be another selector.
struct AIQualifier : Asset {
    std::vector<Owned<AIAction>> Actions;

    virtual float Score(AIContext& context) const = 0;

    static void Fields(auto&& f) { f(Member<&AIQualifier::Actions>); }
};

struct DefaultQualifier final : AIQualifier {
    float FixedScore = 0;

    float Score(AIContext&) const override { return FixedScore; }

    static void Fields(auto&& f) {
        f(Extends<DefaultQualifier, AIQualifier>);
        f(Member<&DefaultQualifier::FixedScore>);
    }
};

struct SumOfScorers : AIQualifier {
    std::vector<Owned<AIScorer>> Scorers;

    float Score(AIContext& context) const override;

    static void Fields(auto&& f) {
        f(Extends<SumOfScorers, AIQualifier>);
        f(Member<&SumOfScorers::Scorers>);
    }
};

/// The sum, or 0 as soon as one scorer does not exceed the threshold.
struct AllOrNothing final : SumOfScorers {
    float Threshold = 0;

    float Score(AIContext& context) const override;

    static void Fields(auto&& f) {
        f(Extends<AllOrNothing, SumOfScorers>);
        f(Member<&AllOrNothing::Threshold>);
    }
};

/// Runs the actions of the qualifier with the highest score, of the first one on a tie: put a default first, and the
/// others must beat it.
struct AISelector final : AIAction {
    std::vector<Owned<AIQualifier>> Qualifiers;

    void Execute(AIContext& context) const override;

    static void Fields(auto&& f) {
        f(Extends<AISelector, AIAction>);
        f(Member<&AISelector::Qualifiers>);
    }
};

/// The first action of a class in a graph; null when there is none.
template <class Action>
const Action* FindAction(const AIAction& graph) {
    if (const auto* action = dynamic_cast<const Action*>(&graph)) return action;
    const auto* selector = dynamic_cast<const AISelector*>(&graph);
    if (!selector) return nullptr;
    for (const auto& qualifier : selector->Qualifiers) {
        for (const auto& action : qualifier->Actions) {
            if (const Action* found = FindAction<Action>(*action)) return found;
        }
    }
    return nullptr;
}

/// Rates one of the things that an action can choose.
template <class Option>
struct AIOptionScorer : Asset {
    bool Disabled = false;

    virtual float Score(AIContext& context, const Option& option) const = 0;

    static void Fields(auto&& f) { f(Member<&AIOptionScorer::Disabled>); }
};

/// An action that chooses among options: positions, or pointers to objects.
template <class Option>
struct AIActionWithOptions : AIAction {
    std::vector<Owned<AIOptionScorer<Option>>> Scorers;

    /// The first one with the highest sum of scores; none, or the zero vector, of an empty list.
    Option GetBest(AIContext& context, std::span<const Option> options) const {
        const Option* best = nullptr;
        float highest = std::numeric_limits<float>::lowest();
        for (const Option& option : options) {
            const float sum = Score(context, option);
            if (sum > highest) {
                highest = sum;
                best = &option;
            }
        }
        return best ? *best : Option();
    }

    /// All of them with their scores, in the order of the list.
    void GetAllScores(AIContext& context, std::span<const Option> options,
                      std::vector<std::pair<Option, float>>& scores) const {
        scores.clear();
        for (const Option& option : options) scores.emplace_back(option, Score(context, option));
    }

    static void Fields(auto&& f) {
        f(Extends<AIActionWithOptions, AIAction>);
        f(Member<&AIActionWithOptions::Scorers>);
    }

private:
    float Score(AIContext& context, const Option& option) const {
        float sum = 0;
        for (const auto& scorer : Scorers) {
            if (!scorer->Disabled) sum += scorer->Score(context, option);
        }
        return sum;
    }
};

}  // namespace Engine
