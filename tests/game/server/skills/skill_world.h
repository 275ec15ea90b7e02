#pragma once

#include <gmock/gmock.h>

#include "engine/assets/asset_store.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/script/skill_task_context.h"
#include "game/core/script/variable_specification.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {

/// A match on the empty map. Anna stands on the central square and looks east, at Bert, her enemy, ten metres away.
///
/// Graphs written in a test may use the styles of Graphs/Styles, and leave what they find in these variables of Anna's
/// tank: "Out#number", "Out#flag", "Out#vector", "Out#object", "Out#list". A chain that ends with `Count` adds 1 to the
/// number.
class SkillWorld : public testing::Test {
protected:
    static constexpr Vector3 Start{235, 0.05f, 224}, East{1, 0, 0};
    /// Solid scenery, a few metres across.
    static constexpr Vector3 Needle{250, 0.05f, 242};
    static inline const std::string Count = "<item>Out#count</item>";

    SkillWorld();

    /// Both have all skills at level 1.
    void Begin(const std::string& annasTank = "Tank024", const std::string& bertsTank = "Tank002");
    ServerTank& Anna() const { return anna_->Tank(); }
    ServerTank& Bert() const { return bert_->Tank(); }
    void Place(ServerMapObject& object, const Vector3& fromStart);
    uint32_t Now() const { return match_.Service().CurrentTick(); }

    /// Makes a file of that id, to which other files of the test can refer.
    void Author(const std::string& id, const std::string& xml);
    template <class T>
    const T& Author(const std::string& id, const std::string& xml) {
        Author(id, xml);
        return dynamic_cast<const T&>(Find(id));
    }
    /// Puts a skill into Anna's first slot. `fields` are elements of its record; `graph` follows its first task.
    ServerUserTriggeredSkill& Equip(const std::string& attributes, const std::string& graph = {},
                                    const std::string& fields = {});
    /// Equips a skill and starts it at once, at Bert, at his position and eastwards.
    ServerUserTriggeredSkill& Run(const std::string& graph);
    /// As Anna's client does, with the same targets.
    void Request(const std::string& skillId, const ServerMapObject* target = nullptr);
    void Attack(const ServerMapObject& target);
    /// A modifier with these flags, which lasts.
    void Afflict(ServerModifiableObject& object, const std::string& flags);
    /// Pure damage.
    void Hurt(ServerDestructibleObject& victim, ServerUnit& attacker, float damage);
    /// Buys Bert's wreck back. Returns how far he is moved in the first second of his new life.
    float DriftOfBertBoughtBack();

    template <class T>
    Core::ValueOf<T> Out(const std::string& id) {
        Core::SkillTaskContext context("test", NewExecution());
        return dynamic_cast<const Core::GenericVariableSpecification<T>&>(Find("Out#" + id))
            .Get({nullptr, context})
            .Variable();
    }
    float Number() { return Out<float>("number"); }

    std::shared_ptr<Engine::AssetStore> files_;  // outlives the match, which uses its records
    MatchHarness match_;
    ScriptedClient *anna_ = nullptr, *bert_ = nullptr;

private:
    const Asset& Find(const std::string& reference);
    std::shared_ptr<Core::SkillExecutionContext> NewExecution();

    int authored_ = 0;
};

}  // namespace Vornholt::Game::Server
