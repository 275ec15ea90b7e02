/*
 * Checks which contacts are reported, to whom and in what order. Each Listener appends one line
 * per contact to the shared reports, named after its own object and the other one. The fixture
 * keeps a listening trigger at the origin and a tank waiting at X 20, outside it; tests move,
 * change or end them and compare the lines, mostly those that AfterStep collects from a single
 * step.
 */
#include "engine/physics/contact.h"

#include "engine/physics/rigid_body.h"
#include "engine/physics/scenery.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

std::vector<std::string> reports;

struct Listener : Component {
    void OnContact(const Contact& contact) override {
        // Indexed by the phase's number, so the order must match that of ContactPhase.
        constexpr const char* phases[] = {"enter", "stay", "exit"};
        reports.push_back(Object()->Name() + " " + phases[int(contact.Phase)] + " " + contact.Other->Object()->Name() +
                          (contact.Kind == ContactKind::Solid ? " (solid)" : ""));
    }
};

class ContactsTest : public TestWorld {
protected:
    using Lines = std::vector<std::string>;

    ContactsTest() {
        reports.clear();
        // Area and Tank are declared further down, but members are initialised before this body
        // runs.
        Area->SetTrigger(true);
        Name(Area, "area")->AddComponent<Listener>();
        Name(Tank, "tank");
    }

    static SceneObject* Name(Collider* collider, const char* name) {
        collider->Object()->SetName(name);
        return collider->Object();
    }
    static Lines AfterStep() {
        // Drops what was reported between steps, so the lines come from this step alone.
        reports.clear();
        Step();
        return reports;
    }

    BoxCollider* Area = PutBox({0, 0, 0}, {10, 4, 10}, Layers::CaptureArea);
    CharacterController* Tank = PutTank({20, 0, 0});
};

}  // namespace

TEST_F(ContactsTest, EnterThenStayInEachStepThenExit) {
    EXPECT_EQ(AfterStep(), Lines{});
    Tank->Object()->SetPosition({0, 0, 0});
    EXPECT_EQ(AfterStep(), (Lines{"area enter tank", "area stay tank"}));
    EXPECT_EQ(AfterStep(), Lines{"area stay tank"});
    Tank->Object()->SetLayer(Layers::GhostUnit);
    EXPECT_EQ(AfterStep(), Lines{"area stay tank"}) << "a ghost still counts";
    Tank->Object()->SetPosition({20, 0, 0});
    EXPECT_EQ(AfterStep(), Lines{"area exit tank"});
    EXPECT_EQ(AfterStep(), Lines{});
}

TEST_F(ContactsTest, ExitComesHoweverItEnds) {
    const std::pair<const char*, std::function<void(CharacterController*)>> ends[] = {
        {"switched off", [](auto* tank) { tank->SetEnabled(false); }},
        {"inactive", [](auto* tank) { tank->Object()->SetActive(false); }},
        {"other layer", [](auto* tank) { tank->Object()->SetLayer(Layers::UnitHit); }},
        {"component destroyed", [](auto* tank) { Destroy(tank); }},
        {"object destroyed", [](auto* tank) { Destroy(tank->Object()); }},
        {"destroyed at once", [](auto* tank) { DestroyNow(tank->Object()); }},
        {"inactive, then destroyed",
         [](auto* tank) {
             tank->Object()->SetActive(false);
             DestroyNow(tank->Object());
         }},
    };
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        CharacterController* tank = PutTank({0, 0, 0});
        Name(tank, "victim");
        // Takes in the entry and first stay. Reports are then cleared before the ending, so that
        // an exit sent during it counts as well, and two steps show that it comes just once.
        AfterStep();
        reports.clear();
        end(tank);
        Step(2);
        // The line needs the victim's name, so its object must still be readable when the exit is
        // reported, even if it was destroyed at once.
        EXPECT_EQ(reports, Lines{"area exit victim"});
    }
}

TEST_F(ContactsTest, AVolumeHearsOfItsOwnEndOnlyWhileItsObjectIsActive) {
    Tank->Object()->SetPosition({0, 0, 0});
    // Switched off, it still hears contacts, as the lines below show, whereas a listener on an
    // inactive object falls silent.
    Tank->Object()->AddComponent<Listener>()->SetEnabled(false);
    AfterStep();
    Area->SetEnabled(false);
    EXPECT_EQ(AfterStep(), (Lines{"area exit tank", "tank exit area"}));
    Area->SetEnabled(true);
    AfterStep();
    Area->Object()->SetActive(false);
    EXPECT_EQ(AfterStep(), Lines{"tank exit area"});
}

