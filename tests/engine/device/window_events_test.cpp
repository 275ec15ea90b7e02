/*
 * Hands made-up SDL events to `ReadWindowEvent` and checks what `Input` makes of them. `See`
 * carries each test: it delivers the events, stores the checks in `looker`, and steps the world,
 * during which the loop calls them in its Pointers stage. `Input` keeps held keys, fingers and
 * axes between calls of `See`, so later calls in a test build on earlier ones. The constructor
 * lets go of what a previous test has held.
 */
#include <SDL2/SDL.h>

#include <cstring>

#include "engine/core/scene_object.h"
#include "engine/device/window_events.h"
#include "engine/device/window_fixture.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/services/device.h"

namespace Engine {

class WindowEventsTest : public WindowTest {
protected:
    WindowEventsTest() {
        Input::ReleaseAll();
        // A release is visible until the frame ends, so this step keeps it out of the test's first
        // frame.
        Step();
    }

    /// What a component sees in the frame after these events. They do not pass through the window's library: it may be
    /// a layer over its successor, which does not translate events that are made up.
    template <class Look>
    static void See(std::initializer_list<SDL_Event> events, Look look) {
        for (const SDL_Event& event : events) ReadWindowEvent(SDL_GL_GetCurrentWindow(), event);
        // Set before the step joins the loop, since the loop calls whatever is stored here.
        looker = look;
        static const bool joined = [] {
            Loop::AddStep(Loop::Stage::Pointers, [] { looker(); });
            return true;
        }();
        static_cast<void>(joined);
        Step();
        // The step stays in the loop, so the finished checks are replaced by nothing; otherwise
        // they would run again in later frames.
        looker = [] {};
    }
    // Only the scancode is filled in. The symbol and the modifiers stay zero unless a test sets
    // them.
    static SDL_Event Key(SDL_Scancode code, bool down) {
        SDL_Event event{};
        event.type = down ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.scancode = code;
        return event;
    }
    static SDL_Event PadAxis(SDL_GameControllerAxis axis, int16_t value, SDL_JoystickID pad = 0) {
        SDL_Event event{};
        event.type = SDL_CONTROLLERAXISMOTION;
        event.caxis.which = pad;
        event.caxis.axis = uint8_t(axis);
        event.caxis.value = value;
        return event;
    }
    // SDL gives the place as shares of the window, counted from its upper left corner.
    static SDL_Event Finger(uint32_t type, SDL_FingerID id, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        return event;
    }
    /// Without the mouse, which stays once it has moved.
    static std::vector<Input::Pointer> Fingers() {
        std::vector<Input::Pointer> fingers = Input::Pointers();
        std::erase_if(fingers, [](const Input::Pointer& pointer) { return pointer.Id == Input::Mouse; });
        return fingers;
    }

private:
    // Calling an empty function would throw, so its idle state is a lambda that does nothing.
    static inline std::function<void()> looker;
};

TEST_F(WindowEventsTest, KeysHaveTheirNames) {
    // Of these three keys only Backspace leaves a character in the text.
    See({Key(SDL_SCANCODE_W, true), Key(SDL_SCANCODE_AC_BACK, true), Key(SDL_SCANCODE_BACKSPACE, true)}, [] {
        EXPECT_TRUE(Input::WasPressed("W"));
        EXPECT_TRUE(Input::WasPressed("Escape")) << "the back key of a phone";
        EXPECT_EQ(Input::Text(), "\b");
    });
    // Escape has not been let go since the last call, so it is still held.
    See({Key(SDL_SCANCODE_W, false)}, [] { EXPECT_TRUE(Input::WasReleased("W") && Input::IsHeld("Escape")); });
}

TEST_F(WindowEventsTest, ACopiedNameIsPastedWhereTextIsWanted) {
    // The tab arrives as a space and the line end is dropped, which leaves "Ann 7".
    SDL_SetClipboardText("Ann\t7\r\n");
    // All three are the same key of the keyboard. The Russian one has another symbol, so pasting
    // cannot depend on the symbol alone; the last one lacks Ctrl and must not paste.
    SDL_Event latin = Key(SDL_SCANCODE_V, true), russian = latin, alone = latin;
    latin.key.keysym.sym = alone.key.keysym.sym = SDLK_v;
    russian.key.keysym.sym = 0x43c;  // м
    latin.key.keysym.mod = russian.key.keysym.mod = KMOD_LCTRL;
    See({latin}, [] { EXPECT_EQ(Input::Text(), ""); });
    Input::SetTextWanted(true);
    See({latin}, [] { EXPECT_EQ(Input::Text(), "Ann 7"); });
    See({russian}, [] { EXPECT_EQ(Input::Text(), "Ann 7"); });
    See({alone}, [] { EXPECT_EQ(Input::Text(), ""); });
    // The wish for text is shared by all tests and would outlast this one.
    Input::SetTextWanted(false);
}

TEST_F(WindowEventsTest, FingersAreCountedFromZeroAndTheirNumbersReused) {
    // The numbers of SDL become 0 and 1 in order of arrival. A height of 0.25 from above is 0.75
    // from below.
    See({Finger(SDL_FINGERDOWN, 7001, 0.25f, 0.25f), Finger(SDL_FINGERDOWN, 7002, 0.5f, 0.5f)}, [] {
        ASSERT_EQ(Fingers().size(), 2u);
        EXPECT_EQ(Fingers()[0].Id, 0);
        EXPECT_EQ(Fingers()[0].Position, Vector2(0.25f * float(Screen::Width), 0.75f * float(Screen::Height)));
        EXPECT_EQ(Fingers()[1].Id, 1);
    });
    // A lifted finger stays in the list for the frame in which it goes up.
    See({Finger(SDL_FINGERUP, 7001, 0, 0)}, [] { EXPECT_TRUE(Fingers()[0].WasReleased); });
    // Number 0 is free again and goes to the new finger, which still stands last in the list: a
    // place in the list is not a number.
    See({Finger(SDL_FINGERDOWN, 7003, 0, 0)}, [] {
        ASSERT_EQ(Fingers().size(), 2u);
        EXPECT_EQ(Fingers()[1].Id, 0);
    });
    // Lifts both, so that no number stays taken for the tests that follow.
    See({Finger(SDL_FINGERUP, 7002, 0, 0), Finger(SDL_FINGERUP, 7003, 0, 0)}, [] {});
}

TEST_F(WindowEventsTest, TheMouseIsAPointerThatCountsFromBelow) {
    SDL_Event motion{}, wheel{}, text{};
    motion.type = SDL_MOUSEMOTION;
    motion.motion.x = 10;
    motion.motion.y = 20;
    // The motion itself reports the left button as down, and that is enough for a press.
    motion.motion.state = SDL_BUTTON_LMASK;
    wheel.type = SDL_MOUSEWHEEL;
    wheel.wheel.preciseY = -1;
    text.type = SDL_TEXTINPUT;
    std::strcpy(text.text.text, "ж");
    See({motion, wheel, text}, [] {
        ASSERT_EQ(Input::Pointers().size(), 1u);
        const Input::Pointer& mouse = Input::Pointers()[0];
        EXPECT_EQ(mouse.Id, Input::Mouse);
        // Rows are counted from 0, so row 20 from above is row Height - 1 - 20 from below: 159 in
        // a window 180 high.
        EXPECT_EQ(mouse.Position, Vector2(10, float(Screen::Height) - 21));
        EXPECT_TRUE(mouse.WasPressed && Input::IsAnyPointerHeld());
        EXPECT_EQ(Input::Wheel().Y, -1);
        EXPECT_EQ(Input::Text(), "ж");
    });
}

TEST_F(WindowEventsTest, PadsHaveNamedButtonsAndAxesThatRest) {
    SDL_Event button{};
    button.type = SDL_CONTROLLERBUTTONDOWN;
    button.cbutton.button = SDL_CONTROLLER_BUTTON_X;
    // 2000 of 32767 is about 0.06 and counts as rest. SDL counts the vertical axis downwards, so
    // -32768 is up, and it must give exactly 1 although it is a little more than the positive
    // range.
    See({button, PadAxis(SDL_CONTROLLER_AXIS_LEFTX, 2000), PadAxis(SDL_CONTROLLER_AXIS_LEFTY, -32768),
         PadAxis(SDL_CONTROLLER_AXIS_RIGHTX, -32768)},
        [] {
            EXPECT_TRUE(Input::WasPressed("PadX"));
            EXPECT_EQ(Input::Axis("Horizontal"), 0);
            EXPECT_EQ(Input::Axis("Vertical"), 1) << "up";
            EXPECT_EQ(Input::Axis("RightHorizontal"), -1);
        });
}

TEST_F(WindowEventsTest, AButtonWithoutAnyUseShowsThatAPersonIsThere) {
    SDL_Event mouse{}, pad{};
    mouse.type = SDL_MOUSEBUTTONDOWN;
    mouse.button.button = SDL_BUTTON_RIGHT;
    pad.type = SDL_CONTROLLERBUTTONDOWN;
    pad.cbutton.button = SDL_CONTROLLER_BUTTON_DPAD_UP;
    // Neither event is followed by its release; `ReleaseAll` has to end the use, as the empty
    // frame shows.
    for (SDL_Event event : {mouse, pad}) {
        See({event}, [] { EXPECT_TRUE(Input::IsUsed()); });
        Input::ReleaseAll();
        See({}, [] { EXPECT_FALSE(Input::IsUsed()); });
    }
}

TEST_F(WindowEventsTest, APadThatLiesAsideDoesNotLetGoOfAnothersStick) {
    constexpr SDL_JoystickID held = 4, aside = 5;
    // A value of 300 is about 0.01, within rest, so the second pad does not overwrite the full
    // push of the first.
    See({PadAxis(SDL_CONTROLLER_AXIS_LEFTX, 32767, held), PadAxis(SDL_CONTROLLER_AXIS_LEFTX, 300, aside)},
        [] { EXPECT_EQ(Input::Axis("Horizontal"), 1); });
    // A push beyond rest gives the axis to the other pad. Its return to zero then counts, though
    // the first pad has not reported anything new.
    See({PadAxis(SDL_CONTROLLER_AXIS_LEFTX, -32768, aside), PadAxis(SDL_CONTROLLER_AXIS_LEFTX, 0, aside)},
        [] { EXPECT_EQ(Input::Axis("Horizontal"), 0) << "he has picked it up"; });
}

TEST_F(WindowEventsTest, ARussianAndAnEnglishLayoutNameTheKeysAlike) {
    // Done before subscribing, so that this call is not counted as a change.
    Input::SetLabels({});  // the Russian one, see `ReadKeyLabels`
    int changes = 0;
    const Subscription listening = Input::OnLabelsChanged.Subscribe([&] { ++changes; });
    SDL_Event event{};
    event.type = SDL_KEYMAPCHANGED;
    See({event}, [] {});
    EXPECT_EQ(changes, 0) << "all texts would be built anew while he chats";
}

TEST_F(WindowEventsTest, WhoLosesTheFocusLetsGoOfEverything) {
    struct Listener : Component {
        void OnFocus(bool focused) override { Focused = focused; }
        bool Focused = true;
    };
    const auto* listener = SceneObject::Create("Listener")->AddComponent<Listener>();
    SDL_Event lost{};
    lost.type = SDL_WINDOWEVENT;
    lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    See({Key(SDL_SCANCODE_W, true)}, [] { EXPECT_TRUE(Input::IsHeld("W")); });
    // No key-up event has come; the loss of the focus alone must produce the release.
    See({lost}, [] { EXPECT_TRUE(!Input::IsHeld("W") && Input::WasReleased("W")); });
    EXPECT_FALSE(listener->Focused);
}

TEST_F(WindowEventsTest, TheWindowDescribesTheGraphics) {
    EXPECT_TRUE(Device::Current().System.graphicsDeviceVersion.starts_with("OpenGL ES 3"));
    // OpenGL ES 3 promises textures of at least this size.
    EXPECT_GE(Device::Current().System.maxTextureSize, 2048);
}

}  // namespace Engine
