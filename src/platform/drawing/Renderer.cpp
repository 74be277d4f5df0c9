#include "platform/drawing/Renderer.h"

#include "platform/drawing/driver/InterfacePainter.h"
#include "platform/drawing/driver/RenderTarget.h"
#include "platform/drawing/driver/Shaders.h"
#include "platform/drawing/driver/WorldPainter.h"
#include "platform/drawing/pictures/Atlas.h"

namespace platform {

namespace {

// The compiler holds several megabytes between two shaders.
void ReleaseShaderCompiler() {
    if (epoxy_has_gl_extension("GL_ARB_ES2_compatibility")) glReleaseShaderCompiler();
}

void ClearScreen(const Color& color) {
    glClearColor(color.R, color.G, color.B, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

} // namespace

struct Renderer::State {
    glm::ivec2 Screen{1};
    int Samples = 4;
    RenderTarget World;
    RenderTarget Overlay; // for views drawn over the screen, so that `World` keeps its image
    std::unique_ptr<RenderTarget> KeptScreen;
    float KeptOpacity = 0; // in the last frame
    WorldPainter Painter;
    InterfacePainter Interface;
    GpuCache<GpuTexture, Texture> Textures;
    ShaderVariants BlitShaders{"SAMPLES", BlitVertexShader, BlitFragmentShader};

    uint32_t Frame = 0;
    bool HasDrawnWorld = false;

    void Blit(const RenderTarget& target);
    void Blend(const RenderTarget& target, float opacity);
};

Renderer::Renderer() : m_state(std::make_unique<State>()) { glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); }

Renderer::~Renderer() = default;

void Renderer::SetSamples(int samples) { m_state->Samples = samples; }

void Renderer::BeginFrame(glm::ivec2 size) {
    // The first picture uses only one of the shaders, and need not wait for the others. They are compiled
    // after it, so that none of them delays a frame of a run.
    if (++m_state->Frame == 2) {
        m_state->Interface.CompileShaders();
        m_state->BlitShaders.Compile();
        ReleaseShaderCompiler();
    }
    m_state->Screen = size;
    m_state->Painter.NextFrame();
    m_state->Textures.NextFrame();
    Atlas::Get().ResetIfFull();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, size.x, size.y);
}

void Renderer::DrawWorld(const View& view, const ShaderValues& globals, std::span<const DrawItem> items) {
    const bool isOverlay = view.ClearMode == View::Clear::Depth;
    // A view without layers only provides the background for the interface, so it needs no render target.
    if (view.Layers == 0 && view.ClearMode == View::Clear::Color) return ClearScreen(view.Background);
    // The menus do not need the world's shaders. A page covers the world when it is first drawn.
    if (!std::exchange(m_state->HasDrawnWorld, true)) {
        m_state->Painter.CompileShaders();
        ReleaseShaderCompiler();
    }
    RenderTarget& target = isOverlay ? m_state->Overlay : m_state->World;
    target.Begin(m_state->Screen, m_state->Samples);
    m_state->Painter.Draw(view, m_state->Screen, globals, items, m_state->Textures);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);

    if (isOverlay) glEnable(GL_BLEND);
    m_state->Blit(target);
    glDisable(GL_BLEND);
}

void Renderer::DrawLastWorld(Color background) {
    if (m_state->World.HasImage())
        m_state->Blit(m_state->World);
    else
        ClearScreen(background);
}

void Renderer::ForgetLastWorld() { m_state->World.Release(); }

void Renderer::DrawInterface(const InterfaceList& list, const glm::mat4& pixelsToClip) {
    m_state->Interface.Draw(list, pixelsToClip, m_state->Textures);
}

// The window's own buffer is undefined after a swap, so the last frame is drawn again.
void Renderer::KeepScreen() {
    const auto previous = std::exchange(m_state->KeptScreen, std::make_unique<RenderTarget>());
    m_state->KeptScreen->Begin(m_state->Screen, 1);
    DrawLastWorld({0, 0, 0, 1});
    m_state->Interface.Redraw(m_state->Textures);
    if (previous) m_state->Blend(*previous, m_state->KeptOpacity);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void Renderer::DrawKeptScreen(float opacity) {
    m_state->KeptOpacity = opacity;
    m_state->Blend(*m_state->KeptScreen, opacity);
}

void Renderer::ForgetKeptScreen() { m_state->KeptScreen.reset(); }

Pixels Renderer::ReadScreen() const {
    Pixels pixels(m_state->Screen);
    glReadPixels(0, 0, pixels.Size.x, pixels.Size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.Data.data());
    for (uint32_t& pixel : pixels.Data) pixel |= 0xFF000000; // the screen is opaque
    return pixels;
}

void Renderer::State::Blit(const RenderTarget& target) {
    const ShaderProgram& program = BlitShaders.Use(target.IsMultisampled());
    const glm::vec2 scale = glm::vec2(target.Size()) / glm::vec2(Screen);
    glUniform2f(program.Find("scale"), scale.x, scale.y);
    target.BindTexture();
    glBindVertexArray(Painter.EmptyVertexArray());
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Renderer::State::Blend(const RenderTarget& target, float opacity) {
    glEnable(GL_BLEND);
    glBlendColor(0, 0, 0, opacity);
    glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
    Blit(target);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_BLEND);
}

} // namespace platform
