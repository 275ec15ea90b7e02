#include "engine/device/painter.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstddef>

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/ui/glyph_atlas.h"

namespace Engine {

namespace {

constexpr int blendedQueue = 2500, shadowMapSize = 2048;
constexpr float shadowReach = 90;  // metres from the camera

/// Light as a quantity; colours are authored as they are seen.
void SetLight(float (&light)[4], const Color& color, float intensity, const Color& tint = {}) {
    const float values[] = {color.R * color.R * tint.R, color.G * color.G * tint.G, color.B * color.B * tint.B, 1};
    for (int i = 0; i < 4; ++i) light[i] = values[i] * intensity;
}

void Set(float (&target)[3], const Vector3& value) {
    target[0] = value.X;
    target[1] = value.Y;
    target[2] = value.Z;
}

void Set(float (&target)[4], const Color& value) {
    target[0] = value.R;
    target[1] = value.G;
    target[2] = value.B;
    target[3] = value.A;
}

/// Queue, then what is farthest, then what comes first.
uint64_t BlendOrder(int queue, float distance, size_t sequence) {
    const uint64_t away = ~std::bit_cast<uint32_t>(std::max(distance, 0.f));
    return uint64_t(queue) << 48 | (away & 0xffffffff) << 16 | (sequence & 0xffff);
}

GLsizeiptr BytesOf(const auto& list) { return GLsizeiptr(list.size() * sizeof list[0]); }

}  // namespace

uint64_t Painter::Look::Hash() const {
    uint64_t hash = reinterpret_cast<uintptr_t>(Shader) ^ reinterpret_cast<uintptr_t>(Part) << 7;
    for (const GLuint texture : Textures) hash = (hash ^ texture) * 0x9e3779b97f4a7c15;
    return hash >> 16;
}

Painter::Painter() : meshes_(instanceBuffer_), softDot_("SoftDot", 64, 64, Texture::WrapMode::Clamp) {
    std::vector<Pixel> dot;
    for (int i = 0; i < 64 * 64; ++i) {
        const float x = (float(i % 64) + 0.5f) / 32 - 1, y = (float(i / 64) + 0.5f) / 32 - 1;
        const float inside = std::clamp(1 - std::sqrt(x * x + y * y), 0.f, 1.f);
        dot.push_back(Pixel::Of({1, 1, 1, inside * inside * (3 - 2 * inside)}));
    }
    softDot_.SetPixels(dot);

    gl.BindVertexArray(spriteArray_);
    gl.BindBuffer(GL_ARRAY_BUFFER, spriteVertices_);
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, spriteIndices_);
    const auto attribute = [](GLuint index, GLint size, GLenum type, size_t offset) {
        gl.EnableVertexAttribArray(index);
        gl.VertexAttribPointer(index, size, type, type == GL_UNSIGNED_BYTE, sizeof(DrawList::Vertex),
                               reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, offsetof(DrawList::Vertex, Position));
    attribute(1, 2, GL_FLOAT, offsetof(DrawList::Vertex, Uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(DrawList::Vertex, Color));

    gl.BindTexture(GL_TEXTURE_2D, shadowMap_);
    gl.TexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, shadowMapSize, shadowMapSize, 0, GL_DEPTH_COMPONENT,
                  GL_UNSIGNED_INT, nullptr);
    SetSampling(Texture::WrapMode::Clamp, false);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    gl.BindFramebuffer(GL_FRAMEBUFFER, shadowFrame_);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadowMap_, 0);
}

// ---- What there is to see ----

Painter::Look Painter::LookOf(const Material& material) {
    Look look;
    look.Shader = material.Shader;
    for (size_t slot = 0; slot < look.Textures.size(); ++slot) {
        if (material.Textures[slot]) look.Textures[slot] = textures_.Find(material.Textures[slot]);
    }
    return look;
}

