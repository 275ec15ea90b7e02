#pragma once

#include <bit>
#include <cstdint>
#include <vector>

#include "engine/core/layers.h"
#include "engine/core/scene_object.h"
#include "engine/physics/bounds_tree.h"
#include "engine/physics/collider.h"
#include "engine/physics/shapes.h"

namespace Engine {

/// What the world keeps of a collider: its shape as it last stood, and its place in the search tree of its layer.
class ColliderEntry final : public PlacementWatcher {
public:
    explicit ColliderEntry(Collider& collider);
    ~ColliderEntry();

    /// Between the collider's `OnEnable` and `OnDisable`.
    void TakePart(bool takesPart) {
        takesPart_ = takesPart;
        Refresh();
    }
    /// Something about the collider has changed: its layer, its place or its sizes, or it was destroyed.
    void Refresh();
    void OnPlacementChanged(SceneObject&) override { Refresh(); }

    Collider& Owner;
    const uint64_t Age;
    WorldShape Shape;

private:
    friend class PhysicsWorld;
    static constexpr int nowhere = -1;

    bool takesPart_ = false;
    int layer_ = nowhere;
    bool stale_ = false;  // and then in the list of its layer
    BoundsTree::Leaf leaf_ = nullptr;
};

/// All active colliders, in one search tree for each layer: a question pays only for the layers that it names. Changes
/// are noted at once and worked in at the next query of that layer.
class PhysicsWorld {
public:
    /// Calls with every entry whose bounds touch the region.
    template <class Visit>
    static void VisitRegion(uint32_t mask, const Bounds& region, Visit&& visit) {
        ForLayers(mask, [&](const BoundsTree& tree) { tree.VisitRegion(region, AsEntry(visit)); });
    }
    template <class Visit>
    static void VisitAlong(uint32_t mask, const BoundsProbe& probe, Visit&& visit) {
        ForLayers(mask, [&](const BoundsTree& tree) { tree.VisitAlong(probe, AsEntry(visit)); });
    }
    template <class Visit>
    static void VisitAll(uint32_t mask, Visit&& visit) {
        ForLayers(mask, [&](const BoundsTree& tree) { tree.VisitAll(AsEntry(visit)); });
    }

    /// The collider's entry, brought up to date with its placement.
    static const ColliderEntry& EntryOf(const Collider& collider);
    static uint64_t AgeOf(const Collider& collider) { return collider.entry_->Age; }

    /// Tests what comes from outside. Not-a-number would get lost in the trees; the first one is logged.
    template <class... Values>
    static bool IsFinite(const Values&... values) {
        const auto isFinite = [](const auto& value) {
            if constexpr (std::is_floating_point_v<std::decay_t<decltype(value)>>) {
                return std::isfinite(value);
            } else {
                return value.IsFinite();
            }
        };
        if ((isFinite(values) && ...)) return true;
        ReportNotFinite();
        return false;
    }

private:
    friend class ColliderEntry;

    struct Layer {
        BoundsTree Tree;
        std::vector<ColliderEntry*> Stale;
    };

    static Layer* Layers();
    static void Leave(ColliderEntry& entry);
    static void Update(Layer& layer);
    static void ReportNotFinite();

    template <class Visit>
    static auto AsEntry(Visit& visit) {
        return [&visit](void* content) { visit(*static_cast<ColliderEntry*>(content)); };
    }

    template <class Visit>
    static void ForLayers(uint32_t mask, Visit&& visit) {
        for (mask &= used_; mask; mask &= mask - 1) {
            Layer& layer = Layers()[std::countr_zero(mask)];
            if (!layer.Stale.empty()) Update(layer);
            visit(layer.Tree);
        }
    }

    static uint32_t used_;  // layers that ever held a collider
};

}  // namespace Engine
