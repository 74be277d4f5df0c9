/*
 * Collects the rings of a frame in one queue sorted by depth and draws them from back to front, so
 * that transparent quads blend over what lies behind them. The component and the static functions
 * share one State: AddRing fills its queue, and OnLate then finds the camera, advances the
 * animation, draws and empties the queue. The texture frames must be set before the batch is
 * built, because the batch copies their coordinates. Nothing is queued or drawn unless
 * SetMaterialAndMesh has set the material, which OnDestroy takes away again.
 */
#include "content/rings/Render.h"

#include "content/rings/Settings.h"
#include "core/events/PQEventDispatch.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Layers.h"
#include "platform/objects/Time.h"
#include "platform/world/World.h"
#include "presentation/camera/CameraController.h"
#include "shell/LayerNames.h"
#include "shell/flow/GameFlow.h"

#include <ranges>

namespace Zephrun {
namespace {

constexpr std::size_t RingQuadCorners = 4;
// Turns the quad from the x-z plane to face along z.
const glm::quat RingOrientation = FromEuler({90, 0, 0});

// Null without a controller, so callers must allow for that. Queueing and drawing use this camera,
// while the quads turn towards s_activeCamera.
Camera* ControlledCamera() {
    const CameraController* controller = CameraController::Instance();
    return controller ? controller->MainCamera() : nullptr;
}

// A binary search that ends at the first equal depth that it meets.
std::size_t FindRingPlace(const std::vector<Ring>& sorted, const Ring& ring) {
    // The range includes both ends. An empty queue starts with high at -1, skips the loop and
    // returns place 0.
    std::ptrdiff_t low = 0, high = std::ssize(sorted) - 1;
    while (low <= high) {
        const std::ptrdiff_t middle = low + (high - low) / 2;
        const int order = Ring::Compare(sorted[middle], ring);
        // Equal means that the stored ring is less than 1/1000 farther away, so the new one goes
        // in front of it. Within that distance, neighbours may end up slightly out of order.
        if (order == 0) return middle;
        if (order < 0)
            low = middle + 1;
        else
            high = middle - 1;
    }
    return low;
}

// The rings that are drawn, in back-to-front order.
auto RingsToDraw(const std::vector<Ring>& sorted) {
    // With 450 queued rings, the 50 farthest are left out and drawing starts at the 400th. The
    // result is a view into the queue, which must not change while a caller walks through it.
    return std::span(sorted).first(std::min(sorted.size(), Render::MaxDrawnRings)) | std::views::reverse;
}

} // namespace

struct Render::State {
    template <class T>
    using PerType = std::array<T, Ring::TypeLength>;

    Ref<Camera> s_activeCamera;
    int s_layerIndex = 0;
    std::optional<Material> s_ringMaterial; // empty while no scene has a Render
    std::vector<Ring> s_ringSequence;       // nearest first

    PerType<int> s_animationFrame{};
    PerType<float> s_animationTime{};
    PerType<std::array<glm::vec2, RingQuadCorners>> s_animationUvs{};
    PerType<Mesh> s_ringMeshes;

