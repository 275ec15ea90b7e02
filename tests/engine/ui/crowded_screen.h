/*
 * Fills a canvas with a large, regular interface for tests that need many rectangles at once. The
 * constructor builds the boxes below one grid and keeps pointers to the texts and images; Write
 * then changes all texts in one go. The images point to the sprite inside this struct, so it must
 * stay where it is while they are drawn.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/scene_object.h"
#include "engine/render/sprite.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"

namespace Engine {

/// The interface of a full match: 50 boxes in layout groups with 400 rectangles, 150 of them texts.
struct CrowdedScreen {
    Texture Sheet{"sheet", 64, 64};
    Sprite Panel{"panel", &Sheet, {0, 0, 32, 32}};
    std::vector<Text*> Texts;
    std::vector<Image*> Images;

    explicit CrowdedScreen(SceneObject& canvas) {
        // Sliced images need borders: 8 on each side of 32 leave a middle of 16.
        Panel.Border = {8, 8, 8, 8};
        SceneObject* grid = SceneObject::Create("grid", &canvas);
        Rectangle::Of(*grid).SetAnchor(Rectangle::Place::Fill);
        Rectangle::Of(*grid).SetSizeDelta({0, 0});
        grid->AddComponent<GridLayout>()->SetCellSize({95, 95});
        for (int i = 0; i < 50; ++i) {
            SceneObject* box = MakeImage(grid);
            // Each box has its own image, three rows with an image and a text each, and one more
            // image: 50 * (5 + 3) = 400 rectangles.
            box->AddComponent<VerticalLayout>()->SetMargins({4, 4, 4, 4});
            for (int row = 0; row < 3; ++row) {
                auto* text = SceneObject::Create("text", MakeImage(box))->AddComponent<Text>();
                text->SetSize(14);
                Texts.push_back(text);
            }
            MakeImage(box);
        }
        Write(0);
    }

    void Write(int number) {
        // The number goes up from text to text and starts again after 999, so Write(0) gives 0 to
        // 149.
        for (Text* text : Texts) text->SetContent("Hull <b>" + std::to_string(number++ % 1000) + "</b> of 1200");
    }

private:
    SceneObject* MakeImage(SceneObject* parent) {
        SceneObject* object = SceneObject::Create("image", parent);
        auto* image = object->AddComponent<Image>();
        image->SetSprite(&Panel);
        image->SetType(Image::ImageType::Sliced);
        Images.push_back(image);
        return object;
    }
};

}  // namespace Engine
