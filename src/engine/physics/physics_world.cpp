/*
 * Keeps one search tree of collider entries for each layer and brings it up to date lazily.
 * Refresh compares the layer an entry should be in with the one it is in, moves it if they differ
 * and puts it on the stale list there; Update later empties that list, placing each shape anew and
 * correcting its leaf. Leave takes an entry out of both tree and list, and the destructor relies
 * on this so that neither keeps a pointer to a dead entry.
 */
#include "engine/physics/physics_world.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"

namespace Engine {

namespace {

uint64_t NextAge() {
    static uint64_t count = 0;
    return ++count;
}

}  // namespace

ColliderEntry::ColliderEntry(Collider& collider) : Owner(collider), Age(NextAge()) {}

ColliderEntry::~ColliderEntry() { PhysicsWorld::Leave(*this); }

void ColliderEntry::Refresh() {
    const int layer = takesPart_ && Owner.IsActive() ? Owner.Object()->Layer() : nowhere;
    if (layer != layer_) {
        // Leave also clears the stale mark, so the entry gets listed again below, this time with
        // its new layer.
        PhysicsWorld::Leave(*this);
        layer_ = layer;
        if (layer != nowhere) PhysicsWorld::used_ |= Layers::Mask(layer);
    }
    if (layer == nowhere || stale_) return;
    stale_ = true;
    PhysicsWorld::Layers()[layer].Stale.push_back(this);
}

uint32_t PhysicsWorld::used_ = 0;

void PhysicsWorld::ReportNotFinite() {
    static bool reported = false;
    if (std::exchange(reported, true)) return;
    Logger::Get("Physics").Warn("A collider or a query has a position or size that is not finite; it touches nothing");
}

// Never destroyed: static objects may hold colliders while the process ends.
PhysicsWorld::Layer* PhysicsWorld::Layers() {
    static auto* layers = new Layer[32];
    return layers;
}

void PhysicsWorld::Leave(ColliderEntry& entry) {
    if (entry.layer_ == ColliderEntry::nowhere) return;
    Layer& layer = Layers()[entry.layer_];
    if (entry.leaf_) layer.Tree.Remove(entry.leaf_);
    if (entry.stale_) std::erase(layer.Stale, &entry);
    entry.leaf_ = nullptr;
    entry.stale_ = false;
    entry.layer_ = ColliderEntry::nowhere;
}

void PhysicsWorld::Update(Layer& layer) {
    while (!layer.Stale.empty()) {
        ColliderEntry* entry = layer.Stale.back();
        layer.Stale.pop_back();
        entry->stale_ = false;
        entry->Shape = entry->Owner.Place();
        const Bounds bounds = BoundsOf(entry->Shape);
        const bool isSomewhere = IsFinite(bounds.Min, bounds.Max);
        if (entry->leaf_ && isSomewhere) {
            layer.Tree.Move(entry->leaf_, bounds);
        } else if (entry->leaf_) {
            // A shape that is not finite loses its leaf but keeps its layer, so a later refresh
            // can bring it back.
            layer.Tree.Remove(std::exchange(entry->leaf_, nullptr));
        } else if (isSomewhere) {
            entry->leaf_ = layer.Tree.Add(bounds, entry);
        }
    }
}

const ColliderEntry& PhysicsWorld::EntryOf(const Collider& collider) {
    ColliderEntry& entry = *collider.entry_;
    // A stale entry has a layer, so the index is valid here.
    if (entry.stale_) Update(Layers()[entry.layer_]);
    return entry;
}

}  // namespace Engine
