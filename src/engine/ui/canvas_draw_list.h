#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/render/draw_list.h"
#include "engine/ui/graphic.h"

namespace Engine {

class Canvas;

/// The draw list of a canvas, made anew only when something on the canvas has changed.
///
/// Whether that is so is told by one number, made of the places and revisions of everything below the canvas: cheaper
/// than keeping lists of what changed, and nothing can be forgotten.
class CanvasDrawList {
public:
    ~CanvasDrawList();

    /// Whether anything has changed since the last call: then there is something to lay out. Layout itself changes
    /// sizes, and their listeners more, so it runs again in the next frame until nothing changes.
    bool WantsLayout(const Canvas& canvas);
    /// Draws the canvas anew if anything has changed since the last call.
    void Update(const Canvas& canvas);

    const DrawList& List() const { return list_; }

private:
    /// Where the coordinates of an object lie in those of the list.
    struct Frame {
        Vector3 Origin, X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1};

        Vector3 At(const Vector3& p) const { return Origin + Turn(p); }
        Vector3 Turn(const Vector3& v) const { return X * v.X + Y * v.Y + Z * v.Z; }
        Frame Below(const SceneObject& child) const;
        Rect Around(const Rect& r) const;
    };
    /// What goes down the tree.
    struct Look {
        Frame Place;
        float Alpha = 1;
        std::optional<Rect> Clip;
    };
    /// A graphic at its place.
    struct Item {
        const GraphicMesh* Mesh = nullptr;
        Frame Place;
        Pixel Tint;
        Rect Bounds;
        int Next = -1;  // in its batch
    };
    struct Batch {
        const Engine::Texture* Texture = nullptr;
        const Engine::Material* Material = nullptr;
        std::optional<Rect> Clip;
        Rect Bounds;
        int First = 0, Last = 0;
    };

    uint64_t StateOf(const Canvas& canvas);
    Look LookOf(const Canvas& canvas) const;
    void Visit(const SceneObject& object, Look look, bool isStart);
    void Add(Graphic& graphic, const Look& look);
    bool HidesAll(const Item& item, const std::optional<Rect>& clip) const;
    void AddToBatch(Batch batch);
    void Emit();

    const Canvas* root_ = nullptr;  // tells scale and kind; of the latest call
    DrawList list_;
    std::vector<Item> items_;  // the lowest first
    std::vector<Batch> batches_;
    uint64_t laidOut_ = 0, drawn_ = 0;  // in which state
    static inline uint64_t revisions_ = 0;
};

}  // namespace Engine
