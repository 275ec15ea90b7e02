/*
 * Keeps the list of touching collider pairs between fixed steps and turns its changes into Enter,
 * Stay and Exit calls. Step has FindPairs search the world anew, compares the outcome with the
 * pairs in Touching, and informs the objects of both sides through Tell. Interrupt marks pairs for
 * the next Step, while End removes them and reports at once. Listeners run in the middle of this
 * and may end pairs, so Step walks over copies and looks a pair up again before Enter and before
 * Stay.
 */
#include "engine/physics/contacts.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include <algorithm>
#include <vector>

#include "engine/core/life_cycle.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/physics/character_controller.h"
#include "engine/physics/contact.h"
#include "engine/physics/mesh_tree.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigid_body.h"

namespace Engine {

namespace {

/// Solid things never overlap; this near they touch.
constexpr float touchingDistance = 0.01f;

// ---- Which shapes touch ----

btVector3 ToBullet(const Vector3& v) { return {v.X, v.Y, v.Z}; }

/// A part as the library wants it, for the pairs without a round one.
struct LibraryShape {
    explicit LibraryShape(const TurnedBox& box) : Shape(std::in_place_type<btBoxShape>, ToBullet(box.Half)) {
        const auto& [x, y, z] = box.Axes;
        // The matrix is given row by row, so the axes of the box become its columns.
        Place = btTransform({x.X, y.X, z.X, x.Y, y.Y, z.Y, x.Z, y.Z, z.Z}, ToBullet(box.Center));
        // Bullet takes the margin off the box's core, and the distance query below works without
        // margins: with one left, the box would be too small.
        std::get<btBoxShape>(Shape).setMargin(0);
    }
    // The corners are relative to A and Place moves them back. So the origin of Place lies on the
    // triangle, and the difference of two origins is a useful first direction for the search in
    // PartsTouch.
    explicit LibraryShape(const Triangle& t)
        : Shape(std::in_place_type<btTriangleShape>, btVector3(0, 0, 0), ToBullet(t.B - t.A), ToBullet(t.C - t.A)),
          Place(btMatrix3x3::getIdentity(), ToBullet(t.A)) {}

