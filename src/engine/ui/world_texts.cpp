/*
 * Turns the text meshes among the renderers into draw lists, which are kept from call to call.
 * Texts and lists are matched by their order alone, so a list may pass to another object; Update
 * notices this by comparing the object along with the words, size, colour and atlas generation,
 * and then lays the text out anew.
 */
#include "engine/ui/world_texts.h"

#include <memory>
#include <string>

#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "engine/ui/glyph_atlas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/text_layout.h"

namespace Engine {

namespace {

constexpr float pixelsPerLine = 48;  // sharp from as near as a player comes

class WorldText {
public:
    const DrawList& List() const { return list_; }

    void Update(const TextMesh& text) {
        const bool isSame = list_.Space == text.Object() && words_ == text.Text && size_ == text.Size &&
                            color_ == text.Color && glyphs_ == GlyphAtlas::Generation();
        if (isSame || !(text.Size > 0)) return;
        list_.Space = text.Object();
        words_ = text.Text;
        size_ = text.Size;
        color_ = text.Color;
        TextLayout layout;
        layout.SetText(words_, false, true);
        layout.Break(TextLayout::AnyWidth, size_ / Font::LineHeight);
        GraphicMesh mesh;
        layout.Draw({}, Alignment::MiddleCenter, pixelsPerLine / size_, color_, mesh);
        glyphs_ = GlyphAtlas::Generation();
        list_.Vertices = std::move(mesh.Vertices);
        list_.Indices = std::move(mesh.Indices);
        list_.Batches.assign(1, {mesh.Texture, text.SharedMaterial(), {}, 0, uint32_t(list_.Indices.size())});
    }

private:
    DrawList list_;
    std::string words_;
    float size_ = 0;
    Color color_;
    uint64_t glyphs_ = 0;
};

}  // namespace

void ShowWorldTexts(std::vector<const DrawList*>& shown) {
    // Held by pointer, since the caller keeps addresses of the lists while this vector may still
    // grow.
    static std::vector<std::unique_ptr<WorldText>> texts;
    size_t count = 0;
    for (const Renderer* renderer : Renderer::All()) {
        // The exact class is compared, which makes the cast below valid; classes derived from
        // TextMesh are passed over.
        if (&renderer->GetType() != &TypeOf<TextMesh>()) continue;
        if (count == texts.size()) texts.push_back(std::make_unique<WorldText>());
        texts[count]->Update(static_cast<const TextMesh&>(*renderer));
        shown.push_back(&texts[count++]->List());
    }
}

}  // namespace Engine
