#include "platform/drawing/Renderer.h"

#include "platform/drawing/driver/Attributes.h"
#include "platform/drawing/driver/InterfacePainter.h"
#include "platform/drawing/driver/Shaders.h"
#include "platform/drawing/driver/WorldQueue.h"
#include "platform/drawing/driver/WorldTarget.h"

namespace platform {

namespace {

using Programs = std::array<std::unique_ptr<ShaderProgram>, 2>; // without and with a switch of its sources

// Shares of the depth range: models of the sky stand behind the world, however far it reaches.
constexpr double WorldDepth = 0.9;

const ShaderProgram& Use(Programs& programs, const char* name, bool isOn, const char* vertex,
                         const char* fragment) {
    std::unique_ptr<ShaderProgram>& program = programs[isOn];
    if (!program) {
        const std::string line = "#define " + std::string(name) + "\n";
        program = std::make_unique<ShaderProgram>(isOn ? line.c_str() : "", vertex, fragment);
    }
    program->Use();
    return *program;
}

// The view's right side, level with the ground: the horizon bends along it.
glm::vec3 LevelRight(const View& view) {
    const glm::vec3 right = view.Rotation * glm::vec3(1, 0, 0);
    const float length = glm::length(glm::vec2(right.x, right.z));
    return length > 0.001f ? glm::vec3(right.x, 0, right.z) / length : glm::vec3(1, 0, 0);
}

} // namespace

struct Renderer::State {
    glm::ivec2 Screen{1};
    int Samples = 4;
    WorldTarget World;
    WorldTarget Overlay; // for views that are drawn over the screen: the world's picture stays
    WorldQueue Queue;
    Copies<MeshCopy, Mesh> Meshes;
    Copies<TextureCopy, Texture> Textures;
    InterfacePainter Interface;
    Programs WorldPrograms;
    Programs SkyPrograms;
    Programs ShowPrograms;
    GLuint Instances = 0;
    GLuint NoVertices = 0; // for programs that make up their triangle

    State() {
        glGenBuffers(1, &Instances);
        glGenVertexArrays(1, &NoVertices);
    }
    ~State() {
        glDeleteBuffers(1, &Instances);
        glDeleteVertexArrays(1, &NoVertices);
    }

    void SendInstances();
    void DrawRuns(WorldQueue::Pass pass, const View& view, const ShaderValues& globals);
    void DrawSky(const View& view, const ShaderValues& globals);
    void Show(const WorldTarget& target, bool isOverlay);
};

Renderer::Renderer() : m_state(std::make_unique<State>()) {
    glFrontFace(GL_CW);
    glDepthFunc(GL_LEQUAL);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glVertexAttrib4f(TintAttribute, 1, 1, 1, 1); // of meshes without colours
    glVertexAttrib4f(NormalAttribute, 0, 0, 0, 0);
}

Renderer::~Renderer() = default;

void Renderer::SetSamples(int samples) { m_state->Samples = samples; }

void Renderer::BeginFrame(glm::ivec2 size) {
    m_state->Screen = size;
    m_state->Meshes.NextFrame();
    m_state->Textures.NextFrame();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, size.x, size.y);
}

void Renderer::DrawWorld(const View& view, const ShaderValues& globals, std::span<const DrawItem> items) {
    static const ShaderName bendName("_Bend");
    static const ShaderName bendSwitch("TRACKBEND_ON");
    State& state = *m_state;
    const glm::vec4* bend = globals.Find(bendName);
    const glm::vec4* isBending = globals.Find(bendSwitch);
    const bool bends = bend && isBending && isBending->x > 0 && view.HalfHeight <= 0;
    const float aspect = float(state.Screen.x) / float(state.Screen.y);
    state.Queue.Fill(view, aspect, bends ? *bend : glm::vec4(0), items);

    const bool isOverlay = view.ClearMode == View::Clear::Depth;
    WorldTarget& target = isOverlay ? state.Overlay : state.World;
    target.Begin(state.Screen, state.Samples);
    const Colour clear = isOverlay ? Colour{0, 0, 0, 0} : view.Background;
    glClearColor(clear.R, clear.G, clear.B, isOverlay ? 0 : 1);
    glDepthMask(GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);

    glEnable(GL_DEPTH_TEST);
    state.SendInstances();
    state.DrawRuns(WorldQueue::Pass::Solid, view, globals);
    state.DrawRuns(WorldQueue::Pass::Backdrop, view, globals);
    if (view.ClearMode == View::Clear::Sky && view.Sky) state.DrawSky(view, globals);
    state.DrawRuns(WorldQueue::Pass::Blended, view, globals);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);

    state.Show(target, isOverlay);
}

void Renderer::DrawLastWorld(Colour background) {
    if (m_state->World.HasPicture()) return m_state->Show(m_state->World, false);
    glClearColor(background.R, background.G, background.B, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::DrawInterface(const InterfaceList& list, const glm::mat4& pixelsToClip) {
    m_state->Interface.Draw(list, pixelsToClip, m_state->Textures);
}

Pixels Renderer::ReadScreen() const {
    Pixels pixels(m_state->Screen);
    glReadPixels(0, 0, pixels.Size.x, pixels.Size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.Data.data());
    for (uint32_t& pixel : pixels.Data) pixel |= 0xFF000000; // the screen is opaque
    return pixels;
}

void Renderer::State::SendInstances() {
    const std::span<const WorldQueue::Instance> instances = Queue.Instances();
    glBindBuffer(GL_ARRAY_BUFFER, Instances);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances.size_bytes()), instances.data(),
                 GL_STREAM_DRAW);
}

