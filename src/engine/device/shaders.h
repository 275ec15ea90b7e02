#pragma once

#include <map>
#include <string_view>

#include "engine/device/gl.h"
#include "engine/device/matrix.h"
#include "engine/render/material.h"

namespace Engine {

/// What all shaders know of the picture that is being drawn; `Frame` in their sources has the same members.
struct FrameValues {
    Matrix ViewProjection;
    Matrix Shadow;          // from the world into the shadow map, each axis 0 to 1
    float Eye[3], Seconds;  // of a clock that begins anew every ten minutes
    float Sun[3], Shadows;  // towards it; the strength of the shadows
    float SunLight[4];      // light as a quantity, not as seen
    float SkyLight[4], GroundLight[4];
    float Fog[3], FogDensity;  // per metre

    static constexpr int MostLamps = 8;
    float LampPlaces[MostLamps][4];  // and their range; without one the direction towards the light
    float LampLights[MostLamps][4];  // the last value is 0 behind the last lamp
};

class ShaderProgram {
public:
    /// `features`: lines of #define.
    ShaderProgram(const char* vertexSource, const char* fragmentSource, std::string_view features);
    ShaderProgram(const ShaderProgram&) = delete;
    ~ShaderProgram();

    void Use() const { gl.UseProgram(name_); }

private:
    GLuint name_ = 0;
};

/// The programs behind the names of shaders. Each one is made when it is first needed, for just those textures that a
/// material has.
class Shaders {
public:
    static constexpr int ShadowMapUnit = Material::TextureSlots;

    const ShaderProgram& Solid(const Shader& shader, uint32_t textures, bool shadows);
    const ShaderProgram& Sprite(const Shader& shader);
    const ShaderProgram& Depth();
    /// Draws a finished picture onto the window.
    const ShaderProgram& Finish();

private:
    const ShaderProgram& Find(uint32_t key, const char* vertexSource, const char* fragmentSource,
                              std::string_view features);

    std::map<uint32_t, ShaderProgram> programs_;
};

}  // namespace Engine
