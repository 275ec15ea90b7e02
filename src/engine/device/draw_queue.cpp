/*
 * Sorts the solids and sprites of a picture by a 64-bit order and draws neighbours of equal state
 * in one call. Adding only notes an item and its state. Drawing first arranges the items into
 * runs, then uploads instances, sprite vertices and rearranged indices once, and last goes through
 * the runs, setting the GL state before each. Sprites must stand in the shared buffer before they
 * are added.
 */
#include "engine/device/draw_queue.h"

#include <algorithm>
#include <bit>
#include <cstddef>

namespace Engine {

namespace {

template <class T>
void Fill(GLenum target, GLuint buffer, const std::vector<T>& list) {
    gl.BindBuffer(target, buffer);
    gl.BufferData(target, GLsizeiptr(list.size() * sizeof(T)), list.data(), GL_STREAM_DRAW);
}

}  // namespace

DrawQueue::DrawQueue() {
    gl.BindVertexArray(spriteArray_);
    // The vertex array keeps the binding of the indices, and each attribute keeps the vertex
    // buffer that is bound when its pointer is set. So the array comes first, then the buffers,
    // then the attributes.
    gl.BindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
    const auto attribute = [](GLuint index, GLint size, GLenum type, size_t offset) {
        gl.EnableVertexAttribArray(index);
        gl.VertexAttribPointer(index, size, type, type == GL_UNSIGNED_BYTE, sizeof(DrawList::Vertex),
                               reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, offsetof(DrawList::Vertex, Position));
    attribute(1, 2, GL_FLOAT, offsetof(DrawList::Vertex, Uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(DrawList::Vertex, Color));
}

// The render queue takes the top 16 bits and must lie within 0 to 65535; the hash gives up its
// lowest 16 bits to make room. Different states with the same hash cost at most more calls, since
// Arrange compares states whole.
uint64_t DrawQueue::OrderByState(int renderQueue, const DrawState& state) {
    uint64_t hash = reinterpret_cast<uintptr_t>(state.Shader) ^ reinterpret_cast<uintptr_t>(state.Part) << 7;
    for (const GLuint texture : state.Textures) hash = (hash ^ texture) * 0x9e3779b97f4a7c15;
    return uint64_t(renderQueue) << 48 | hash >> 16;
}

uint64_t DrawQueue::OrderByDistance(int renderQueue, float distance) {
    // The bits of positive floats are ordered as the floats are.
    const uint32_t nearness = ~std::bit_cast<uint32_t>(std::max(distance, 0.f));
    // Inverted, so that far comes first: 1.0 is 0x3f800000 and gives 0xc07fffff, 2.0 is 0x40000000
    // and gives the smaller 0xbfffffff.
    return uint64_t(renderQueue) << 48 | uint64_t(nearness) << 16;
}

void DrawQueue::Add(uint64_t order, const DrawState& state, const MeshInstance& instance) {
    items_.push_back({order, uint32_t(states_.size()), 0, 1, &instance});
    states_.push_back(state);
}

void DrawQueue::AddSprites(uint64_t order, const DrawState& state, size_t firstIndex) {
    // Takes everything up to the end of the indices, so call this before the sprites of another
    // state are appended.
    const size_t count = Sprites.Indices.size() - firstIndex;
    if (count == 0) return;
    items_.push_back({order, uint32_t(states_.size()), uint32_t(firstIndex), uint32_t(count), nullptr});
    states_.push_back(state);
}

void DrawQueue::Arrange() {
    // The sort is not stable: items of equal order may change places, so what must be drawn in
    // sequence needs orders that differ.
    std::ranges::sort(items_, {}, &Item::Order);
    instances_.clear();
    indices_.clear();
    runs_.clear();
    for (const Item& item : items_) {
        // Only neighbours merge: the states A, A, B, A make three runs.
        if (runs_.empty() || states_[runs_.back().State] != states_[item.State]) {
            const size_t first = item.Instance ? instances_.size() : indices_.size();
            runs_.push_back({0, item.State, uint32_t(first), 0, nullptr});
        }
        runs_.back().Count += item.Count;
        if (item.Instance) {
            instances_.push_back(*item.Instance);
        } else {
            const auto begin = Sprites.Indices.begin() + item.First;
            indices_.insert(indices_.end(), begin, begin + item.Count);
        }
    }
}

void DrawQueue::Prepare(const DrawState& state, Shaders& shaders, bool shadows) {
    gl.DepthFunc(state.OnlyWhereCovered ? GL_GREATER : GL_LEQUAL);
    // Without a shader, blending, culling, depth mask and scissor stay as they were.
    if (!state.Shader) {
        shaders.Depth().Use();
        return;
    }
    uint32_t textures = 0;
    for (size_t slot = 0; slot < state.Textures.size(); ++slot) {
        if (state.Textures[slot] == 0) continue;
        textures |= 1u << slot;
        gl.ActiveTexture(GLenum(GL_TEXTURE0 + slot));
        gl.BindTexture(GL_TEXTURE_2D, state.Textures[slot]);
    }
    if (state.Mesh) {
        shaders.Solid(*state.Shader, textures, shadows).Use();
        gl.Enable(GL_CULL_FACE);
    } else {
        shaders.Sprite(*state.Shader).Use();
        gl.Disable(GL_CULL_FACE);
    }
    gl.DepthMask(!state.Blends && !state.OnlyWhereCovered);
    if (state.Blends) {
        gl.Enable(GL_BLEND);
        // The alpha of a texture that is drawn into stays right.
        const bool adds = state.Shader->Name == "Additive";
        // An alpha of 0.5 drawn over 0.5 leaves 0.5 + 0.5 * 0.5 = 0.75; additive drawing leaves
        // the alpha as it was.
        gl.BlendFuncSeparate(GL_SRC_ALPHA, adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, adds ? GL_ZERO : GL_ONE,
                             adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    } else {
        gl.Disable(GL_BLEND);
    }
    if (state.Clip) {
        const Rect& clip = *state.Clip;
        gl.Enable(GL_SCISSOR_TEST);
        // GL refuses a negative size and would keep the former box; with zero nothing is drawn.
        gl.Scissor(GLint(clip.X), GLint(clip.Y), GLsizei(std::max(clip.Width, 0.f)),
                   GLsizei(std::max(clip.Height, 0.f)));
    } else {
        gl.Disable(GL_SCISSOR_TEST);
    }
}

void DrawQueue::Draw(Shaders& shaders, bool shadows) {
    Arrange();
    gl.BindVertexArray(spriteArray_);  // it holds the binding of the indices
    Fill(GL_ARRAY_BUFFER, instanceBuffer_, instances_);
    Fill(GL_ARRAY_BUFFER, vertexBuffer_, Sprites.Vertices);
    Fill(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_, indices_);
    constexpr int callsAtOnce = 24;
    for (const Item& run : runs_) {
        if (++Calls % callsAtOnce == 0 && StartsEarly) gl.Flush();
        const DrawState& state = states_[run.State];
        Prepare(state, shaders, shadows);
        if (state.Mesh) {
            state.Mesh->Draw(*state.Part, run.First, run.Count);
        } else {
            // Drawing a mesh binds the mesh's own array, so this one is bound again.
            gl.BindVertexArray(spriteArray_);
            gl.DrawElements(GL_TRIANGLES, GLsizei(run.Count), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(run.First * sizeof(uint32_t)));
        }
    }
    items_.clear();
    states_.clear();
    Sprites.Clear();
}

}  // namespace Engine
