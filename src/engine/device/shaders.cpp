#include "engine/device/shaders.h"

#include <stdexcept>
#include <string>

#include "engine/core/log.h"

namespace Engine {

namespace {

constexpr const char* common = R"(#version 300 es
precision highp float;
precision highp sampler2DShadow;

layout(std140) uniform Frame {
    mat4 viewProjection;
    mat4 shadow;
    vec3 eye;
    float seconds;
    vec3 sun;
    float shadows;
    vec4 sunLight;
    vec4 skyLight;
    vec4 groundLight;
    vec3 fog;
    float fogDensity;
    vec4 lampPlaces[8];
    vec4 lampLights[8];
};
)";

constexpr const char* solidVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec3 inset;
layout(location = 4) in vec4 tone;
layout(location = 5) in vec4 row0;
layout(location = 6) in vec4 row1;
layout(location = 7) in vec4 row2;
layout(location = 8) in vec4 color;
layout(location = 9) in vec4 alternate;
layout(location = 10) in vec4 rounding;  // amount of the insets; 1 when normals do not follow the scale
layout(location = 11) in vec4 surface;   // threshold, offset of the main texture

out vec3 place;
out vec3 direction;
out vec2 coordinates;
out vec4 base;
out vec4 other;
out float threshold;
out float height;

void main() {
    vec4 local = vec4(position + inset * rounding.xyz, 1);
    place = vec3(dot(row0, local), dot(row1, local), dot(row2, local));
    gl_Position = viewProjection * vec4(place, 1);

    // The columns are the turned axes, as long as the scale.
    vec3 squares = row0.xyz * row0.xyz + row1.xyz * row1.xyz + row2.xyz * row2.xyz;
    vec3 scaled = normal / (rounding.w > 0.5 ? sqrt(squares) : squares);
    direction = vec3(dot(row0.xyz, scaled), dot(row1.xyz, scaled), dot(row2.xyz, scaled));

    coordinates = uv + surface.yz;
    base = color * tone;
    other = alternate * tone;
    threshold = surface.x;
    height = local.y + 0.5;
}
)";

constexpr const char* solidFragment = R"(
in vec3 place;
in vec3 direction;
in vec2 coordinates;
in vec4 base;
in vec4 other;
in float threshold;
in float height;

out vec4 result;

#ifdef MAIN_TEX
uniform sampler2D mainTex;
#endif
#ifdef ILLUM
uniform sampler2D illum;
#endif
#ifdef BUMP_MAP
uniform sampler2D bumpMap;
#endif
#ifdef DETAIL_TEX
uniform sampler2D detailTex;
#endif
#ifdef ATLAS_TEX
uniform sampler2D atlasTex;
#endif
#ifdef SHADOWS
uniform sampler2DShadow shadowMap;

float lit() {
    if (shadows == 0.0) return 1.0;  // no sun, and no shadow map
    // A little off the surface, so that it does not darken itself.
    vec3 at = (shadow * vec4(place + normalize(direction) * 0.06, 1)).xyz;
    if (any(lessThan(at, vec3(0))) || any(greaterThan(at, vec3(1)))) return 1.0;
    float texel = 1.0 / float(textureSize(shadowMap, 0).x), sum = 0.0;
    for (int x = -1; x <= 1; ++x) {
        for (int y = -1; y <= 1; ++y) sum += texture(shadowMap, at + vec3(x, y, 0) * 1.2 * texel);
    }
    vec2 edge = smoothstep(vec2(0.5), vec2(0.42), abs(at.xy - 0.5));  // ends softly
    return mix(1.0, sum / 9.0, shadows * edge.x * edge.y);
}
#endif

/// A software renderer pays much for pow().
float eighth(float x) {
    x *= x;
    x *= x;
    return x * x;
}

vec3 light(vec3 seen) { return seen * seen; }
vec3 see(vec3 light) {
    // Bright places bleach slowly instead of being cut off.
    vec3 film = light * (1.0 + light * 0.12) / (1.0 + light * 0.42);
    return sqrt(film);
}

#ifdef LAMPS
vec3 lamps(vec3 normal) {
    vec3 sum = vec3(0);
    for (int i = 0; i < 8 && lampLights[i].w > 0.0; ++i) {
        float range = lampPlaces[i].w;
        vec3 way = lampPlaces[i].xyz - (range > 0.0 ? place : vec3(0));
        float far = range > 0.0 ? min(length(way) / range, 1.0) : 0.0, near = 1.0 - far * far;
        sum += lampLights[i].rgb * near * near * max(dot(normal, normalize(way)), 0.0);
    }
    return sum;
}
#else
// A software renderer pays for the loop even when no lamp shines: over a third of the whole frame.
vec3 lamps(vec3 normal) { return vec3(0); }
#endif

