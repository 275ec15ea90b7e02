#pragma once

#include <future>
#include <memory>
#include <unordered_map>

#include "engine/core/ref.h"
#include "engine/device/gl.h"
#include "engine/device/picture_file.h"
#include "engine/render/texture.h"

namespace Engine {

/// A picture that cameras draw into.
class RenderTarget {
public:
    /// With several samples the edges are smooth; a texture then takes the finished picture.
    RenderTarget(int width, int height, int samples, GLuint texture);

    /// To draw into.
    GLuint Framebuffer() const { return framebuffer_; }
    /// The texture holds the picture from then on.
    void Finish() const;
    /// Over the whole window, into which everything goes from then on. For a single sample.
    void Stretch(int width, int height) const;

    bool Fits(int width, int height, int samples) const {
        return width == width_ && height == height_ && samples == samples_;
    }

private:
    int width_, height_, samples_;
    GlFramebuffer framebuffer_, finished_;
    GlRenderbuffer color_, depth_;
};

/// The device's copies of textures. They are made when something is first drawn with them, follow their pixels, and go
/// when the textures go.
class Textures {
public:
    Textures();

    /// White for none, and while a file is missing or damaged.
    GLuint Find(const Ref<Texture>& texture);
    /// Unpacks the file of a texture beside the game. Call it until the texture is there.
    void Expect(const Ref<Texture>& texture);
    /// The target behind a texture that a camera draws into.
    RenderTarget& Target(const Ref<Texture>& texture, int samples);
    void ReleaseUnused();

    /// A processor that draws takes a tenth longer for a frame when it blends two mipmaps. For textures made from now
    /// on.
    bool TakeNearestMipmap = false;

private:
    struct Copy {
        Ref<Texture> Original;
        GlTexture Name;
        uint32_t Revision = 0;
        std::unique_ptr<RenderTarget> Target;
        std::future<Picture> Coming;
    };
    Copy& Make(const Ref<Texture>& texture);
    void Upload(Copy& copy);

    std::unordered_map<const Texture*, Copy> copies_;
    GlTexture white_;
};

/// Gives the bound texture its edges, and its filter where it is seen from afar: mipmaps are made for those that use
/// them.
void SetSampling(Texture::WrapMode wrap, GLint filter = GL_LINEAR);

}  // namespace Engine