    std::variant<btBoxShape, btTriangleShape> Shape;
    btTransform Place;
};

// Separate wants the capsule first, hence the swapped call; only the distance is read, so the
// order does not change the answer.
template <class A, class B>
bool PartsTouch(const A& a, const B& b, float distance) {
    if constexpr (std::is_same_v<A, Capsule>) {
        return Separate(a, b).Distance <= distance;
    } else if constexpr (std::is_same_v<B, Capsule>) {
        return Separate(b, a).Distance <= distance;
    } else {
        const LibraryShape first(a), second(b);
        const auto convex = [](const auto& shape) -> const btConvexShape* { return &shape; };
        btGjkEpaSolver2::sResults result;
        // Distance returns false when it finds no gap, as with overlapping shapes. That counts as
        // touching, and result.distance is not read then.
        return !btGjkEpaSolver2::Distance(std::visit(convex, first.Shape), first.Place,
                                          std::visit(convex, second.Shape), second.Place,
                                          first.Place.getOrigin() - second.Place.getOrigin(), result) ||
               result.distance <= distance;
    }
}

Bounds Around(const WorldShape& shape, float distance) {
    const Vector3 margin = Vector3::One * distance;
    const Bounds bounds = BoundsOf(shape);
    return {bounds.Min - margin, bounds.Max + margin};
}

// Something that lies wholly inside a closed mesh comes near none of its triangles, so the centre
// of its bounds is tested against the inside first, in both roles. After that the parts are
// compared pair by pair. The visits cannot be stopped early; once a touch is found, the flag makes
// the rest cheap.
bool ShapesTouch(const WorldShape& a, const WorldShape& b, float distance) {
    for (const auto& [mesh, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
        const auto* placed = std::get_if<PlacedMesh>(mesh);
        if (placed && placed->Tree->Contains(BoundsOf(*other).Center(), *placed)) return true;
    }
    bool touch = false;
    VisitParts(a, Around(b, distance), [&](const auto& partOfA) {
        if (touch) return;
        VisitParts(b, Around(a, distance),
                   [&](const auto& partOfB) { touch = touch || PartsTouch(partOfA, partOfB, distance); });
    });
    return touch;
}

// ---- Which colliders touch ----

struct Pair {
    // Sorted by age, so the same two colliders give the same pair whichever of them was found
    // first. The pointers own nothing: End has to take the pair out before a collider goes away.
    Collider *Older, *Younger;
    ContactKind Kind;
    // Entered means that Enter has been sent, so an Exit is owed. Interrupted makes the next Step
    // treat the pair as parted even if it still touches.
    bool Entered = false, Interrupted = false;

    std::pair<uint64_t, uint64_t> Key() const { return {PhysicsWorld::AgeOf(*Older), PhysicsWorld::AgeOf(*Younger)}; }
    bool operator<(const Pair& other) const { return Key() < other.Key(); }
    bool operator==(const Pair& other) const { return Older == other.Older && Younger == other.Younger; }
    bool Has(const Collider& collider) const { return Older == &collider || Younger == &collider; }
};

/// In the order of their keys.
std::vector<Pair>& Touching() {
    // Never deleted, so colliders that are destroyed while the program shuts down still find a
    // list to be removed from.
    static auto& touching = *new std::vector<Pair>;
    return touching;
}

// A binary search, which needs the pairs sorted by key. The pointer holds only until the vector
// changes.
Pair* Find(std::vector<Pair>& pairs, const Pair& pair) {
    const auto found = std::lower_bound(pairs.begin(), pairs.end(), pair);
    return found != pairs.end() && *found == pair ? &*found : nullptr;
}

bool IsMobile(const Collider& collider) { return IsController(collider) || collider.Body(); }

/// Trigger volumes, and solid colliders on the layers that are there for them, look for what touches them.
std::vector<Pair> FindPairs() {
    constexpr uint32_t volumes = Layers::Mask(Layers::SkillTrigger, Layers::CaptureArea);
    // The layers that at least one row of the table touches; colliders on other layers are not
    // even looked at as volumes.
    constexpr uint32_t touchable = [] {
        uint32_t mask = 0;
        for (const auto& row : Layers::Table) mask |= row.Touches;
        return mask;
    }();
    std::vector<Pair> pairs;
    PhysicsWorld::VisitAll(touchable, [&](const ColliderEntry& volume) {
        const int layer = volume.Owner.Object()->Layer();
        if (!volume.Owner.IsTrigger() && !(volumes >> layer & 1)) return;
        // The region has the solid margin for triggers too; the exact test below then uses 0 for
        // them.
        PhysicsWorld::VisitRegion(
            Layers::Table[layer].Touches, Around(volume.Shape, touchingDistance), [&](const ColliderEntry& other) {
                if (&other == &volume) return;
                const bool isTrigger = volume.Owner.IsTrigger() || other.Owner.IsTrigger();
                if (!ShapesTouch(volume.Shape, other.Shape, isTrigger ? 0 : touchingDistance)) return;
                // Two things without a body or controller are not reported, however they overlap.
                if (!IsMobile(volume.Owner) && !IsMobile(other.Owner)) return;
                if (IsSameBody(volume.Owner, other.Owner)) return;
                const bool isOlder = volume.Age < other.Age;
                pairs.push_back({&(isOlder ? volume : other).Owner, &(isOlder ? other : volume).Owner,
                                 isTrigger ? ContactKind::Trigger : ContactKind::Solid});
            });
    });
    std::sort(pairs.begin(), pairs.end());
    // Removing duplicates works on neighbours only, which is why the sort comes first.
    pairs.erase(std::unique(pairs.begin(), pairs.end()), pairs.end());  // two volumes find each other
    return pairs;
}

// ---- Who hears of it ----

void TellObject(const SceneObject& object, const Contact& contact) {
    const std::vector<Component*> listeners = object.Components();  // a listener may change them
    for (Component* listener : listeners) LifeCycle::Report(*listener, contact);
}

void Tell(const Pair& pair, ContactPhase phase) {
    for (const auto& [self, other] : {std::pair(pair.Older, pair.Younger), std::pair(pair.Younger, pair.Older)}) {
        const Contact contact{pair.Kind, phase, other};
        const RigidBody* body = self->Body();
        TellObject(*self->Object(), contact);
        // A body further up hears of it as well; one on the collider's own object has been told
        // already.
        if (body && body->Object() != self->Object()) TellObject(*body->Object(), contact);
    }
}

// The value does not matter: its initialiser enters the step into the loop at program start.
const bool added = [] {
    Loop::AddStep(Loop::Stage::Contacts, Contacts::Step);
    return true;
}();

}  // namespace

// Compares for exactly this type and does not look through base classes.
bool IsController(const Collider& collider) { return &collider.GetType() == &TypeOf<CharacterController>(); }

// Two colliders below one root but without a body are not the same thing: a missing body never
// counts as shared.
bool IsSameBody(const Collider& a, const Collider& b) {
    if (a.Object() == b.Object()) return true;
    if (a.Object()->Root() != b.Object()->Root()) return false;
    const RigidBody* body = a.Body();
    return body && body == b.Body();
}

void Contacts::Step() {
    std::vector<Pair> before = FindPairs();
    before.swap(Touching());
    // After the swap, before holds the last step's pairs. Those that still touch are dropped from
    // it and marked as entered in the new list, so what remains gets Exit. An interrupted pair
    // remains although it touches, and its new entry is not marked: it hears Exit, then Enter and
    // Stay in the same step.
    std::erase_if(before, [](const Pair& pair) {
        Pair* now = pair.Interrupted ? nullptr : Find(Touching(), pair);
        if (now) now->Entered = true;
        return now;
    });
    const std::vector<Pair> now = Touching();  // listeners may end some of them
    for (const Pair& pair : before) Tell(pair, ContactPhase::Exit);
    for (const Pair& pair : now) {
        Pair* touching = Find(Touching(), pair);
        // Entered is set before the call, so a listener that destroys a collider during Enter
        // still causes an Exit through End.
        if (touching && !std::exchange(touching->Entered, true)) Tell(pair, ContactPhase::Enter);
        if (Find(Touching(), pair)) Tell(pair, ContactPhase::Stay);
    }
}

void Contacts::Interrupt(const Collider& collider) {
    for (Pair& pair : Touching()) pair.Interrupted |= pair.Has(collider);
}

// The pairs leave the list before anyone is told, so a nested call does not report them again. A
// pair whose Enter has not been sent yet goes without an Exit.
void Contacts::End(const Collider& collider) {
    std::vector<Pair> ended;
    std::erase_if(Touching(), [&](const Pair& pair) {
        if (pair.Has(collider) && pair.Entered) ended.push_back(pair);
        return pair.Has(collider);
    });
    for (const Pair& pair : ended) Tell(pair, ContactPhase::Exit);
}

}  // namespace Engine
