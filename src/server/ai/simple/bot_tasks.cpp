#include <deque>

#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_script.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "server/ai/simple/bot_driver.h"
#include "server/ai/simple/bot_info.h"
#include "server/ai/simple/neural_network_bot.h"
#include "server/ai/simple/simple_bot.h"

// The tasks with which a skill puts a bot in charge of a tank, or records what a bot would see.
namespace Vornholt::Game::Server {

using Common::ServerMapState;

namespace {

/// Lets a bot drive the tank until the task is interrupted.
struct SkillMapObjectBehaviorTaskSpecification : InterruptableTaskSpecification {
    MapObjectVariable MapObject;
    Variable<int32_t> Difficulty;
    /// For developers: logs what the bot proposes and why, and what is carried out.
    bool enableLogging = false;

    virtual const IBotSpecification& BotSpecification() const = 0;
    virtual std::unique_ptr<IBot> CreateBot(ServerTank& tank, float actorDelayS) const = 0;
    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const final;

    static void Fields(auto&& f) {
        f(Extends<SkillMapObjectBehaviorTaskSpecification, InterruptableTaskSpecification>);
        f(Member<&SkillMapObjectBehaviorTaskSpecification::MapObject>);
        f(Member<&SkillMapObjectBehaviorTaskSpecification::Difficulty>);
        f(Member<&SkillMapObjectBehaviorTaskSpecification::enableLogging>);
    }
};

/// Asks the bot at its interval, and carries each answer out when its reaction time is over.
class SkillMapObjectBehaviorTask final : public TaskOf<SkillMapObjectBehaviorTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        const IBotSpecification& character = specification.BotSpecification();
        tank_ = RequireObject<ServerTank>(*this, specification.MapObject, "A bot can only drive a tank.");
        const int32_t difficulty = GetVariableValue(specification.Difficulty, 0);
        intervalS_ = character.GetBotIntervalS(difficulty);
        actorDelayS_ = character.GetActorDelayS(difficulty);
        driver_.emplace(*tank_, [this] { return IsBusy(); });
        Listen(tank_->OnCommanderOrder, [this](ServerTank&, ServerMapObject* target, float value) {
            if (bot_) bot_->SetCommanderOrder(target, value);
        });
        StartTicks();
    }
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }

    void OnTick() override {
        const IServerMapService& match = tank_->MapService();
        const uint32_t now = match.CurrentTick();
        if (tank_->Destroyed()) return CompleteTask();
        if (match.GameState() != ServerMapState::InMatch) return;
        if (tank_->IsDead()) return decisions_.clear();
        if (!bot_) {
            bot_ = specification.CreateBot(*tank_, actorDelayS_);
            if (specification.enableLogging) bot_->SetLoggingEnabled(true);
        }

        if (now >= nextPathCheck_) {
            nextPathCheck_ = match.TickIn(0.5f);
            driver_->CheckPath();
        }
        if (now >= nextDecision_) {
            nextDecision_ = match.TickIn(intervalS_);
            decisions_.emplace_back(match.TickIn(actorDelayS_), bot_->Solve());
            if (auto* info = tank_->UnitObject()->GetComponent<BotInfo>()) info->Show(decisions_.back().second);
        }
        while (!decisions_.empty() && decisions_.front().first <= now && !IsBusy()) {
            const BotActors actors = std::move(decisions_.front().second);
            decisions_.pop_front();
            Apply(actors);
        }
    }

    /// With a recall or another skill that any order would break off.
    bool IsBusy() const {
        const auto* recalling = specification.BotSpecification().RecallModifierSpecification();
        return (recalling && tank_->HasModifier(recalling->Id)) || tank_->ActiveSkillInterruptTaskCounter() > 0;
    }

    void Log(const BotActors& actors) const {
        static const Logger log = Logger::Get("SkillMapObjectBehaviorTask");
        const auto note = [&](std::string_view verb, const std::string& what) {
            log.Info(Engine::Format("=> {0} {1} {2}", tank_->Name(), verb, what));
        };
        if (actors.Movement) note("move to", actors.Movement->ToString());
        if (actors.AutoAttack) note("attack", actors.AutoAttack->ToString());
        for (const SkillActor& use : actors.Skills)
            note("trigger skill", use.SkillManager->Specification().Name.ResourceString);
    }

    void Apply(const BotActors& actors) {
        if (specification.enableLogging) Log(actors);
        if (actors.Movement) driver_->DriveTo(*actors.Movement);
        if (actors.AutoAttack) tank_->OrderAttack(actors.AutoAttack->Target.get(), actors.AutoAttack->Enabled);
        for (const SkillActor& use : actors.Skills) {
            const auto targetId = use.TargetInstance ? std::optional(use.TargetInstance->InstanceId()) : std::nullopt;
            tank_->ActivateUnitSkill(*use.SkillManager, use.TargetDirection, targetId, use.TargetPosition);
        }
    }

    std::shared_ptr<ServerTank> tank_;
    std::unique_ptr<IBot> bot_;
    std::optional<BotDriver> driver_;
    float intervalS_ = 1, actorDelayS_ = 1;
    uint32_t nextDecision_ = 0, nextPathCheck_ = 0;
    std::deque<std::pair<uint32_t, BotActors>> decisions_;  // with the tick at which each is due
};

