// What the test player sees on the screen, and what he does there.
#include <algorithm>

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/event_system.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "support/player/screen_objects.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

using Engine::EventSystem;
using Engine::Input;

namespace {

// One disabled canvas or fully transparent group on the way up hides everything below it. The
// object's own canvas and group count too, while a disabled group has no say.
bool IsShown(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        const auto* canvas = above->GetComponent<Engine::Canvas>();
        const auto* group = above->GetComponent<Engine::CanvasGroup>();
        if ((canvas && !canvas->Enabled()) || (group && group->Enabled() && group->Alpha() <= 0)) return false;
    }
    return object.IsActive();
}

/// A copy of a template goes by the template's name.
bool IsCalled(const SceneObject& object, std::string_view path) {
    // The path is matched from its end: the last part must be the object's own name, and each part
    // before it may be any ancestor of the one after. "Tanks/Tank024" thus finds Tank024 or its
    // copy, however many objects lie between it and Tanks.
    const size_t slash = path.rfind('/');
    const std::string name(path.substr(slash + 1));
    if (object.Name() != name && object.Name() != name + "(Clone)") return false;
    if (slash == path.npos) return true;
    for (const SceneObject* above = object.Parent(); above; above = above->Parent())
        if (IsCalled(*above, path.substr(0, slash))) return true;
    return false;
}

// An object is within itself. The climb ends with null when `whole` is not above it, so a null on
// either side gives false.
bool IsWithin(const SceneObject* object, const SceneObject* whole) {
    while (object && object != whole) object = object->Parent();
    return object != nullptr;
}

std::string WithoutTags(std::string text) {
    // Opening tags with a value are cut up to their closing bracket, so "<color=red>3</color>"
    // leaves "3". If the bracket is missing, the rest of the text goes, and the search still comes
    // to an end.
    for (const char* tag : {"<b>", "</b>", "<color=", "</color>", "<size=", "</size>"})
        for (size_t at; (at = text.find(tag)) != text.npos;)
            text.erase(at, std::min(text.find('>', at), text.size() - 1) + 1 - at);
    return text;
}

std::vector<Engine::Text*> Readable(std::vector<Engine::Text*> texts) {
    std::erase_if(texts, [](const Engine::Text* text) {
        return !text->IsActive() || text->Content().empty() || text->Color().A <= 0 || !IsShown(*text->Object());
    });
    return texts;
}

std::vector<std::string> WordsOf(const std::vector<Engine::Text*>& texts) {
    std::vector<std::string> words;
    for (const Engine::Text* text : Readable(texts)) words.push_back(WithoutTags(text->Content()));
    return words;
}

/// The pointer meets the object, a part of it, or the control that it is a part of.
bool Meets(SceneObject* hit, SceneObject& object) {
    if (!hit) return false;
    // The second case is for a label on a button: the pointer may hit the button's background,
    // which is not part of the label, but a click there goes to the control that contains both.
    return IsWithin(hit, &object) || IsWithin(&object, EventSystem::Receiver<Engine::PointerClickHandler>(hit));
}

/// What lies above or below the visible part of its list comes to its middle.
void ScrollTo(const SceneObject& object, float height) {
    auto* list = object.GetComponentInParent<Engine::ScrollView>();
    if (!list || !list->Vertical || !list->Content() || !list->Viewport()) return;
    const auto content = list->Content()->WorldCorners(), visible = list->Viewport()->WorldCorners();
    if (height > visible[0].Y && height < visible[2].Y) return;
    // With content 1000 high from Y 0 and a view of 400, `below` is 200 and `hidden` 600. An
    // object at 500 then gives (500 - 0 - 200) / 600 = 0.5, and one at 900 is clamped to 1, as the
    // list cannot go beyond its end. Content that fits into the view has nothing hidden and would
    // make the divisor zero or negative.
    const float below = (visible[2].Y - visible[0].Y) / 2, hidden = content[2].Y - content[0].Y - 2 * below;
    if (hidden > 0)
        list->SetPositionAlong(Engine::Axis::Vertical, std::clamp((height - content[0].Y - below) / hidden, 0.f, 1.f));
}

}  // namespace

std::string PathOf(const SceneObject* object) {
    if (!object) return "nothing";
    return object->Parent() ? PathOf(object->Parent()) + "/" + object->Name() : object->Name();
}

SceneObject* UppermostAt(Vector2 pixel) {
    Engine::PointerEvent pointer;
    pointer.Position = pixel;
    std::vector<Engine::PointerHit> hits;
    EventSystem::RaycastAll(pointer, hits);
    return hits.empty() ? nullptr : hits.front().Object.Get();
}

// A hidden namesake is passed over. Of several that are shown, the first in the order of
// FindComponents is taken, so a longer path is the way to pick one.
SceneObject* TestPlayer::Find(std::string_view name) const {
    for (const Component* component : SceneObject::FindComponents<Component>())
        if (IsCalled(*component->Object(), name) && IsShown(*component->Object())) return component->Object();
    return nullptr;
}

std::vector<std::string> TestPlayer::Texts() const { return WordsOf(SceneObject::FindComponents<Engine::Text>()); }

std::string TestPlayer::TextOf(std::string_view name) const {
    const SceneObject* object = Find(name);
    // Fails instead of returning an empty text, so that a missing object is not mistaken for one
    // without words.
    if (!object) Fail(Engine::Format("The player does not see {0}", name));
    return Engine::Join(" ", WordsOf(object->GetComponentsInChildren<Engine::Text>()));
}

