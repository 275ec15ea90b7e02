#include <SDL2/SDL.h>

#include "engine/device/window_fixture.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/services/device.h"

namespace Engine {

class WindowEventsTest : public WindowTest {
protected:
    WindowEventsTest() {
        Input::ReleaseAll();
        Step();
    }

    /// What a component sees in the frame after these events.
    template <class Look>
    static void See(std::initializer_list<SDL_Event> events, Look look) {
        for (SDL_Event event : events) SDL_PushEvent(&event);
        looker = look;
        static const bool joined = [] {
            Loop::AddStep(Loop::Stage::Pointers, [] { looker(); });
            return true;
        }();
        static_cast<void>(joined);
        Step();
        looker = [] {};
    }
    static SDL_Event Key(SDL_Scancode code, bool down) {
        SDL_Event event{};
        event.type = down ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.scancode = code;
        return event;
    }
    static SDL_Event Finger(uint32_t type, SDL_FingerID id, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        return event;
    }

private:
    static inline std::function<void()> looker;
};

TEST_F(WindowEventsTest, KeysHaveTheirNames) {
    See({Key(SDL_SCANCODE_W, true), Key(SDL_SCANCODE_AC_BACK, true), Key(SDL_SCANCODE_BACKSPACE, true)}, [] {
        EXPECT_TRUE(Input::WasPressed("W"));
        EXPECT_TRUE(Input::WasPressed("Escape")) << "the back key of a phone";
        EXPECT_EQ(Input::Text(), "\b");
    });
    See({Key(SDL_SCANCODE_W, false)}, [] { EXPECT_TRUE(Input::WasReleased("W") && Input::IsHeld("Escape")); });
}

TEST_F(WindowEventsTest, FingersAreCountedFromZeroAndTheirNumbersReused) {
    See({Finger(SDL_FINGERDOWN, 7001, 0.25f, 0.25f), Finger(SDL_FINGERDOWN, 7002, 0.5f, 0.5f)}, [] {
        ASSERT_EQ(Input::Pointers().size(), 2u);
        EXPECT_EQ(Input::Pointers()[0].Id, 0);
        EXPECT_EQ(Input::Pointers()[0].Position, Vector2(0.25f * float(Screen::Width), 0.75f * float(Screen::Height)));
        EXPECT_EQ(Input::Pointers()[1].Id, 1);
    });
    See({Finger(SDL_FINGERUP, 7001, 0, 0)}, [] { EXPECT_TRUE(Input::Pointers()[0].WasReleased); });
    See({Finger(SDL_FINGERDOWN, 7003, 0, 0)}, [] {
        ASSERT_EQ(Input::Pointers().size(), 2u);
        EXPECT_EQ(Input::Pointers()[1].Id, 0);
    });
}

TEST_F(WindowEventsTest, TheWindowDescribesTheGraphics) {
    EXPECT_TRUE(Device::Current().System.graphicsDeviceVersion.starts_with("OpenGL ES 3"));
    EXPECT_GE(Device::Current().System.maxTextureSize, 2048);
}

}  // namespace Engine