void Painter::Collect(MeshRenderer& renderer) {
    const Mesh* mesh = meshes_.Find(renderer);
    if (!mesh) return;
    const SceneObject& object = *renderer.Object();
    const Vector3& scale = object.WorldScale();
    const Vector3 size = Scale(scale, renderer.Size);
    const Quaternion& rotation = object.Rotation();
    const Vector3 x = rotation * Vector3{size.X, 0, 0}, y = rotation * Vector3{0, size.Y, 0},
                  z = rotation * Vector3{0, 0, size.Z}, center = object.ToWorld(renderer.Center);

    Solid solid{
        {}, {{{x.X, y.X, z.X, center.X}, {x.Y, y.Y, z.Y, center.Y}, {x.Z, y.Z, z.Z, center.Z}}}, object.Layer(), 0};
    const Bounds& bounds = mesh->Bounds();
    const Vector3 middle = bounds.Center(), half = bounds.Size() * 0.5f;
    const Vector3 place = center + x * middle.X + y * middle.Y + z * middle.Z;
    const auto reach = [&](float a, float b, float c) {
        return std::abs(a) * half.X + std::abs(b) * half.Y + std::abs(c) * half.Z;
    };
    const Vector3 extent{reach(x.X, y.X, z.X), reach(x.Y, y.Y, z.Y), reach(x.Z, y.Z, z.Z)};
    solid.Bounds = {place - extent, place + extent};

    const float width = std::abs(size.X), height = std::abs(size.Y), length = std::abs(size.Z);
    const float smallest = std::max(std::min({width, height, length}), 1e-4f);
    Vector3 inset;
    switch (renderer.Shape) {
        case MeshRenderer::Form::Ring:
            inset = Vector3::One * (1 - renderer.Hole);
            break;
        case MeshRenderer::Form::Capsule:
            inset.Y = std::min(width / std::max(height, 1e-4f) * 0.5f, 0.5f);
            break;
        default: {
            const float rounding = std::min(0.07f, smallest * 0.22f);
            inset = {rounding / std::max(width, smallest), rounding / std::max(height, smallest),
                     rounding / std::max(length, smallest)};
        }
    }
    Set(solid.Instance.Inset, inset);
    const bool rigid = renderer.Shape == MeshRenderer::Form::Box || renderer.Shape == MeshRenderer::Form::Capsule ||
                       renderer.Shape == MeshRenderer::Form::Cylinder;
    solid.Instance.RigidNormals = rigid ? 1 : 0;

    const auto& materials = renderer.SharedMaterials();
    for (size_t part = 0; part < mesh->Parts().size(); ++part) {
        static const Material plain;
        const Material* own = materials.empty() ? nullptr : materials[std::min(part, materials.size() - 1)].Get();
        const Material& material = own ? *own : plain;
        if (!material.Shader) continue;
        Set(solid.Instance.Color, material.Color * material.TintColor);
        Set(solid.Instance.Alternate, material.AlternateColor * material.TintColor);
        solid.Instance.Threshold = material.UVThreshold;
        solid.Instance.Offset[0] = material.Offsets[Material::MainTex].X;
        solid.Instance.Offset[1] = material.Offsets[Material::MainTex].Y;
        solid.Queue = material.EffectiveRenderQueue();
        Look look = LookOf(material);
        look.Mesh = mesh;
        look.Part = &mesh->Parts()[part];
        look.Blends = solid.Queue >= blendedQueue;
        solids_.push_back(solid);
        solidLooks_.push_back(look);
    }
}

void Painter::Collect() {
    solids_.clear();
    solidLooks_.clear();
    for (Renderer* renderer : Renderer::All()) {
        if (auto* mesh = dynamic_cast<MeshRenderer*>(renderer)) Collect(*mesh);
    }
}