bool TestPlayer::Reads(std::string_view words) const {
    // The words must stand within a single text; a phrase that is split over two labels is not
    // found.
    return std::ranges::any_of(Texts(), [&](const std::string& text) { return text.find(words) != text.npos; });
}

SceneObject& TestPlayer::WaitFor(std::string_view name, float seconds) {
    WaitUntil([&] { return Sees(name); }, seconds, name);
    // Looked up anew and dereferenced, which relies on WaitUntil not returning before the name is
    // seen.
    return *Find(name);
}

void TestPlayer::WaitForText(std::string_view words, float seconds) {
    WaitUntil([&] { return Reads(words); }, seconds, Engine::Format("the words \"{0}\"", words));
}

Vector2 TestPlayer::PlaceOf(const SceneObject& object) const {
    Vector3 middle = object.Position();
    if (const auto* rectangle = object.GetComponent<Engine::Rectangle>()) {
        const auto corners = rectangle->WorldCorners();
        middle = (corners[0] + corners[2]) * 0.5f;
    }
    const Engine::Canvas* canvas = Engine::Canvas::RootOf(object);
    // On an overlay canvas world positions are already pixels. Everything else goes through a
    // camera: that of its canvas, or the main one for things in the scene.
    if (!canvas || canvas->Mode() != Engine::Canvas::RenderMode::Overlay)
        middle = Engine::Require(canvas ? canvas->EventCamera() : Engine::Camera::Main()).WorldToScreen(middle);
    return {middle.X, middle.Y};
}

// Asks `find` anew at each try, because the object may appear, move or be replaced while the
// player waits. Returns the pixel to touch, or fails with the reason.
Vector2 TestPlayer::Reach(const std::function<SceneObject*()>& find, std::string_view what) {
    constexpr float patience = 3;
    // A control must also stand still: what has just appeared is not laid out yet, or still slides in.
    std::optional<Vector2> place;
    const auto isReachable = [&] {
        SceneObject* object = find();
        // `before` is the place at the previous try. It is empty at first and after the object was
        // gone, so a control on a canvas needs at least two tries.
        const auto before = std::exchange(place, object ? std::optional(PlaceOf(*object)) : std::nullopt);
        if (!object) return false;
        // What is covered may only be scrolled out of view: the list is moved, and a later try
        // checks again.
        if (!Meets(UppermostAt(*place), *object)) return ScrollTo(*object, place->Y), false;
        constexpr float mostPixels = 2;
        // Things in the scene have no canvas and need not stand still, as they may move all the
        // time.
        return !Engine::Canvas::RootOf(*object) || (before && (*before - *place).Magnitude() < mostPixels);
    };
    if (Await(isReachable, patience)) return *place;
    if (!find()) Fail(Engine::Format("The player does not see {0}", what));
    Fail(Engine::Format("The player cannot touch {0}: his finger meets {1}", what,
                        PathOf(UppermostAt(PlaceOf(*find())))));
}

void TestPlayer::Tap(std::string_view name) {
    Press(name);
    Release();
}

void TestPlayer::TapTwice(std::string_view name) {
    const Vector2 place = Reach([&] { return Find(name); }, name);
    // All four changes are set before the next frame runs, so no frame comes between the two taps.
    for (const bool held : {true, false, true, false}) Input::SetPointer(0, place, held);
    for (int frames = 0; frames < 3; ++frames) Frame();
}

void TestPlayer::TapText(std::string_view words) {
    // Of several, one that is not covered.
    const auto find = [&] {
        SceneObject* found = nullptr;
        for (const Engine::Text* text : Readable(SceneObject::FindComponents<Engine::Text>())) {
            // The whole text must be equal, unlike in Reads, which is content with a part.
            if (WithoutTags(text->Content()) != words) continue;
            found = text->Object();
            // If every match is covered, the last one is returned all the same, so that Reach can
            // scroll to it or tell what is in the way.
            if (Meets(UppermostAt(PlaceOf(*found)), *found)) break;
        }
        return found;
    };
    TapAt(Reach(find, Engine::Format("\"{0}\"", words)));
}

void TestPlayer::TapAt(Vector2 pixel) {
    PressAt(pixel);
    Release();
}

void TestPlayer::Drag(std::string_view name, Vector2 pixels) {
    Press(name);
    MoveBy(pixels);
    Release();
}

void TestPlayer::Press(std::string_view name, int finger) {
    PressAt(Reach([&] { return Find(name); }, name), finger);
}

void TestPlayer::PressAt(Vector2 pixel, int finger) {
    // The place is remembered for each finger: MoveBy goes on from it, and Release lifts the
    // finger there.
    Input::SetPointer(finger, fingers_[finger] = pixel, true);
    Frame();
}

void TestPlayer::MoveBy(Vector2 pixels, int finger) {
    constexpr int steps = 4;
    // Each step is a frame of its own, so a drag of 100 pixels arrives as four moves of 25.
    // PressAt updates the finger's place, and so the steps add up.
    for (int step = 0; step < steps; ++step) PressAt(fingers_[finger] + pixels * (1.f / steps), finger);
}

void TestPlayer::Release(int finger) {
    Input::SetPointer(finger, fingers_[finger], false);
    Frame();
    Frame();  // for what the click has set going
}

void TestPlayer::PressKey(std::string_view key, float seconds) {
    Input::SetKey(key, true);
    // The key is down for at least this frame, even when `seconds` is 0.
    Frame();
    Wait(seconds);
    Input::SetKey(key, false);
    Frame();
}

void TestPlayer::Type(std::string_view text) {
    Input::Type(text);
    Frame();
}

}  // namespace Vornholt::Game::Client
