#pragma once

#include <epoxy/gl.h>
#include <glm/vec2.hpp>

namespace platform {

// Where a view is drawn before it reaches the screen: colour and depth with several samples a pixel. It keeps
// its picture until the next one.
class WorldTarget {
public:
    ~WorldTarget() { Release(); }

    void Begin(glm::ivec2 size, int samples); // bound for drawing afterwards
    // Puts the picture onto the screen, whatever size that has by now. The screen is bound afterwards.
    void Show(glm::ivec2 screen);
    // The picture as a texture, for drawing it over what the screen shows.
    GLuint Flatten();

    bool HasPicture() const { return m_size.x > 0; }

private:
    void Release();

    glm::ivec2 m_size{0};
    int m_samples = 0;
    GLuint m_frame = 0;
    GLuint m_buffers[2] = {0, 0}; // colour, depth
    GLuint m_flatFrame = 0;
    GLuint m_flat = 0;
};

} // namespace platform