    Mesh s_meshToRender;
    std::vector<glm::vec3> s_meshVertices;
    std::vector<glm::vec2> s_meshUvs;
};

DESCRIBE(Render, Component, m_sheet, m_sheetWidth, m_quadSize, Event_ResetToOrigin)

Render::State& Render::Shared() { return Engine::State<State>(); }

bool Render::AreRingsInPlay() { return GameFlow::IsNull() || GameFlow::RunInProgress(); }

const Mesh& Render::CombinedMesh() { return Shared().s_meshToRender; }

// --- Set-up ---

void Render::OnCreate() {
    // The quad's x axis points to the viewer's left once it faces the camera.
    const float half = m_quadSize / 2;
    const glm::vec3 corners[] = {{half, 0, half}, {-half, 0, half}, {half, 0, -half}, {-half, 0, -half}};
    // Both triangles share the edge between corners 1 and 2.
    constexpr uint32_t triangles[] = {0, 2, 1, 1, 2, 3};
    Mesh quad;
    quad.SetPositions(corners);
    quad.SetTriangles(triangles);

    Material material;
    material.Kind = Material::Shader::Unlit;
    material.IsTransparent = true;
    SetMaterialAndMesh(material, quad);
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
}

void Render::OnDestroy() {
    // Without a material, AddRing ignores its rings and both ways of drawing return early.
    Shared().s_ringMaterial.reset();
    ClearSequence();
}

// The mesh needs four corners, because the batch reads that many for each ring and spaces its
// indices by the same number.
void Render::SetMaterialAndMesh(const Material& ringMaterial, const Mesh& ringMesh) {
    State& state = Shared();
    state.s_ringMaterial = ringMaterial;
    state.s_layerIndex = Layers::Find(LayerNames::Powerup).value_or(0);
    state.s_ringSequence.reserve(MaxDrawnRings);
    for (Mesh& mesh : state.s_ringMeshes) {
        mesh.SetPositions(ringMesh.Positions());
        mesh.SetTriangles(ringMesh.Triangles());
    }

    std::vector<uint32_t> triangles;
    for (uint32_t quad = 0; quad < MaxDrawnRings; ++quad) {
        // Each quad uses its own four vertices: for the third quad, the indices 0, 2, 1 become 8,
        // 10, 9. They are built once, since only positions and texture coordinates change from
        // frame to frame.
        for (const uint32_t index : ringMesh.Triangles()) triangles.push_back(index + quad * RingQuadCorners);
    }
    state.s_meshVertices.assign(MaxDrawnRings * RingQuadCorners, glm::vec3(0));
    state.s_meshUvs.assign(MaxDrawnRings * RingQuadCorners, glm::vec2(0));
    // The vertices move in every frame, so fixed bounds around them would soon be wrong.
    state.s_meshToRender.SetBounds(Bounds::Infinite());
    state.s_meshToRender.SetPositions(state.s_meshVertices);
    state.s_meshToRender.SetTextureCoordinates(state.s_meshUvs);
    state.s_meshToRender.SetTriangles(triangles);
}

// --- The queue ---

void Render::AddRing(const Ring& ring) {
    State& state = Shared();
    if (!state.s_ringMaterial) return;
    const Camera* camera = ControlledCamera();
    const glm::vec3 forward = camera ? camera->Owner().Forward() : glm::vec3(0, 0, 1);
    Ring queued = ring;
    // The depth is measured from the world's origin, not from the camera. That is enough for
    // sorting, and the camera's own depth on the same axis shows which rings are behind it.
    queued.SetZValueForSorting(glm::dot(forward, ring.Position()));
    if (camera && queued.ZValueForSorting() < glm::dot(forward, camera->Owner().Position())) return;
    std::vector<Ring>& queue = state.s_ringSequence;
    queue.insert(queue.begin() + FindRingPlace(queue, queued), queued);
}

void Render::AddSequence(std::span<const Ring> ringSequence) {
    for (const Ring& ring : ringSequence) AddRing(ring);
}

void Render::ClearSequence() { Shared().s_ringSequence.clear(); }

// The world may move between queueing and drawing.
void Render::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    for (Ring& ring : Shared().s_ringSequence)
        ring.SetPosition(glm::vec3(resetTransform * glm::vec4(ring.Position(), 1)));
}

// --- Animation ---

void Render::UpdateTextureFrames(Mode renderMode) {
    for (int type = 0; type < Ring::TypeLength; ++type) UpdateTextureFrame(Ring::Type(type), renderMode);
}

// Adds at most one frame per call and carries the remaining time over. At speed 20 a frame lasts
// 0.05 seconds, so an accumulated 0.06 moves one frame on and keeps 0.01. A speed of zero holds
// the frame and must not reach the division.
void Render::UpdateTextureFrame(Ring::Type type, Mode renderMode) {
    const float speed = Settings::AnimationSpeed(type);
    if (renderMode == Mode::Batched && speed > 0) {
        float& time = Shared().s_animationTime[static_cast<std::size_t>(type)];
        int& frame = Shared().s_animationFrame[static_cast<std::size_t>(type)];
        time += Time::Delta();
        if (time >= 1 / speed) {
            frame = (frame + 1) % AnimationSheetFrames;
            time -= 1 / speed;
        }
    }
    SetMeshTextureFrames(type);
}

void Render::SetMeshTextureFrames(Ring::Type type) {
    State& state = Shared();
    const auto index = static_cast<std::size_t>(type);
    // Pink (2) at frame 9 gives cell 41, which is column 1 of row 5, so its corner is at (0.125,
    // 0.625).
    const int cell = static_cast<int>(type) * AnimationSheetFrames + state.s_animationFrame[index];
    constexpr float size = AnimationSheetFrameSize;
    const glm::vec2 corner =
        glm::vec2(cell % AnimationSheetDimensions, cell / AnimationSheetDimensions) * size;
    state.s_animationUvs[index] = {corner, corner + glm::vec2(size, 0), corner + glm::vec2(0, size),
                                   corner + size};
    state.s_ringMeshes[index].SetTextureCoordinates(state.s_animationUvs[index]);
}

// --- Drawing ---