/// Pooled volumes end at one place and begin at another within a step.
TEST_F(ContactsTest, WhatWasSwitchedOffInBetweenEntersAnew) {
    Tank->Object()->SetPosition({0, 0, 0});
    AfterStep();
    Area->Object()->SetActive(false);
    // By the next step all is as before, yet the break shows as an exit and a new entry.
    Area->Object()->SetActive(true);
    EXPECT_EQ(AfterStep(), (Lines{"area exit tank", "area enter tank", "area stay tank"}));
    EXPECT_EQ(AfterStep(), Lines{"area stay tank"});
}

TEST_F(ContactsTest, AVolumeCreatedInAStepHearsWhoIsInside) {
    struct Creator : Component {
        void OnFixedStep() override {
            // Runs in each fixed step, so without this check each one would add another volume.
            if (SceneObject::Find("mine")) return;
            BoxCollider* mine = PutBox({20, 0, 0}, {1, 1, 1}, Layers::SkillTrigger);
            mine->SetTrigger(true);
            Name(mine, "mine")->AddComponent<Listener>();
        }
    };
    SceneObject::Create()->AddComponent<Creator>();
    EXPECT_EQ(AfterStep(), (Lines{"mine enter tank", "mine stay tank"}));
}

TEST_F(ContactsTest, AFailingListenerKeepsNothingFromTheOthers) {
    struct Failing : Component {
        void OnContact(const Contact&) override { throw std::runtime_error("expected"); }
    };
    Tank->Object()->SetPosition({0, 0, 0});
    // Added before the Listener on the same object, which must still get its lines though this one
    // throws.
    Tank->Object()->AddComponent<Failing>();
    Tank->Object()->AddComponent<Listener>();
    EXPECT_EQ(AfterStep(), (Lines{"area enter tank", "tank enter area", "area stay tank", "tank stay area"}));
}

TEST_F(ContactsTest, ReportsEachColliderToBothObjectsAndTheirBodies) {
    SceneObject* hull = Tank->Object();
    hull->AddComponent<RigidBody>();
    SceneObject* arm = SceneObject::Create("arm", hull);
    arm->SetLayer(Layers::Unit);
    arm->AddComponent<SphereCollider>();
    hull->AddComponent<Listener>();
    arm->AddComponent<Listener>();
    hull->SetPosition({0, 0, 0});
    AfterStep();
    // The tank has two colliders, and the arm's contact goes to three listeners: the area, the arm
    // and the hull that carries the body.
    EXPECT_EQ(AfterStep(), (Lines{"area stay tank", "tank stay area",  // the controller
                                  "area stay arm", "arm stay area", "tank stay area"}));
}

TEST_F(ContactsTest, NeedSomethingThatMovesAndTwoThings) {
    BoxCollider* wall = PutBox({0, 0, 0}, {1, 1, 1}, Layers::Unit);
    EXPECT_EQ(AfterStep(), Lines{}) << "neither has a body";
    wall->Object()->AddComponent<RigidBody>();
    EXPECT_EQ(AfterStep().size(), 2u);
    Area->Object()->SetParent(wall->Object());
    // The one line is the exit that ends the contact once both share a root.
    EXPECT_EQ(AfterStep().size(), 1u) << "now they are one thing";
    EXPECT_EQ(AfterStep(), Lines{});
}

TEST_F(ContactsTest, SolidVolumesReportWhoTouchesThem) {
    Area->SetTrigger(false);
    // The area's top is at 2, so a gap of 5 mm still counts as touching.
    Tank->Object()->SetPosition({0, 2.005f, 0});
    EXPECT_EQ(AfterStep(), (Lines{"area enter tank (solid)", "area stay tank (solid)"}));
}

TEST_F(ContactsTest, AListenerMayDestroyWhatItHearsOf) {
    struct Hunter : Component {
        void OnContact(const Contact& contact) override {
            reports.push_back(contact.Phase == ContactPhase::Exit ? "gone" : "caught");
            DestroyNow(contact.Other->Object());
        }
    };
    Area->Object()->AddComponent<Hunter>();
    Tank->Object()->SetPosition({0, 0, 0});
    PutTank({4, 0, 0});
    // Each tank's exit follows its capture before the next one enters, and no stay is sent for
    // what is gone. The second tank has no name.
    EXPECT_EQ(AfterStep(), (Lines{"area enter tank", "caught", "area exit tank", "gone",  //
                                  "area enter ", "caught", "area exit ", "gone"}));
}

}  // namespace Engine
