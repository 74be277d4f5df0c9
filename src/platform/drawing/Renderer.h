#pragma once

#include <memory>
#include <span>

#include <glm/mat4x4.hpp>

#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/Material.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/View.h"

namespace platform {

struct DrawItem {
    const platform::Mesh* Mesh = nullptr;
    const platform::Material* Material = nullptr;
    glm::mat4 Matrix{1}; // from the mesh to the world
    Color Tint;
    int Layer = 0;
    int SortingOrder = 0; // added to the material's
};

// Draws on the window, or the `Offscreen`, whose context is current on this thread. What it is handed is read
// inside the call and may go right after it.
class Renderer {
public:
    Renderer();
    ~Renderer();

    // Edges are smoothed with this many samples a pixel: 4, or 1 on weak devices.
    void SetSamples(int samples);

    void BeginFrame(glm::ivec2 size);
    void DrawWorld(const View& view, const ShaderValues& globals, std::span<const DrawItem> items);
    // Shows once more what the last view saw that covers the screen; the colour when there was none.
    void DrawLastWorld(Color background);
    // The list's pixels are those of the screen; the matrix takes them to -1..1.
    void DrawInterface(const InterfaceList& list, const glm::mat4& pixelsToClip);

    // What was drawn since `BeginFrame`; asked before the window swaps.
    Pixels ReadScreen() const;

private:
    struct State;
    std::unique_ptr<State> m_state;
};

} // namespace platform