void Render::OnLate() {
    // Not before the first run, because the sheet takes 4 MB.
    if (m_sheet && AreRingsInPlay())
        Shared().s_ringMaterial->Texture = std::exchange(m_sheet, nullptr)->MakeTexture(m_sheetWidth);
    UpdateCurrentCamera();
    UpdateTextureFrames(Mode::Batched);
    RenderSequences();
    // Also needed when nothing was drawn, or the rings queued outside a run would pile up from
    // frame to frame.
    ClearSequence();
}

// Searching for the camera is slow, so it waits until there is something to draw.
void Render::UpdateCurrentCamera() {
    State& state = Shared();
    if (!state.s_activeCamera && !state.s_ringSequence.empty())
        state.s_activeCamera = CameraController::FindMainCamera();
}

// Turns the quad towards the camera, scales it and moves it to the ring. The scale shrinks to
// nothing close to the camera: it is full from a distance of 4, half at 3 and zero from 2
// downwards.
glm::mat4 Render::RingMatrix(const Ring& ring, const glm::vec3& cameraPosition) {
    glm::mat4 matrix = glm::mat4_cast(LookRotation(cameraPosition - ring.Position()) * RingOrientation);
    // In front of the camera, a single ring would fill the picture.
    constexpr float hiddenDistance = 2, fullDistance = 4;
    const float distance = glm::distance(cameraPosition, ring.Position());
    const float share = std::clamp((distance - hiddenDistance) / (fullDistance - hiddenDistance), 0.0f, 1.0f);
    const glm::vec3 scale = share * Settings::Scale(ring.RingType());
    // Scaling the columns scales the quad along its own axes, before the rotation. The fourth
    // column is set afterwards and holds the unscaled position.
    for (int axis = 0; axis < 3; ++axis) matrix[axis] *= scale[axis];
    matrix[3] = glm::vec4(ring.Position(), 1);
    return matrix;
}

// The material must be set, which both callers check first. The item points to the mesh and the
// material instead of copying them, so both come from the shared state.
void Render::Draw(const Mesh& mesh, const glm::mat4& matrix) {
    const State& state = Shared();
    DrawItem item;
    item.Mesh = &mesh;
    item.Material = &*state.s_ringMaterial;
    item.Matrix = matrix;
    item.Layer = state.s_layerIndex;
    World::DrawOnce(item, ControlledCamera());
}

void Render::RenderSequences() {
    State& state = Shared();
    if (!state.s_activeCamera || !state.s_ringMaterial || !AreRingsInPlay()) return;
    const glm::vec3 cameraPosition = state.s_activeCamera->Owner().Position();
    std::size_t vertex = 0;
    for (const Ring& ring : RingsToDraw(state.s_ringSequence)) {
        // An inactive ring does not advance the vertex index, so the used quads stay together at
        // the start of the mesh.
        if (!ring.Active()) continue;
        const auto type = static_cast<std::size_t>(ring.RingType());
        const glm::mat4 matrix = RingMatrix(ring, cameraPosition);
        for (std::size_t corner = 0; corner < RingQuadCorners; ++corner, ++vertex) {
            state.s_meshVertices[vertex] =
                matrix * glm::vec4(state.s_ringMeshes[type].Positions()[corner], 1);
            state.s_meshUvs[vertex] = state.s_animationUvs[type][corner];
        }
    }
    // Unused quads collapse to a point.
    std::fill(state.s_meshVertices.begin() + vertex, state.s_meshVertices.end(), glm::vec3(0));
    state.s_meshToRender.SetPositions(state.s_meshVertices);
    state.s_meshToRender.SetTextureCoordinates(state.s_meshUvs);
    // The vertices are already in world space, so the matrix is the identity.
    Draw(state.s_meshToRender, glm::mat4(1));
}

void Render::RenderSequences(Mode renderMode) {
    constexpr float immediateSquaredRange = 5000;
    State& state = Shared();
    UpdateCurrentCamera();
    if (!state.s_activeCamera || !state.s_ringMaterial) return;
    UpdateTextureFrames(renderMode);
    const glm::vec3 cameraPosition = state.s_activeCamera->Owner().Position();
    for (const Ring& ring : RingsToDraw(state.s_ringSequence)) {
        const glm::vec3 offset = ring.Position() - cameraPosition;
        // The limit is a squared distance, about 70.7 units: a ring at 70 gives 4900 and is drawn,
        // one at 71 gives 5041 and is not.
        const bool isInRange =
            renderMode == Mode::Batched || glm::dot(offset, offset) <= immediateSquaredRange;
        if (ring.Active() && isInRange)
            Draw(state.s_ringMeshes[static_cast<std::size_t>(ring.RingType())],
                 RingMatrix(ring, cameraPosition));
    }
    ClearSequence();
}

} // namespace Zephrun
