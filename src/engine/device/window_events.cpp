#include "engine/device/window_events.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <array>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/services/phone.h"

namespace Engine {

namespace {

/// The system's numbers of the fingers on the screen; the place in the list is ours.
std::vector<SDL_FingerID> fingers;
constexpr SDL_FingerID noFinger = -1;

int FingerNumber(SDL_FingerID id) {
    auto place = std::ranges::find(fingers, id);
    if (place == fingers.end()) place = std::ranges::find(fingers, noFinger);
    if (place == fingers.end()) place = fingers.insert(place, noFinger);
    *place = id;
    return int(place - fingers.begin());
}

void ReadFinger(const SDL_TouchFingerEvent& event) {
    const int number = FingerNumber(event.fingerId);
    const Vector2 position{event.x * float(Screen::Width), (1 - event.y) * float(Screen::Height)};
    const bool lifted = event.type == SDL_FINGERUP;
    Input::SetPointer(number, position, !lifted);
    if (lifted) fingers[size_t(number)] = noFinger;
}

/// The mouse counts in points, which may hold several pixels.
void ReadMouse(SDL_Window* window, int x, int y, bool held) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const float scale = float(Screen::Width) / float(std::max(width, 1));
    Input::SetPointer(Input::Mouse, {float(x) * scale, float(Screen::Height) - 1 - float(y) * scale}, held);
}

/// A layout without Latin letters has the V where most keyboards have it.
bool MeansPaste(const SDL_Keysym& key) {
    const bool isV = key.sym == SDLK_v || (key.sym > 0x7f && key.scancode == SDL_SCANCODE_V);
    return isV && (key.mod & (KMOD_CTRL | KMOD_GUI)) && !(key.mod & KMOD_ALT);
}

/// As one line. A break at its end, which often comes along with a copied name, must not confirm it.
void TypeClipboard() {
    const std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), SDL_free);
    std::string text = copied ? copied.get() : "";
    const auto isBreak = [](char byte) { return uint8_t(byte) < ' ' || byte == '\x7f'; };
    while (!text.empty() && isBreak(text.back())) text.pop_back();
    std::ranges::replace_if(text, isBreak, ' ');
    Input::Type(text);
}

void ReadKey(const SDL_KeyboardEvent& event) {
    const bool down = event.type == SDL_KEYDOWN;
    // By their place on the keyboard, so that steering works in every language.
    const SDL_Scancode code = event.keysym.scancode;
    Input::SetKey(code == SDL_SCANCODE_AC_BACK ? "Escape" : SDL_GetScancodeName(code), down);
    if (!down) return;
    if (Input::IsTextWanted() && MeansPaste(event.keysym)) TypeClipboard();
    switch (code) {
        case SDL_SCANCODE_BACKSPACE:
            Input::Type("\b");
            break;
        case SDL_SCANCODE_DELETE:
            Input::Type("\x7f");
            break;
        case SDL_SCANCODE_RETURN:
        case SDL_SCANCODE_KP_ENTER:
            Input::Type("\n");
            break;
        case SDL_SCANCODE_PAUSE: {
            static bool paused = false;
            if (!event.repeat) Loop::SetPaused(paused = !paused);
            break;
        }
        default:
            break;
    }
}

/// Of the mouse or a pad. They do nothing but show that a person is there.
constexpr const char* otherButton = "Other Button";

struct PadName {
    int Code;
    const char* Name;
};
constexpr PadName padButtons[] = {
    {SDL_CONTROLLER_BUTTON_A, "PadA"},
    {SDL_CONTROLLER_BUTTON_B, "PadB"},
    {SDL_CONTROLLER_BUTTON_X, "PadX"},
    {SDL_CONTROLLER_BUTTON_Y, "PadY"},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, "PadLeftShoulder"},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, "PadRightShoulder"},
    {SDL_CONTROLLER_BUTTON_START, "PadStart"},
    {SDL_CONTROLLER_BUTTON_BACK, "PadBack"},
};
constexpr PadName padAxes[] = {
    {SDL_CONTROLLER_AXIS_LEFTX, "Horizontal"},        {SDL_CONTROLLER_AXIS_LEFTY, "Vertical"},
    {SDL_CONTROLLER_AXIS_RIGHTX, "RightHorizontal"},  {SDL_CONTROLLER_AXIS_RIGHTY, "RightVertical"},
    {SDL_CONTROLLER_AXIS_TRIGGERLEFT, "LeftTrigger"}, {SDL_CONTROLLER_AXIS_TRIGGERRIGHT, "RightTrigger"},
};

