#pragma once

#include "game/server/npcs/server_lane_unit.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "server/ai/bot_fixture.h"
#include "server/ai/utility/bot_graph.h"

namespace Vornholt::Game::Server {

/// The bot has looked around, and fights the nearer enemy.
class UtilityBot : public BotTest {
protected:
    UtilityBot() {
        Scan();
        bot.DedicatedTarget = Near().Shared<ServerTank>();
    }

    /// The qualifier with these scorers and actions.
    const Engine::AIQualifier& Graph(const std::string& elements) {
        return Load<Engine::SumOfScorers>("<SumOfScorers>" + elements + "</SumOfScorers>");
    }
    void Do(const std::string& actions) { Do(Graph(actions)); }
    void Do(const Engine::AIQualifier& graph) {
        for (const auto& action : graph.Actions) action->Execute(bot);
    }
    void Do(BotContext& other, const std::string& actions) {
        for (const auto& action : Graph(actions).Actions) action->Execute(other);
    }
    void Scan() { Do(R"(<ScanUnits Distance="40"/>)"); }
    /// Thinks three times a second. False when the condition has not come true in time.
    bool Repeat(const std::string& actions, const std::function<bool()>& condition, double seconds) {
        const Engine::AIQualifier& graph = Graph(actions);
        for (; seconds > 0 && !condition(); seconds -= 0.3) {
            Do(graph);
            match.Run(0.3);
        }
        return condition();
    }

    /// What a scorer, which is given without its brackets, answers within an action.
    template <class Option>
    float Rate(const std::string& action, const std::string& scorer, Option option) {
        const auto& graph = Graph("<" + action + "><" + scorer + "/></" + action + ">");
        return dynamic_cast<const Engine::AIActionWithOptions<Option>&>(*graph.Actions.at(0))
            .Scorers.at(0)
            ->Score(bot, option);
    }
    bool Holds(const std::string& condition) { return Graph("<" + condition + R"( score="2"/>)").Score(bot) == 2; }

    BotContext bot{Self()};
};

}  // namespace Vornholt::Game::Server
