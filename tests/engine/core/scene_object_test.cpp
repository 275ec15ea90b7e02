/*
 * Checks the tree of scene objects: placement, parents, copies, watchers and searches. The fixture
 * builds a chain of root, child and grandchild; tests change one object and read the effect on
 * another. What is written to a parent shows in the world placement of its children at the next
 * read. Searches differ in their order and in whether they see inactive objects.
 */
#include "engine/core/scene_object.h"

#include <stdexcept>

#include "engine/test_world.h"

namespace Engine {

namespace {

struct IShape {
    virtual ~IShape() = default;
};
struct Base : Component {};
struct Box : Base, IShape {};
struct Ball final : Base, IShape {};

struct SceneObjectTest : TestWorld {
    SceneObject* root = SceneObject::Create("root");
    SceneObject* child = SceneObject::Create("child", root);
    SceneObject* grandchild = SceneObject::Create("grandchild", child);
};

struct Watcher : PlacementWatcher {
    int Calls = 0;
    void OnPlacementChanged(SceneObject&) override { ++Calls; }
};

}  // namespace

TEST_F(SceneObjectTest, SeesEveryWriteAtOnce) {
    root->SetPlacement({1, 2, 3}, Quaternion::Euler(0, 90, 0));
    root->SetLocalScale({2, 2, 2});
    // The parent's scale makes this (0, 0, 2), its turn (2, 0, 0), and its position (3, 2, 3).
    child->SetLocalPosition({0, 0, 1});
    EXPECT_EQ(child->Position(), Vector3(3, 2, 3));
    EXPECT_EQ(child->Forward(), Vector3::Right);
    EXPECT_EQ(child->WorldScale(), Vector3(2, 2, 2));

    // Computing the world position back from a local one could round it, so the written value
    // itself has to come back.
    child->SetPosition({0.1f, 0.2f, 0.3f});
    EXPECT_EQ(child->Position().X, 0.1f);  // to the bit, in spite of the turn
    EXPECT_EQ(child->ToLocal(child->ToWorld({1, 2, 3})), Vector3(1, 2, 3));
}

TEST_F(SceneObjectTest, KeepsTheWorldOrTheLocalPlacementUnderANewParent) {
    root->SetPlacement({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    root->SetLocalScale({2, 2, 2});
    SceneObject* other = SceneObject::Create("other");
    other->SetPosition({1, 1, 1});

    // Without a second argument the world placement stays, so the local scale has to make up for
    // the parent's 2.
    other->SetParent(root);
    EXPECT_EQ(other->Position(), Vector3(1, 1, 1));
    EXPECT_EQ(other->WorldScale(), Vector3::One);
    other->SetParent(nullptr);
    // Now the local (1, 1, 1) stays: doubled to (2, 2, 2), turned to (2, 2, -2) and moved by 10 to
    // (12, 2, -2).
    other->SetParent(root, Keep::Local);
    EXPECT_EQ(other->LocalPosition(), Vector3(1, 1, 1));
    EXPECT_EQ(other->Position(), Vector3(12, 2, -2));
    EXPECT_EQ(other->SiblingIndex(), 1);
    other->SetSiblingIndex(0);
    EXPECT_EQ(root->Children(), (std::vector{other, child}));
    EXPECT_EQ(grandchild->Root(), root);
    EXPECT_THROW(root->SetParent(grandchild), std::invalid_argument);
}

TEST_F(SceneObjectTest, ACopyStandsAtAPoseOrAsItsOriginalUnderAParent) {
    child->SetLocalPosition({0, 0, 5});
    root->SetPosition({10, 0, 0});
    const SceneObject* free = Instantiate(*child, {1, 2, 3}, Quaternion::Euler(0, 90, 0));
    EXPECT_EQ(free->Name(), "child(Clone)");
    EXPECT_EQ(free->Position(), Vector3(1, 2, 3));
    EXPECT_EQ(free->Forward(), Vector3::Right);
    // Without a pose the copy takes over the local placement: (10, 0, 0) + (0, 0, 5).
    SceneObject* below = Instantiate(*child, root);
    EXPECT_EQ(below->Position(), Vector3(10, 0, 5));
    EXPECT_EQ(root->Children(), (std::vector{child, below}));
    EXPECT_EQ(below->Children().at(0)->Name(), "grandchild");
}

TEST_F(SceneObjectTest, TellsWatchersOncePerReading) {
    Watcher watcher;
    // Reading arms the watcher: the two moves that follow count once, as nobody reads in between.
    grandchild->Position();
    grandchild->Watch(&watcher);
    root->SetPosition({1, 0, 0});
    root->SetPosition({2, 0, 0});
    EXPECT_EQ(watcher.Calls, 1);
    grandchild->Position();
    child->SetPosition({3, 0, 0});
    EXPECT_EQ(watcher.Calls, 2);
    // A change of activity is told although there was no reading since the last call.
    root->SetActive(false);
    EXPECT_EQ(watcher.Calls, 3);
    // The watcher is a local, which the objects of the fixture outlive.
    grandchild->Unwatch(&watcher);
}

TEST_F(SceneObjectTest, FindsComponentsByClassBaseAndInterface) {
    Box* low = grandchild->AddComponent<Box>();
    Ball* high = root->AddComponent<Ball>();
    // Here the order follows the tree, so the younger Ball on the root comes before the older Box.
    EXPECT_EQ(root->GetComponentsInChildren<IShape>(), (std::vector<IShape*>{high, low}));
    EXPECT_EQ(grandchild->GetComponentInParent<Ball>(), high);
    EXPECT_EQ(SceneObject::FindComponents<Base>(), (std::vector<Base*>{low, high}));  // by age

    // Makes the grandchild inactive too, which hides it from the searches below but not from
    // GetComponent on the object itself.
    child->SetActive(false);
    EXPECT_EQ(root->GetComponentInChildren<Box>(), nullptr);
    EXPECT_EQ(root->GetComponentInChildren<Box>(Include::Inactive), low);
    EXPECT_EQ(SceneObject::FindComponent<Box>(), nullptr);
    EXPECT_EQ(grandchild->GetComponent<IShape>(), low);
}

TEST_F(SceneObjectTest, FindsObjectsByNameAndTagTheOldestFirst) {
    SceneObject* twin = SceneObject::Create("child");
    for (SceneObject* object : {twin, grandchild}) object->SetTag("marked");
    EXPECT_EQ(SceneObject::Find("child"), child);
    EXPECT_EQ(SceneObject::FindWithTag("marked"), (std::vector{grandchild, twin}));
    child->SetActive(false);
    EXPECT_EQ(SceneObject::Find("child"), twin);
    // Its parent is inactive now, yet a search for descendants still finds it.
    EXPECT_EQ(root->FindDescendant("grandchild"), grandchild);
    EXPECT_EQ(root->FindChild("grandchild"), nullptr);
}

}  // namespace Engine
