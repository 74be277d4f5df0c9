#pragma once

#include <epoxy/gl.h>
#include <glm/vec2.hpp>

namespace platform {

// The multisampled colour and depth buffers that a view is drawn into before it is copied to the screen. The
// image is kept until the next view is drawn. The buffers are large, so release them when it is not needed.
class RenderTarget {
public:
    ~RenderTarget() { Release(); }

    void Begin(glm::ivec2 size, int samples); // binds the target for drawing
    void Release();

    bool HasImage() const { return m_size.x > 0; }
    glm::ivec2 Size() const { return m_size; }
    bool IsMultisampled() const { return m_samples > 1; }
    void BindTexture() const { glBindTexture(TextureType(), m_texture); }

private:
    GLenum TextureType() const { return IsMultisampled() ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D; }
    void Create();

    glm::ivec2 m_size{0};
    int m_samples = 1;
    GLuint m_framebuffer = 0;
    GLuint m_texture = 0;
    GLuint m_depth = 0;
};

} // namespace platform
