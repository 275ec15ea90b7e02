#pragma once

#include "game/core/records/npc_specifications.h"
#include "game/server/objects/server_unit.h"

namespace Vornholt::Game::Server {

class NpcController;

/// A guard that fights in a group and returns to its spawn point afterwards, see `NpcController`.
class ServerNpc : public ServerUnit, public virtual Core::INpc {
public:
    ServerNpc(const Core::UnitSpecification& specification, const ObjectOrigin& origin);

    /// The unit begins to fight, or has come to rest again.
    Engine::Event<ServerNpc&> OnNpcActivate, OnNpcDeactivate;

    // Set by its group; the controller is none again once the group has let it go.
    Ref<SceneObject> SpawnPoint;
    NpcController* Controller = nullptr;

    /// Fighting, or on its way back.
    bool ActiveNpc() const { return state_ != State::Resting; }
    virtual void ActivateNpc();
    /// Sends it back to its spawn point.
    void DeactivateNpc();
    virtual int32_t Level() const = 0;
    int32_t CreditsReward() const;
    int32_t ResearchPointsReward() const;

protected:
    enum class State { Resting, Fighting, Returning };

    /// Its motor has carried out the command of `DeactivateNpc`.
    bool HasDrivenBack() const;
    void Rest();
    /// Since the match began for one that has never fought.
    float SecondsAtRest() const;

    State state_ = State::Resting;

private:
    uint32_t sentBackTick_ = 0, restingSinceTick_ = 0;
};

/// Lives in a camp, and fights only those who hurt it or its fellows.
class ServerCreep final : public ServerNpc, public Core::ICreep {
public:
    ServerCreep(const Core::CreepSpecification& specification, const ObjectOrigin& origin);
    void Init() override;

    const Core::CreepSpecification& Specification() const override { return specification_; }
    int32_t Level() const override { return 1; }
    Core::CreepType Type() const { return specification_.Type; }
    bool IsBoss() const { return Type() == Core::CreepType::Reaper; }
    float EstimatedStrengthForAI() const { return specification_.EstimatedStrengthForAI; }
    bool IsAttackingTeam(Common::Team team) const;

private:
    void OnTick() override;
    void InternOnDeathEvent() override;
    void CallCamp(ServerDestructibleObject& self, const DamageEventArgs& damage);

    const Core::CreepSpecification& specification_;
};

/// Guards a control point. While it rests it is folded into its hatch, where nothing sees or harms it.
class ServerSentry final : public ServerNpc, public Core::ISentry {
public:
    ServerSentry(const Core::SentrySpecification& specification, const ObjectOrigin& origin);
    void Init() override;

    const Core::SentrySpecification& Specification() const override { return specification_; }
    int32_t Level() const override { return specification_.Level; }
    void ActivateNpc() override;

    // clang-format off
    float SightRadius() const override                     { return ActiveNpc() ? ServerNpc::SightRadius() : 0; }
    bool InvincibleAgainstBasicDamage() const override     { return !ActiveNpc() || ServerNpc::InvincibleAgainstBasicDamage(); }
    bool InvincibleAgainstAbilityDamage() const override   { return !ActiveNpc() || ServerNpc::InvincibleAgainstAbilityDamage(); }
    bool InvincibleAgainstPureDamage() const override      { return !ActiveNpc() || ServerNpc::InvincibleAgainstPureDamage(); }
    bool InvincibleAgainstDischarge() const override       { return !ActiveNpc() || ServerNpc::InvincibleAgainstDischarge(); }
    bool ImmutableAgainstHostileModifier() const override  { return !ActiveNpc() || ServerNpc::ImmutableAgainstHostileModifier(); }
    bool ImmutableAgainstFriendlyModifier() const override { return !ActiveNpc() || ServerNpc::ImmutableAgainstFriendlyModifier(); }
    // clang-format on

    void SetVisibleByTeam(Common::Team team) override;
    void ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId = {}) override;

private:
    void OnTick() override;
    void OnNetworkSync() override;
    void InternOnDeathEvent() override;
    void FoldIn();
    void ShowActivity(bool activated);

    const Core::SentrySpecification& specification_;
};

}  // namespace Vornholt::Game::Server