void main() {
    vec4 color = threshold > 0.0 && coordinates.x < threshold ? other : base;
#ifdef MAIN_TEX
    color *= texture(mainTex, coordinates);
#endif
#ifdef ATLAS_TEX
    vec4 sign = texture(atlasTex, coordinates);
    color.rgb = mix(color.rgb, sign.rgb, sign.a);
#endif
    vec3 normal = normalize(direction);
#ifdef DETAIL_TEX
    // Lies on the world, whatever the size of the surface. Twice, so that nobody sees it repeat.
    vec3 facing = abs(normal);
    vec2 flatPlace = facing.y > 0.7 ? place.xz : facing.x > facing.z ? place.zy : place.xy;
    color.rgb *= texture(detailTex, flatPlace / 9.0).rgb * texture(detailTex, flatPlace.yx / 61.0).rgb * 4.0;
#endif
#ifdef BUMP_MAP
    vec3 alongX = dFdx(place), alongY = dFdy(place);
    vec2 uvX = dFdx(coordinates), uvY = dFdy(coordinates);
    vec3 tangent = alongX * uvY.y - alongY * uvX.y, up = alongY * uvX.x - alongX * uvY.x;
    vec3 bump = texture(bumpMap, coordinates).xyz * 2.0 - 1.0;
    normal = normalize(bump.x * normalize(tangent) + bump.y * normalize(up) + bump.z * normal);
#endif
    vec3 view = normalize(eye - place);

#ifdef LIT
    vec3 own = light(color.rgb);
    float towardsSun = dot(normal, sun);
    float direct = smoothstep(-0.08, 1.0, towardsSun) * 1.05;
    float gleam = eighth(max(dot(normal, normalize(sun + view)), 0.0));
    gleam *= gleam * gleam * gleam * 0.22;
#ifdef SHADOWS
    float free = lit();
    direct *= free;
    gleam *= free;
#endif
    // Less of the sky reaches what lies low.
    vec3 around = mix(groundLight.rgb, skyLight.rgb, normal.y * 0.5 + 0.5) * mix(0.72, 1.0, clamp(height, 0.0, 1.0));
    float rim = 1.0 - max(dot(normal, view), 0.0);
    rim *= rim * rim * rim * 0.35;
    vec3 sum = own * (sunLight.rgb * direct + around + lamps(normal)) + sunLight.rgb * gleam + skyLight.rgb * rim * (0.3 + own);
    color.rgb = see(sum);
#endif
#ifdef CLOAKED
    // A ghost of itself: clear at the edges, with bands that wander upwards.
    float edge = 1.0 - abs(dot(normal, view));
    float band = 0.5 + 0.5 * sin(place.y * 9.0 - seconds * 5.0);
    color = vec4(mix(color.rgb, vec3(0.62, 0.9, 1.0), 0.7), color.a * (0.4 + 0.5 * edge * edge + 0.1 * band));
#endif
#ifdef GREY_SCALE
    color.rgb = vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11)));
#endif
#ifdef ILLUM
    color.rgb += texture(illum, coordinates).rgb;
#endif
    float away = distance(eye, place) * fogDensity;
    float clear = exp(-away * away);
#ifdef ADDITIVE
    color.rgb *= clear;
#else
    color.rgb = mix(fog, color.rgb, clear);
#endif
    result = color;
}
)";

constexpr const char* spriteVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 tone;

out vec2 coordinates;
out vec4 color;

void main() {
    gl_Position = viewProjection * vec4(position, 1);
    coordinates = uv;
    color = tone;
}
)";

constexpr const char* spriteFragment = R"(
in vec2 coordinates;
in vec4 color;

out vec4 result;

uniform sampler2D mainTex;

void main() {
    result = color * texture(mainTex, coordinates);
#ifdef GREY_SCALE
    result.rgb = vec3(dot(result.rgb, vec3(0.3, 0.59, 0.11)));
#endif
}
)";

constexpr const char* depthVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 3) in vec3 inset;
layout(location = 5) in vec4 row0;
layout(location = 6) in vec4 row1;
layout(location = 7) in vec4 row2;
layout(location = 10) in vec4 rounding;

void main() {
    vec4 local = vec4(position + inset * rounding.xyz, 1);
    gl_Position = shadow * vec4(dot(row0, local), dot(row1, local), dot(row2, local), 1);
    gl_Position.xyz = gl_Position.xyz * 2.0 - 1.0;
}
)";

constexpr const char* depthFragment = R"(
void main() {}
)";

constexpr const char* finishVertex = R"(
out vec2 coordinates;

void main() {
    // One triangle that covers the window.
    coordinates = vec2(gl_VertexID == 1 ? 2 : 0, gl_VertexID == 2 ? 2 : 0);
    gl_Position = vec4(coordinates * 2.0 - 1.0, 0, 1);
}
)";

constexpr const char* finishFragment = R"(
in vec2 coordinates;