void Painter::Step() {
    const float seconds = Time::FrameTime(), now = Time::GameTime();
    ++frame_;
    for (Renderer* renderer : Renderer::All()) {
        if (auto* particles = dynamic_cast<ParticleSystem*>(renderer)) {
            ParticleCloud::Of(*particles).Step(*particles, seconds, frame_);
        } else if (auto* trail = dynamic_cast<TrailRenderer*>(renderer)) {
            TrailPath::Of(*trail).Step(*trail, now, frame_);
        }
    }
}

// ---- What one camera sees of it ----

void Painter::GatherSolids(const Camera& camera, const Vector3& eye) {
    const Camera::Frustum planes = camera.Planes();
    looks_.assign(solidLooks_.begin(), solidLooks_.end());
    for (size_t i = 0; i < solids_.size(); ++i) {
        const Solid& solid = solids_[i];
        if (!(camera.LayerMask >> solid.Layer & 1) || !Camera::Sees(planes, solid.Bounds)) continue;
        const uint32_t index = uint32_t(i);
        const uint64_t order = solid.Queue < blendedQueue
                                   ? uint64_t(solid.Queue) << 48 | looks_[i].Hash()
                                   : BlendOrder(solid.Queue, Distance(eye, solid.Bounds.Center()), i);
        items_.push_back({order, index, index, 1});
    }
}

void Painter::AddSprites(const Material* material, const Ref<Texture>& texture, size_t firstIndex, int queue,
                         float distance) {
    const size_t count = sprites_.Indices.size() - firstIndex;
    if (count == 0) return;
    static const Shader* const transparent = Shader::Find("Transparent");
    Look look;
    look.Shader = material && material->Shader ? material->Shader : transparent;
    look.Textures[0] = textures_.Find(texture);
    look.Blends = true;
    // Glowing things may come in any order: those of one look go together.
    const uint64_t order = look.Shader->Name == "Additive" ? uint64_t(queue) << 48 | look.Hash()
                                                           : BlendOrder(queue, distance, items_.size());
    items_.push_back({order, uint32_t(looks_.size()), uint32_t(firstIndex), uint32_t(count)});
    looks_.push_back(look);
}

void Painter::GatherSprites(const Camera& camera, const Viewpoint& viewpoint) {
    const Camera::Frustum planes = camera.Planes();
    const float now = Time::GameTime();
    for (Renderer* renderer : Renderer::All()) {
        const SceneObject& object = *renderer->Object();
        if (!(camera.LayerMask >> object.Layer() & 1) || dynamic_cast<MeshRenderer*>(renderer)) continue;

        const Ref<Material> material = renderer->SharedMaterial();
        const Color tint = material ? material->Color * material->TintColor : Color();
        Ref<Texture> texture = material ? material->Textures[Material::MainTex] : nullptr;
        int queue = material ? std::max(material->EffectiveRenderQueue(), blendedQueue) : 3000;
        const size_t first = sprites_.Indices.size();
        if (auto* particles = dynamic_cast<ParticleSystem*>(renderer)) {
            const ParticleCloud& cloud = ParticleCloud::Of(*particles);
            if (cloud.IsEmpty() || !Camera::Sees(planes, particles->Bounds())) continue;
            cloud.Draw(*particles, tint, viewpoint, sprites_);
            if (!texture) texture = &softDot_;
        } else if (auto* trail = dynamic_cast<TrailRenderer*>(renderer)) {
            TrailPath::Of(*trail).Draw(*trail, tint, now, viewpoint, sprites_);
        } else if (auto* line = dynamic_cast<LineRenderer*>(renderer)) {
            if (Camera::Sees(planes, line->Bounds())) DrawLine(*line, tint, viewpoint, sprites_);
        } else if (auto* text = dynamic_cast<TextMesh*>(renderer)) {
            if (!Camera::Sees(planes, text->Bounds())) continue;
            TextPicture::Of(*text).Draw(*text, tint, sprites_);
            texture = GlyphAtlas::Texture();
        } else if (auto* shadow = dynamic_cast<BlobShadow*>(renderer)) {
            if (!Camera::Sees(planes, shadow->Bounds())) continue;
            // Beside real shadows it only darkens the ground right below.
            const float strength = Quality::Level() >= 8 ? 0.45f : 0.7f;
            sprites_.AddQuad(object.Position() + Vector3{0, 0.04f, 0}, Vector3::Right * (shadow->Radius * 1.25f),
                             Vector3::Forward * (shadow->Radius * 1.25f), Pixel::Of({0.02f, 0.03f, 0.07f, strength}));
            texture = &softDot_;
            queue = blendedQueue;
        }
        AddSprites(material.Get(), texture, first, queue, Distance(viewpoint.Eye, object.Position()));
    }
    for (const DrawList* list : DrawList::Shown()) {
        const SceneObject* space = list->Space.Get();
        if (!space || !(camera.LayerMask >> space->Layer() & 1)) continue;
        if (list->Camera != nullptr && list->Camera != &camera) continue;
        AddList(*list, BlendOrder(3000, Distance(viewpoint.Eye, space->Position()), 0));
    }
}

