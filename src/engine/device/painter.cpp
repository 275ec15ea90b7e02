/*
 * Draws a whole frame with OpenGL: the pictures of cameras with a target, then those for the
 * window, then labels and the interface. Step moves particles and trails once a frame, and Draw
 * turns mesh renderers into the list of solids that all cameras and their shadow maps share. For
 * each pass the Gather methods put what is visible into the one queue, with a number that decides
 * the order, and the queue then draws it. A pass counts on finding the queue empty, and on setting
 * the GL state that an earlier pass may have changed.
 */
#include "engine/device/painter.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>

#include "engine/core/layers.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/shown_later.h"
#include "engine/render/silhouette.h"
#include "engine/services/device.h"
#include "engine/ui/glyph_atlas.h"

namespace Engine {

namespace {

// Solids whose render queue reaches the first number blend, and sprites are raised to at least
// that number, so they follow what is opaque.
constexpr int blendedQueue = 2500, shadowMapSize = 2048;
constexpr float shadowReach = 90;  // metres from the camera, and as many more as it is high
/// The shaders' clock, a float, begins anew after so many seconds, else it would move in jerks after some days. A sine
/// of a whole frequency goes on without a seam.
constexpr double secondsOfShaders = 200 * std::numbers::pi;
// Factors for width and height, picked by cheapness_: 0.7 leaves 49% of the pixels, 0.6 only 36%.
constexpr float cheapScales[] = {0.7f, 0.65f, 0.6f};

/// Light as a quantity; colours are authored as they are seen.
void SetLight(float (&light)[4], const Color& color, float intensity, const Color& tint = {}) {
    // Squaring approximates the way from seen colour to light: 0.5 becomes 0.25. The fourth value
    // ends up as the bare intensity, by which SetLamps tells whether a lamp shines.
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

/// All lights but the sun. When there are too many the newest shine, since a flash is short.
void SetLamps(const Camera& camera, const Light* sun, FrameValues& frame) {
    const Camera::Frustum planes = camera.Planes();
    int count = 0;
    for (const Light* light : std::views::reverse(Light::All())) {
        const SceneObject& object = *light->Object();
        const Bounds lit = Bounds::Around(object.Position(), Vector3::One * (2 * light->Range));
        // The sun has its own place in the frame. A light without range shines everywhere from one
        // direction, so no frustum can exclude it.
        if (light == sun || (light->Range > 0 && !Camera::Sees(planes, lit))) continue;
        const Vector3 place = light->Range > 0 ? object.Position() : -object.Forward();
        Set(frame.LampPlaces[count], Color{place.X, place.Y, place.Z, light->Range});
        SetLight(frame.LampLights[count], light->Color, light->Brightness());
        // A dark lamp does not advance the count, so the next one overwrites its place. Leaving at
        // the limit keeps the index inside the arrays.
        if (frame.LampLights[count][3] > 0 && ++count == FrameValues::MostLamps) break;
    }
}

bool IsOn(const Camera& camera, int layer) { return camera.LayerMask >> layer & 1; }

const Shader& Transparent() {
    static const Shader& shader = *Shader::Find("Transparent");
    return shader;
}

// One silhouette anywhere in a tree of objects holds for the whole tree, because the roots are
// compared. The early return spares each mesh the search when there are none.
const Silhouette* SilhouetteOf(const SceneObject& object) {
    const auto& all = Silhouette::All();
    if (all.empty()) return nullptr;
    const auto found = std::ranges::find(all, object.Root(), [](const auto* one) { return one->Object()->Root(); });
    return found == all.end() ? nullptr : *found;
}

/// Flat things blend with what is behind them.
DrawState FlatState(const Material* material, GLuint texture, const std::optional<Rect>& clip = {}) {
    // Without mesh and part the state stands for triangles from the queue's sprite buffer.
    return {material && material->Shader ? material->Shader : &Transparent(), {texture}, nullptr, nullptr, true, clip};
}

/// A round spot that fades outwards, for particles and shadows without a picture.
std::vector<Pixel> SoftDot(int size) {
    std::vector<Pixel> dot;
    for (int i = 0; i < size * size; ++i) {
        // The centre of the pixel, from -1 to 1 across the picture: with a size of 64, column 0 is
        // at about -0.98 and column 32 at about 0.02.
        const float x = (float(i % size) + 0.5f) * 2 / float(size) - 1,
                    y = (float(i / size) + 0.5f) * 2 / float(size) - 1;
        const float inside = std::clamp(1 - std::sqrt(x * x + y * y), 0.f, 1.f);
        // A smooth step, flat at the centre and at the rim: halfway out it gives 0.5, at three
        // quarters about 0.16. The dot is white, so the tint alone decides its colour.
        dot.push_back(Pixel::Of({1, 1, 1, inside * inside * (3 - 2 * inside)}));
    }
    return dot;
}

/// How much of the mesh's insets applies: a rounding of a few centimetres, whatever the size.
Vector3 InsetOf(const MeshRenderer& renderer, const Vector3& size) {
    constexpr float tiny = 1e-4f;
    const float width = std::abs(size.X), height = std::abs(size.Y), length = std::abs(size.Z);
    if (renderer.Shape == MeshRenderer::Form::Ring) return Vector3::One * (1 - renderer.Hole);
    if (renderer.Shape == MeshRenderer::Form::Capsule) {
        // The round ends are half the width high, measured in heights of the mesh: 1 m wide and 2
        // m high gives 0.25. At 0.5 the two ends meet, so it cannot be more.
        return {0, std::min(width / std::max(height, tiny) * 0.5f, 0.5f), 0};
    }
    // Insets apply before the scale, hence the division by the size. A box of 1 x 0.2 x 2 m is
    // rounded by 0.2 * 0.22 = 0.044 m, which makes 0.044, 0.22 and 0.022. The lower bound keeps a
    // flat box from dividing by zero.
    const float smallest = std::max(std::min({width, height, length}), tiny),
                rounding = std::min(0.07f, smallest * 0.22f);
    return {rounding / std::max(width, smallest), rounding / std::max(height, smallest),
            rounding / std::max(length, smallest)};
}

// A list without a space belongs to the interface and is seen by no camera. One that names no
// camera is seen by all that show its layer.
bool Sees(const Camera& camera, const DrawList& list) {
    return list.Space && IsOn(camera, list.Space->Layer()) && (list.Camera == nullptr || list.Camera == &camera);
}

/// A canvas in the world and on the layer "UI", such as a health bar: nothing hides it.
bool IsLabel(const DrawList& list) { return list.Camera == nullptr && list.Space->Layer() == Layers::UI; }

Matrix ViewProjectionOf(const Camera& camera) {
    return Matrix::Perspective(camera.Slopes(), camera.NearPlane, camera.FarPlane) *
           Matrix::View(camera.Object()->Position(), camera.Object()->Rotation());
}

void SetViewport(const Rect& pixels, float scale = 1) {
    const GLint x = GLint(pixels.X * scale), y = GLint(pixels.Y * scale);
    const GLsizei width = GLsizei(pixels.Width * scale), height = GLsizei(pixels.Height * scale);
    gl.Viewport(x, y, width, height);
    // Clearing heeds the scissor but not the viewport, so without it a camera with a small
    // rectangle would wipe the whole picture.
    gl.Scissor(x, y, width, height);
    gl.Enable(GL_SCISSOR_TEST);
}

}  // namespace

// The meshes read their instances from the queue's buffer, so the queue has to be constructed
// before them.
Painter::Painter() : meshes_(queue_.Instances()), softDot_("SoftDot", 64, 64, Texture::WrapMode::Clamp) {
    softDot_.SetPixels(SoftDot(softDot_.Width()));

    gl.BindTexture(GL_TEXTURE_2D, shadowMap_);
    gl.TexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, shadowMapSize, shadowMapSize, 0, GL_DEPTH_COMPONENT,
                  GL_UNSIGNED_INT, nullptr);
    SetSampling(Texture::WrapMode::Clamp);
    // Reading the map then yields the result of a depth comparison instead of the depth.
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    gl.BindFramebuffer(GL_FRAMEBUFFER, shadowFrame_);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadowMap_, 0);
}

