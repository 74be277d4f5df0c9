/*
 * Draws one view of the world from a queue that sorts the items into batches and passes. `Draw`
 * uploads the instances of all batches at once, clears, and then runs the passes, each of which
 * picks its own batches from the queue. The sky comes after the opaque passes, so the depth test
 * can reject what they hide, and before the blended ones, which need it behind them. Passes leave
 * blending, culling and depth writes as they last set them, and the end of `Draw` resets these.
 */
#include "platform/drawing/driver/WorldPainter.h"

#include "platform/drawing/driver/Attributes.h"
#include "platform/drawing/driver/Shaders.h"

namespace platform {
namespace {

// The world's part of the depth range. Sky models get the rest, so they are behind the world at any distance.
constexpr double WorldDepth = 0.9;

void SetEnabled(GLenum feature, bool isEnabled) { (isEnabled ? glEnable : glDisable)(feature); }

// Returns the view's right vector, projected onto the ground. The world bends sideways along it.
glm::vec3 HorizontalRight(const View& view) {
    const glm::vec3 right = view.Rotation * glm::vec3(1, 0, 0);
    const float length = glm::length(glm::vec2(right.x, right.z));
    // A view rolled onto its side has a right vector that points straight up or down. Nothing is
    // left of it on the ground, and dividing by its length would fail.
    return length > 0.001f ? glm::vec3(right.x, 0, right.z) / length : glm::vec3(1, 0, 0);
}

float FindFogStart(const ShaderValues& globals) {
    static const ShaderName name("_FogParameters");
    const glm::vec4* fog = globals.Find(name);
    // Without global fog the start is farther away than anything in the view.
    return fog ? fog->x : std::numeric_limits<float>::max();
}

glm::vec4 FindBend(const View& view, const ShaderValues& globals) {
    static const ShaderName bendName("_Bend");
    static const ShaderName keywordName("TRACKBEND_ON");
    const glm::vec4* bend = globals.Find(bendName);
    const glm::vec4* isEnabled = globals.Find(keywordName);
    // The world shader multiplies its bend by `TRACKBEND_ON.x` and `isPerspective`, so a missing
    // or zero switch or an orthographic view means no bend for the queue either.
    return bend && isEnabled && isEnabled->x > 0 && view.HalfHeight <= 0 ? *bend : glm::vec4(0);
}

// Returns the height below which the sky has nothing but the fog colour, as the sine of an angle below the
// horizon.
float PlainSkyHeight(const ShaderProgram& program, const Material& sky, const ShaderValues& globals) {
    static const ShaderName heightsName("_SkyHeights");
    static const ShaderName cloudsName("_Clouds");
    const float horizon = program.ValueOf(heightsName, &sky.Values, globals).z;
    const float cloudFoot = program.ValueOf(cloudsName, &sky.Values, globals).z;
    // With the shader's defaults this is min(-0.11, 0.02, 0) - 0.04 = -0.15. The 0 keeps the
    // result negative, as `CountRowsBelow` requires. Without a texture the program has no
    // `_Clouds`, and the zero that `ValueOf` returns changes nothing.
    return std::min({horizon, cloudFoot, 0.0f}) - SkyHazeHeight;
}

// Returns how many rows at the bottom of the sky's grid lie wholly below `height`. The directions below a
// negative height form a convex cone, so it is enough to test the corners.
int CountRowsBelow(float height, const glm::vec3& forward, const glm::vec3& right, const glm::vec3& up) {
    const auto isLineBelow = [&](int line) {
        const glm::vec3 middle = forward + up * (2.0f * float(line) / SkyRows - 1);
        return glm::normalize(middle - right).y < height && glm::normalize(middle + right).y < height;
    };
    int lines = 0;
    while (lines <= SkyRows && isLineBelow(lines)) ++lines;
    // A row needs both of its lines below the height, so 6 such lines make 5 rows, and none or one
    // make no row.
    return std::max(lines - 1, 0);
}

} // namespace

WorldPainter::WorldPainter()
    : m_programs("TEXTURED", WorldVertexShader, WorldFragmentShader),
      m_skyPrograms("TEXTURED", SkyVertexShader, SkyFragmentShader) {
    glGenBuffers(1, &m_instances);
    glGenVertexArrays(1, &m_emptyVertexArray);
    glVertexAttrib4f(TintAttribute, 1, 1, 1, 1); // default for meshes without colours
    // Meshes without normals get a zero vector, which the world shader takes as fully lit.
    glVertexAttrib4f(NormalAttribute, 0, 0, 0, 0);
}

WorldPainter::~WorldPainter() {
    glDeleteBuffers(1, &m_instances);
    glDeleteVertexArrays(1, &m_emptyVertexArray);
}

void WorldPainter::Draw(const View& view, glm::ivec2 size, const ShaderValues& globals,
                        std::span<const DrawItem> items, GpuCache<GpuTexture, Texture>& textures) {
    const DrawContext context{view, globals, float(size.x) / float(size.y), textures};
    m_queue.Fill(view, context.Aspect, FindBend(view, globals), FindFogStart(globals), items);
    const std::span<const WorldQueue::Instance> instances = m_queue.Instances();
    glBindBuffer(GL_ARRAY_BUFFER, m_instances);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances.size_bytes()), instances.data(),
                 GL_STREAM_DRAW);

    const Material* sky = view.ClearMode == View::Clear::Sky ? view.Sky : nullptr;
    // A sky from the queue replaces the view's own, and is drawn even if the view does not ask for
    // one.
    if (m_queue.Sky()) sky = m_queue.Sky();
    Clear(sky, context);
    glEnable(GL_DEPTH_TEST);
    // The sky lies exactly at the cleared depth of 1, so a strict comparison would reject all of
    // it.
    glDepthFunc(GL_LEQUAL);
    DrawPass(WorldQueue::Pass::Opaque, context);
    DrawPass(WorldQueue::Pass::Backdrop, context);
    if (sky) DrawSky(*sky, context);
    DrawPass(WorldQueue::Pass::Hazy, context);
    DrawPass(WorldQueue::Pass::Blended, context);
    for (const GLenum feature : {GL_DEPTH_TEST, GL_CULL_FACE, GL_BLEND}) glDisable(feature);
    // `glClear` obeys the depth mask, so leaving it off would keep the old depths in the next
    // view.
    glDepthMask(GL_TRUE);
}