void Painter::AddList(const DrawList& list, uint64_t order) {
    static const Shader* const transparent = Shader::Find("Transparent");
    const uint32_t firstVertex = uint32_t(sprites_.Vertices.size());
    sprites_.Vertices.insert(sprites_.Vertices.end(), list.Vertices.begin(), list.Vertices.end());
    if (const SceneObject* space = list.Space.Get()) {
        for (size_t i = firstVertex; i < sprites_.Vertices.size(); ++i) {
            sprites_.Vertices[i].Position = space->ToWorld(sprites_.Vertices[i].Position);
        }
    }
    for (const DrawList::Batch& batch : list.Batches) {
        const uint32_t first = uint32_t(sprites_.Indices.size());
        for (uint32_t i = batch.FirstIndex; i < batch.FirstIndex + batch.IndexCount; ++i) {
            sprites_.Indices.push_back(firstVertex + list.Indices[i]);
        }
        Look look;
        const Material* material = batch.Material.Get();
        look.Shader = material && material->Shader ? material->Shader : transparent;
        look.Textures[0] = textures_.Find(batch.Texture);
        look.Blends = true;
        look.Clip = batch.Clip;
        items_.push_back({order++, uint32_t(looks_.size()), first, batch.IndexCount});
        looks_.push_back(look);
    }
}

// ---- Pictures ----

void Painter::SetFrame(const FrameValues& frame) {
    gl.BindBuffer(GL_UNIFORM_BUFFER, frameValues_);
    gl.BufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
    gl.BindBufferBase(GL_UNIFORM_BUFFER, 0, frameValues_);
}

