#pragma once

#include <string>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/vector.h"

namespace Engine {

/// Lines and labels for developers. They are only noted down here, the newest thousand; a window draws them while
/// `Device::RunsInEditor` is set.
class DebugDraw {
public:
    enum class Kind { Line, Sphere, WireSphere, WireBox, Label };
    struct Item {
        Engine::DebugDraw::Kind Kind;
        Vector3 A, B;  // ends of a line; centre and size of a box; a label's place on the screen, in pixels
        float Radius = 0;
        Engine::Color Color;
        std::string Text;
        float FontSize = 0;
        double Since = 0, Until = 0;  // game time
    };

    /// With 0 seconds for one frame.
    static void Line(const Vector3& from, const Vector3& to, const Color& color, float seconds = 0);
    static void Sphere(const Vector3& center, float radius, const Color& color, float seconds = 0);
    static void WireSphere(const Vector3& center, float radius, const Color& color, float seconds = 0);
    static void WireBox(const Vector3& center, const Vector3& size, const Color& color, float seconds = 0);
    static void Label(Vector2 screenPoint, std::string text, const Color& color, float fontSize = 0);

    /// The items that are still to be seen, oldest first.
    static std::vector<const Item*> Visible();
    static void Clear();

private:
    static void Note(Item item, float seconds);
};

}  // namespace Engine
