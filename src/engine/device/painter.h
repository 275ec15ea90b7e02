#pragma once

#include <optional>
#include <vector>

#include "engine/device/draw_queue.h"
#include "engine/device/textures.h"
#include "engine/render/camera.h"

namespace Engine {

class Light;

/// Draws what the cameras see of all scenes, then the lists of the user interface.
///
/// It owns every GL object. When a phone takes the context away, a new painter goes on from the same scenes.
class Painter {
public:
    Painter();

    /// For a processor that draws: leaves out what quality level 8 adds to a picture, and draws the world with half of
    /// the pixels. The interface stays sharp.
    bool DrawsCheaply = false;
    /// When pictures come too late: the world gets somewhat fewer pixels still, until the match is over.
    void SparePixels();

    /// Lets time pass for particles and trails, and unpacks textures that are shown later.
    void Step();
    /// One picture, into the window's framebuffer.
    void Draw(int width, int height);

    /// Whether a camera shows anything in the window. The lobby's only gives the window its colour.
    static bool ShowsWorld();
    /// How many draw calls the last frame took.
    int DrawCalls() const { return queue_.Calls; }

private:
    bool DrawsFinely() const;

    /// A mesh of this picture, for every camera that sees it.
    struct Solid {
        Engine::Bounds Bounds;
        MeshInstance Instance;
        DrawState State;
        int Layer, RenderQueue;
    };

    void Collect(const MeshRenderer& renderer);
    /// Draws the solid that was collected last a second time, where others cover it.
    void AddSilhouette(const Color& color);
    void GatherSolids(const Camera& camera, float scale);
    void GatherSprites(const Camera& camera);
    void GatherLabels(const Camera& camera);
    /// The batches of an interface's list; those of the world at the place of their object.
    void GatherList(const DrawList& list, uint64_t order, uint64_t orderPerBatch = 1);

    /// Without a target into the window. The scale is that of the target's pixels to those of the camera.
    void DrawCamera(const Camera& camera, const RenderTarget* target, float scale = 1);
    /// Into the framebuffer that is bound.
    void DrawLabels(const Camera& camera);
    /// What the sun does not reach of the camera's view.
    void DrawShadows(const Camera& camera, const Light& sun, FrameValues& frame);
    void DrawInterface(int width, int height);
    /// The picture of all cameras, with smooth edges or few pixels, onto the window.
    void FinishScene(int width, int height);
    void SetFrame(const FrameValues& frame);

    Textures textures_;
    Shaders shaders_;
    DrawQueue queue_;
    MeshStore meshes_;
    GlBuffer frameValues_;
    GlVertexArray noArray_;
    GlTexture shadowMap_, sceneTexture_;
    GlFramebuffer shadowFrame_;
    std::optional<RenderTarget> scene_;
    Texture softDot_;

    std::vector<Solid> solids_;
    std::vector<const Camera*> cameras_;
    uint32_t frame_ = 1;
    size_t cheapness_ = 0;
};

}  // namespace Engine
