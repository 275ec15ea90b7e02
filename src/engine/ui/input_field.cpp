/*
 * Lets the player edit a line of UTF-8 text that a label shows. A tap begins writing; from then on
 * each frame moves the caret, applies the typed characters and blinks the caret, until a press
 * outside, a line break or the loss of interactability ends it. The caret is a byte offset that
 * has to stand at the start of a character or behind the text, and `Show` brings label,
 * placeholder and caret in line with the content.
 */
#include "engine/ui/input_field.h"

#include <algorithm>
#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Engine {

namespace {

static_assert(Registered<InputField>);

constexpr float caretWidth = 2;
constexpr float blinkSeconds = 0.5f;

// In UTF-8 the bytes after the first of a character have the top bits 10.
bool IsWithinCharacter(char byte) { return (byte & 0xc0) == 0x80; }

/// The field that was tapped last. The one before it ends later in the same frame, and must leave text input on.
const InputField* latestWriter = nullptr;

}  // namespace

void InputField::SetSilently(const std::string& content) {
    // A caret behind the text stays behind it: a field may begin before its text has come.
    caretAt_ = caretAt_ == content_.size() ? content.size() : std::min(caretAt_, content.size());
    // The kept offset may now lie inside a character, so it steps back to its start: a caret at 2
    // in "abc" moves to 1 when the text becomes "aéb", where é takes bytes 1 and 2.
    content_ = content;
    while (caretAt_ > 0 && caretAt_ < content_.size() && IsWithinCharacter(content_[caretAt_])) --caretAt_;
    Show();
}

void InputField::SetContent(const std::string& content) {
    if (content == content_) return;
    SetSilently(content);
    Changed.Raise(content_);
}

// ---- Writing ----

void InputField::Begin() {
    if (!Interactable() || !IsActive()) return;
    isWriting_ = true;
    writingSince_ = Time::GameTime();
    caretAt_ = content_.size();
    latestWriter = this;
    Input::SetTextWanted(true);
    Show();
}

void InputField::End() {
    // Writing is over before `Ended` is raised, so a listener that calls `End` again changes
    // nothing.
    if (!std::exchange(isWriting_, false)) return;
    if (latestWriter == this) Input::SetTextWanted(false);
    Show();
    Ended.Raise(content_);
}

void InputField::OnPointerClick(PointerEvent& event) {
    if (!isWriting_) Begin();
    // `Begin` may have refused.
    if (!isWriting_ || !label_) return;
    const Rectangle& place = Rectangle::Of(*label_->Object());
    if (const auto point = place.ToLocal(event.Position, event.PressCamera.Get())) {
        // Measured from the left edge of the label itself, which `PlaceCaret` moves when the text
        // is long.
        caretAt_ = label_->ByteAt(point->X - place.Rect().X);
        Show();
    }
}

void InputField::OnFrame() {
    if (!isWriting_) return;
    const Canvas* canvas = Canvas::RootOf(*Object());
    const Camera* camera = canvas ? canvas->EventCamera() : nullptr;
    const bool isLeft = std::ranges::any_of(Input::Pointers(), [&](const Input::Pointer& pointer) {
        return pointer.WasPressed && !Rectangle::Of(*Object()).Contains(pointer.Position, camera);
    });
    if (isLeft || !Interactable()) return End();
    // The caret moves first, so text typed in the same frame goes in at its new place.
    MoveCaret();
    if (!Input::Text().empty()) Write(Input::Text());
    if (caret_) {
        // Shown for the first half of each second: after 1.2 seconds the rest is 0.2 and it shows,
        // after 1.7 it is 0.7 and it hides. `Write` may have ended the writing, hence the second
        // test.
        const float shown = std::fmod(Time::GameTime() - writingSince_, 2 * blinkSeconds);
        caret_->SetEnabled(isWriting_ && shown < blinkSeconds);
    }
}

size_t InputField::Next(size_t byte) const {
    if (byte < content_.size()) ++byte;
    while (byte < content_.size() && IsWithinCharacter(content_[byte])) ++byte;
    return byte;
}

size_t InputField::Previous(size_t byte) const {
    if (byte > 0) --byte;
    while (byte > 0 && IsWithinCharacter(content_[byte])) --byte;
    return byte;
}

