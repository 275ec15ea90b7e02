#include "engine/device/textures.h"

#include <algorithm>
#include <chrono>

#include "engine/core/event.h"

namespace Engine {

namespace {

void SetPixels(int width, int height, const void* pixels) {
    gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

}  // namespace

void SetSampling(Texture::WrapMode wrap, GLint filter) {
    const GLint edge = wrap == Texture::WrapMode::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    if (filter != GL_LINEAR) gl.GenerateMipmap(GL_TEXTURE_2D);
}

RenderTarget::RenderTarget(int width, int height, int samples, GLuint texture)
    : width_(width), height_(height), samples_(samples) {
    gl.BindFramebuffer(GL_FRAMEBUFFER, finished_);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    if (samples > 1) {
        gl.BindRenderbuffer(GL_RENDERBUFFER, color_);
        gl.RenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
        gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color_);
    } else {
        gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    }
    gl.BindRenderbuffer(GL_RENDERBUFFER, depth_);
    gl.RenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, GL_DEPTH_COMPONENT24, width, height);
    gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_);
}

void RenderTarget::Finish() const {
    // Phones need not write to memory what nobody reads again.
    const GLenum done[] = {GL_DEPTH_ATTACHMENT, GL_COLOR_ATTACHMENT0};
    if (samples_ > 1) {
        gl.BindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
        gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, finished_);
        gl.BlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        gl.InvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, done);
    } else {
        gl.InvalidateFramebuffer(GL_FRAMEBUFFER, 1, done);
    }
}

void RenderTarget::Stretch(int width, int height) const {
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    gl.BlitFramebuffer(0, 0, width_, height_, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
}

Textures::Textures() {
    const Pixel white{255, 255, 255, 255};
    gl.BindTexture(GL_TEXTURE_2D, white_);
    SetPixels(1, 1, &white);
    SetSampling(Texture::WrapMode::Repeat);
}

Textures::Copy& Textures::Make(const Ref<Texture>& texture) {
    const auto known = copies_.find(texture.Get());
    // Another texture may live at the address of one that is gone.
    if (known != copies_.end() && known->second.Original == texture) return known->second;
    Copy fresh{texture, {}, ~texture->Revision(), nullptr, {}};
    return copies_.insert_or_assign(texture.Get(), std::move(fresh)).first->second;
}

GLuint Textures::Find(const Ref<Texture>& texture) {
    if (!texture) return white_;
    Copy& copy = Make(texture);
    if (copy.Revision != texture->Revision()) Upload(copy);
    return copy.Name;
}

void Textures::Expect(const Ref<Texture>& texture) {
    Copy& copy = Make(texture);
    if (copy.Revision == texture->Revision()) return;
    if (!copy.Coming.valid()) {
        copy.Coming = std::async(std::launch::async, [file = texture->Encoded] { return ReadPicture(file); });
    } else if (copy.Coming.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        Upload(copy);
    }
}

void Textures::Upload(Copy& copy) {
    const Texture& texture = *copy.Original;
    copy.Revision = texture.Revision();
    gl.BindTexture(GL_TEXTURE_2D, copy.Name);
    if (!texture.Pixels().empty()) {
        SetPixels(texture.Width(), texture.Height(), texture.Pixels().data());
        SetSampling(texture.Wrap);  // such textures change often, and lie on the screen
    } else if (!texture.Encoded.empty()) {
        Picture picture{1, 1, {{255, 255, 255, 255}}};
        Guarded([&] { picture = copy.Coming.valid() ? copy.Coming.get() : ReadPicture(texture.Encoded); });
        SetPixels(picture.Width, picture.Height, picture.Pixels.data());
        SetSampling(texture.Wrap, TakeNearestMipmap ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR);
    }
}

RenderTarget& Textures::Target(const Ref<Texture>& texture, int samples) {
    Copy& copy = Make(texture);
    const int width = std::max(texture->Width(), 1), height = std::max(texture->Height(), 1);
    if (!copy.Target || !copy.Target->Fits(width, height, samples)) {
        gl.BindTexture(GL_TEXTURE_2D, copy.Name);
        SetPixels(width, height, nullptr);
        SetSampling(Texture::WrapMode::Clamp);
        copy.Revision = texture->Revision();
        copy.Target = std::make_unique<RenderTarget>(width, height, samples, copy.Name);
    }
    return *copy.Target;
}

void Textures::ReleaseUnused() {
    std::erase_if(copies_, [](const auto& entry) { return entry.second.Original == nullptr; });
}

}  // namespace Engine