void WorldPainter::Clear(const Material* sky, const DrawContext& context) {
    static const ShaderName fogName("_FogColor");
    glm::vec4 color(0); // an overlay shows what is already on the screen
    if (sky) {
        // This is the sky below the horizon, which `DrawSky` leaves out.
        const ShaderProgram& program = m_skyPrograms.Use(sky->Texture != nullptr);
        // `ValueOf` needs a compiled program, which `Use` has made sure of. The colour must be the
        // one that the sky shader blends to, or an edge would show where the skipped rows end.
        color = {glm::vec3(program.ValueOf(fogName, &sky->Values, context.Globals)), 1};
    } else if (context.View.ClearMode != View::Clear::Depth) {
        color = context.View.Background.WithAlpha(1).ToVector();
    }
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void WorldPainter::DrawPass(WorldQueue::Pass pass, const DrawContext& context) {
    const bool isBackdrop = pass == WorldQueue::Pass::Backdrop;
    const bool isBlended = pass == WorldQueue::Pass::Blended;
    SetEnabled(GL_BLEND, isBlended || pass == WorldQueue::Pass::Hazy);
    // Blended surfaces are tested against depth but do not write it, so they cannot hide each
    // other. Hazy ones blend and still write it.
    glDepthMask(!isBlended);
    // The farthest point of the world gets a depth of 0.9, which is also the nearest that a
    // backdrop can have.
    glDepthRange(isBackdrop ? WorldDepth : 0, isBackdrop ? 1 : WorldDepth);
    SetEnabled(GL_DEPTH_CLAMP, isBackdrop); // the far plane must not clip the sky

    const ShaderProgram* current = nullptr;
    for (const WorldQueue::Batch& batch : m_queue.Batches()) {
        if (batch.RenderPass != pass) continue;
        const ShaderProgram& program = m_programs.Use(batch.Material->Texture != nullptr);
        // The view's uniforms stay in the program, so they are set again just when the program
        // changes.
        if (&program != current) SetView(program, context);
        current = &program;
        program.Apply(&batch.Material->Values, context.Globals);
        if (batch.Material->Texture) context.Textures.Find(*batch.Material->Texture).Bind();
        // This goes by the material's own kind and not by the pass being drawn, so one-sided
        // opaque materials are also culled in the backdrop.
        SetEnabled(GL_CULL_FACE, WorldQueue::PassOf(*batch.Material) == WorldQueue::Pass::Opaque &&
                                     !batch.Material->IsTwoSided);
        // Mirroring reverses the winding of the triangles, so without this the culling would
        // remove the visible side.
        glFrontFace(batch.IsMirrored ? GL_CCW : GL_CW);
        DrawBatch(batch);
    }
    glDepthRange(0, 1);
    glDisable(GL_DEPTH_CLAMP);
}

void WorldPainter::SetView(const ShaderProgram& program, const DrawContext& context) {
    const View& view = context.View;
    const glm::mat4 toView = view.WorldToView();
    const glm::mat4 toClip = view.ViewToClip(context.Aspect) * toView;
    const glm::vec3 right = HorizontalRight(view);
    glUniformMatrix4fv(program.Find("worldToClip"), 1, GL_FALSE, &toClip[0].x);
    // glm stores columns, so the z of all four columns is the third row. Its dot product with a
    // world position is the depth along the view.
    glUniform4f(program.Find("viewPlane"), toView[0].z, toView[1].z, toView[2].z, toView[3].z);
    glUniform3fv(program.Find("viewRight"), 1, &right.x);
    glUniform1f(program.Find("isPerspective"), view.HalfHeight > 0 ? 0.0f : 1.0f);
}

void WorldPainter::DrawBatch(const WorldQueue::Batch& batch) {
    using Instance = WorldQueue::Instance;
    const GpuMesh& mesh = m_meshes.Find(*batch.Mesh);
    mesh.Bind();
    // `glVertexAttribPointer` takes the buffer that is bound at the time of the call, so the
    // instance buffer has to be bound after the mesh.
    glBindBuffer(GL_ARRAY_BUFFER, m_instances);
    const auto read = [&](GLuint attribute, GLenum type, size_t offset) {
        // The draw call has no parameter for a first instance, so the start of the batch goes into
        // the pointers. With `First` at 10 they skip ten instances.
        glVertexAttribPointer(attribute, 4, type, type == GL_UNSIGNED_BYTE, sizeof(Instance),
                              reinterpret_cast<const void*>(batch.First * sizeof(Instance) + offset));
    };
    // The three matrix rows must be at the start of `Instance`, one after another.
    for (GLuint row = 0; row < 3; ++row) read(MatrixAttribute + row, GL_FLOAT, row * sizeof(glm::vec4));
    read(ItemTintAttribute, GL_UNSIGNED_BYTE, offsetof(Instance, Tint));
    read(SurfaceAttribute, GL_UNSIGNED_BYTE, offsetof(Instance, Surface));
    glDrawElementsInstanced(GL_TRIANGLES, mesh.IndexCount(), GL_UNSIGNED_INT, nullptr,
                            static_cast<GLsizei>(batch.Count));
}

void WorldPainter::DrawSky(const Material& sky, const DrawContext& context) {
    const ShaderProgram& program = m_skyPrograms.Use(sky.Texture != nullptr);
    const View& view = context.View;
    // `right` and `up` reach from the centre to the edges of the screen at a distance of 1. A
    // field of view of 90 degrees gives a height of 1, so the top edge looks 45 degrees up.
    const float height = std::tan(glm::radians(view.FieldOfView) / 2);
    const glm::vec3 right = view.Rotation * glm::vec3(height * context.Aspect, 0, 0);
    const glm::vec3 up = view.Rotation * glm::vec3(0, height, 0);
    const glm::vec3 forward = view.Rotation * glm::vec3(0, 0, 1);
    glUniform3fv(program.Find("viewRight"), 1, &right.x);
    glUniform3fv(program.Find("viewUp"), 1, &up.x);
    glUniform3fv(program.Find("viewForward"), 1, &forward.x);
    glUniform2i(program.Find("grid"), SkyColumns, SkyRows);
    program.Apply(&sky.Values, context.Globals);
    if (sky.Texture) context.Textures.Find(*sky.Texture).Bind();

    // A core profile draws nothing without a vertex array, even if the shader reads no attributes.
    glBindVertexArray(m_emptyVertexArray);
    glDisable(GL_CULL_FACE);
    glDepthMask(GL_FALSE);
    // With multisampling the software driver also shades hidden pixels, so the part behind the ground is not
    // free.
    const int skipped = CountRowsBelow(PlainSkyHeight(program, sky, context.Globals), forward, right, up);
    constexpr int rowVertices = SkyColumns * 6;
    // Rows are stored from the bottom up and `gl_VertexID` starts at the first vertex drawn, so
    // the rest keep their places. With 5 rows skipped, drawing starts at vertex 540 and covers
    // 2916.
    glDrawArrays(GL_TRIANGLES, skipped * rowVertices, (SkyRows - skipped) * rowVertices);
}

} // namespace platform
