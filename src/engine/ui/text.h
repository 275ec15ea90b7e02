#pragma once

#include <string>

#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/text_layout.h"

namespace Engine {

/// Words in its rectangle. They may stand out above and below it, but not at the sides.
class Text final : public Graphic {
public:
    /// With its tags: `<b>`, `<color=#RRGGBB>`, `<color=#RRGGBBAA>`, `<size=n>`.
    const std::string& Content() const { return content_; }
    void SetContent(const std::string& content) { ChangeWords(content_, content); }
    float Size() const { return size_; }
    void SetSize(float size) { Change(size_, size); }
    Engine::Alignment Alignment() const { return alignment_; }
    void SetAlignment(Engine::Alignment alignment) { Change(alignment_, alignment); }
    /// Off: tags are shown, as in what players type.
    void SetMarkup(bool markup) { ChangeWords(markup_, markup); }

    /// The text is as large as fits, between two sizes.
    bool BestFit() const { return bestFit_; }
    void SetBestFit(bool bestFit) { Change(bestFit_, bestFit); }
    float MaxSize() const { return maxSize_; }
    /// The size that was found.
    float BestFitSize() const { return bestFitSize_; }

    /// On one line; the height is that for the present width.
    float PreferredWidth() const;
    float PreferredHeight() const;
    float PreferredSize(Axis axis) const override {
        return axis == Axis::Horizontal ? PreferredWidth() : PreferredHeight();
    }

    // For carets, on one line: from the left edge of the rectangle.
    float PlaceOf(size_t byte) const;
    /// The nearest gap between two characters.
    size_t ByteAt(float place) const;

    uint64_t Source() const override;

    static void Fields(auto&& f) {
        f(Extends<Text, Graphic>);
        f("Text", &Text::content_);
        f(Member<&Text::size_>);
        f(Member<&Text::alignment_>);
        f(Member<&Text::bold_>);
        f(Member<&Text::wrap_>);
        f(Member<&Text::markup_>);
        f(Member<&Text::ellipsis_>);
        f(Member<&Text::bestFit_>);
        f(Member<&Text::minSize_>);
        f(Member<&Text::maxSize_>);
    }

private:
    void Build(const Canvas& canvas, const Rect& place, GraphicMesh& mesh) override;
    float FindSize(const Rect& rect);
    float LineWidth(float width) const { return wrap_ ? width : TextLayout::AnyWidth; }
    TextLayout& Words() const;

    template <class T>
    void ChangeWords(T& setting, const T& value) {
        if (setting == value) return;
        wordsChanged_ = true;
        Change(setting, value);
    }

    std::string content_;
    float size_ = 20;
    Engine::Alignment alignment_ = Engine::Alignment::UpperLeft;
    bool bold_ = false, wrap_ = true, markup_ = true, bestFit_ = false;
    bool ellipsis_ = false;  // what does not fit into the rectangle is cut, and ends in "…"
    float minSize_ = 10, maxSize_ = 40;
    float bestFitSize_ = 0;

    mutable TextLayout layout_;
    mutable bool wordsChanged_ = true;
};

}  // namespace Engine
