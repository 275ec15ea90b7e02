#pragma once

#include <GLES3/gl3.h>

#include <utility>

// OpenGL ES 3.0 and nothing beyond it: phones have no more. The functions are called through a table, so that
// measurements can replace them by ones that do nothing.
// clang-format off
#define GL_FUNCTIONS(F)                                                                                              \
    F(ActiveTexture) F(AttachShader) F(BindBuffer) F(BindBufferBase) F(BindFramebuffer) F(BindRenderbuffer)          \
    F(BindTexture) F(BindVertexArray) F(BlendFuncSeparate) F(BlitFramebuffer) F(BufferData) F(BufferSubData)         \
    F(Clear) F(ClearColor) F(ColorMask) F(CompileShader) F(CreateProgram) F(CreateShader) F(CullFace)                \
    F(DeleteBuffers) F(DeleteFramebuffers) F(DeleteProgram) F(DeleteRenderbuffers) F(DeleteShader) F(DeleteTextures) \
    F(DeleteVertexArrays) F(DepthFunc) F(DepthMask) F(Disable) F(DrawArrays) F(DrawElements)                         \
    F(DrawElementsInstanced) F(Enable) F(EnableVertexAttribArray) F(FramebufferRenderbuffer) F(FramebufferTexture2D) \
    F(FrontFace) F(GenBuffers) F(GenFramebuffers) F(GenRenderbuffers) F(GenTextures) F(GenVertexArrays)              \
    F(GenerateMipmap) F(GetIntegerv) F(GetProgramInfoLog) F(GetProgramiv) F(GetShaderInfoLog) F(GetShaderiv)         \
    F(GetString) F(GetUniformBlockIndex) F(GetUniformLocation) F(InvalidateFramebuffer) F(LinkProgram)               \
    F(PixelStorei) F(PolygonOffset) F(ReadPixels) F(RenderbufferStorageMultisample) F(Scissor) F(ShaderSource)       \
    F(TexImage2D) F(TexParameteri) F(Uniform1i) F(UniformBlockBinding) F(UseProgram) F(VertexAttribDivisor)          \
    F(VertexAttribPointer) F(Viewport) F(Finish) F(Flush) F(FenceSync) F(ClientWaitSync) F(DeleteSync)
// clang-format on

namespace Engine {

struct Gl {
#define MEMBER(name) decltype(&::gl##name) name;
    GL_FUNCTIONS(MEMBER)
#undef MEMBER
};

inline Gl gl;

/// Fills the table; throws when a function is missing.
void LoadGl(void* (*find)(const char* name));
/// With functions that do nothing.
void LoadSilentGl();

/// A GL object that is deleted with its owner.
template <auto generate, auto remove>
class GlObject {
public:
    GlObject() { (gl.*generate)(1, &name_); }
    GlObject(GlObject&& other) noexcept : name_(std::exchange(other.name_, 0)) {}
    GlObject& operator=(GlObject other) noexcept {
        std::swap(name_, other.name_);
        return *this;
    }
    ~GlObject() {
        if (name_) (gl.*remove)(1, &name_);
    }
    operator GLuint() const { return name_; }

private:
    GLuint name_ = 0;
};

using GlBuffer = GlObject<&Gl::GenBuffers, &Gl::DeleteBuffers>;
using GlFramebuffer = GlObject<&Gl::GenFramebuffers, &Gl::DeleteFramebuffers>;
using GlRenderbuffer = GlObject<&Gl::GenRenderbuffers, &Gl::DeleteRenderbuffers>;
using GlTexture = GlObject<&Gl::GenTextures, &Gl::DeleteTextures>;
using GlVertexArray = GlObject<&Gl::GenVertexArrays, &Gl::DeleteVertexArrays>;

}  // namespace Engine
