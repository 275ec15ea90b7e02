/*
 * Runs one decision of the rule bot. `Solve` first rebuilds its picture of the match, then lets
 * the map and skill behaviours add commands to `commands_`, and last merges them into at most one
 * movement, one attack and one use per skill. The priorities are expressions whose inputs find the
 * bot through an entry in its task's variables, so they work only within that task. Sightings,
 * destinations and the commander's order outlast a decision; the commands and the perception are
 * made anew.
 */
#include "server/ai/simple/simple_bot.h"

#include <algorithm>
#include <cmath>

#include "engine/core/text.h"
#include "game/core/script/skill_task_context.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objectives/server_base.h"

namespace Vornholt::Game::Server {

namespace {

/// How the inputs of its priorities find the bot. They are read only while it decides.
struct BotEntry final : Core::IVariableContainer {
    // Only the address serves as the key; the value is never read.
    static constexpr char Key = 0;

    explicit BotEntry(SimpleBot& bot) : Bot(bot) {}
    std::string Text() const override { return "SimpleBot"; }

    SimpleBot& Bot;
};

std::shared_ptr<Core::ScriptTask> NewTask(IServerMapService& mapService) {
    const auto execution = std::make_shared<Core::SkillExecutionContext>(mapService, nullptr);
    return std::make_shared<Core::ScriptTask>(nullptr,
                                              std::make_shared<Core::SkillTaskContext>("SimpleBot", execution));
}

/// What is worth remembering as a destination.
bool StaysInPlace(const ServerMapObject& object) {
    return !object.Is<ServerTank>() && !object.Is<ServerNpc>() && !object.Is<ServerSkillUnit>();
}

/// No more urgent command has taken its place in the decision.
bool IsAvailable(const SimpleBot::Actor& actor, const BotActors& taken) {
    // A skill is used once per decision: proposed for two targets at 90 and 70, it takes the first
    // and refuses the second.
    if (const auto* use = std::get_if<SkillActor>(&actor))
        return std::ranges::count(taken.Skills, use->SkillManager, &SkillActor::SkillManager) == 0;
    return std::holds_alternative<MovementActor>(actor) ? !taken.Movement : !taken.AutoAttack;
}

}  // namespace

SimpleBot::SimpleBot(const SimpleBotSpecification& specification, ServerTank& tank, float aiDelayS)
    : specification_(specification),
      tank_(tank.Shared<ServerTank>()),
      mapService_(tank.MapService()),
      aiDelayS_(aiDelayS),
      task_(NewTask(mapService_)) {
    // The entry refers back to this bot, whose task holds it, so the bot must stay at its address.
    task_->Context()->Variables().Add(&BotEntry::Key, std::make_shared<BotEntry>(*this), mapService_.Scripts);
}

SimpleBot& SimpleBot::Of(Core::SkillTaskContext& context) {
    const auto* entry = context.Variables().Find(&BotEntry::Key);
    if (!entry) throw std::out_of_range("An input of a simple bot is read outside of its priorities.");
    return static_cast<BotEntry&>(**entry).Bot;
}

void SimpleBot::SetCommanderOrder(ServerMapObject* target, float value) {
    // Past destinations are forgotten with each order, also when it only ends the last one.
    lastMovementTarget_ = 0;
    memorizedMovementTargets_.clear();
    commandedTarget_ = target ? target->InstanceId() : 0;
    commandedValue_ = value;
}

BotActors SimpleBot::Solve() {
    Perceive();
    DoMapBehaviors();
    for (const UnitSkillSlot& slot : tank_->Skills()) DoSkillBehaviors(slot.Skill());
    DoSkillBehaviors(tank_->RecallSkill());
    DoSkillBehaviors(tank_->Supply().Skill());
    for (const UnitSkillSlot& slot : tank_->Inventory().Slots) DoSkillBehaviors(slot.Skill());

    // Moved on only after the skills have read it, and only once it is reached. Pushed back at
    // each decision, it could stay ahead of the clock and the fire modes would not get their turn.
    if (mapService_.CurrentTick() >= nextSimTick_) nextSimTick_ = mapService_.TickIn(aiDelayS_) + 1;
    return Merge();
}

float SimpleBot::SecondsSince(uint32_t tick) const {
    return mapService_.ConvertDeltaTicksToSeconds(mapService_.CurrentTick(), tick);
}

void SimpleBot::Perceive() {
    // Old sightings go first, because `Known` below takes in whatever is still remembered.
    // `DoMapBehaviors` refreshes them later in the decision.
    std::erase_if(memorizedUnits_,
                  [&](const auto& memory) { return SecondsSince(memory.second) > specification_.MemoryDurationS; });
    commands_.clear();
    seen_ = {};
    for (const auto& base : mapService_.All<ServerBase>())
        (IsFriend(*base) ? seen_.FriendlyBase : seen_.EnemyBase) = base;
    for (const Unit& unit : mapService_.DestructibleObjects()) {
        if (unit->IsDead()) continue;
        const bool isVisible = unit->IsVisible(tank_->Team());
        if (isVisible && !unit->Invincible()) seen_.Targetable.push_back(unit);
        if (isVisible || memorizedUnits_.contains(unit->InstanceId())) seen_.Known.push_back(unit);
    }
    // Both squads are drawn from `Known`, so they have to wait until the loop is through.
    seen_.Squad = SquadAround(*tank_, tank_->Team());
    seen_.EnemySquad = SquadAround(*tank_, EnemyTeam());
}

SimpleBot::Units SimpleBot::SquadAround(const ServerMapObject& object, Common::Team team) const {
    Units squad = seen_.Known;
    std::erase_if(squad, [&](const Unit& unit) {
        return unit->Team() != team || Distance(unit->Position(), object.Position()) > specification_.SquadDistance;
    });
    return squad;
}

BotActors SimpleBot::Merge() {
    // An expression may well give not-a-number, which no sort can place.
    std::erase_if(commands_, [](const Command& command) { return std::isnan(command.Priority); });
    // Stable, so equal priorities keep the order of proposal: map behaviours before skills.
    std::ranges::stable_sort(commands_, std::greater(), &Command::Priority);

    if (loggingEnabled_) log.Info(std::string(60, '<'));
    BotActors actors;
    for (const Command& command : commands_) {
        const bool isAvailable = IsAvailable(command.Actor, actors);
        if (loggingEnabled_) {
            log.Info(Engine::Format("{0} Priority: {1} Description: {2} Available:{3}", tank_->Name(), command.Priority,
                                    command.Description, isAvailable));
        }
        // Commands at zero or below are logged but not carried out. Of movements at 80 and 60 and
        // an attack at 50, the first and the last are accepted.
        if (isAvailable && command.Priority > 0) Accept(command, actors);
    }
    if (loggingEnabled_) log.Info(std::string(62, '>'));
    return actors;
}

void SimpleBot::Accept(const Command& command, BotActors& actors) {
    if (const auto* movement = std::get_if<MovementActor>(&command.Actor)) {
        actors.Movement = *movement;
        // Goals that can move are not remembered; the last fixed destination then stays as it was.
        if (movement->TargetUnit && StaysInPlace(*movement->TargetUnit)) {
            lastMovementTarget_ = movement->TargetUnit->InstanceId();
            memorizedMovementTargets_[lastMovementTarget_] = mapService_.CurrentTick();
        }
    } else if (const auto* attack = std::get_if<AutoAttackActor>(&command.Actor)) {
        actors.AutoAttack = *attack;
    } else {
        actors.Skills.push_back(std::get<SkillActor>(command.Actor));
    }
}

}  // namespace Vornholt::Game::Server