std::shared_ptr<SkillTask> SkillMapObjectBehaviorTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillMapObjectBehaviorTask>(*this, std::move(place));
}

struct SkillMapObjectSimpleBotTaskSpecification final : SkillMapObjectBehaviorTaskSpecification {
    SimpleBotSpecificationLink BotSpec;

    const IBotSpecification& BotSpecification() const override { return *BotSpec; }
    std::unique_ptr<IBot> CreateBot(ServerTank& tank, float actorDelayS) const override {
        return std::make_unique<SimpleBot>(*BotSpec, tank, actorDelayS);
    }

    static void Fields(auto&& f) {
        f(Extends<SkillMapObjectSimpleBotTaskSpecification, SkillMapObjectBehaviorTaskSpecification>);
        f(Member<&SkillMapObjectSimpleBotTaskSpecification::BotSpec>);
    }
};

/// Fails when it starts.
struct SkillMapObjectNeuralNetworkBotTaskSpecification final : SkillMapObjectBehaviorTaskSpecification {
    const IBotSpecification& BotSpecification() const override {
        throw std::logic_error("The neural network bot is not implemented.");
    }
    std::unique_ptr<IBot> CreateBot(ServerTank&, float) const override { return std::make_unique<NeuralNetworkBot>(); }

    static void Fields(auto&& f) {
        f(Extends<SkillMapObjectNeuralNetworkBotTaskSpecification, SkillMapObjectBehaviorTaskSpecification>);
    }
};

/// Samples the sensors of a tank until the match ends. Nothing reads the samples yet.
struct SkillMapObjectRecordTrainingDataTaskSpecification final : InterruptableTaskSpecification {
    MapObjectVariable MapObject;
    float RecordIntervalS = 0.5f;
    /// Added to the time of each sample: what the player does then is the answer to it.
    float InputDelayS = 1;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        f(Extends<SkillMapObjectRecordTrainingDataTaskSpecification, InterruptableTaskSpecification>);
        f(Member<&SkillMapObjectRecordTrainingDataTaskSpecification::MapObject>);
        f(Member<&SkillMapObjectRecordTrainingDataTaskSpecification::RecordIntervalS>);
        f(Member<&SkillMapObjectRecordTrainingDataTaskSpecification::InputDelayS>);
    }
};

class SkillMapObjectRecordTrainingDataTask final : public TaskOf<SkillMapObjectRecordTrainingDataTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        tank_ = RequireObject<ServerTank>(*this, specification.MapObject, "Only a tank has sensors.");
        Listen(tank_->MapService().GameStateChanged, [this](ServerMapState before, ServerMapState) {
            if (before == ServerMapState::InMatch) CompleteTask();
        });
        StartTicks();
    }
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }

    void OnTick() override {
        constexpr size_t mostSamples = 256;
        const IServerMapService& match = tank_->MapService();
        if (match.GameState() != ServerMapState::InMatch || tank_->IsDead() || match.CurrentTick() < nextRecordStep_)
            return;
        if (!sensors_) sensors_.emplace(*tank_);
        nextRecordStep_ = match.TickIn(specification.RecordIntervalS);
        lastInputs_.emplace_back(match.TickIn(specification.InputDelayS), sensors_->Inputs());
        if (lastInputs_.size() > mostSamples) lastInputs_.pop_front();
    }

    std::shared_ptr<ServerTank> tank_;
    std::optional<NeuralNetworkSensors> sensors_;
    uint32_t nextRecordStep_ = 0;
    std::deque<std::pair<uint32_t, std::vector<double>>> lastInputs_;
};

std::shared_ptr<SkillTask> SkillMapObjectRecordTrainingDataTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillMapObjectRecordTrainingDataTask>(*this, std::move(place));
}

static_assert(Engine::Registered<BotInfo, SkillMapObjectSimpleBotTaskSpecification,
                                 SkillMapObjectNeuralNetworkBotTaskSpecification,
                                 SkillMapObjectRecordTrainingDataTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
