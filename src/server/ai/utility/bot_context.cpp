/*
 * Builds and keeps the knowledge on which a utility AI acts for one unit, and answers its
 * questions about the map. A host component creates the context when it starts and hands it to the
 * AI only while the unit may take orders. Each context enters itself in a list held by one
 * scene-wide manager and leaves it when destroyed, which is how bots of a team find each other.
 * Some queries read lists filled by the last scan, others ask the map service afresh, so their
 * answers can differ in age.
 */
#include "server/ai/utility/bot_context.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/navigation/navigation.h"
#include "engine/utility_ai/utility_ai.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/scene/map_object_link.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objectives/server_captureable_object.h"
#include "game/server/skills/server_user_triggered_skill.h"

namespace Vornholt::Game::Server {

using Common::Team;
using Common::TeamExtensions;

namespace {

constexpr float isolationDistance = 200;

template <class T>
std::shared_ptr<ServerMapObject> FirstOfTeam(const IServerMapService& service, Team team) {
    const auto all = service.AllOfTeam<T>(team);
    return all.empty() ? nullptr : all.front();
}

/// Gives the AIs on its object the context of the unit below which it hangs.
template <class Unit>
class BotHost final : public Component, public Engine::IAIContextProvider {
public:
    void OnStart() override {
        Unit* agent = As<Unit>(Core::CommonHelper::GetMapObject(*Object()));
        if (!agent) throw std::logic_error("UlmorUtilityAIBot can only be linked on to ServerTanks.");
        context_ = std::make_unique<BotContext>(*agent);
    }
    void OnDestroy() override { context_ = nullptr; }

