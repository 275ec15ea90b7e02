/*
 * Wraps Bullet's dynamic box tree: content goes in with a box and comes out through visits that
 * skip each branch whose box fails a test. The tree compares boxes only, and a moved leaf may hold
 * a larger box than its content, so visitors must do the exact test themselves. Content is a bare
 * pointer that the tree does not own, and a leaf is valid from `Add` until `Remove`.
 */
#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <algorithm>

#include "engine/math/geometry.h"

namespace Engine {

/// A ray with a radius, made ready to be tested against many boxes.
class BoundsProbe {
public:
    BoundsProbe(const Ray& ray, float length, float radius = 0) : length_(length) {
        const float origin[]{ray.Origin.X, ray.Origin.Y, ray.Origin.Z};
        const float direction[]{ray.Direction.X, ray.Direction.Y, ray.Direction.Z};
        for (int i = 0; i < 3; ++i) {
            // Shifting the origin by the radius has the effect of growing each box by it. From
            // origin 0 along +x with radius 0.5, a box from 2 to 3 is entered at 1.5 and left at
            // 3.5.
            low_[i] = origin[i] + radius;
            high_[i] = origin[i] - radius;
            inverse_[i] = 1 / (std::abs(direction[i]) > smallest ? direction[i] : smallest);
        }
    }

    bool Meets(const btDbvtVolume& box) const {
        const btScalar *min = box.Mins(), *max = box.Maxs();
        // Starting with the ray's own range rules out boxes behind the origin or beyond the
        // length, while one around the origin still meets.
        float in = 0, out = length_;
        for (int i = 0; i < 3; ++i) {
            const float a = (min[i] - low_[i]) * inverse_[i];
            const float b = (max[i] - high_[i]) * inverse_[i];
            in = std::max(in, std::min(a, b));
            out = std::min(out, std::max(a, b));
        }
        return in <= out;
    }

private:
    static constexpr float smallest = 1e-12f;  // keeps zero times infinity out of the products
    float low_[3], high_[3], inverse_[3], length_;
};

/// Boxes with something in each, found by region or along a ray.
class BoundsTree {
public:
    using Leaf = btDbvtNode*;

    BoundsTree() = default;
    BoundsTree(const BoundsTree&) = delete;
    BoundsTree& operator=(const BoundsTree&) = delete;

    Leaf Add(const Bounds& bounds, void* content) { return tree_.insert(Volume(bounds), content); }
    void Remove(Leaf leaf) { tree_.remove(leaf); }
    /// Leaves room around what moves, so that most moves change nothing here.
    void Move(Leaf leaf, const Bounds& bounds) {
        constexpr float room = 0.5f;
        btDbvtVolume volume = Volume(bounds);
        // Bullet leaves the tree alone while the new box fits in the stored one. Otherwise it
        // stores the new box widened by `room` on each side: 0.2 to 1.2 becomes -0.3 to 1.7, and a
        // later move to 0.6 to 1.6 costs nothing.
        tree_.update(leaf, volume, room);
    }

    template <class Visit>
    void VisitRegion(const Bounds& region, Visit&& visit) const {
        const btDbvtVolume volume = Volume(region);
        Walk(
            tree_.m_root, [&](const btDbvtVolume& box) { return Intersect(box, volume); }, visit);
    }
    template <class Visit>
    void VisitAlong(const BoundsProbe& probe, Visit&& visit) const {
        Walk(
            tree_.m_root, [&](const btDbvtVolume& box) { return probe.Meets(box); }, visit);
    }
    template <class Visit>
    void VisitAll(Visit&& visit) const {
        Walk(
            tree_.m_root, [](const btDbvtVolume&) { return true; }, visit);
    }

private:
    static btDbvtVolume Volume(const Bounds& b) {
        return btDbvtVolume::FromMM({b.Min.X, b.Min.Y, b.Min.Z}, {b.Max.X, b.Max.Y, b.Max.Z});
    }

    template <class Test, class Visit>
    static void Walk(const btDbvtNode* node, const Test& test, Visit& visit) {
        // The first child is walked by recursion, the second by the loop. An empty tree has a null
        // root and visits nothing.
        while (node && test(node->volume)) {
            if (node->isleaf()) return visit(node->data);
            Walk(node->childs[0], test, visit);
            node = node->childs[1];
        }
    }

    btDbvt tree_;
};

}  // namespace Engine
