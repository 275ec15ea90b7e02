/*
 * Notes down shapes and labels with the time span in which they should show, and hands out those
 * that are due. Every drawing call goes through Note, which stamps the times and, once the store
 * is full, overwrites the oldest item. The pointers from Visible lead into that store, so use them
 * before the next Note or Clear.
 */
#include "engine/render/debug_draw.h"

#include "engine/core/time.h"

namespace Engine {

namespace {
constexpr size_t capacity = 1000;

// A ring: a server notes lines down for days, and nobody takes them out.
std::vector<DebugDraw::Item> items;
size_t oldest = 0;
}  // namespace

void DebugDraw::Note(Item item, float seconds) {
    item.Since = Time::GameTime();
    item.Until = item.Since + seconds;
    if (items.size() < capacity) {
        items.push_back(std::move(item));
    } else {
        // When full, oldest is both the slot to overwrite and the start of the order: after slot 3
        // is replaced, slot 4 is the oldest.
        items[oldest] = std::move(item);
        oldest = (oldest + 1) % capacity;
    }
}

void DebugDraw::Line(const Vector3& from, const Vector3& to, const Color& color, float seconds) {
    Note({Kind::Line, from, to, 0, color}, seconds);
}

void DebugDraw::Sphere(const Vector3& center, float radius, const Color& color, float seconds) {
    Note({Kind::Sphere, center, {}, radius, color}, seconds);
}

void DebugDraw::WireSphere(const Vector3& center, float radius, const Color& color, float seconds) {
    Note({Kind::WireSphere, center, {}, radius, color}, seconds);
}

void DebugDraw::WireBox(const Vector3& center, const Vector3& size, const Color& color, float seconds) {
    Note({Kind::WireBox, center, size, 0, color}, seconds);
}

void DebugDraw::Label(Vector2 screenPoint, std::string text, const Color& color, float fontSize) {
    // With zero seconds a label shows only in its own frame and must be noted again for the next.
    Note({Kind::Label, {screenPoint.X, screenPoint.Y, 0}, {}, 0, color, std::move(text), fontSize}, 0);
}

std::vector<const DebugDraw::Item*> DebugDraw::Visible() {
    std::vector<const Item*> visible;
    for (size_t i = 0; i < items.size(); ++i) {
        const Item& item = items[(oldest + i) % items.size()];
        // What a fixed step of this frame notes down is a little older than the frame.
        const bool isOfThisFrame = Time::GameTime() - Time::FrameTime() < item.Since;
        if (isOfThisFrame || Time::GameTime() <= item.Until) visible.push_back(&item);
    }
    return visible;
}

void DebugDraw::Clear() {
    items.clear();
    // The store fills from slot 0 again, and an old start would list the new items out of order.
    oldest = 0;
}

}  // namespace Engine
