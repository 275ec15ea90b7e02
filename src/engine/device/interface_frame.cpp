/*
 * Gathers what decides the pixels of a frame that shows only interface, or answers with none when
 * a camera sees more or the editor runs.
 */
#include "engine/device/interface_frame.h"

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/material.h"
#include "engine/render/screen.h"
#include "engine/services/device.h"

namespace Engine {

std::optional<InterfaceFrame> InterfaceFrame::Current() {
    const auto seesMore = [](const auto* camera) { return camera->LayerMask != 0 || camera->Target; };
    const bool showsDebugDraw = Device::Current().RunsInEditor;
    if (showsDebugDraw || std::ranges::any_of(Engine::Camera::All(), seesMore)) return {};

    InterfaceFrame frame{Screen::Width, Screen::Height, {}, {}};
    for (const auto* camera : Engine::Camera::All()) {
        frame.Cameras.push_back({camera->Depth, camera->Viewport, camera->Background});
    }
    for (const DrawList* list : DrawList::Shown()) {
        if (list->Space) continue;  // it stands in the world
        for (const DrawList::Batch& batch : list->Batches) {
            // Revisions take the place of contents, which keeps comparing cheap but relies on each
            // change giving a new number. Batches are compared in sequence, so a changed drawing
            // order counts as a different frame.
            frame.Batches.push_back({list->Revision, batch.Texture ? batch.Texture->Revision() : 0,
                                     batch.Material ? batch.Material->Shader : nullptr});
        }
    }
    return frame;
}

}  // namespace Engine