// ---- What there is to see ----

void Painter::Collect(const MeshRenderer& renderer) {
    const Mesh* mesh = meshes_.Find(renderer);
    if (!mesh) return;
    const SceneObject& object = *renderer.Object();
    const Vector3 size = Scale(object.WorldScale(), renderer.Size), center = object.ToWorld(renderer.Center);
    const Quaternion& rotation = object.Rotation();
    // The mesh's axes in the world, with their lengths. Together with the centre they are the
    // columns of the instance's matrix.
    const Vector3 x = rotation * Vector3{size.X, 0, 0}, y = rotation * Vector3{0, size.Y, 0},
                  z = rotation * Vector3{0, 0, size.Z};

    const Vector3 middle = mesh->Bounds().Center(), half = mesh->Bounds().Size() * 0.5f;
    const Vector3 place = center + x * middle.X + y * middle.Y + z * middle.Z;
    // Half the extent of the turned box along one world axis; the absolute values pick its
    // farthest corner. A box of 2 x 1 x 1 m, turned by 45 degrees about y, reaches 0.71 + 0.35 =
    // 1.06 m along x.
    const auto reach = [&](float a, float b, float c) {
        return std::abs(a) * half.X + std::abs(b) * half.Y + std::abs(c) * half.Z;
    };
    const Vector3 extent{reach(x.X, y.X, z.X), reach(x.Y, y.Y, z.Y), reach(x.Z, y.Z, z.Z)};

    using Form = MeshRenderer::Form;
    // These shapes get their rounding from insets, which are worked out against the scale, so
    // their normals must not be bent by it.
    const bool isRigid =
        renderer.Shape == Form::Box || renderer.Shape == Form::Capsule || renderer.Shape == Form::Cylinder;
    MeshInstance instance{{{x.X, y.X, z.X, center.X}, {x.Y, y.Y, z.Y, center.Y}, {x.Z, y.Z, z.Z, center.Z}}};
    Set(instance.Inset, InsetOf(renderer, size));
    instance.RigidNormals = isRigid ? 1 : 0;

    const Silhouette* silhouette = SilhouetteOf(object);
    const auto& materials = renderer.SharedMaterials();
    for (size_t part = 0; part < mesh->Parts().size(); ++part) {
        static const Material plain;
        // When there are fewer materials than parts the last one serves the rest: with two
        // materials, four parts take 0, 1, 1, 1.
        const Material* own = materials.empty() ? nullptr : materials[std::min(part, materials.size() - 1)].Get();
        const Material& material = own ? *own : plain;
        if (!material.Shader) continue;
        // The instance is reused for each part, so whatever depends on the material has to be
        // written anew here.
        Set(instance.Color, material.Color * material.TintColor);
        Set(instance.Alternate, material.AlternateColor * material.TintColor);
        instance.Threshold = material.UVThreshold;
        instance.Offset[0] = material.Offsets[Material::MainTex].X;
        instance.Offset[1] = material.Offsets[Material::MainTex].Y;

        const int renderQueue = material.EffectiveRenderQueue();
        // The state points into the mesh's own list of parts, so the mesh must outlive the list of
        // solids.
        DrawState state{material.Shader, {}, mesh, &mesh->Parts()[part], renderQueue >= blendedQueue, {}};
        for (size_t slot = 0; slot < state.Textures.size(); ++slot) {
            if (material.Textures[slot]) state.Textures[slot] = textures_.Find(material.Textures[slot]);
        }
        solids_.push_back({{place - extent, place + extent}, instance, state, object.Layer(), renderQueue});
        if (silhouette && !state.Blends) AddSilhouette(silhouette->Color);
    }
}

