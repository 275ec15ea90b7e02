/*
 * Calls `Input` directly, without a window or events, to pin down how long its states last. What
 * is set is visible at once, and `Step` ends the frame and with it presses, releases, text and
 * wheel, while held keys stay held.
 */
#include "engine/input/input.h"

#include "engine/test_world.h"

namespace Engine {

class InputTest : public TestWorld {
protected:
    InputTest() {
        Input::ReleaseAll();
        Step();
    }
};

TEST_F(InputTest, PressedAndReleasedHoldForOneFrame) {
    Input::SetKey("W", true);
    EXPECT_TRUE(Input::WasPressed("W") && Input::IsHeld("W") && !Input::WasReleased("W"));
    Step();
    Input::SetKey("W", true);  // a device repeats held keys
    EXPECT_TRUE(!Input::WasPressed("W") && Input::IsHeld("W"));
    Input::SetKey("W", false);
    EXPECT_TRUE(!Input::IsHeld("W") && Input::WasReleased("W"));
    Step();
    EXPECT_FALSE(Input::WasReleased("W"));
}

TEST_F(InputTest, ATapWithinOneFrameIsNotLost) {
    // Down and up come before any step, so one pointer carries both marks and the latest position.
    Input::SetPointer(0, {5, 7}, true);
    Input::SetPointer(0, {6, 7}, false);
    ASSERT_EQ(Input::Pointers().size(), 1u);
    const Input::Pointer finger = Input::Pointers().front();
    EXPECT_TRUE(finger.WasPressed && finger.WasReleased && !finger.Held);
    EXPECT_EQ(finger.Position, Vector2(6, 7));
    Step();
    // A lifted finger is gone with the next frame, unlike the mouse in the next test.
    EXPECT_TRUE(Input::Pointers().empty());
}

TEST_F(InputTest, TheMouseStaysWhenItsButtonIsUp) {
    Input::SetPointer(Input::Mouse, {1, 2}, true);
    EXPECT_TRUE(Input::IsAnyPointerHeld());
    Input::ReleaseAll();
    Step();
    ASSERT_EQ(Input::Pointers().size(), 1u);
    EXPECT_FALSE(Input::IsAnyPointerHeld());
}

TEST_F(InputTest, TextAndWheelAreThoseOfTheFrame) {
    // Typed pieces are joined in order, and a backspace is kept as a character and not applied.
    Input::Type("Дa");
    Input::Type("\b");
    Input::TurnWheel({0, 1});
    EXPECT_EQ(Input::Text(), "Дa\b");
    EXPECT_EQ(Input::Wheel(), Vector2(0, 1));
    Step();
    EXPECT_EQ(Input::Text(), "");
    EXPECT_EQ(Input::Wheel(), Vector2());
}

}  // namespace Engine
