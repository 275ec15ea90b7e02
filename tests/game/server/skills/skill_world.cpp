/*
 * Builds the small match the skill tests share: two opposing tanks at fixed places, and an asset
 * store in memory to which tests add XML records while the match runs. Skills and modifiers are
 * written as text, registered under fresh ids and then loaded like ordinary assets. Begin has to
 * come before anything that touches Anna or Bert. Some helpers act on server objects directly,
 * while others send a client command and step the match so that it is handled.
 */
#include "game/server/skills/skill_world.h"

#include <map>

#include "engine/assets/resources.h"
#include "engine/core/require.h"
#include "engine/core/type.h"

namespace Vornholt::Game::Server {

namespace {

// Holds the test's own texts on top of the regular resource store, so test graphs can refer to
// shipped assets by their usual ids.
class TestFiles final : public Engine::AssetStore {
public:
    TestFiles() : AssetStore(Engine::Resources::Store().shared_from_this()) {}

    void Add(const std::string& id, const std::string& xml) {
        // The text goes in before the path is announced, so the path is never known without its
        // content.
        texts_[id + ".xml"] = xml;
        AddFile(id + ".xml");
    }
    std::string Read(const std::string& path) const override { return texts_.at(path); }

private:
    std::map<std::string, std::string> texts_;
};

// The variables have MapObject context, so they keep their values when the skill in the slot is
// replaced. All three counting entries end in #number, which is why a graph that also writes
// number sees its value counted up.
constexpr char outputs[] = R"(
    <SkillGraphLibrary>
      <FloatVariableSpecification id="number" Context="MapObject"/>
      <BoolVariableSpecification id="flag" Context="MapObject"/>
      <Vector3VariableSpecification id="vector" Context="MapObject"/>
      <ServerMapObjectVariableSpecification id="object" Context="MapObject"/>
      <ServerMapObjectListVariableSpecification id="list" Context="MapObject"/>
      <SkillFloatCalculationTaskSpecification id="count" Left="#number" Operation="Add" Right="1" Result="#number"/>
      <SkillEventSpecification id="counter" Task="#count"/>
      <SkillCollisionEventSpecification id="hitCounter" Task="#count"/>
    </SkillGraphLibrary>)";

}  // namespace

SkillWorld::SkillWorld() : files_(std::make_shared<TestFiles>()) {
    match_.KeepOnlyMapObjects();
    Author("Out", outputs);
}

void SkillWorld::Begin(const std::string& annasTank, const std::string& bertsTank) {
    anna_ = &match_.AddPlayer(Common::Team::Team01, annasTank);
    bert_ = &match_.AddPlayer(Common::Team::Team02, bertsTank);
    // The levels go into the setup after both players are in it and before Play starts the match
    // with them.
    for (auto& entry : match_.Setup.Players) entry.SkillLevels = {1, 1, 1, 1};
    match_.Play();
    Place(Anna(), {});
    // 10 units from Anna; the ranges used in the tests are chosen around this distance.
    Place(Bert(), {10, 0, 0});
    match_.Step(2);
}

void SkillWorld::Place(ServerMapObject& object, const Vector3& fromStart) {
    object.SetPosition(Start + fromStart);
    object.SetRotation(Quaternion::LookRotation(East));
}

void SkillWorld::Author(const std::string& id, const std::string& xml) {
    // The cast holds because the constructor puts nothing but a TestFiles into files_.
    static_cast<TestFiles&>(*files_).Add(id, xml);
}

const Asset& SkillWorld::Find(const std::string& reference) {
    // The class asked for and the cast type have to agree, since static_cast checks nothing at run
    // time.
    return Engine::Require(static_cast<const Asset*>(files_->Find(reference, Engine::TargetClassOf<Asset>).Pointer));
}

std::shared_ptr<Core::SkillExecutionContext> SkillWorld::NewExecution() {
    return std::make_shared<Core::SkillExecutionContext>(match_.Service(), Anna().RecallSkill());
}

ServerUserTriggeredSkill& SkillWorld::Equip(const std::string& attributes, const std::string& graph,
                                            const std::string& fields) {
    // The counter gives each record an id of its own, so a later skill is not confused with one
    // already loaded. The graph follows the initial task, whose style makes the cast's inputs
    // available to it.
    const auto& record = Author<Core::SkillSpecification>(
        "TestSkill" + std::to_string(++authored_), "<UserTriggeredSkillSpecification " + attributes +
                                                       "><include file='Graphs/Styles'/>" + fields +
                                                       "<ActivationTask><InitialSkillTaskSpecification style='cast'/>" +
                                                       graph + "</ActivationTask></UserTriggeredSkillSpecification>");
    // At level 1 a list such as '10 100' yields its second entry.
    Anna().Skills()[0].Replace(&record, 1);
    return *Anna().Skills()[0].Skill();
}

ServerUserTriggeredSkill& SkillWorld::Run(const std::string& graph) {
    ServerUserTriggeredSkill& skill = Equip("TargetingType='Direct' RangeLevels='20' ImpactRadiusLevels='12'", graph);
    // Passes position, direction and unit together, so a graph can read whichever it needs. Range
    // 20 covers Bert at 10.
    skill.Activate({Bert().Position(), East, Bert().Shared()});
    return skill;
}

void SkillWorld::Request(const std::string& skillId, const ServerMapObject* target) {
    if (!target) target = &Bert();
    FromClient::ActivateUnitSkill request;
    request.SkillId = skillId;
    request.TargetInstanceId = target->InstanceId();
    request.TargetPosition = target->Position();
    // Not normalised: for Bert at his starting place its length is 10.
    request.TargetDirection = target->Position() - Anna().Position();
    anna_->Command(request);
    match_.Step();
}

void SkillWorld::Attack(const ServerMapObject& target) {
    FromClient::ActivateUnitAutoAttack request;
    request.TargetInstanceId = target.InstanceId();
    request.EnableAutoAttacks = true;
    anna_->Command(request);
    match_.Step();
}

void SkillWorld::Afflict(ServerModifiableObject& object, const std::string& flags) {
    // Marked Friendly and added by the object to itself, so it still takes hold on a tank that
    // rejects hostile modifiers. Several flags may be given, separated by spaces.
    object.AddModifier(Author<Core::ModifierSpecification>(
                           "TestModifier" + std::to_string(++authored_),
                           "<ModifierSpecification ModifierNature='Friendly'><BoolAttributeModifierList Entries='" +
                               flags + "'/></ModifierSpecification>"),
                       object);
}

void SkillWorld::Hurt(ServerDestructibleObject& victim, ServerUnit& attacker, float damage) {
    // Pure damage arrives in full, so tests can compare the amount exactly.
    victim.AddDamage({.Source = attacker.Shared()}, {damage, Common::DamageType::Pure});
}

float SkillWorld::DriftOfBertBoughtBack() {
    // Taken on entry, so Bert must already be where he is expected to return.
    const Vector3 spawn = Bert().Position();
    Bert().SetCredits(1e4);
    bert_->Command(FromClient::Buyback());
    match_.Run(1);
    EXPECT_TRUE(Bert().IsAlive());
    return Distance(Bert().Position(), spawn);
}

}  // namespace Vornholt::Game::Server