void Painter::Prepare(const Look& look, bool shadows) {
    if (!look.Shader) {
        shaders_.Depth().Use();
        return;
    }
    uint32_t textures = 0;
    for (size_t slot = 0; slot < look.Textures.size(); ++slot) {
        if (look.Textures[slot] == 0) continue;
        textures |= 1u << slot;
        gl.ActiveTexture(GLenum(GL_TEXTURE0 + slot));
        gl.BindTexture(GL_TEXTURE_2D, look.Textures[slot]);
    }
    if (look.Mesh) {
        shaders_.Solid(*look.Shader, textures, shadows).Use();
        gl.Enable(GL_CULL_FACE);
    } else {
        shaders_.Sprite(*look.Shader).Use();
        gl.Disable(GL_CULL_FACE);
    }
    if (look.Blends) {
        gl.Enable(GL_BLEND);
        // The alpha of a texture that is drawn into stays right.
        const bool adds = look.Shader->Name == "Additive";
        gl.BlendFuncSeparate(GL_SRC_ALPHA, adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, adds ? GL_ZERO : GL_ONE,
                             adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    } else {
        gl.Disable(GL_BLEND);
    }
    gl.DepthMask(!look.Blends);
    if (look.Clip) {
        gl.Enable(GL_SCISSOR_TEST);
        const Rect& clip = *look.Clip;
        gl.Scissor(GLint(clip.X), GLint(clip.Y), GLsizei(std::max(clip.Width, 0.f)),
                   GLsizei(std::max(clip.Height, 0.f)));
    } else {
        gl.Disable(GL_SCISSOR_TEST);
    }
}

void Painter::DrawItems(bool shadows) {
    std::ranges::sort(items_, {}, &Item::Order);
    instances_.clear();
    orderedIndices_.clear();
    runs_.clear();
    for (const Item& item : items_) {
        const Look& look = looks_[item.Look];
        const size_t first = look.Mesh ? instances_.size() : orderedIndices_.size();
        if (runs_.empty() || looks_[runs_.back().Look] != look) runs_.push_back({0, item.Look, uint32_t(first), 0});
        runs_.back().Count += item.Count;
        if (look.Mesh) {
            instances_.push_back(solids_[item.First].Instance);
        } else {
            const auto begin = sprites_.Indices.begin() + item.First;
            orderedIndices_.insert(orderedIndices_.end(), begin, begin + item.Count);
        }
    }
    gl.BindVertexArray(spriteArray_);
    gl.BindBuffer(GL_ARRAY_BUFFER, instanceBuffer_);
    gl.BufferData(GL_ARRAY_BUFFER, BytesOf(instances_), instances_.data(), GL_STREAM_DRAW);
    gl.BindBuffer(GL_ARRAY_BUFFER, spriteVertices_);
    gl.BufferData(GL_ARRAY_BUFFER, BytesOf(sprites_.Vertices), sprites_.Vertices.data(), GL_STREAM_DRAW);
    gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, BytesOf(orderedIndices_), orderedIndices_.data(), GL_STREAM_DRAW);

    for (const Item& run : runs_) {
        const Look& look = looks_[run.Look];
        Prepare(look, shadows);
        if (look.Mesh) {
            look.Mesh->Draw(*look.Part, run.First, run.Count);
        } else {
            gl.BindVertexArray(spriteArray_);
            gl.DrawElements(GL_TRIANGLES, GLsizei(run.Count), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(run.First * sizeof(uint32_t)));
        }
    }
    drawCalls_ += int(runs_.size());
    items_.clear();
    sprites_.Clear();
}