void Renderer::State::DrawRuns(WorldQueue::Pass pass, const View& view, const ShaderValues& globals) {
    const float aspect = float(Screen.x) / float(Screen.y);
    const glm::mat4 toView = view.WorldToView();
    const glm::mat4 toClip = view.ViewToClip(aspect) * toView;
    const glm::vec4 plane(toView[0].z, toView[1].z, toView[2].z, toView[3].z);
    const glm::vec3 right = LevelRight(view);

    const bool isBackdrop = pass == WorldQueue::Pass::Backdrop;
    const bool isBlended = pass == WorldQueue::Pass::Blended;
    (isBlended ? glEnable : glDisable)(GL_BLEND);
    glDepthMask(isBlended ? GL_FALSE : GL_TRUE);
    glDepthRange(isBackdrop ? WorldDepth : 0, isBackdrop ? 1 : WorldDepth);
    (isBackdrop ? glEnable : glDisable)(GL_DEPTH_CLAMP); // the sky is not cut off by the far plane

    const ShaderProgram* used = nullptr;
    const Material* applied = nullptr;
    for (const WorldQueue::Run& run : Queue.Runs()) {
        if (run.Stage != pass) continue;
        const Material& material = *run.Look;
        const ShaderProgram& program = Use(WorldPrograms, "TEXTURED", material.Picture != nullptr,
                                           WorldVertexShader, WorldFragmentShader);
        if (&program != used) {
            glUniformMatrix4fv(program.Find("worldToClip"), 1, GL_FALSE, &toClip[0].x);
            glUniform4fv(program.Find("viewPlane"), 1, &plane.x);
            glUniform3fv(program.Find("viewRight"), 1, &right.x);
            glUniform1f(program.Find("isDeep"), view.HalfHeight > 0 ? 0.0f : 1.0f);
        }
        if (&program != used || !applied->Values.IsEmpty() || !material.Values.IsEmpty()) {
            program.Apply(&material.Values, globals);
        }
        used = &program;
        applied = &material;

        if (material.Picture) Textures.Find(*material.Picture).Bind();
        (material.IsTwoSided || isBlended || isBackdrop ? glDisable : glEnable)(GL_CULL_FACE);
        glFrontFace(run.IsMirrored ? GL_CCW : GL_CW);

        const MeshCopy& mesh = Meshes.Find(*run.Shape);
        mesh.Bind();
        glBindBuffer(GL_ARRAY_BUFFER, Instances);
        const size_t start = run.First * sizeof(WorldQueue::Instance);
        const auto read = [start](GLuint attribute, GLenum type, size_t offset) {
            glVertexAttribPointer(attribute, 4, type, type == GL_UNSIGNED_BYTE, sizeof(WorldQueue::Instance),
                                  reinterpret_cast<const void*>(start + offset));
        };
        for (GLuint row = 0; row < 3; ++row) read(MatrixAttribute + row, GL_FLOAT, row * sizeof(glm::vec4));
        read(ItemTintAttribute, GL_UNSIGNED_BYTE, offsetof(WorldQueue::Instance, Tint));
        read(SurfaceAttribute, GL_UNSIGNED_BYTE, offsetof(WorldQueue::Instance, Surface));
        glDrawElementsInstanced(GL_TRIANGLES, mesh.IndexCount(), GL_UNSIGNED_INT, nullptr,
                                static_cast<GLsizei>(run.Count));
    }
    glDepthRange(0, 1);
    glDisable(GL_DEPTH_CLAMP);
    glDisable(GL_BLEND);
}

void Renderer::State::DrawSky(const View& view, const ShaderValues& globals) {
    const Material& sky = *view.Sky;
    const ShaderProgram& program =
        Use(SkyPrograms, "TEXTURED", sky.Picture != nullptr, SkyVertexShader, SkyFragmentShader);
    const float height = std::tan(glm::radians(view.FieldOfView) / 2);
    const glm::vec3 right = view.Rotation * glm::vec3(height * float(Screen.x) / float(Screen.y), 0, 0);
    const glm::vec3 up = view.Rotation * glm::vec3(0, height, 0);
    const glm::vec3 forward = view.Rotation * glm::vec3(0, 0, 1);
    glUniform3fv(program.Find("viewRight"), 1, &right.x);
    glUniform3fv(program.Find("viewUp"), 1, &up.x);
    glUniform3fv(program.Find("viewForward"), 1, &forward.x);
    glUniform2i(program.Find("grid"), SkyColumns, SkyRows);
    program.Apply(&sky.Values, globals);
    if (sky.Picture) Textures.Find(*sky.Picture).Bind();

    glBindVertexArray(NoVertices);
    glDisable(GL_CULL_FACE);
    glDepthMask(GL_FALSE);
    glDrawArrays(GL_TRIANGLES, 0, SkyColumns * SkyRows * 6);
}

void Renderer::State::Show(const WorldTarget& target, bool isOverlay) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, Screen.x, Screen.y);
    const ShaderProgram& program =
        Use(ShowPrograms, "SAMPLES", target.HasSamples(), ShowVertexShader, ShowFragmentShader);
    const glm::vec2 scale = glm::vec2(target.Size()) / glm::vec2(Screen);
    glUniform2f(program.Find("scale"), scale.x, scale.y);
    target.BindPicture();
    glBindVertexArray(NoVertices);
    if (isOverlay) glEnable(GL_BLEND);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDisable(GL_BLEND);
}

} // namespace platform
