/*
 * Checks how touches and mouse moves become calls on components: which object is hit, which of its
 * ancestors gets the press, the click or the drag, and in what order. Handlers append to one
 * shared list; a test feeds positions through Input, runs frames and compares the list as a whole.
 * Taking the list also empties it, so a comparison covers what happened since the last taking.
 * Later tests leave out the pointers and ask the ray casts directly what lies at a point.
 */
#include <gmock/gmock.h>

#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/ui_world.h"

namespace Engine {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Notes what happens to objects, as "down Button".
std::vector<std::string> events;

void Note(const Component& component, const std::string& event) {
    events.push_back(event + " " + component.Object()->Name());
}

struct Presses : Component, PointerDownHandler, PointerUpHandler, PointerClickHandler {
    void OnPointerDown(PointerEvent&) override { Note(*this, "down"); }
    void OnPointerUp(PointerEvent&) override { Note(*this, "up"); }
    // Dragging is still set during the click if the pressed object is itself being dragged, so a
    // handler can tell a plain tap from the release of a drag.
    void OnPointerClick(PointerEvent& event) override { Note(*this, event.Dragging ? "click in drag" : "click"); }
};
struct Drags : Component, BeginDragHandler, DragHandler, EndDragHandler {
    void OnBeginDrag(PointerEvent&) override { Note(*this, "begin"); }
    void OnDrag(PointerEvent&) override { Note(*this, "drag"); }
    void OnEndDrag(PointerEvent&) override { Note(*this, "end"); }
};
struct Hovers : Component, PointerEnterHandler, PointerExitHandler {
    void OnPointerEnter(PointerEvent&) override { Note(*this, "enter"); }
    void OnPointerExit(PointerEvent&) override { Note(*this, "exit"); }
};

class PointerTest : public UiWorld {
protected:
    // The list outlives a single test, so whatever an earlier one left in it has to go first.
    PointerTest() { events.clear(); }
    static std::vector<std::string> Take() { return std::exchange(events, {}); }
    /// The names of all that lies there, the uppermost first.
    static std::string HitsAt(Vector2 place) {
        // A position is enough for a ray cast, no pointer has to be down. The names are joined
        // without a separator, hence the one-letter names in the tests: "BA" means that B lies
        // above A.
        PointerEvent event;
        event.Position = place;
        std::vector<PointerHit> hits;
        EventSystem::RaycastAll(event, hits);
        std::string names;
        for (const PointerHit& hit : hits) names += hit.Object->Name();
        return names;
    }
};

}  // namespace

TEST_F(PointerTest, ReleaseIsUpClickEndOfDrag) {
    MakeImage<Presses, Drags>("Stick", {0, 0, 200, 200});
    Touch({50, 50});
    EXPECT_THAT(Take(), ElementsAre("down Stick"));
    // Five pixels are not yet a drag. At x = 70, which is 20 from the press, the beginning and the
    // first drag arrive in the same frame.
    Touch({55, 50});
    EXPECT_THAT(Take(), IsEmpty()) << "below the threshold";
    Touch({70, 50});
    EXPECT_THAT(Take(), ElementsAre("begin Stick", "drag Stick"));
    Touch({70, 50});
    EXPECT_THAT(Take(), IsEmpty()) << "it rests";
    // The end of the drag comes last, which is why the click before it still sees a drag going on.
    Lift();
    EXPECT_THAT(Take(), ElementsAre("up Stick", "click in drag Stick", "end Stick"));

    Touch({50, 50});
    // The image ends at x = 200, so the finger is beside it at the release. The drag goes on out
    // there, but a click needs the pointer above the object.
    Touch({500, 50});
    Take();
    Lift();
    EXPECT_THAT(Take(), ElementsAre("up Stick", "end Stick")) << "no longer below the pointer";
}

// The icon handles nothing, so the press climbs to the row and the drag to the list. As these are
// two objects, the beginning of the drag takes the press away from the row: its "up" comes before
// the first "drag". The finger is back on the row when it lifts, and still there is no click.
TEST_F(PointerTest, AListBelowAButtonTakesTheDragAndTheClick) {
    SceneObject& list = MakeImage<Drags>("List", {0, 0, 200, 200});
    SceneObject& row = MakeImage<Presses>("Row", {0, 0, 200, 50}, &list);
    MakeImage("Icon", {0, 0, 50, 50}, &row);
    Touch({20, 20});
    Touch({20, 60});
    Touch({20, 20});
    Lift();
    EXPECT_THAT(Take(), ElementsAre("down Row", "begin List", "up Row", "drag List", "drag List", "end List"));
    Tap({20, 20});
    EXPECT_THAT(Take(), ElementsAre("down Row", "up Row", "click Row"));
}

