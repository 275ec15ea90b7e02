#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"
#include "engine/math/vector.h"

namespace Engine {

/// Touch, mouse, keys and pad. The device feeds it at the loop's input stage, tests feed it before a frame; *pressed*
/// and *released* hold for one frame. A quick tap is both in the same frame.
///
/// Keys and pad buttons are known by name: "W", "1", "Space", "Return", "Left", "Left Shift", "F1"; "Escape" is also a
/// phone's back key; "PadA", "PadB", "PadX", "PadY", "PadLeftShoulder", "PadRightShoulder", "PadStart", "PadBack".
/// Axes go from -1 to 1: "Horizontal", "Vertical" (left stick), "RightHorizontal", "RightVertical", and from 0 to 1:
/// "LeftTrigger", "RightTrigger". Up and right are positive.
class Input {
public:
    static bool WasPressed(std::string_view key);
    static bool IsHeld(std::string_view key);
    static bool WasReleased(std::string_view key);
    static float Axis(std::string_view name);

    static constexpr int Mouse = 100;  // fingers are counted from 0

    struct Pointer {
        int Id = 0;
        Vector2 Position;  // pixels, y up from the lower left corner
        bool Held = false, WasPressed = false, WasReleased = false;
    };
    /// The fingers on the screen, those just lifted included, and the mouse if there is one, pressed or not.
    static const std::vector<Pointer>& Pointers();
    /// The presses and releases of this frame in their order, each with the position at which it happened.
    static const std::vector<Pointer>& PointerChanges();
    /// A finger, or the mouse's primary button.
    static bool IsAnyPointerHeld();
    /// Something is held, pushed, turned or typed in this frame: a person is there.
    static bool IsUsed();
    /// Turns of the mouse wheel in this frame; up and right are positive.
    static Vector2 Wheel();

    /// Typed in this frame, in UTF-8. Among it '\b' deletes before the caret, '\x7f' behind it, '\n' confirms.
    static const std::string& Text();
    /// An input field waits for text: a phone shows its keyboard.
    static void SetTextWanted(bool wanted);
    static bool IsTextWanted();

    /// What the player's keyboard shows on a key. Letters are known by their place, so "W" is "Z" in France.
    static std::string_view LabelOf(std::string_view key);
    static inline Event<> OnLabelsChanged;

    // For the window and for tests, which feed it.
    static void SetKey(std::string_view key, bool held);
    static void SetAxis(std::string_view name, float value);
    static void SetPointer(int id, Vector2 position, bool held);
    static void TurnWheel(Vector2 turns);
    static void Type(std::string_view text);
    /// For the keys "A" to "Z"; empty where they show just that.
    static void SetLabels(const std::array<std::string, 26>& labels);
    /// Lets go of everything, as when the window loses the focus.
    static void ReleaseAll();
};

}  // namespace Engine
