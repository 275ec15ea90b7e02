#pragma once

#include <map>

#include "engine/core/log.h"
#include "game/core/script/script_task.h"
#include "game/server/objects/server_tank.h"
#include "server/ai/simple/simple_bot_specification.h"

namespace Vornholt::Game::Server {

/// A bot of rules. At each decision it looks at the match, lets its behaviours propose commands with priorities, and
/// takes the most urgent movement, the most urgent attack, and for each skill its most urgent use.
class SimpleBot final : public IBot {
public:
    using Skill = std::shared_ptr<ServerUserTriggeredSkill>;
    using Actor = std::variant<MovementActor, AutoAttackActor, SkillActor>;

    /// What a behaviour proposes.
    struct Command {
        float Priority;
        SimpleBot::Actor Actor;
        /// Empty unless the bot logs.
        std::string Description;
    };

    SimpleBot(const SimpleBotSpecification& specification, ServerTank& tank, float aiDelayS);

    /// The bot whose priorities are being read in this context; fails in any other.
    static SimpleBot& Of(Core::SkillTaskContext& context);

    void SetCommanderOrder(ServerMapObject* target, float value) override;
    BotActors Solve() override;
    bool LoggingEnabled() const override { return loggingEnabled_; }
    void SetLoggingEnabled(bool enabled) override { loggingEnabled_ = enabled; }

    // The steps of `Solve`

    /// Looks at the match, and forgets the commands of the last decision.
    void Perceive();
    /// Makes this the object, or the skill, that the inputs are asked about.
    void Consider(std::shared_ptr<ServerMapObject> object) { activeMapObject_ = std::move(object); }
    void Consider(const ServerUserTriggeredSkill& skill);
    /// Fails for a question about an object when none is being considered, or one of another kind.
    float GetInput(SimpleBotInput input);
    /// Proposes the uses of the skill that a behaviour of this type finds.
    void DoSkillBehavior(const Skill& skill, Core::SkillBehaviorType type);
    /// Proposes to aim at the very place of each unit in range, however small, with the priority of this type. No type
    /// selects it.
    void DoImmediateAreaSkillBehavior(const Skill& skill, Core::SkillBehaviorType type);
    const std::vector<Command>& ResultList() const { return commands_; }

private:
    using Unit = std::shared_ptr<ServerDestructibleObject>;
    using Units = std::vector<Unit>;
    using Priority = SimpleBotSpecification::Priority;

    /// What the bot knows at one decision.
    struct Perception {
        /// Seen, and not invincible. The bot's own tank is one of them.
        Units Targetable;
        /// Seen, or enemies that were seen a short while ago.
        Units Known;
        /// The known ones of either player team that are near the bot.
        Units Squad, EnemySquad;
        std::shared_ptr<ServerMapObject> FriendlyBase, EnemyBase;
    };

    static constexpr float referencePriority = 100;
    static inline const Logger log = Logger::Get("SimpleBot");

    // simple_bot.cpp
    BotActors Merge();
    void Accept(const Command& command, BotActors& actors);
    /// The known units of this team within the squad distance of the object.
    Units SquadAround(const ServerMapObject& object, Common::Team team) const;
    float SecondsSince(uint32_t tick) const;
    float SquaredDistanceTo(const ServerMapObject& object) const {
        return (object.Position() - tank_->Position()).SqrMagnitude();
    }
    bool IsFriend(const ServerMapObject& object) const { return object.Team() == tank_->Team(); }
    Common::Team EnemyTeam() const { return Common::TeamExtensions::GetEnemyTeam(tank_->Team()); }

    // simple_bot_behaviours.cpp
    /// How much the bot wants it, with this object in mind; without one, with the last in mind.
    float Weigh(const Priority& priority, const std::shared_ptr<ServerMapObject>& object = nullptr);
    /// Its description is `what`, and then the name of the object.
    void Propose(float priority, Actor actor, std::string_view what = {}, const ServerMapObject* object = nullptr);
    void ProposeSkill(float priority, SkillActor use, std::string_view how, const ServerMapObject* object = nullptr);
    void DoMapBehaviors();
    void DoSkillBehaviors(const Skill& skill);
    Units SkillTargets(const Skill& skill) const;
    Unit DoUnitSkillBehavior(const Skill& skill, const Priority& priority);
    void DoAreaSkillBehavior(const Skill& skill, const Priority& priority, float rangeFactor);
    void DoDirectionSkillBehavior(const Skill& skill, const Priority& priority, float rangeFactor, float angleLimit);
    void DoDirectSkillBehavior(const Skill& skill, const Priority& priority);
    void DoAreaMovementSkillBehavior(const Skill& skill, const Priority& priority);
    void DoGrapplingHookBehavior(const Skill& skill);

    // simple_bot_inputs.cpp
    ServerMapObject& Target() const;
    /// Returns the answer.
    float Logged(SimpleBotInput input, float answer) const;
    bool IsTargetContested() const;
    float DominationInput(SimpleBotInput input) const;
    float CombatValueAround(const ServerMapObject& object, float withoutUnits) const;
    float RecentMovementTargetMultiplier() const;
    float NearestEnemyInRadii(const ServerMapObject& centre, float radius) const;

    const SimpleBotSpecification& specification_;
    const std::shared_ptr<ServerTank> tank_;
    IServerMapService& mapService_;
    const float aiDelayS_;
    /// Holds the variables of the priorities.
    const std::shared_ptr<Core::ScriptTask> task_;

    bool loggingEnabled_ = false;
    Perception seen_;
    std::vector<Command> commands_;
    // What the inputs are asked about.
    std::shared_ptr<ServerMapObject> activeMapObject_;
    const Core::UserTriggeredSkillSpecification* activeSkillSpec_ = nullptr;
    int32_t activeSkillLevel_ = 0;

    // From one decision to the next. Objects are named by their instance ids, 0 for none.
    std::map<int32_t, uint32_t> memorizedUnits_, memorizedMovementTargets_;  // with the tick
    int32_t lastMovementTarget_ = 0;
    std::map<int32_t, float> objectPreferences_;
    std::map<std::string, float> skillPreferences_;
    int32_t commandedTarget_ = 0;
    float commandedValue_ = 1;
    bool hasHealTarget_ = false;
    uint32_t nextSimTick_ = 0;
};

}  // namespace Vornholt::Game::Server
