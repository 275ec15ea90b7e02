#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "server/ai/simple/i_bot.h"

namespace Vornholt::Game::Server {

/// For developers: put on the scene object of a tank that a skill's bot drives, it holds that bot's last decision.
class BotInfo final : public Component {
public:
    std::string MovementActorInfo, AutoAttackActorInfo;
    std::vector<std::string> SkillActorInfos;

    void Show(const BotActors& actors) {
        MovementActorInfo = actors.Movement ? actors.Movement->ToString() : "no Movement";
        AutoAttackActorInfo = actors.AutoAttack ? actors.AutoAttack->ToString() : "no AutoAttack";
        SkillActorInfos.clear();
        for (const SkillActor& use : actors.Skills) SkillActorInfos.push_back(use.ToString());
        if (SkillActorInfos.empty()) SkillActorInfos = {"no Skills."};
    }
};

}  // namespace Vornholt::Game::Server
