#pragma once

#include <memory>
#include <span>

#include <glm/mat4x4.hpp>

#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/Material.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/View.h"

namespace platform {

// The transform and tint of one of many copies of a mesh.
struct MeshCopy {
    std::array<glm::vec4, 3> Rows; // of the local-to-world matrix
    uint32_t Tint;                 // as from Color::ToBytes
};

// One mesh to draw in the world, with its material and transform.
struct DrawItem {
    const platform::Mesh* Mesh = nullptr;
    const platform::Material* Material = nullptr;
    glm::mat4 Matrix{1}; // local to world
    Color Tint;
    int Layer = 0;
    int SortingOrder = 0; // added to the material's sorting order
    // If there are copies, they are drawn in place of the item, in their order and without culling. `Matrix`
    // then only places the whole group in the draw order, and the tints above are not used.
    std::span<const MeshCopy> Copies;
};

// Draws to the `Window` or `Offscreen` whose OpenGL context is current on this thread. Arguments are only
// read during the call, so the caller may destroy them afterwards.
class Renderer {
public:
    Renderer();
    ~Renderer();

    // Sets the samples per pixel for anti-aliasing: 4, or 1 on low-end devices.
    void SetSamples(int samples);

    void BeginFrame(glm::ivec2 size);
    void DrawWorld(const View& view, const ShaderValues& globals, std::span<const DrawItem> items);
    // Redraws the last full-screen view of the world. If there is none, fills the screen with `background`.
    void DrawLastWorld(Color background);
    void ForgetLastWorld(); // releases its memory, until the world is drawn again
    // The list is in screen pixels. The matrix transforms them to clip space.
    void DrawInterface(const InterfaceList& list, const glm::mat4& pixelsToClip);

    // Keeps the whole picture of the last frame. Call this before anything is drawn in the new one.
    void KeepScreen();
    void DrawKeptScreen(float opacity);
    void ForgetKeptScreen(); // releases its memory

    // Reads back what was drawn since `BeginFrame`. Call it before the window swaps buffers.
    Pixels ReadScreen() const;

private:
    struct State;
    std::unique_ptr<State> m_state;
};

} // namespace platform