out vec4 result;

uniform sampler2D mainTex;

void main() {
    vec3 color = texture(mainTex, coordinates).rgb;
    vec2 away = (coordinates - 0.5) * vec2(1.0, 0.9);
    color *= 1.0 - 0.4 * smoothstep(0.25, 0.95, length(away));
    // Half a step of noise hides the steps of long gradients.
    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    result = vec4(color + (noise - 0.5) / 255.0, 1);
}
)";

GLuint Compile(GLenum kind, const std::string& source) {
    const GLuint shader = gl.CreateShader(kind);
    const char* text = source.c_str();
    gl.ShaderSource(shader, 1, &text, nullptr);
    gl.CompileShader(shader);
    GLint works = GL_TRUE;
    gl.GetShaderiv(shader, GL_COMPILE_STATUS, &works);
    if (works) return shader;
    char log[2000] = "";
    gl.GetShaderInfoLog(shader, sizeof log, nullptr, log);
    throw std::runtime_error("A shader does not compile: " + std::string(log));
}

constexpr const char* samplers[] = {"mainTex", "illum", "bumpMap", "detailTex", "atlasTex", "shadowMap"};
constexpr const char* textureFeatures[] = {"MAIN_TEX", "ILLUM", "BUMP_MAP", "DETAIL_TEX", "ATLAS_TEX"};

struct Look {
    std::string_view Shader;
    const char* Features;
};
constexpr Look looks[] = {
    {"Lit", "#define LIT\n"},
    {"Unlit", ""},
    {"Transparent", ""},
    {"Additive", "#define ADDITIVE\n"},
    {"Cloaked", "#define CLOAKED\n"},
    {"GreyScale", "#define LIT\n#define GREY_SCALE\n"},
};

uint32_t LookIndex(const Shader& shader) {
    uint32_t index = 0;
    while (index + 1 < std::size(looks) && looks[index].Shader != shader.Name) ++index;
    return index;
}

}  // namespace

ShaderProgram::ShaderProgram(const char* vertexSource, const char* fragmentSource, std::string_view features) {
    const std::string head = common + std::string(features);
    const GLuint vertex = Compile(GL_VERTEX_SHADER, head + vertexSource);
    const GLuint fragment = Compile(GL_FRAGMENT_SHADER, head + fragmentSource);
    name_ = gl.CreateProgram();
    gl.AttachShader(name_, vertex);
    gl.AttachShader(name_, fragment);
    gl.LinkProgram(name_);
    gl.DeleteShader(vertex);
    gl.DeleteShader(fragment);
    GLint works = GL_TRUE;
    gl.GetProgramiv(name_, GL_LINK_STATUS, &works);
    if (!works) {
        char log[2000] = "";
        gl.GetProgramInfoLog(name_, sizeof log, nullptr, log);
        throw std::runtime_error("A shader does not link: " + std::string(log));
    }
    const GLuint frame = gl.GetUniformBlockIndex(name_, "Frame");
    if (frame != GL_INVALID_INDEX) gl.UniformBlockBinding(name_, frame, 0);
    gl.UseProgram(name_);
    for (GLint unit = 0; unit < GLint(std::size(samplers)); ++unit) {
        gl.Uniform1i(gl.GetUniformLocation(name_, samplers[unit]), unit);
    }
}

ShaderProgram::~ShaderProgram() { gl.DeleteProgram(name_); }

const ShaderProgram& Shaders::Find(uint32_t key, const char* vertexSource, const char* fragmentSource,
                                   std::string_view features) {
    return programs_.try_emplace(key, vertexSource, fragmentSource, features).first->second;
}

const ShaderProgram& Shaders::Solid(const Shader& shader, uint32_t textures, bool shadows) {
    const uint32_t look = LookIndex(shader), key = 1u << 16 | look << 8 | textures << 1 | shadows;
    const auto known = programs_.find(key);
    if (known != programs_.end()) return known->second;

    std::string features = looks[look].Features;
    if (shadows) features += "#define SHADOWS\n#define LAMPS\n";  // the same quality levels have both
    for (size_t slot = 0; slot < std::size(textureFeatures); ++slot) {
        if (textures >> slot & 1) features += std::string("#define ") + textureFeatures[slot] + "\n";
    }
    return Find(key, solidVertex, solidFragment, features);
}

const ShaderProgram& Shaders::Sprite(const Shader& shader) {
    const bool grey = shader.Name == "GreyScale";
    return Find(2u << 16 | grey, spriteVertex, spriteFragment, grey ? "#define GREY_SCALE\n" : "");
}

const ShaderProgram& Shaders::Depth() { return Find(3u << 16, depthVertex, depthFragment, ""); }
const ShaderProgram& Shaders::Finish() { return Find(4u << 16, finishVertex, finishFragment, ""); }

}  // namespace Engine
