/*
 * Turns the tree below a canvas into vertices, indices and batches, and does so again only when
 * its state has changed. Once per frame ShowCanvases sorts the canvases that are drawn by
 * themselves, runs the layout where a state hash differs and then calls Update. That walks the
 * tree with Visit, which hands graphics to Add as items; AddToBatch groups them by look without
 * changing what covers what, and Emit writes them out. Layout and drawing each remember a hash of
 * their own, since a layout can itself change the state.
 */
#include "engine/ui/canvas_draw_list.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/glyph_atlas.h"
#include "engine/ui/layout.h"
#include "engine/ui/overlap.h"
#include "engine/ui/world_texts.h"

namespace Engine {

namespace {

bool Holds(const Rect& outer, const Rect& inner) {
    return inner.X >= outer.X && inner.Y >= outer.Y && inner.X + inner.Width <= outer.X + outer.Width &&
           inner.Y + inner.Height <= outer.Y + outer.Height;
}

// The order of the calls counts, because each one mixes its bits into the value so far. Equal
// hashes are taken for equal states.
class StateHash {
public:
    void Add(uint64_t bits) {
        value_ = (value_ ^ bits) * 0x9e3779b97f4a7c15;
        // A multiplication carries bits only upward; the shift brings the high ones back down.
        value_ ^= value_ >> 32;
    }
    // Compares bit patterns, so the smallest change of a number counts. The first one takes the
    // upper 32 bits.
    void Add(float a, float b) { Add(uint64_t{std::bit_cast<uint32_t>(a)} << 32 | std::bit_cast<uint32_t>(b)); }
    uint64_t Value() const { return value_; }

private:
    uint64_t value_ = 1;
};

/// The canvas itself stands for all that is above it: moving a health bar changes nothing on it.
void AddState(StateHash& hash, const SceneObject& object, bool isCanvas) {
    if (!isCanvas) {
        const Vector3 &position = object.LocalPosition(), &scale = object.LocalScale();
        const Quaternion& rotation = object.LocalRotation();
        hash.Add(position.X, position.Y);
        hash.Add(position.Z, scale.Z);
        hash.Add(scale.X, scale.Y);
        hash.Add(rotation.X, rotation.Y);
        hash.Add(rotation.Z, rotation.W);
    }
    if (const auto* rectangle = object.GetComponent<Rectangle>()) {
        const RectangleRoles& roles = rectangle->Roles();
        // The place of such a canvas is in the hash by now, but its content stays out: it has a
        // list of its own or is hidden, and its changes need not rebuild this one.
        if (roles.Canvas && !isCanvas && (!roles.Canvas->Enabled() || roles.Canvas->SortingOrder() != 0)) return;
        hash.Add(rectangle->Revision());
        if (roles.Graphic) hash.Add(roles.Graphic->Source());
    }
    for (const SceneObject* child : object.Children()) {
        // An inactive child adds nothing, so switching it on or off shows in the hash as well.
        if (child->IsActive()) AddState(hash, *child, false);
    }
}

constexpr Rect Common(const Rect& a, const Rect& b) {
    const float x = std::max(a.X, b.X), y = std::max(a.Y, b.Y);
    const float right = std::min(a.X + a.Width, b.X + b.Width), top = std::min(a.Y + a.Height, b.Y + b.Height);
    // Rectangles that lie apart would get a negative size: from 0 to 10 and from 20 to 30 the
    // width would be -10. It becomes 0.
    return {x, y, std::max(right - x, 0.f), std::max(top - y, 0.f)};
}

constexpr Rect Around(const Rect& a, const Rect& b) {
    const float x = std::min(a.X, b.X), y = std::min(a.Y, b.Y);
    return {x, y, std::max(a.X + a.Width, b.X + b.Width) - x, std::max(a.Y + a.Height, b.Y + b.Height) - y};
}

constexpr Pixel operator*(Pixel a, Pixel b) {
    // 255 stands for 1, and half of it is added to round to the nearest: 255 times 200 stays 200,
    // and 128 times 128 gives 64.
    const auto channel = [](int x, int y) { return static_cast<uint8_t>((x * y + 127) / 255); };
    return {channel(a.R, b.R), channel(a.G, b.G), channel(a.B, b.B), channel(a.A, b.A)};
}

}  // namespace

// The shown lists are held by address, so this one must be taken out before it goes.
CanvasDrawList::~CanvasDrawList() { std::erase(DrawList::Shown(), &list_); }

// ---- Is there anything to do? ----

uint64_t CanvasDrawList::StateOf(const Canvas& canvas) {
    StateHash hash;
    // Looked up anew each time, since the canvas may have got another parent. The other methods
    // rely on this value, so StateOf has to run before them.
    root_ = Canvas::RootOf(*canvas.Object());
    const Look look = LookOf(canvas);
    hash.Add(look.Alpha, root_->ScaleFactor());
    // Only the vertices of an Overlay canvas contain the canvas's own place. Otherwise the list
    // refers to the object for it, and a move needs no new vertices.
    if (root_->Mode() == Canvas::RenderMode::Overlay) {
        for (const Vector3& part : {look.Place.Origin, look.Place.X, look.Place.Y}) hash.Add(part.X, part.Y);
    }
    if (look.Clip) hash.Add(look.Clip->X, look.Clip->Y), hash.Add(look.Clip->Width, look.Clip->Height);
    AddState(hash, *canvas.Object(), true);
    return hash.Value();
}

bool CanvasDrawList::WantsLayout(const Canvas& canvas) {
    // The new state is stored in the same step, so a second call without a change in between says
    // no.
    const uint64_t state = StateOf(canvas);
    return std::exchange(laidOut_, state) != state;
}

// ---- From the tree to items ----

CanvasDrawList::Frame CanvasDrawList::Frame::Below(const SceneObject& child) const {
    const Quaternion& r = child.LocalRotation();
    const Vector3& scale = child.LocalScale();
    Frame frame{At(child.LocalPosition()), X, Y, Z};
    // Without a turn the child keeps the axes of its parent, which saves three rotations.
    if (r.X != 0 || r.Y != 0 || r.Z != 0) {
        frame.X = Turn(r * Vector3::Right);
        frame.Y = Turn(r * Vector3::Up);
        frame.Z = Turn(r * Vector3::Forward);
    }
    frame.X *= scale.X;
    frame.Y *= scale.Y;
    frame.Z *= scale.Z;
    return frame;
}

Rect CanvasDrawList::Frame::Around(const Rect& r) const {
    // The turned rectangle is a corner and two edges. The box begins at the corner plus the
    // negative parts of the edges, and measures the sums of their absolute parts. A rectangle of 4
    // by 2 turned by 90 degrees has the edges (0, 4) and (-2, 0), so its box begins 2 to the left
    // of the corner and measures 2 by 4.
    const Vector3 corner = At({r.X, r.Y, 0}), x = X * r.Width, y = Y * r.Height;
    return {corner.X + std::min(x.X, 0.f) + std::min(y.X, 0.f), corner.Y + std::min(x.Y, 0.f) + std::min(y.Y, 0.f),
            std::abs(x.X) + std::abs(y.X), std::abs(x.Y) + std::abs(y.Y)};
}

CanvasDrawList::Look CanvasDrawList::LookOf(const Canvas& canvas) const {
    Look look;
    const SceneObject& object = *canvas.Object();
    if (root_->Mode() == Canvas::RenderMode::Overlay) {  // world units are pixels
        const Vector3& scale = object.WorldScale();
        look.Place = {object.Position(), object.Right() * scale.X, object.Up() * scale.Y, object.Forward() * scale.Z};
    }
    // Visit starts at the canvas itself, so what groups, viewports and disabled canvases above it
    // impose has to be gathered here.
    for (const SceneObject* above = object.Parent(); above; above = above->Parent()) {
        const auto* rectangle = above->GetComponent<Rectangle>();
        if (!rectangle) continue;
        if (const CanvasGroup* group = rectangle->Roles().Group) look.Alpha *= group->Alpha();
        // With an alpha of 0 Visit stops at its first object, so a nested canvas with its own
        // sorting order is hidden too.
        if (const Canvas* outer = rectangle->Roles().Canvas; outer && !outer->Enabled()) look.Alpha = 0;
        if (rectangle->Roles().Viewport && root_->Mode() != Canvas::RenderMode::World) {
            const Rect seen = look.Place.Around(rectangle->BoundsIn(object));
            look.Clip = look.Clip ? Common(*look.Clip, seen) : seen;
        }
    }
    return look;
}

void CanvasDrawList::Update(const Canvas& canvas) {
    const uint64_t state = StateOf(canvas);
    if (std::exchange(drawn_, state) == state) return;
    list_.Revision = ++revisions_;
    items_.clear();
    batches_.clear();
    Visit(*canvas.Object(), LookOf(canvas), true);
    Emit();
    // The vertices of an Overlay canvas are pixels already; the others are in the coordinates of
    // this object.
    list_.Space = root_->Mode() == Canvas::RenderMode::Overlay ? nullptr : canvas.Object();
    list_.Camera = root_->Mode() == Canvas::RenderMode::Camera ? root_->EventCamera() : nullptr;
    if (!list_.Camera) return;
    // On a camera's canvas the clips were made in the coordinates of the list, but count in pixels.
    for (DrawList::Batch& batch : list_.Batches) {
        if (!batch.Clip) continue;
        const auto onScreen = [&](float x, float y) {
            return list_.Camera->WorldToScreen(canvas.Object()->ToWorld({x, y, 0}));
        };
        const Rect clip = *batch.Clip;
        // Two opposite corners are enough, because FitToView gives the canvas the rotation of the
        // camera and viewports are not turned.
        const Vector3 low = onScreen(clip.X, clip.Y), high = onScreen(clip.X + clip.Width, clip.Y + clip.Height);
        batch.Clip = Rect{low.X, low.Y, high.X - low.X, high.Y - low.Y};
    }
}

void CanvasDrawList::Visit(const SceneObject& object, Look look, bool isStart) {
    if (auto* rectangle = object.GetComponent<Rectangle>()) {
        rectangle->Fit();
        const RectangleRoles& roles = rectangle->Roles();
        // The same condition as in AddState. If the two differed, something could be drawn here
        // whose changes the hash does not show.
        if (roles.Canvas && !isStart && (!roles.Canvas->Enabled() || roles.Canvas->SortingOrder() != 0)) {
            return;
        }
        if (roles.Group) look.Alpha *= roles.Group->Alpha();
        // Alphas are multiplied on the way down, so nothing below could be seen either. The
        // negation also catches a value that is not a number.
        if (!(look.Alpha > 0)) return;
        if (roles.Graphic) Add(*roles.Graphic, look);
        // Comes after the viewport's own graphic was added, so the clip cuts only what is below
        // it.
        if (roles.Viewport && root_->Mode() != Canvas::RenderMode::World) {
            const Rect seen = look.Place.Around(rectangle->Fitted());
            look.Clip = look.Clip ? Common(*look.Clip, seen) : seen;
        }
    }
    for (const SceneObject* child : object.Children()) {
        if (!child->IsActive()) continue;
        // Each child gets a look of its own, so alpha and clip apply to its branch and not to its
        // siblings.
        Visit(*child, {look.Place.Below(*child), look.Alpha, look.Clip}, false);
    }
}

/// Such as the hangar's picture over the lobby's backdrop: what lies below it on the canvas need not be drawn.
bool CanvasDrawList::HidesAll(const Item& item, const std::optional<Rect>& clip) const {
    // From the middle of the first pixel to that of the last.
    const Rect screen{0.5f, 0.5f, static_cast<float>(Screen::Width - 1), static_cast<float>(Screen::Height - 1)};
    // The bounds of a turned picture are larger than the picture, and would claim corners of the
    // screen that it leaves open.
    const bool isUpright = item.Place.X.Y == 0 && item.Place.Y.X == 0;
    return item.Mesh->IsOpaque && item.Tint.A == 255 && !clip && isUpright &&
           root_->Mode() == Canvas::RenderMode::Overlay && Holds(item.Bounds, screen);
}

void CanvasDrawList::Add(Graphic& graphic, const Look& look) {
    const GraphicMesh& mesh = graphic.Mesh(*root_);
    // A place that is only there for taps shows nothing.
    if (std::ranges::all_of(mesh.Vertices, [](const auto& vertex) { return vertex.Color.A == 0; })) return;
    Item item{&mesh, look.Place, {}, look.Place.Around(mesh.Bounds)};
    std::optional<Rect> clip = look.Clip;
    if (clip) {
        if (!Overlap(*clip, item.Bounds)) return;
        if (Holds(*clip, item.Bounds)) clip = {};  // the clip would only cost a batch
    }
    if (mesh.OnWholePixels && root_->Mode() == Canvas::RenderMode::Overlay) {
        // Moves the mesh as a whole, so the distances within it stay. Only on an Overlay canvas is
        // a whole number a whole pixel.
        item.Place.Origin = {std::round(item.Place.Origin.X), std::round(item.Place.Origin.Y), item.Place.Origin.Z};
    }
    Color tint = graphic.Tint();
    tint.A *= look.Alpha;
    item.Tint = Pixel::Of(tint);
    // Tested after the conversion to bytes, where a very small alpha may have become 0.
    if (item.Tint.A == 0) return;
    // Both go together, because batches refer to items by their index.
    if (HidesAll(item, clip)) items_.clear(), batches_.clear();
    // Must come before AddToBatch, which takes the last item as the one to place.
    items_.push_back(item);
    AddToBatch({mesh.Texture, graphic.Material().Get(), clip, item.Bounds});
}

// ---- From items to batches ----

/// The latest item joins the earliest batch of its look after which nothing lies below it. So the texts of a whole
/// screen are one batch, although each lies on a panel of its own.
void CanvasDrawList::AddToBatch(Batch batch) {
    const int latest = static_cast<int>(items_.size()) - 1;
    const auto looksAlike = [&](const Batch& other) {
        return other.Texture == batch.Texture && other.Material == batch.Material && other.Clip == batch.Clip;
    };
    const auto liesBelow = [&](const Batch& other) {
        // The bounds of the whole batch are a quick first test. Only when they overlap is the
        // chain of its items followed, until one really overlaps or the chain ends at -1.
        int item = Overlap(other.Bounds, batch.Bounds) ? other.First : -1;
        while (item >= 0 && !Overlap(items_[static_cast<size_t>(item)].Bounds, batch.Bounds)) {
            item = items_[static_cast<size_t>(item)].Next;
        }
        return item >= 0;
    };
    const auto first = std::ranges::find_if(batches_, looksAlike);
    Batch* joined = nullptr;
    // Goes from the top batch downward. To join a batch is to be drawn below all later ones, so
    // the walk ends at the first that has something under the new item; that batch itself may
    // still be joined. Take two panels side by side, each with a text, in the order panel, text,
    // panel, text: the second panel passes the first text and joins the first panel, then the
    // second text joins the first text. Four items make two batches.
    for (auto earlier = batches_.end(); earlier != first;) {
        if (looksAlike(*--earlier)) joined = &*earlier;
        if (earlier != first && liesBelow(*earlier)) break;
    }
    if (!joined) {
        batch.First = batch.Last = latest;
        // A new batch goes as low as it may, so that what is drawn over it can still join the others. Canvases in the
        // world share their draw calls by the number of the batch, and so keep the order in which the looks came up.
        const bool keepsOrder = root_->Mode() == Canvas::RenderMode::World;
        // The search from the top finds the highest batch with something under the item, and
        // base() is the place right after it. If there is none, the new batch becomes the lowest.
        batches_.insert(
            keepsOrder ? batches_.end() : std::find_if(batches_.rbegin(), batches_.rend(), liesBelow).base(), batch);
        return;
    }
    // Appended at the end of the chain, so within a batch the later item still covers the earlier
    // one.
    items_[static_cast<size_t>(joined->Last)].Next = latest;
    joined->Last = latest;
    joined->Bounds = Around(joined->Bounds, batch.Bounds);
}

void CanvasDrawList::Emit() {
    size_t vertexCount = 0, indexCount = 0;
    for (const Item& item : items_) {
        vertexCount += item.Mesh->Vertices.size();
        indexCount += item.Mesh->Indices.size();
    }
    list_.Vertices.resize(vertexCount);
    list_.Indices.resize(indexCount);
    list_.Batches.clear();
    uint32_t vertex = 0, index = 0;
    for (const Batch& batch : batches_) {
        const uint32_t first = index;
        for (int i = batch.First; i >= 0; i = items_[static_cast<size_t>(i)].Next) {
            const Item& item = items_[static_cast<size_t>(i)];
            // A mesh counts its corners from its own first vertex. Its vertices are copied only
            // after this loop, so `vertex` is still the start: with 8 vertices before it, corner 2
            // becomes 10.
            for (const uint32_t corner : item.Mesh->Indices) list_.Indices[index++] = vertex + corner;
            // White leaves a colour as it is, so the multiplication can be skipped.
            const bool isPlain = item.Tint == Pixel{255, 255, 255, 255};
            for (const DrawList::Vertex& from : item.Mesh->Vertices) {
                const Vector3 place =
                    item.Place.Origin + item.Place.X * from.Position.X + item.Place.Y * from.Position.Y;
                list_.Vertices[vertex++] = {place, from.Uv, isPlain ? from.Color : from.Color * item.Tint};
            }
        }
        list_.Batches.push_back({const_cast<Engine::Texture*>(batch.Texture),
                                 const_cast<Engine::Material*>(batch.Material), batch.Clip, first, index - first});
    }
}

// ---- Once per frame ----

namespace {

void ShowCanvases() {
    static std::vector<Canvas*> sheets;  // the lowest first
    sheets.clear();
    for (Canvas* canvas : Canvas::All()) {
        if (!canvas->IsOwnSheet()) continue;
        // Goes before the first one with a higher order, so canvases of the same order keep their
        // order in All().
        const auto above = std::ranges::find_if(
            sheets, [&](const Canvas* other) { return other->SortingOrder() > canvas->SortingOrder(); });
        sheets.insert(above, canvas);
    }
    bool hasChanged = false;
    for (Canvas* canvas : sheets) {
        // Comes before the hash is taken, so that a new size of the screen or a moved camera is
        // already part of it.
        canvas->FitToView();
        if (!canvas->DrawList().WantsLayout(*canvas)) continue;
        hasChanged = true;
        // Runs from the root, even when only a nested canvas has changed.
        Layout::Run(*Canvas::RootOf(*canvas->Object())->Object());
    }
    // New glyphs may fill their texture. Then it is emptied or replaced by a larger one, and every text is built again.
    auto& shown = DrawList::Shown();
    uint64_t glyphs = 0;
    // Building texts can raise the generation, and then lists filled earlier in the same pass may
    // point to old places in the texture. So the pass is repeated until the generation holds
    // still, but at most five times, lest glyphs that never fit hold up the frame.
    for (int attempt = 0; attempt < 5 && glyphs != GlyphAtlas::Generation(); ++attempt) {
        // From the second pass on all sheets are checked again, even if no layout had changed.
        hasChanged |= attempt > 0;
        glyphs = GlyphAtlas::Generation();
        shown.clear();
        ShowWorldTexts(shown);
        for (Canvas* canvas : sheets) {
            if (hasChanged) canvas->DrawList().Update(*canvas);
            // A list that was not updated is still added, since `shown` was emptied above. World
            // texts come first, then the sheets from the lowest up.
            if (!canvas->DrawList().List().Batches.empty()) shown.push_back(&canvas->DrawList().List());
        }
    }
    GlyphAtlas::Finish();
}

const bool layoutAdded = [] {
    Loop::AddStep(Loop::Stage::Layout, ShowCanvases);
    return true;
}();

}  // namespace

}  // namespace Engine