void ReadPadAxis(const SDL_ControllerAxisEvent& event) {
    const auto* axis = std::ranges::find(padAxes, int(event.axis), &PadName::Code);
    if (axis == std::end(padAxes)) return;
    const bool isVertical = event.axis == SDL_CONTROLLER_AXIS_LEFTY || event.axis == SDL_CONTROLLER_AXIS_RIGHTY;
    const float value = float(event.value) / (event.value < 0 ? 32768.f : 32767.f);
    constexpr float rest = 0.12f;  // sticks never come back quite to the middle
    const bool isAtRest = std::abs(value) < rest;
    // The noise of a second pad, which lies beside the player, would let go of the stick that he holds.
    static SDL_JoystickID pushedBy[SDL_CONTROLLER_AXIS_MAX];
    if (isAtRest && event.which != pushedBy[event.axis]) return;
    pushedBy[event.axis] = event.which;
    Input::SetAxis(axis->Name, isAtRest ? 0 : isVertical ? -value : value);
}

bool hasFocus = true, hasLostPicture = false;

void ReadWindow(const SDL_WindowEvent& event) {
    hasLostPicture = true;
    if (event.event != SDL_WINDOWEVENT_FOCUS_GAINED && event.event != SDL_WINDOWEVENT_FOCUS_LOST) return;
    hasFocus = event.event == SDL_WINDOWEVENT_FOCUS_GAINED;
    if (!hasFocus) Input::ReleaseAll();
    Loop::SetFocused(hasFocus);
}

}  // namespace

void ReadKeyLabels() {
    std::array<std::string, 26> labels;
    bool isLatin = false;
    for (size_t i = 0; i < labels.size(); ++i) {
        const SDL_Keycode letter = SDL_GetKeyFromScancode(SDL_Scancode(SDL_SCANCODE_A + i));
        if (letter != SDL_Keycode(SDLK_a + i)) labels[i] = ToUpper(SDL_GetKeyName(letter));
        isLatin |= letter >= SDLK_a && letter <= SDLK_z;
    }
    // A keyboard for another alphabet, such as a Russian one, bears the English letters beside its own.
    if (!isLatin) labels = {};
    Input::SetLabels(labels);
}

void ReadWindowEvent(SDL_Window* window, const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            Loop::Quit();
            break;
        case SDL_WINDOWEVENT:
            ReadWindow(event.window);
            break;
        case SDL_APP_LOWMEMORY:
            PhoneServices::Current().OnLowMemory.RaiseGuarded();
            break;
        case SDL_APP_DIDENTERBACKGROUND:
            Loop::SetPaused(true);
            break;
        case SDL_APP_WILLENTERFOREGROUND:
            Loop::SetPaused(false);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            ReadKey(event.key);
            break;
        case SDL_KEYMAPCHANGED:
            ReadKeyLabels();
            break;
        case SDL_TEXTINPUT:
            Input::Type(event.text.text);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            ReadFinger(event.tfinger);
            break;
        case SDL_MOUSEMOTION:
            ReadMouse(window, event.motion.x, event.motion.y, event.motion.state & SDL_BUTTON_LMASK);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) {
                ReadMouse(window, event.button.x, event.button.y, event.type == SDL_MOUSEBUTTONDOWN);
            } else {
                Input::SetKey(otherButton, event.type == SDL_MOUSEBUTTONDOWN);
            }
            break;
        case SDL_MOUSEWHEEL:
            Input::TurnWheel({event.wheel.preciseX, event.wheel.preciseY});
            break;
        case SDL_CONTROLLERDEVICEADDED:
            SDL_GameControllerOpen(event.cdevice.which);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: {
            const auto* button = std::ranges::find(padButtons, int(event.cbutton.button), &PadName::Code);
            Input::SetKey(button != std::end(padButtons) ? button->Name : otherButton,
                          event.type == SDL_CONTROLLERBUTTONDOWN);
            break;
        }
        case SDL_CONTROLLERAXISMOTION:
            ReadPadAxis(event.caxis);
            break;
        default:
            break;
    }
}

bool HasFocus() { return hasFocus; }
bool HasLostPicture() { return std::exchange(hasLostPicture, false); }

void ReadWindowEvents(SDL_Window* window) {
    SDL_GL_GetDrawableSize(window, &Screen::Width, &Screen::Height);
    SDL_Event event;
    while (SDL_PollEvent(&event)) ReadWindowEvent(window, event);
    if (Input::IsTextWanted() != bool(SDL_IsTextInputActive())) {
        Input::IsTextWanted() ? SDL_StartTextInput() : SDL_StopTextInput();
    }
}

}  // namespace Engine