// The click looks for its own handler from the hit object upwards, whoever took the press: the row
// hears "down", the list "click". Once the list is dragged, from y = 20 to 80, the click is
// dropped, although the list handles both. The stick above kept its click because it was pressed
// and dragged itself.
TEST_F(PointerTest, AListHearsOfClicksOnWhatOnlyWantsThePress) {
    struct Listens : Component, PointerDownHandler {
        void OnPointerDown(PointerEvent&) override { Note(*this, "down"); }
    };
    struct Chooses : Component, PointerClickHandler {
        void OnPointerClick(PointerEvent&) override { Note(*this, "click"); }
    };
    SceneObject& list = MakeImage<Chooses, Drags>("List", {0, 0, 200, 200});
    MakeImage<Listens>("Row", {0, 0, 200, 50}, &list);
    Tap({20, 20});
    EXPECT_THAT(Take(), ElementsAre("down Row", "click List"));
    Touch({20, 20});
    Touch({20, 80});
    Lift();
    EXPECT_THAT(Take(), ElementsAre("down Row", "begin List", "drag List", "end List"));
}

TEST_F(PointerTest, AQuickTapIsOneInOneFrame) {
    MakeImage<Presses>("Button", {0, 0, 200, 200});
    // Both changes wait for the same frame. Looking only at the final state, which is "not
    // pressed", would lose the tap.
    Input::SetPointer(0, {50, 50}, true);
    Input::SetPointer(0, {50, 50}, false);
    Step();
    EXPECT_THAT(Take(), ElementsAre("down Button", "up Button", "click Button"));

    // Here the finger is down before and after the frame, so the final state shows no difference
    // either, yet one press ends and another begins.
    Touch({50, 50});
    Input::SetPointer(0, {50, 50}, false);
    Input::SetPointer(0, {50, 50}, true);
    Step();
    EXPECT_THAT(Take(), ElementsAre("down Button", "up Button", "click Button", "down Button"));
}

TEST_F(PointerTest, EachPointerHasItsOwnEvent) {
    MakeImage<Presses>("Left", {0, 0, 100, 100});
    MakeImage<Presses>("Right", {200, 0, 100, 100});
    // The press of the mouse comes between press and release of the finger and must not replace
    // what the finger holds.
    Touch({50, 50}, 0);
    Touch({250, 50}, Input::Mouse);
    Lift(0);
    Lift(Input::Mouse);
    EXPECT_THAT(Take(), ElementsAre("down Left", "down Right", "up Left", "click Left", "up Right", "click Right"));
}

TEST_F(PointerTest, MovingWithinAButtonIsNoEventForIt) {
    SceneObject& button = MakeImage<Hovers>("Button", {0, 0, 200, 200});
    MakeImage("Icon", {0, 0, 100, 100}, &button);
    // At 150 the pointer is on the button alone, at 50 on its child. Being above a child counts as
    // being above the button, so only the way in and the way out to 500 are told.
    for (const float x : {150.f, 50.f, 150.f, 500.f}) {
        Input::SetPointer(Input::Mouse, {x, 50}, false);
        Step();
    }
    EXPECT_THAT(Take(), ElementsAre("enter Button", "exit Button"));
}

