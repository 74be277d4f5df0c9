#pragma once

#include <epoxy/gl.h>
#include <glm/vec2.hpp>

namespace platform {

// Where a view is drawn before it reaches the screen: colour and depth, with several samples a pixel. It
// keeps its picture until the next one.
class WorldTarget {
public:
    ~WorldTarget() { Release(); }

    void Begin(glm::ivec2 size, int samples); // bound for drawing afterwards

    bool HasPicture() const { return m_size.x > 0; }
    glm::ivec2 Size() const { return m_size; }
    bool HasSamples() const { return m_samples > 1; }
    void BindPicture() const { glBindTexture(Kind(), m_picture); }

private:
    GLenum Kind() const { return HasSamples() ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D; }
    void Make();
    void Release();

    glm::ivec2 m_size{0};
    int m_samples = 1;
    GLuint m_frame = 0;
    GLuint m_picture = 0;
    GLuint m_depth = 0;
};

} // namespace platform