/// It is drawn after all that may cover the solid, and before the solid, whose own parts must not count as a cover.
void Painter::AddSilhouette(const Color& color) {
    static const Shader* flat = Shader::Find("Unlit");
    // A copy and not a reference, since push_back may move the elements.
    Solid copy = solids_.back();
    // With a queue of 2000, other solids stay at 2000, silhouettes come at 2001 and their owners
    // at 2002. So an arm is not yet drawn when the silhouette of the body behind it is tested.
    solids_.back().RenderQueue += 2;
    copy.RenderQueue += 1;
    copy.State = {.Shader = flat, .Mesh = copy.State.Mesh, .Part = copy.State.Part, .OnlyWhereCovered = true};
    Set(copy.Instance.Color, color);
    // No u from 0 upwards lies below it, so the alternate colour does not break up the flat one.
    copy.Instance.Threshold = 0;
    solids_.push_back(copy);
}

bool Painter::ShowsWorld() {
    return std::ranges::any_of(Camera::All(), [](const auto* one) { return !one->Target && one->LayerMask != 0; });
}

// Goes one step down in the scales and stays at the last. Draw returns to the first step when no
// camera shows the world in the window.
void Painter::SparePixels() { cheapness_ = std::min(cheapness_ + 1, std::size(cheapScales) - 1); }

