/*
 * Lets animation tracks change the opacity, colour and fill of user interface parts. The writers
 * are registered by a static initializer, and leave a part without a fitting component as it is.
 */
#include "engine/animation/animation_set.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

// What clips can change of the user interface beside its placement.
namespace Engine {

namespace {

void WriteAlpha(SceneObject& part, const Vector3& value) {
    // A group goes before a graphic on the same object, so that the value fades all that is below
    // it.
    if (auto* group = part.GetComponent<CanvasGroup>()) {
        group->SetAlpha(value.X);
    } else if (auto* graphic = part.GetComponent<Graphic>()) {
        const Color color = graphic->Color();
        graphic->SetColor({color.R, color.G, color.B, value.X});
    }
}

void WriteColor(SceneObject& part, const Vector3& value) {
    // The alpha in force is kept, so a colour track and an alpha track can run on the same
    // graphic.
    if (auto* graphic = part.GetComponent<Graphic>())
        graphic->SetColor({value.X, value.Y, value.Z, graphic->Color().A});
}

void WriteFill(SceneObject& part, const Vector3& value) {
    if (auto* image = part.GetComponent<Image>()) image->SetFillAmount(value.X);
}

[[maybe_unused]] const bool writersAdded = [] {
    AnimationTrack::WriterOf(AnimationTrack::Target::Alpha) = WriteAlpha;
    AnimationTrack::WriterOf(AnimationTrack::Target::Color) = WriteColor;
    AnimationTrack::WriterOf(AnimationTrack::Target::Fill) = WriteFill;
    return true;
}();

}  // namespace

}  // namespace Engine
