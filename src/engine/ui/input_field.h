#pragma once

#include <string>

#include "engine/ui/control.h"
#include "engine/ui/widget_event.h"

namespace Engine {

class Image;
class Text;

/// One line that the player writes. A click begins it; confirming or touching something else ends it.
class InputField : public Control, public PointerClickHandler {
public:
    const std::string& Content() const { return content_; }
    void SetContent(const std::string& content);
    /// Without an event.
    void SetSilently(const std::string& content);

    /// The new text, changed by the player or by code.
    WidgetEvent<const std::string&> Changed;
    WidgetEvent<const std::string&> Ended;
    /// After `Ended`, by the enter key. A listener may begin the next line.
    WidgetEvent<> Confirmed;

    void Begin();
    void End();

    void OnPointerClick(PointerEvent& event) override;
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Extends<InputField, Control>);
        f("Text", &InputField::content_);
        f("Writing", &InputField::label_);
        f(Member<&InputField::placeholder_>);
        f(Member<&InputField::limit_>);
        f(Member<&InputField::Changed>);
        f(Member<&InputField::Ended>);
        f(Member<&InputField::Confirmed>);
    }

private:
    /// What was typed in this frame.
    void Write(std::string typed);
    void MoveCaret();
    void Show();
    void PlaceCaret();
    size_t Next(size_t byte) const;
    size_t Previous(size_t byte) const;

    std::string content_;
    int limit_ = 0;             // characters; 0: any number
    Ref<Text> label_;           // shows the text; moves to the left when its parent is too narrow
    Ref<Graphic> placeholder_;  // seen while there is none
    Ref<Image> caret_;
    size_t caretAt_ = 0;  // byte
    bool isWriting_ = false;
    double writingSince_ = 0;
};

}  // namespace Engine