    // Asked anew each time, so a bot falls silent while its unit is dead or busy and resumes by
    // itself. The context lives on meanwhile, and with it what the bot has learned. The comparison
    // relies on the states from `MatchFinished` on coming last in their enum.
    Engine::AIContext* GetContext(const std::string&) override {
        if (!context_ || context_->MapService.GameState() >= Common::ServerMapState::MatchFinished) return nullptr;
        // A recall, or another skill that any order would break off, is left to run.
        const ServerUnit& agent = *context_->Agent;
        return agent.IsAlive() && agent.ActiveSkillInterruptTaskCounter() == 0 ? context_.get() : nullptr;
    }

private:
    std::unique_ptr<BotContext> context_;
};

static_assert(Engine::Registered<BotContextContextManager>);
const Engine::Register<BotHost<ServerTank>> tankHost("UlmorServerTankBotAI");
const Engine::Register<BotHost<ServerUnit>> unitHost("UlmorServerUnitBotAI");

}  // namespace

// Members are set up in the order of their declaration, so `MapService` must stay declared before
// the bases that are looked up through it.
BotContext::BotContext(ServerUnit& agent)
    : Agent(agent.Shared<ServerUnit>()),
      MapService(agent.MapService()),
      HomeBase(FirstOfTeam<ServerBase>(MapService, agent.Team())),
      HomeBaseTarget(FirstOfTeam<ServerBaseTarget>(MapService, agent.Team())),
      EnemyHomeBase(FirstOfTeam<ServerBase>(MapService, TeamExtensions::GetEnemyTeam(agent.Team()))),
      EnemyHomeBaseTarget(FirstOfTeam<ServerBaseTarget>(MapService, TeamExtensions::GetEnemyTeam(agent.Team()))) {
    // A search through the scene is slow, and every creep makes a context.
    static Ref<BotContextContextManager> current;
    if (!current) current = SceneObject::FindComponent<BotContextContextManager>();
    manager_ = current;
    // The list holds plain pointers, so the context must keep its address, which is why it cannot
    // be copied, and must take itself off in the destructor.
    manager_->BotContexts.push_back(this);
}

BotContext::~BotContext() {
    // The manager may be gone before the context, and then there is no list to leave.
    if (manager_) std::erase(manager_->BotContexts, this);
}

BotContext& BotContext::Of(Engine::AIContext& context, const std::type_info& asker) {
    // The pointer form of the cast gives null on a mismatch, which leaves room for an error that
    // names the asker.
    if (auto* bot = dynamic_cast<BotContext*>(&context)) return *bot;
    throw std::logic_error(ClassNameOf(asker) + " requires an IBotContext to operate.");
}

std::vector<const BotContext*> BotContext::TeamBotContexts() const {
    // A copy, since the manager's own list holds the bots of both teams and must stay whole.
    std::vector<const BotContext*> team = manager_->BotContexts;
    std::erase_if(team,
                  [&](const BotContext* other) { return other == this || other->Agent->Team() != Agent->Team(); });
    return team;
}

BotContext::List<ServerTank> BotContext::LivingHumanTeamMates(Common::TankRole role) const {
    List<ServerTank> tanks = MapService.GetTanksOfTeam(Agent->Team());
    std::erase_if(tanks, [&](const auto& tank) {
        return tank->IsDead() || tank->IsBot() || (role != Common::TankRole::Any && tank->TankRole() != role);
    });
    return tanks;
}

BotContext::List<ServerTank> BotContext::VisisbleEnemyPlayers() const {
    List<ServerTank> enemies;
    // Goes over the tanks of the map as they are now, not over `ScannedEnemyPlayers`, so it can
    // include a tank that the last scan missed.
    for (const auto& tank : MapService.Tanks()) {
        if (IsEnemy(*tank) && tank->IsNetworkVisible(Agent->Team())) enemies.push_back(tank);
    }
    return enemies;
}

BotContext::List<ServerTank> BotContext::IsolatedEnemies() const {
    const List<ServerTank> known = VisisbleEnemyPlayers();
    // Candidates come from the last scan, neighbours from what is visible now. If A and B stand
    // 150 m apart and only A is visible, B is dropped because of A, but B does not count against
    // A.
    List<ServerTank> isolated = ScannedEnemyPlayers;
    std::erase_if(isolated, [&](const auto& tank) {
        return std::ranges::any_of(known, [&](const auto& other) {
            // Without the first test a visible tank would be its own neighbour at distance 0 and
            // never count as isolated.
            return other != tank && Distance(other->Position(), tank->Position()) < isolationDistance;
        });
    });
    return isolated;
}

bool BotContext::IsUnderEnemyTower(const Vector3& position) const {
    return std::ranges::any_of(EnemyControlTowers, [&](const auto& tower) {
        return Distance(tower->Position(), position) <= tower->AttackRange();
    });
}

std::shared_ptr<ServerCaptureableObject> BotContext::ObjectiveToTake(float distance) const {
    std::shared_ptr<ServerCaptureableObject> nearest;
    for (const auto& objective : MapService.All<ServerCaptureableObject>()) {
        const float away = DistanceTo(*objective);
        // `distance` starts as the caller's limit and shrinks to the best find so far. With a
        // limit of 100 and objectives at 80, 60 and 70 m, the second replaces the first and the
        // third is skipped. This cheap test also spares most raycasts.
        if (objective->Team() == Agent->Team() || away > distance) continue;
        // Behind a rock it lies off the bot's way. What stands in its middle is no rock.
        constexpr float middle = 5;
        // The ray ends where the navigation mesh does, so an end more than 5 m short of the
        // objective means that something blocks the straight way.
        const Vector3 end = Engine::Navigation::Raycast(Agent->Position(), objective->Position(),
                                                        Core::NavMeshLayerMask::DefaultLayerMask)
                                .Point;
        if (Distance(end, objective->Position()) > middle) continue;
        nearest = objective;
        distance = away;
    }
    return nearest;
}

float BotContext::Credits() const { return Agent->Is<ServerTank>() ? Agent->As<ServerTank>()->Credits() : 0; }

bool BotContext::Prefers(const ServerMapObject& target) const {
    const auto* unit = Agent->As<ServerLaneUnit>();
    return unit && std::ranges::any_of(unit->PreferredTargets(),
                                       [&](const auto& preferred) { return preferred.get() == &target; });
}

std::vector<ServerUserTriggeredSkill*> BotContext::AvailableSkills() const {
    std::vector<ServerUserTriggeredSkill*> skills;
    for (const UnitSkillSlot& slot : Agent->Skills()) skills.push_back(slot.Skill().get());
    if (const auto* tank = Agent->As<ServerTank>()) {
        skills.push_back(tank->Supply().Skill().get());
        for (const UnitSkillSlot& slot : tank->Inventory().Slots) skills.push_back(slot.Skill().get());
    }
    // The order counts: `FindSkill` takes the first match, so a skill slot wins over an item with
    // the same id. Empty slots add null pointers, which are removed together below.
    skills.push_back(Agent->RecallSkill().get());
    std::erase(skills, nullptr);
    return skills;
}

ServerUserTriggeredSkill* BotContext::FindSkill(std::string_view skillId) const {
    for (ServerUserTriggeredSkill* skill : AvailableSkills()) {
        if (skill->Specification().Id == skillId) return skill;
    }
    return nullptr;
}

std::string ClassNameOf(const std::type_info& type) {
    const std::string name = Engine::FullName(type);
    // Without a dot `rfind` gives `npos`, and adding 1 wraps it to 0, so the whole name is kept.
    return name.substr(name.rfind('.') + 1);
}

Vector3 PredictedPosition(const ServerMapObject& object, float seconds) {
    const auto* unit = object.As<ServerUnit>();
    const Core::IMovementMotor* motor = unit ? unit->MovementMotor() : nullptr;
    if (!motor) return object.Position();
    // A straight line that ignores turns and obstacles. At 0.5 metres a tick and 20 ticks a
    // second, 2 seconds ahead means 20 metres.
    return object.Position() + motor->Velocity() * (seconds * object.MapService().TicksPerSec());  // metres in a tick
}

}  // namespace Vornholt::Game::Server