void InputField::MoveCaret() {
    const size_t before = caretAt_;
    if (Input::WasPressed("Left")) caretAt_ = Previous(caretAt_);
    if (Input::WasPressed("Right")) caretAt_ = Next(caretAt_);
    if (Input::WasPressed("Home")) caretAt_ = 0;
    if (Input::WasPressed("End")) caretAt_ = content_.size();
    if (caretAt_ != before) Show();
}

void InputField::Write(std::string typed) {
    // Kept to raise `Changed` once for all that was typed in a frame, and not at all if the text
    // ends up the same.
    const std::string before = content_;
    bool isConfirmed = false;
    for (size_t i = 0; i < typed.size() && !isConfirmed;) {
        size_t end = i + 1;
        while (end < typed.size() && IsWithinCharacter(typed[end])) ++end;
        const std::string letter = typed.substr(i, end - i);
        i = end;
        if (letter == "\n") {
            // Whatever was typed after the line break is dropped.
            isConfirmed = true;
        } else if (letter == "\b") {
            // At the start of the text `Previous` stays at 0, so nothing is erased; `Next` does
            // the same for deleting at the end.
            const size_t from = Previous(caretAt_);
            content_.erase(from, caretAt_ - from);
            caretAt_ = from;
        } else if (letter == "\x7f") {
            content_.erase(caretAt_, Next(caretAt_) - caretAt_);
        } else if (static_cast<unsigned char>(letter[0]) >= ' ') {
            // The limit counts characters, not bytes, and 0 or less means none. A letter beyond it
            // is skipped, but a later backspace in the same input still works.
            const auto length = std::ranges::count_if(content_, [](char byte) { return !IsWithinCharacter(byte); });
            if (limit_ > 0 && length >= limit_) continue;
            content_.insert(caretAt_, letter);
            caretAt_ += letter.size();
        }
    }
    // Blinking starts over, so the caret is visible right after a key.
    writingSince_ = Time::GameTime();
    Show();
    if (content_ != before) Changed.Raise(content_);
    if (!isConfirmed) return;
    // Listeners hear `Changed`, then `Ended`, then `Confirmed`, when the field no longer writes.
    End();
    Confirmed.Raise();
}

// ---- Look ----

void InputField::Show() {
    if (label_) label_->SetContent(content_);
    if (placeholder_) placeholder_->SetEnabled(content_.empty() && !isWriting_);
    if (caret_) caret_->SetEnabled(isWriting_);
    PlaceCaret();
}

void InputField::PlaceCaret() {
    if (!label_ || !caret_) return;
    Rectangle& place = Rectangle::Of(*label_->Object());
    const float caret = label_->PlaceOf(caretAt_), room = place.Size().X - caretWidth;
    // Moves a long text to the left until the caret fits. In a label 100 wide the room is 98: a
    // caret at 150 moves the label by -52, one at 40 leaves it at 0.
    place.SetAnchoredPosition({std::min(0.f, room - caret), place.AnchoredPosition().Y});

    // Read after the label has moved, since the caret's line has to follow it. The position counts
    // from the lower left corner of the field, where `OnWake` anchors the line.
    const Rect text = place.BoundsIn(*Object()), own = Rectangle::Of(*Object()).Rect();
    Rectangle& line = Rectangle::Of(*caret_->Object());
    line.SetAnchoredPosition({text.X + caret - own.X, text.Y + text.Height / 2 - own.Y});
    line.SetSizeDelta({caretWidth, label_->Size() * 1.2f});
}

void InputField::OnWake() {
    const std::string name = Object()->Name() + " Input Caret";
    // A caret that is already among the children is used again instead of adding a second one.
    SceneObject* caret = Object()->FindChild(name);
    if (!caret) caret = SceneObject::Create(name, Object());
    auto& line = Rectangle::Of(*caret);
    line.SetAnchors({0, 0}, {0, 0});
    line.SetPivot({0, 0.5f});
    auto* image = caret->GetComponent<Image>();
    if (!image) image = caret->AddComponent<Image>();
    image->TakesHits = false;
    caret_ = image;
    if (!label_) return;
    label_->SetMarkup(false);
    image->SetColor(label_->Color());
}

void InputField::OnEnable() {
    Control::OnEnable();
    Show();
}

void InputField::OnDisable() {
    Control::OnDisable();
    // Unlike `End`, this stops writing without raising `Ended`.
    if (std::exchange(isWriting_, false) && latestWriter == this) Input::SetTextWanted(false);
}

}  // namespace Engine