void Painter::DrawShadows(const Camera& camera, const Matrix&, FrameValues& frame) {
    const Light* light = Light::All().empty() ? nullptr : Light::All().front();
    if (!light) return;

    // The map covers what the camera sees of the ground, and some height above it.
    const Vector3& eye = camera.Object()->Position();
    const Camera::Frustum planes = camera.Planes();
    float floor = eye.Y;
    for (const Solid& solid : solids_) {
        if (Camera::Sees(planes, solid.Bounds)) floor = std::min(floor, solid.Bounds.Max.Y);
    }
    const Vector2 slopes = camera.Slopes();
    Bounds seen{{1e9f, 1e9f, 1e9f}, {-1e9f, -1e9f, -1e9f}};
    for (const Vector2 corner : {Vector2{-1, -1}, Vector2{1, -1}, Vector2{-1, 1}, Vector2{1, 1}}) {
        const Vector3 ray = camera.Object()->Rotation() * Vector3{corner.X * slopes.X, corner.Y * slopes.Y, 1};
        const float reach = std::min(camera.FarPlane, shadowReach);
        const auto until = [&](float height) {
            return ray.Y < 0 ? std::clamp((height - eye.Y) / ray.Y, camera.NearPlane, reach) : reach;
        };
        seen.Include(eye + ray * until(floor));
        seen.Include(eye + ray * until(floor + 6));
    }
    const float radius = std::ceil(seen.Size().Magnitude() * 0.5f), texel = 2 * radius / shadowMapSize;
    const Quaternion& rotation = light->Object()->Rotation();
    // In steps of whole texels, else the edges of the shadows crawl when the camera moves.
    Vector3 center = rotation.Inverse() * seen.Center();
    center = rotation * Vector3{std::round(center.X / texel) * texel, std::round(center.Y / texel) * texel, center.Z};
    const Matrix toShare{{{0.5f, 0, 0, 0}, {0, 0.5f, 0, 0}, {0, 0, 0.5f, 0}, {0.5f, 0.5f, 0.5f, 1}}};
    frame.Shadow = toShare * Matrix::Parallel({radius, radius, radius + 60}) * Matrix::View(center, rotation);
    frame.Shadows = 1;

    looks_.clear();
    for (size_t i = 0; i < solids_.size(); ++i) {
        const Solid& solid = solids_[i];
        if (solid.Queue >= blendedQueue || !(camera.LayerMask >> solid.Layer & 1)) continue;
        const Vector3 place = rotation.Inverse() * (solid.Bounds.Center() - center);
        const float reach = radius + solid.Bounds.Size().Magnitude() * 0.5f;
        if (std::abs(place.X) > reach || std::abs(place.Y) > reach) continue;
        Look look;
        look.Mesh = solidLooks_[i].Mesh;
        look.Part = solidLooks_[i].Part;
        items_.push_back({look.Hash(), uint32_t(looks_.size()), uint32_t(i), 1});
        looks_.push_back(look);
    }
    SetFrame(frame);
    gl.BindFramebuffer(GL_FRAMEBUFFER, shadowFrame_);
    gl.Viewport(0, 0, shadowMapSize, shadowMapSize);
    gl.Disable(GL_SCISSOR_TEST);
    gl.DepthMask(GL_TRUE);
    gl.Clear(GL_DEPTH_BUFFER_BIT);
    gl.Enable(GL_CULL_FACE);
    gl.Disable(GL_BLEND);
    gl.Enable(GL_POLYGON_OFFSET_FILL);
    gl.PolygonOffset(2.5f, 8);
    DrawItems(false);
    gl.Disable(GL_POLYGON_OFFSET_FILL);
}

void Painter::DrawCamera(const Camera& camera) {
    const SceneObject& object = *camera.Object();
    const Rect pixels = camera.PixelRect();
    if (pixels.Width < 1 || pixels.Height < 1) return;

    FrameValues frame{};
    frame.ViewProjection = Matrix::Perspective(camera.Slopes(), camera.NearPlane, camera.FarPlane) *
                           Matrix::View(object.Position(), object.Rotation());
    Set(frame.Eye, object.Position());
    frame.Seconds = Time::GameTime();
    const Light* light = Light::All().empty() ? nullptr : Light::All().front();
    Set(frame.Sun, light ? -light->Object()->Forward() : Vector3{0.4f, 0.8f, -0.45f});
    const Color ambient = light ? light->Ambient : Color{0.5f, 0.5f, 0.5f, 1};
    SetLight(frame.SunLight, light ? light->Color : Color(), light ? light->Intensity : 1);
    SetLight(frame.SkyLight, ambient, 1.9f);
    SetLight(frame.GroundLight, ambient, 0.9f, {1.05f, 0.92f, 0.8f, 1});  // thrown back by the ground
    Set(frame.Fog, Vector3{camera.Background.R, camera.Background.G, camera.Background.B});
    frame.FogDensity = 1.2f / camera.FarPlane;  // hides where the world ends

    gl.Enable(GL_DEPTH_TEST);
    const bool shadows = Quality::Level() >= 8 && light;
    if (shadows) {
        GLint target = 0;
        gl.GetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
        DrawShadows(camera, {}, frame);
        gl.BindFramebuffer(GL_FRAMEBUFFER, GLuint(target));
        gl.ActiveTexture(GL_TEXTURE0 + Shaders::ShadowMapUnit);
        gl.BindTexture(GL_TEXTURE_2D, shadowMap_);
    }
    SetFrame(frame);

    gl.Viewport(GLint(pixels.X), GLint(pixels.Y), GLsizei(pixels.Width), GLsizei(pixels.Height));
    gl.Scissor(GLint(pixels.X), GLint(pixels.Y), GLsizei(pixels.Width), GLsizei(pixels.Height));
    gl.Enable(GL_SCISSOR_TEST);
    gl.DepthMask(GL_TRUE);
    const Color& background = camera.Background;
    gl.ClearColor(background.R, background.G, background.B, background.A);
    const bool keeps = !camera.Target && background.A == 0;
    gl.Clear(keeps ? GL_DEPTH_BUFFER_BIT : GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);

    const Viewpoint viewpoint{object.Position(), object.Right(), object.Up(), object.Forward()};
    GatherSolids(camera, viewpoint.Eye);
    GatherSprites(camera, viewpoint);
    DrawItems(shadows);
}