// Decides on lamps, shadow maps and four samples for each pixel, and on how dark the blob shadows
// are.
bool Painter::DrawsFinely() const { return Quality::Level() >= 8 && !DrawsCheaply; }

// Kept apart from drawing because several cameras may draw the same particles and trails in one
// frame, which must not move them further.
void Painter::Step() {
    for (const ShownLater* coming : ShownLater::All()) textures_.Expect(coming->Texture);
    const float seconds = Time::FrameTime();
    const double now = Time::GameTime();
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

void Painter::GatherSolids(const Camera& camera, float scale) {
    const Camera::Frustum planes = camera.Planes();
    const Vector3& eye = camera.Object()->Position();
    // Pixels that 1 m covers at a distance of 1 m. With a height of 1080 and a slope of 0.5 that
    // is 1080, so 2 m at a distance of 20 m cover 108 pixels.
    const float pixelsPerSlope = camera.PixelRect().Height * scale / (2 * camera.Slopes().Y);
    for (const Solid& solid : solids_) {
        if (!IsOn(camera, solid.Layer) || !Camera::Sees(planes, solid.Bounds)) continue;
        const float distance = Distance(eye, solid.Bounds.Center());
        const Vector3 size = solid.Bounds.Size();
        DrawState state = solid.State;
        const float pixels = std::max({size.X, size.Y, size.Z}) * pixelsPerSlope / distance;
        // The part belongs to the finer mesh, so it has to be exchanged together with it. At
        // distance 0 the pixels are infinite and the finest mesh stays.
        if (const Mesh& mesh = state.Mesh->ForPixels(pixels); &mesh != state.Mesh) {
            state.Mesh = &mesh;
            state.Part = &mesh.Parts().front();  // only shapes have coarser meshes, and one part
        }
        // What blends must be sorted by distance to look right; what is opaque is grouped by state
        // to save draw calls.
        const uint64_t order = state.Blends ? DrawQueue::OrderByDistance(solid.RenderQueue, distance)
                                            : DrawQueue::OrderByState(solid.RenderQueue, state);
        queue_.Add(order, state, solid.Instance);
    }
}

void Painter::GatherSprites(const Camera& camera) {
    const Camera::Frustum planes = camera.Planes();
    const SceneObject& eye = *camera.Object();
    const Viewpoint viewpoint{eye.Position(), eye.Right(), eye.Up()};
    const double now = Time::GameTime();
    SpriteBuffer& sprites = queue_.Sprites;

    for (Renderer* renderer : Renderer::All()) {
        const SceneObject& object = *renderer->Object();
        if (!IsOn(camera, object.Layer()) || dynamic_cast<MeshRenderer*>(renderer)) continue;

        const Ref<Material> material = renderer->SharedMaterial();
        const Color tint = material ? material->Color * material->TintColor : Color();
        Ref<Texture> texture = material ? material->Textures[Material::MainTex] : nullptr;
        int renderQueue =
            material ? std::max(material->EffectiveRenderQueue(), blendedQueue) : Transparent().RenderQueue;
        // Marks where this renderer begins in the shared buffer. Its draw call starts there, and
        // an unchanged end means that it drew nothing.
        const size_t first = sprites.Indices.size(), firstVertex = sprites.Vertices.size();
        if (auto* particles = dynamic_cast<ParticleSystem*>(renderer)) {
            const ParticleCloud& cloud = ParticleCloud::Of(*particles);
            if (cloud.IsEmpty() || !Camera::Sees(planes, particles->Bounds())) continue;
            cloud.Draw(*particles, tint, viewpoint, sprites);
            if (!texture) texture = &softDot_;
        } else if (auto* trail = dynamic_cast<TrailRenderer*>(renderer)) {
            TrailPath::Of(*trail).Draw(*trail, tint, now, viewpoint, sprites);
        } else if (!Camera::Sees(planes, renderer->Bounds())) {
            continue;
        } else if (auto* line = dynamic_cast<LineRenderer*>(renderer)) {
            DrawLine(*line, tint, viewpoint, sprites);
        } else if (auto* text = dynamic_cast<TextMesh*>(renderer)) {
            const Vector3& center = object.Position();
            // Differences of points in the world, so that the text follows the object's scale as
            // well as its rotation.
            const Vector3 right = object.ToWorld(Vector3::Right) - center, up = object.ToWorld(Vector3::Up) - center;
            TextPicture::Of(*text).Draw(text->Text, text->Color, tint, {center, right, up, text->Size}, sprites);
            texture = GlyphAtlas::Texture();
        } else if (auto* shadow = dynamic_cast<BlobShadow*>(renderer)) {
            // Beside real shadows it only darkens the ground right below.
            const float strength = DrawsFinely() ? 0.45f : 0.7f, radius = shadow->Radius * 1.25f;
            // Lies flat whatever the object's rotation, and 4 cm up, so that it does not flicker
            // against the ground.
            sprites.AddQuad(object.Position() + Vector3{0, 0.04f, 0}, Vector3::Right * radius,
                            Vector3::Forward * radius, Pixel::Of({0.02f, 0.03f, 0.07f, strength}));
            texture = &softDot_;
            // The lowest queue for blending, so that sprites of higher queues are drawn over the
            // shadow.
            renderQueue = blendedQueue;
        }
        if (sprites.Indices.size() == first) continue;
        // The offset belongs to the material's own picture; the soft dot and the glyphs must not
        // be shifted by it.
        if (material && texture && texture == material->Textures[Material::MainTex]) {
            for (size_t i = firstVertex; i < sprites.Vertices.size(); ++i) {
                sprites.Vertices[i].Uv += material->Offsets[Material::MainTex];
            }
        }
        const DrawState state = FlatState(material.Get(), textures_.Find(texture));
        // Glowing things may come in any order: those of one state go together.
        const uint64_t order =
            state.Shader->Name == "Additive"
                ? DrawQueue::OrderByState(renderQueue, state)
                : DrawQueue::OrderByDistance(renderQueue, Distance(viewpoint.Eye, object.Position()));
        queue_.AddSprites(order, state, first);
    }
    for (const DrawList* list : DrawList::Shown()) {
        if (!Sees(camera, *list) || IsLabel(*list)) continue;
        const float distance = Distance(viewpoint.Eye, list->Space->Position());
        GatherList(*list, DrawQueue::OrderByDistance(Transparent().RenderQueue, distance));
    }
}

/// The first batches of all labels, then the second ones: so labels of one design share their draw calls.
void Painter::GatherLabels(const Camera& camera) {
    // Batch b of label k gets k + b * n, where n counts all lists shown. With three labels of two
    // batches the first ones get 0, 1, 2 and the second ones 3, 4, 5. As n is never less than the
    // number of labels, the rounds do not overlap.
    uint64_t order = 0;
    for (const DrawList* list : DrawList::Shown()) {
        if (Sees(camera, *list) && IsLabel(*list)) GatherList(*list, order++, DrawList::Shown().size());
    }
}

void Painter::GatherList(const DrawList& list, uint64_t order, uint64_t orderPerBatch) {
    SpriteBuffer& sprites = queue_.Sprites;
    const size_t firstVertex = sprites.Vertices.size();
    sprites.Vertices.insert(sprites.Vertices.end(), list.Vertices.begin(), list.Vertices.end());
    if (const SceneObject* space = list.Space.Get()) {
        for (size_t i = firstVertex; i < sprites.Vertices.size(); ++i) {
            sprites.Vertices[i].Position = space->ToWorld(sprites.Vertices[i].Position);
        }
    }
    for (const DrawList::Batch& batch : list.Batches) {
        const size_t first = sprites.Indices.size();
        for (uint32_t i = batch.FirstIndex; i < batch.FirstIndex + batch.IndexCount; ++i) {
            // The list counts its vertices from 0, but they were appended behind those of others.
            sprites.Indices.push_back(uint32_t(firstVertex) + list.Indices[i]);
        }
        queue_.AddSprites(order, FlatState(batch.Material.Get(), textures_.Find(batch.Texture), batch.Clip), first);
        order += orderPerBatch;
    }
}

// ---- Pictures ----

void Painter::SetFrame(const FrameValues& frame) {
    gl.BindBuffer(GL_UNIFORM_BUFFER, frameValues_);
    // New storage each time, so that the driver need not wait for draws that still read the
    // previous values.
    gl.BufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
    gl.BindBufferBase(GL_UNIFORM_BUFFER, 0, frameValues_);
}

// Needs depth writing to be on and changes framebuffer, viewport and scissor, so the caller has to
// set these again. The frame leaves with the matrix of the map, which the camera's own pass needs
// too.
void Painter::DrawShadows(const Camera& camera, const Light& sun, FrameValues& frame) {
    // The map covers what the camera sees of the ground, and some height above it.
    const Vector3& eye = camera.Object()->Position();
    const Camera::Frustum planes = camera.Planes();
    // Becomes the lowest top of any solid in view, which stands for the ground, and never lies
    // above the eye.
    float floor = eye.Y;
    for (const Solid& solid : solids_) {
        if (Camera::Sees(planes, solid.Bounds)) floor = std::min(floor, solid.Bounds.Max.Y);
    }
    const Vector2 slopes = camera.Slopes();
    Bounds seen{{1e9f, 1e9f, 1e9f}, {-1e9f, -1e9f, -1e9f}};
    for (const Vector2 corner : {Vector2{-1, -1}, Vector2{1, -1}, Vector2{-1, 1}, Vector2{1, 1}}) {
        const Vector3 ray = camera.Object()->Rotation() * Vector3{corner.X * slopes.X, corner.Y * slopes.Y, 1};
        const float reach = std::min(camera.FarPlane, shadowReach + eye.Y - floor);
        const auto until = [&](float height) {
            // The ray is 1 long in depth, so the result compares with the camera's planes. From 10
            // m up with a slope of -0.5, the ground at 0 is met at 20 and the height of 6 at 8. A
            // ray that does not fall never meets the ground and takes the full reach.
            return ray.Y < 0 ? std::clamp((height - eye.Y) / ray.Y, camera.NearPlane, reach) : reach;
        };
        seen.Include(eye + ray * until(floor));
        seen.Include(eye + ray * until(floor + 6));
    }
    // Rounded up to whole metres, so that the size of a texel seldom changes as the camera moves.
    // A radius of 50 gives texels of 100 / 2048, about 5 cm.
    const float radius = std::ceil(seen.Size().Magnitude() * 0.5f), texel = 2 * radius / shadowMapSize;
    const Quaternion& rotation = sun.Object()->Rotation();
    // In steps of whole texels, else the edges of the shadows crawl when the camera moves.
    Vector3 center = rotation.Inverse() * seen.Center();
    center = rotation * Vector3{std::round(center.X / texel) * texel, std::round(center.Y / texel) * texel, center.Z};
    // From -1..1 to 0..1, as a texture is read: -1 becomes 0 and 0 becomes 0.5.
    const Matrix toShare{{{0.5f, 0, 0, 0}, {0, 0.5f, 0, 0}, {0, 0, 0.5f, 0}, {0.5f, 0.5f, 0.5f, 1}}};
    frame.Shadow = toShare * Matrix::Parallel({radius, radius, radius + 60}) * Matrix::View(center, rotation);
    frame.Shadows = 1;

    for (const Solid& solid : solids_) {
        // The camera's frustum is not asked here: a solid outside the view may still throw its
        // shadow into it.
        if (solid.State.Blends || solid.State.OnlyWhereCovered || !IsOn(camera, solid.Layer)) continue;
        const Vector3 place = rotation.Inverse() * (solid.Bounds.Center() - center);
        // Half the diagonal is added, so that a solid whose centre lies outside still counts when
        // it reaches in.
        const float reach = radius + solid.Bounds.Size().Magnitude() * 0.5f;
        if (std::abs(place.X) > reach || std::abs(place.Y) > reach) continue;
        // Only depth is written, so shader and textures are left out and solids of one mesh share
        // a state whatever their materials.
        const DrawState state{nullptr, {}, solid.State.Mesh, solid.State.Part, false, {}};
        queue_.Add(DrawQueue::OrderByState(0, state), state, solid.Instance);
    }
    SetFrame(frame);
    gl.BindFramebuffer(GL_FRAMEBUFFER, shadowFrame_);
    gl.Viewport(0, 0, shadowMapSize, shadowMapSize);
    // An earlier camera leaves the scissor on, and the clearing would stop at its rectangle.
    gl.Disable(GL_SCISSOR_TEST);
    gl.Clear(GL_DEPTH_BUFFER_BIT);
    gl.Enable(GL_CULL_FACE);
    gl.Disable(GL_BLEND);
    gl.Enable(GL_POLYGON_OFFSET_FILL);
    // Pushes the stored depth away from the sun, else lit faces would speckle themselves with
    // shadow.
    gl.PolygonOffset(2.5f, 8);
    queue_.Draw(shaders_, false);
    gl.Disable(GL_POLYGON_OFFSET_FILL);
    gl.ActiveTexture(GL_TEXTURE0 + Shaders::ShadowMapUnit);
    gl.BindTexture(GL_TEXTURE_2D, shadowMap_);
    gl.ActiveTexture(GL_TEXTURE0);  // a picture that is handed to GL in this frame would take its place
}

void Painter::DrawCamera(const Camera& camera, const RenderTarget* target, float scale) {
    const SceneObject& object = *camera.Object();
    const Rect pixels = camera.PixelRect();
    if (pixels.Width < 1 || pixels.Height < 1) return;

    // All zero at first, so without fine drawing there are no lamps and no shadows.
    FrameValues frame{};
    frame.ViewProjection = ViewProjectionOf(camera);
    Set(frame.Eye, object.Position());
    // The clock restarts after about 628 s. A sine of frequency 2 has then gone round exactly 200
    // times.
    frame.Seconds = std::fmod(Time::GameTime(), secondsOfShaders);
    const Light* sun = Light::Sun();
    Set(frame.Sun, sun ? -sun->Object()->Forward() : Vector3{0.4f, 0.8f, -0.45f});
    const Color ambient = sun ? sun->Ambient : Color{0.5f, 0.5f, 0.5f, 1};
    const float day = sun ? 1 - sun->Dusk : 1;
    SetLight(frame.SunLight, sun ? sun->Color : Color(), sun ? sun->Brightness() * day : 1);
    SetLight(frame.SkyLight, ambient, 1.9f * day);
    SetLight(frame.GroundLight, ambient, 0.9f * day, {1.05f, 0.92f, 0.8f, 1});  // thrown back by the ground
    Set(frame.Fog, Vector3{camera.Background.R, camera.Background.G, camera.Background.B});
    // Density times distance is 1.2 at the far plane, whatever its distance.
    frame.FogDensity = 1.2f / camera.FarPlane;  // hides where the world ends

    gl.Enable(GL_DEPTH_TEST);
    // Clearing depth works only while depth may be written, and the shadow map is cleared first.
    gl.DepthMask(GL_TRUE);
    const bool isLitFinely = DrawsFinely() && camera.LayerMask != 0;
    if (isLitFinely) SetLamps(camera, sun, frame);
    if (isLitFinely && sun) DrawShadows(camera, *sun, frame);
    SetFrame(frame);

    gl.BindFramebuffer(GL_FRAMEBUFFER, target ? target->Framebuffer() : 0);
    SetViewport(pixels, scale);
    gl.DepthMask(GL_TRUE);
    const Color& background = camera.Background;
    gl.ClearColor(background.R, background.G, background.B, background.A);
    // A camera for the window with a fully transparent background draws over what earlier cameras
    // left, but with fresh depth.
    const bool keeps = !camera.Target && background.A == 0;
    gl.Clear(keeps ? GL_DEPTH_BUFFER_BIT : GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);

    GatherSolids(camera, scale);
    GatherSprites(camera);
    queue_.Draw(shaders_, DrawsFinely());
}

void Painter::DrawLabels(const Camera& camera) {
    GatherLabels(camera);
    // Leaves before any GL state is touched.
    if (queue_.IsEmpty()) return;
    FrameValues frame{};
    frame.ViewProjection = ViewProjectionOf(camera);
    SetFrame(frame);
    SetViewport(camera.PixelRect());
    gl.Disable(GL_DEPTH_TEST);
    queue_.Draw(shaders_, false);
}

void Painter::DrawInterface(int width, int height) {
    uint64_t order = 0;
    if (Device::Current().RunsInEditor) {
        DrawDebugLines(queue_.Sprites);
        // Takes everything from index 0, which is right only while nothing else is in the buffer.
        queue_.AddSprites(order++, FlatState(nullptr, textures_.Find(nullptr)), 0);
        const size_t first = queue_.Sprites.Indices.size();
        DrawDebugLabels(queue_.Sprites);
        queue_.AddSprites(order++, FlatState(nullptr, textures_.Find(GlyphAtlas::Texture())), first);
    }
    for (const DrawList* list : DrawList::Shown()) {
        if (list->Space != nullptr) continue;
        GatherList(*list, order);
        // Starts the next list behind this one, so that later lists cover earlier ones.
        order += list->Batches.size();
    }
    if (queue_.IsEmpty()) return;
    FrameValues frame{};
    // Takes pixels to -1..1, counted from the lower left: in a window 800 wide, 0 becomes -1, 400
    // becomes 0 and 800 becomes 1.
    frame.ViewProjection = {{{2 / float(width), 0, 0, 0}, {0, 2 / float(height), 0, 0}, {0, 0, 0, 0}, {-1, -1, 0, 1}}};
    SetFrame(frame);
    gl.Viewport(0, 0, width, height);
    gl.Disable(GL_DEPTH_TEST);
    queue_.Draw(shaders_, false);
}

void Painter::FinishScene(int width, int height) {
    // The picture has to fill the window, whatever rectangle the last camera left.
    for (const GLenum test : {GL_SCISSOR_TEST, GL_DEPTH_TEST, GL_BLEND, GL_CULL_FACE}) gl.Disable(test);
    if (DrawsCheaply) return scene_->Stretch(width, height);
    scene_->Finish();
    gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
    gl.Viewport(0, 0, width, height);
    gl.ActiveTexture(GL_TEXTURE0);
    gl.BindTexture(GL_TEXTURE_2D, sceneTexture_);
    shaders_.Finish().Use();
    gl.BindVertexArray(noArray_);
    // A single triangle whose corners come from no buffer; the shader has only their numbers to go
    // by.
    gl.DrawArrays(GL_TRIANGLES, 0, 3);
}

void Painter::Draw(int width, int height) {
    queue_.Calls = 0;
    queue_.StartsEarly = textures_.TakeNearestMipmap = DrawsCheaply;
    // Matches the clockwise corners of MeshData.
    gl.FrontFace(GL_CW);
    solids_.clear();
    for (const Renderer* renderer : Renderer::All()) {
        if (const auto* mesh = dynamic_cast<const MeshRenderer*>(renderer)) Collect(*mesh);
    }
    cameras_.clear();
    for (const Camera* camera : Camera::All()) {
        // Sorted by depth; cameras of equal depth keep the order in which they are listed.
        cameras_.insert(std::ranges::upper_bound(cameras_, camera->Depth, {}, &Camera::Depth), camera);
    }

    const int samples = DrawsFinely() ? 4 : 1;
    // Targets come first, so that the window's cameras can show this frame's pictures.
    for (const Camera* camera : cameras_) {
        if (!camera->Target) continue;
        const RenderTarget& target = textures_.Target(camera->Target, samples);
        DrawCamera(*camera, &target);
        DrawLabels(*camera);
        target.Finish();
    }

    // Smooth edges and fewer pixels need a picture of their own, which then goes to the window.
    const bool showsWorld = ShowsWorld();
    if (!showsWorld) cheapness_ = 0;
    const float scale = DrawsCheaply && showsWorld ? cheapScales[cheapness_] : 1;
    // A window of 1280 x 720 at 0.6 gives 768 x 432.
    const int sceneWidth = int(float(width) * scale), sceneHeight = int(float(height) * scale);
    if (!showsWorld || (samples == 1 && !DrawsCheaply)) {
        scene_.reset();
    } else if (!scene_ || !scene_->Fits(sceneWidth, sceneHeight, samples)) {
        // Storage is made anew only when size or samples change, not in each frame.
        gl.BindTexture(GL_TEXTURE_2D, sceneTexture_);
        gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, sceneWidth, sceneHeight, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        SetSampling(Texture::WrapMode::Clamp);
        scene_.emplace(sceneWidth, sceneHeight, samples, sceneTexture_);
    }
    gl.BindFramebuffer(GL_FRAMEBUFFER, scene_ ? scene_->Framebuffer() : 0);
    // The whole picture has to turn black, also where no camera draws.
    gl.Disable(GL_SCISSOR_TEST);
    gl.ClearColor(0, 0, 0, 1);
    gl.Clear(GL_COLOR_BUFFER_BIT);
    for (const Camera* camera : cameras_) {
        if (!camera->Target) DrawCamera(*camera, scene_ ? &*scene_ : nullptr, scale);
    }
    if (scene_) FinishScene(width, height);
    // Only now, after the scene has reached the window, so that labels keep the full resolution.
    for (const Camera* camera : cameras_) {
        if (!camera->Target) DrawLabels(*camera);
    }
    DrawInterface(width, height);
    textures_.ReleaseUnused();
}

}  // namespace Engine