TEST_F(PointerTest, WhatIsGoneGetsNothingMore) {
    struct Closes : Component, PointerDownHandler {
        void OnPointerDown(PointerEvent&) override { DestroyNow(Object()); }
    };
    struct Throws : Component, PointerUpHandler {
        void OnPointerUp(PointerEvent&) override { throw std::runtime_error("expected by a test"); }
    };
    // Closes is added first, so the object is gone before its Presses gets a turn: not even "down"
    // is noted, nor "up" or "click" after it.
    MakeImage<Closes, Presses>("PopUp", {0, 0, 100, 100});
    Tap({50, 50});
    EXPECT_THAT(Take(), IsEmpty());

    SceneObject& hidden = MakeImage<Presses, Drags>("Hidden", {0, 0, 100, 100});
    Touch({50, 50});
    // The finger still holds the object when it is hidden; the release then brings neither "up"
    // nor "click".
    hidden.SetActive(false);
    Lift();
    EXPECT_THAT(Take(), ElementsAre("down Hidden"));

    // Throws runs before Presses. Its exception must stop neither the next handler of the same
    // event nor the click that follows.
    MakeImage<Throws, Presses>("Faulty", {0, 0, 100, 100});
    Tap({50, 50});
    EXPECT_THAT(Take(), ElementsAre("down Faulty", "up Faulty", "click Faulty"));
}

TEST_F(PointerTest, GameCodeCanPassAnEventOn) {
    SceneObject& target = MakeImage<Presses>("Target", {0, 0, 100, 100});
    PointerEvent event;
    // The result tells whether a handler was called: false if the object has none of that kind,
    // and false for an inactive object even if it has one.
    EXPECT_TRUE(EventSystem::Execute(&target, &PointerClickHandler::OnPointerClick, event));
    EXPECT_FALSE(EventSystem::Execute(&target, &DragHandler::OnDrag, event));
    target.SetActive(false);
    EXPECT_FALSE(EventSystem::Execute(&target, &PointerClickHandler::OnPointerClick, event));
    EXPECT_THAT(Take(), ElementsAre("click Target"));
}

TEST_F(PointerTest, TheOldestActiveEventSystemWorks) {
    MakeImage<Presses>("Button", {0, 0, 100, 100});
    EventSystem* oldest = EventSystem::Current();
    SceneObject::Create("Second")->AddComponent<EventSystem>();
    // Switching it off and on again must not cost the oldest its rank.
    oldest->SetEnabled(false);
    oldest->SetEnabled(true);
    EXPECT_EQ(EventSystem::Current(), oldest);
    Tap({50, 50});
    // Down, up and click. Six would mean that both systems had worked on the same tap.
    EXPECT_EQ(Take().size(), 3u);

    Touch({50, 50});
    // No frame runs after this: the "up" is sent while the system is being switched off, and
    // without a click.
    oldest->Object()->SetActive(false);
    EXPECT_THAT(Take(), ElementsAre("down Button", "up Button")) << "nobody stays pressed";
    EXPECT_NE(EventSystem::Current(), oldest);
}

TEST_F(PointerTest, TheUppermostIsHit) {
    SceneObject& a = MakeImage("A", {0, 0, 100, 100});
    SceneObject& b = MakeImage("B", {0, 0, 100, 100});
    EXPECT_EQ(HitsAt({50, 50}), "BA");
    // Later siblings lie above earlier ones, so moving A behind B in the list brings it to the
    // top.
    a.SetSiblingIndex(1);
    EXPECT_EQ(HitsAt({50, 50}), "AB");

    // A canvas below another one lies among its siblings, or where its order says.
    auto* layer = a.AddComponent<Engine::Canvas>();
    layer->SetSortingOrder(-1);
    EXPECT_EQ(HitsAt({50, 50}), "BA");
    // A switched-off canvas takes the images on it out of the hits, it does not hand them to the
    // canvas above.
    layer->SetEnabled(false);
    EXPECT_EQ(HitsAt({50, 50}), "B");
    layer->SetEnabled(true);

    b.AddComponent<CanvasGroup>()->SetAlpha(0);
    EXPECT_EQ(HitsAt({50, 50}), "BA") << "what has faded can still be touched";
    b.GetComponent<CanvasGroup>()->SetBlocksRays(false);
    EXPECT_EQ(HitsAt({50, 50}), "A");
    a.GetComponent<Image>()->TakesHits = false;
    EXPECT_EQ(HitsAt({50, 50}), "");

    SceneObject& view = *Make("View", {200, 0, 100, 100}).Object();
    view.AddComponent<Viewport>();
    // C reaches from x = 200 to 500, but the viewport cuts it off at 300. So 250 hits it and 350
    // does not.
    MakeImage("C", {0, 0, 300, 100}, &view);
    EXPECT_EQ(HitsAt({250, 50}), "C");
    EXPECT_EQ(HitsAt({350, 50}), "") << "outside of the viewport";
}