void Painter::DrawInterface(int width, int height) {
    looks_.clear();
    uint64_t order = 0;
    for (const DrawList* list : DrawList::Shown()) {
        if (list->Space != nullptr) continue;
        AddList(*list, order);
        order += list->Batches.size();
    }
    if (items_.empty()) return;
    FrameValues frame{};
    frame.ViewProjection = {{{2 / float(width), 0, 0, 0}, {0, 2 / float(height), 0, 0}, {0, 0, 0, 0}, {-1, -1, 0, 1}}};
    SetFrame(frame);
    gl.Viewport(0, 0, width, height);
    gl.Disable(GL_DEPTH_TEST);
    DrawItems(false);
}

void Painter::Draw(int width, int height) {
    drawCalls_ = 0;
    gl.FrontFace(GL_CW);
    gl.DepthFunc(GL_LEQUAL);
    Collect();

    const int samples = Quality::Level() >= 8 ? 4 : 1;
    cameras_.clear();
    for (const Camera* camera : Camera::All()) {
        cameras_.insert(std::ranges::upper_bound(cameras_, camera->Depth, {}, &Camera::Depth), camera);
    }
    for (const Camera* camera : cameras_) {
        if (!camera->Target) continue;
        const RenderTarget& target = textures_.Target(camera->Target, samples);
        target.Begin();
        DrawCamera(*camera);
        target.Finish();
    }

    // Smooth edges need a picture of their own, which then goes to the window.
    const bool finishes = samples > 1;
    if (finishes && (!scene_ || !scene_->Fits(width, height, samples))) {
        gl.BindTexture(GL_TEXTURE_2D, sceneTexture_);
        gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        SetSampling(Texture::WrapMode::Clamp, false);
        scene_.emplace(width, height, samples, sceneTexture_);
    }
    if (finishes)
        scene_->Begin();
    else
        gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
    gl.Disable(GL_SCISSOR_TEST);
    gl.ClearColor(0, 0, 0, 1);
    gl.Clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    for (const Camera* camera : cameras_) {
        if (!camera->Target) DrawCamera(*camera);
    }
    if (finishes) {
        scene_->Finish();
        gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
        gl.Viewport(0, 0, width, height);
        gl.Disable(GL_SCISSOR_TEST);
        gl.Disable(GL_DEPTH_TEST);
        gl.Disable(GL_BLEND);
        gl.Disable(GL_CULL_FACE);
        gl.ActiveTexture(GL_TEXTURE0);
        gl.BindTexture(GL_TEXTURE_2D, sceneTexture_);
        shaders_.Finish().Use();
        gl.BindVertexArray(noArray_);
        gl.DrawArrays(GL_TRIANGLES, 0, 3);
    }
    DrawInterface(width, height);
    textures_.ReleaseUnused();
}

}  // namespace Engine
