#include "engine/input/input.h"

#include <algorithm>
#include <utility>

#include "engine/core/loop.h"

namespace Engine {

namespace {

struct Key {
    std::string Name;
    bool Held = false, WasPressed = false, WasReleased = false;
};

struct AxisValue {
    std::string Name;
    float Value = 0;
};

/// Only what is not at rest, so that the lists stay short.
struct InputState {
    std::vector<Key> Keys;
    std::vector<AxisValue> Axes;
    std::vector<Input::Pointer> Pointers, PointerChanges;
    Vector2 Wheel;
    std::string Text;
    bool TextWanted = false;
    std::array<std::string, 26> Labels;  // of the keys "A" to "Z"; empty where they are the same
};

InputState& State() {
    static auto& state = *new InputState;
    return state;
}

template <class Item, class Id>
Item* Find(std::vector<Item>& items, Id Item::*member, const auto& id) {
    const auto found = std::ranges::find(items, id, member);
    return found == items.end() ? nullptr : &*found;
}

void Press(auto& item, bool held) {
    item.WasPressed |= held && !item.Held;
    item.WasReleased |= !held && item.Held;
    item.Held = held;
}

void EndFrame() {
    InputState& state = State();
    for (Key& key : state.Keys) key.WasPressed = key.WasReleased = false;
    for (Input::Pointer& pointer : state.Pointers) pointer.WasPressed = pointer.WasReleased = false;
    std::erase_if(state.Keys, [](const Key& key) { return !key.Held; });
    std::erase_if(state.Pointers, [](const Input::Pointer& p) { return !p.Held && p.Id != Input::Mouse; });
    state.PointerChanges.clear();
    state.Wheel = {};
    state.Text.clear();
}

const bool added = [] {
    Loop::AddStep(Loop::Stage::FrameEnd, EndFrame);
    return true;
}();

}  // namespace

bool Input::WasPressed(std::string_view key) {
    const Key* found = Find(State().Keys, &Key::Name, key);
    return found && found->WasPressed;
}

bool Input::IsHeld(std::string_view key) {
    const Key* found = Find(State().Keys, &Key::Name, key);
    return found && found->Held;
}

bool Input::WasReleased(std::string_view key) {
    const Key* found = Find(State().Keys, &Key::Name, key);
    return found && found->WasReleased;
}

float Input::Axis(std::string_view name) {
    const AxisValue* found = Find(State().Axes, &AxisValue::Name, name);
    return found ? found->Value : 0;
}

const std::vector<Input::Pointer>& Input::Pointers() { return State().Pointers; }

const std::vector<Input::Pointer>& Input::PointerChanges() { return State().PointerChanges; }

bool Input::IsAnyPointerHeld() { return std::ranges::any_of(State().Pointers, &Pointer::Held); }

bool Input::IsUsed() {
    const InputState& state = State();
    const auto isUsed = [](const auto& item) { return item.Held || item.WasPressed; };
    return std::ranges::any_of(state.Keys, isUsed) || std::ranges::any_of(state.Pointers, isUsed) ||
           std::ranges::any_of(state.Axes, [](const AxisValue& axis) { return axis.Value != 0; }) ||
           state.Wheel != Vector2() || !state.Text.empty();
}

Vector2 Input::Wheel() { return State().Wheel; }

const std::string& Input::Text() { return State().Text; }
void Input::SetTextWanted(bool wanted) { State().TextWanted = wanted; }
bool Input::IsTextWanted() { return State().TextWanted; }

std::string_view Input::LabelOf(std::string_view key) {
    if (key.size() != 1 || key[0] < 'A' || key[0] > 'Z') return key;
    const std::string& label = State().Labels[size_t(key[0] - 'A')];
    return label.empty() ? key : label;
}

void Input::SetKey(std::string_view key, bool held) {
    auto& keys = State().Keys;
    Key* found = Find(keys, &Key::Name, key);
    if (!found) found = &keys.emplace_back(Key{std::string(key)});
    Press(*found, held);
}

void Input::SetAxis(std::string_view name, float value) {
    auto& axes = State().Axes;
    AxisValue* found = Find(axes, &AxisValue::Name, name);
    if (!found) found = &axes.emplace_back(AxisValue{std::string(name)});
    found->Value = value;
}

void Input::SetPointer(int id, Vector2 position, bool held) {
    auto& pointers = State().Pointers;
    Pointer* found = Find(pointers, &Pointer::Id, id);
    if (!found) found = &pointers.emplace_back(Pointer{id});
    found->Position = position;
    if (held != found->Held) State().PointerChanges.push_back({id, position, held, held, !held});
    Press(*found, held);
}

void Input::TurnWheel(Vector2 turns) { State().Wheel += turns; }

void Input::Type(std::string_view text) { State().Text += text; }

void Input::SetLabels(const std::array<std::string, 26>& labels) {
    if (std::exchange(State().Labels, labels) != labels) OnLabelsChanged.RaiseGuarded();
}

void Input::ReleaseAll() {
    InputState& state = State();
    for (Key& key : state.Keys) Press(key, false);
    for (Pointer& pointer : state.Pointers) SetPointer(pointer.Id, pointer.Position, false);
    state.Axes.clear();
}

}  // namespace Engine
