#pragma once

#include "server/ai/utility/bot_graph.h"

// The scorers with which a graph chooses what to do: each answers its `score` when its condition holds, else 0. What is
// missing, a target, a skill or a base, makes a condition false. Some comparisons are strict and some are not, class by
// class: graphs rely on it.
namespace Vornholt::Game::Server::ContextualScorer {

struct Condition : Engine::AIScorer {
    virtual bool Holds(const BotContext& bot) const = 0;
    float Score(Engine::AIContext& context) const override {
        return Holds(BotContext::Of(context, typeid(*this))) ? score : 0;
    }

    static void Fields(auto&& f) { f(Extends<Condition, Engine::AIScorer>); }
};

struct InvertibleCondition : Condition {
    bool Not = false;

    float Score(Engine::AIContext& context) const override {
        return Holds(BotContext::Of(context, typeid(*this))) != Not ? score : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<InvertibleCondition, Condition>);
        f(Member<&InvertibleCondition::Not>);
    }
};

/// Compares a figure with a threshold.
struct Comparing : Condition {
    ComparisonType Comparison = ComparisonType::Above;

    static void Fields(auto&& f) {
        f(Extends<Comparing, Condition>);
        f(Member<&Comparing::Comparison>);
    }
};

}  // namespace Vornholt::Game::Server::ContextualScorer
