/*
 * Checks where the container of a variable lives, who shares it and when a lookup fails. Most
 * tests start no graph: they place bare tasks below one another with NewTask and ask for variables
 * from there. Sharing is judged by comparing the addresses of containers, since two separate ones
 * could hold equal values. The order of lookups matters, because a task that finds no container
 * above itself gets one of its own.
 */
#include <gmock/gmock.h>

#include <set>

#include "game/core/script/behavior_tree_node.h"
#include "game/core/script/script_world.h"

namespace Vornholt::Game::Core {

namespace {

class VariableTest : public ScriptWorld {
protected:
    // The parent decides what is found above the task, the context what it shares with its run.
    // The task is not started.
    std::shared_ptr<SkillTask> NewTask(std::shared_ptr<SkillTask> parent, std::shared_ptr<SkillTaskContext> context) {
        return record_.CreateSkillTask({std::move(parent), std::move(context)});
    }
    // The raw pointer serves for comparing and reading and does not keep the container alive, so
    // the task and its context must outlive its use.
    const IVariableContainer* Get(const std::string& id, SkillTask& task) {
        return Find<VariableSpecification>(id).GetBase(task.AsAsker()).get();
    }

private:
    const SkillTaskSpecification record_;
};

TEST_F(VariableTest, TheScopeDecidesWhoSharesAVariable) {
    Write(R"(
        <FloatVariableSpecification id="Task"/>
        <FloatVariableSpecification id="SkillExecution" Context="SkillExecution"/>
        <FloatVariableSpecification id="Skill" Context="Skill"/>
        <FloatVariableSpecification id="MapObject" Context="MapObject"/>
        <FloatVariableSpecification id="Local" Context="Local"/>)");
    const auto skill = std::make_shared<FakeSkill>(), neighbour = std::make_shared<FakeSkill>();
    // Two skills with one owner tell the scope "Skill" from "MapObject": they share only the
    // variables of the owner.
    neighbour->owner = skill->owner;
    const auto context = NewContext(skill);
    const auto first = NewTask(nullptr, context);
    // Each row names the scopes in which the task must find the same container as `first`. A fork
    // of the context loses only "Local", because the task still lies below `first`; a new context
    // for the same skill, without that parent, also loses "Task" and "SkillExecution".
    const struct {
        std::string name;
        std::shared_ptr<SkillTask> task;
        std::set<std::string> shared;
    } others[] = {
        {"grandchild",
         NewTask(NewTask(first, context), context),
         {"Task", "SkillExecution", "Skill", "MapObject", "Local"}},
        {"graph of an event", NewTask(first, context->Fork()), {"Task", "SkillExecution", "Skill", "MapObject"}},
        {"next start", NewTask(nullptr, NewContext(skill)), {"Skill", "MapObject"}},
        {"other skill", NewTask(nullptr, NewContext(neighbour)), {"MapObject"}},
        {"other owner", NewTask(nullptr, NewContext(std::make_shared<FakeSkill>())), {}},
    };
    for (const char* scope : {"Task", "SkillExecution", "Skill", "MapObject", "Local"}) {
        // `first` has to ask before the others do: its container then exists when the tasks below
        // it look upwards. Were a grandchild to ask first, it would keep a "Task" variable of its
        // own.
        const IVariableContainer* container = Get(scope, *first);
        EXPECT_EQ(Get(scope, *first), container);
        for (const auto& [name, task, shared] : others) {
            // Compares two truth values, so a container shared by mistake fails just as one that
            // should be shared and is not.
            EXPECT_EQ(Get(scope, *task) == container, shared.contains(scope)) << scope << " of " << name;
        }
    }
}

TEST_F(VariableTest, ATaskKeepsWhatNoneAboveItHas) {
    Write(R"(<FloatVariableSpecification id="x" initialValue="7"/>)");
    const auto context = NewContext();
    const auto parent = NewTask(nullptr, context), left = NewTask(parent, context), right = NewTask(parent, context);
    // Neither sibling finds "x" above it, so each makes its own; the parent is left without one,
    // which the next line checks.
    EXPECT_NE(Get("x", *left), Get("x", *right));
    EXPECT_FALSE(parent->HasVariables());
    EXPECT_EQ(left->GetVariableValue(FindVariable<float>("x")), 7);
}

TEST_F(VariableTest, NodesOfBehaviorTreesSeeWhatThoseAboveThemHave) {
    struct Node final : Skills::BehaviorTree::IBehaviorTreeNode {
        using IBehaviorTreeNode::IBehaviorTreeNode;
        Skills::BehaviorTree::BehaviorTreeNodeResult Tick() override { return {}; }
    };
    Write(R"(<FloatVariableSpecification id="x"/>)");
    const auto root = std::make_shared<Node>(nullptr, NewContext());
    // The child gets a plain pointer to its parent and the parent's context, so the count of
    // owners of the root stays at 1 below.
    const auto child = std::make_shared<Node>(root.get(), root->Context());
    root->SetVariableValue(FindVariable<float>("x"), 5);
    EXPECT_EQ(child->GetVariableValue(FindVariable<float>("x")), 5);
    EXPECT_EQ(root.use_count(), 1) << "a node belongs to the one above it";
}

TEST_F(VariableTest, CustomVariablesLiveInWhatAnotherVariableHolds) {
    Write(R"(
        <VariableContextVariableSpecification id="holder" Context="Skill"/>
        <FloatVariableSpecification id="x" Context="Custom" CustomVariableContext="#holder"/>
        <FloatVariableSpecification id="other" CustomVariableContext="#holder"/>)");
    const auto skill = std::make_shared<FakeSkill>();
    const auto task = NewTask(nullptr, NewContext(skill));
    // The holder is still empty, so there is no place in which "x" could live.
    EXPECT_THROW(Get("x", *task), std::logic_error);
    task->SetVariableValue(FindVariable<IVariableContext>("holder"), skill->owner);
    EXPECT_EQ(Get("x", *task)->Text(), "0");
    // The container is stored with the owner, under the address of its record, and not with the
    // task that asked.
    EXPECT_NE(skill->owner->Variables().Find(&Find<VariableSpecification>("x")), nullptr);

    // This context was given no skill, so the holder, whose scope is "Skill", yields nothing to
    // look in.
    const auto stranger = NewTask(nullptr, NewContext());
    EXPECT_THROW(Get("other", *stranger), std::logic_error) << "the holder is looked up whatever the scope";
}

TEST_F(VariableTest, LinksChooseTheScopeOfTheirSource) {
    Write(R"(
        <FloatVariableSpecification id="x" initialValue="3"/>
        <FloatVariableLinkSpecification id="ofObject" Context="MapObject" SourceVariableSpecification="#x"/>
        <VariableLinkSpecification id="ofSkill" Context="Skill" Variable="#x"/>
        <FloatVariableLinkSpecification id="outer" Context="Skill" SourceVariableSpecification="#ofObject"/>
        <FloatVariableLinkSpecification id="nowhere"/>)");
    const auto skill = std::make_shared<FakeSkill>();
    const auto task = NewTask(nullptr, NewContext(skill));
    const auto* ofObject = Get("ofObject", *task);
    const auto* ofSkill = Get("ofSkill", *task);
    // Links store the container under the record of "x" itself, not under their own; only the
    // place is theirs. Hence the owner and the skill each hold an "x".
    const auto* key = &Find<VariableSpecification>("x");
    EXPECT_EQ(skill->owner->Variables().Find(key)->get(), ofObject);
    EXPECT_EQ(skill->Variables().Find(key)->get(), ofSkill);
    // "outer" leads over "ofObject" to "x". Its own scope "Skill" gives way to "MapObject", so it
    // ends at the container that "ofObject" already found.
    EXPECT_EQ(Get("outer", *task), ofObject) << "the link next to the variable decides";
    // Asked for directly, "x" keeps its own scope and lives with the task.
    EXPECT_NE(Get("x", *task), ofObject);
    EXPECT_EQ(ofObject->Text(), "3");
    EXPECT_THROW(Get("nowhere", *task), std::logic_error);
}

TEST_F(VariableTest, VariablesThatLeadBackToThemselvesAreNoticed) {
    Write(R"(
        <AbsoluteFloatConverterSpecification id="computed" SourceVariableSpecification="#computed"/>
        <FloatVariableLinkSpecification id="linked" SourceVariableSpecification="#linked"/>
        <VariableContextVariableSpecification id="held" Context="Custom" CustomVariableContext="#held"/>)");
    const auto task = NewTask(nullptr, NewContext());
    // A converter, a link and a custom holder each name themselves as source. The lookup has to
    // end in an exception, as following such a circle would never end.
    for (const char* id : {"computed", "linked", "held"}) EXPECT_THROW(Get(id, *task), std::logic_error) << id;
}

TEST_F(VariableTest, ATaskNeedsOnlyTheVariablesThatItAsksForWithoutADefault) {
    const auto task = NewTask(nullptr, NewContext());
    // A Variable that names no record yields the given default, and writing to one, as below,
    // passes without an exception.
    EXPECT_EQ(task->GetVariableValue(Variable<float>(), 2), 2);
    task->SetVariableValue(Variable<float>(), 3);
    try {
        task->GetVariableValue(Variable<Common::Team>());
        // Reached only if the line above did not throw; FAIL also leaves the test at once.
        FAIL();
    } catch (const std::logic_error& error) {
        // The text is compared whole, so changing its wording or the dotted form of the type names
        // breaks this test.
        EXPECT_STREQ(error.what(),
                     "The specified Variable of type Vornholt.Common.Team does not exist in this task of type "
                     "Vornholt.Game.Core.SkillTask");
    }
}

}  // namespace

}  // namespace Vornholt::Game::Core
