#pragma once

#include "content/rings/Ring.h"
#include "platform/drawing/Material.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/pictures/Picture.h"

namespace Zephrun {

// Draws all rings of a frame in one call, as quads that face the camera. Streaks and bursts queue their rings
// in every frame, and the queue stays sorted by depth.
//
// The sheet has 8 x 8 cells. Each Ring::Type has 16 frames in two rows, counted from the bottom left.
class Render : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Rings";
    // Draws after the camera has moved.
    static constexpr int LateOrder = 100;

    enum class Mode : int32_t { Batched = 0, Immediate = 1 };
    static constexpr int AnimationSheetDimensions = 8;
    static constexpr float AnimationSheetFrameSize = 1.0f / AnimationSheetDimensions;
    static constexpr int AnimationSheetRingRows = 2;
    static constexpr int AnimationSheetFrames = AnimationSheetDimensions * AnimationSheetRingRows;
    // Beyond this number, the farthest rings are not drawn.
    static constexpr std::size_t MaxDrawnRings = 400;

    // Rings are shown and collected during a run, and in a preview scene that has no game flow.
    static bool AreRingsInPlay();

    // Queues a copy of the ring for this frame, unless it is behind the camera.
    static void AddRing(const Ring& ring);
    static void AddSequence(std::span<const Ring> ringSequence);
    static void ClearSequence();

    // The mesh is one quad in the x-z plane. Its corners are in the order bottom left, bottom right, top left
    // and top right of a frame.
    static void SetMaterialAndMesh(const Material& ringMaterial, const Mesh& ringMesh);
    // Draws the queue as one mesh.
    static void RenderSequences();
    // Draws each queued ring separately and empties the queue. `Immediate` leaves out distant rings and does
    // not advance the animation.
    static void RenderSequences(Mode renderMode);
    // The mesh of the last batched draw, with the farthest ring first.
    static const Mesh& CombinedMesh();

protected:
    void OnCreate() override;
    void OnLate() override;
    void OnDestroy() override;

private:
    struct State;
    static State& Shared();

    void Event_ResetToOrigin(const glm::mat4& resetTransform);

    static void UpdateCurrentCamera();
    static void UpdateTextureFrames(Mode renderMode);
    static void UpdateTextureFrame(Ring::Type type, Mode renderMode);
    static void SetMeshTextureFrames(Ring::Type type);
    static glm::mat4 RingMatrix(const Ring& ring, const glm::vec3& cameraPosition);
    static void Draw(const Mesh& mesh, const glm::mat4& matrix);

    std::shared_ptr<Picture> m_sheet;
    int m_sheetWidth = 1024; // in pixels
    float m_quadSize = 1;
};

} // namespace Zephrun