// The page has a raycaster besides that of the outer canvas. The hits of both must be merged in
// the order of drawing, not listed one raycaster after the other.
TEST_F(PointerTest, ACanvasWithARaycasterOfItsOwnKeepsItsPlace) {
    MakeImage("A", {0, 0, 100, 100});
    MakeImage("B", {0, 0, 100, 100});
    SceneObject& group = *Make("group", {0, 0, 100, 100}).Object();
    SceneObject& page = *Make("page", {0, 0, 100, 100}, &group).Object();
    page.AddComponent<Engine::Canvas>();
    page.AddComponent<CanvasRaycaster>();
    MakeImage("C", {0, 0, 100, 100}, &page);
    EXPECT_EQ(HitsAt({50, 50}), "CBA");
    page.SetParent(Canvas->Object());
    // The children are now A, page, B, group; from the top that reads B, C, A.
    page.SetSiblingIndex(1);
    EXPECT_EQ(HitsAt({50, 50}), "BCA");
    page.SetParent(&group);
    group.AddComponent<CanvasGroup>()->SetBlocksRays(false);
    EXPECT_EQ(HitsAt({50, 50}), "BA") << "the group is no place for touches";
}

TEST_F(PointerTest, CollidersLieBehindTheScreen) {
    SceneObject* eye = SceneObject::Create("Eye");
    eye->SetTag("MainCamera");
    eye->AddComponent<Camera>();
    auto* raycaster = eye->AddComponent<ColliderRaycaster>();
    std::vector<SceneObject*> crates;
    for (const float distance : {20.f, 10.f, 30.f}) {
        crates.push_back(SceneObject::Create("Crate"));
        crates.back()->SetPosition({0, 0, distance});
        crates.back()->AddComponent<BoxCollider>();
        crates.back()->AddComponent<Presses>();
    }
    PointerEvent event;
    // The middle of the 1000 x 500 screen, where the ray runs straight along the z axis through
    // all three crates.
    event.Position = {500, 250};
    std::vector<PointerHit> hits;
    EventSystem::RaycastAll(event, hits);
    ASSERT_EQ(hits.size(), 3u);
    EXPECT_EQ(hits[0].Object, crates[1]);
    // The crate at distance 10 is one unit deep, so its front lies at 10 - 0.5 = 9.5, with the
    // normal pointing back at the camera.
    EXPECT_EQ(hits[0].WorldPosition, (Vector3{0, 0, 9.5f}));
    EXPECT_EQ(hits[0].WorldNormal, (Vector3{0, 0, -1}));
    EXPECT_EQ(hits[2].Object, crates[2]);

    raycaster->Filter = [&](Collider& collider) { return collider.Object() != crates[1]; };
    // The list is filled anew by each call. With the nearest crate filtered out, the one at 20
    // comes first.
    EventSystem::RaycastAll(event, hits);
    EXPECT_EQ(hits[0].Object, crates[0]);

    MakeImage("Panel", {400, 200, 200, 100});
    EventSystem::RaycastAll(event, hits);
    ASSERT_EQ(hits.size(), 3u);
    EXPECT_EQ(hits[0].Object->Name(), "Panel");
    EXPECT_EQ(hits[0].WorldPosition, Vector3::Zero) << "no place on the map";

    // The panel ends at y = 300, so the first tap passes above it and meets no crate there. The
    // second lands on the panel, which has no handler and keeps the press from the crates.
    Tap({500, 350});
    Tap({500, 250});
    EXPECT_THAT(Take(), IsEmpty()) << "the panel covers them";
}

TEST_F(PointerTest, TwoClicksInOneFrameLandWhereTheyWereMade) {
    MakeImage<Presses>("A", {0, 0, 100, 100});
    MakeImage<Presses>("B", {200, 0, 100, 100});
    for (const float x : {50.f, 250.f}) {
        Input::SetPointer(Input::Mouse, {x, 50}, true);
        Input::SetPointer(Input::Mouse, {x, 50}, false);
    }
    // The mouse has moved on to 900 before the frame runs. Each click must use the position it was
    // queued with, not this last one.
    Input::SetPointer(Input::Mouse, {900, 400}, false);
    Step();
    EXPECT_THAT(Take(), ElementsAre("down A", "up A", "click A", "down B", "up B", "click B"));
}

}  // namespace Engine
