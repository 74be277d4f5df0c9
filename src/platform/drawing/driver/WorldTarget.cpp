#include "platform/drawing/driver/WorldTarget.h"

namespace platform {

void WorldTarget::Begin(glm::ivec2 size, int samples) {
    if (size != m_size || samples != m_samples) {
        Release();
        m_size = size;
        m_samples = samples;
        glGenFramebuffers(1, &m_frame);
        glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
        glGenRenderbuffers(2, m_buffers);
        const auto attach = [&](GLuint buffer, GLenum format, GLenum place) {
            glBindRenderbuffer(GL_RENDERBUFFER, buffer);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, size.x,
                                             size.y);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
        };
        attach(m_buffers[0], GL_RGBA8, GL_COLOR_ATTACHMENT0);
        attach(m_buffers[1], GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    glViewport(0, 0, size.x, size.y);
}

void WorldTarget::Show(glm::ivec2 screen) {
    GLuint source = m_frame;
    if (screen != m_size && m_samples > 1) { // samples are only merged at the same size
        Flatten();
        source = m_flatFrame;
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, m_size.x, m_size.y, 0, 0, screen.x, screen.y, GL_COLOR_BUFFER_BIT,
                      screen == m_size ? GL_NEAREST : GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, screen.x, screen.y);
}

GLuint WorldTarget::Flatten() {
    if (!m_flat) {
        glGenTextures(1, &m_flat);
        glBindTexture(GL_TEXTURE_2D, m_flat);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, m_size.x, m_size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glGenFramebuffers(1, &m_flatFrame);
        glBindFramebuffer(GL_FRAMEBUFFER, m_flatFrame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_flat, 0);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_flatFrame);
    glBlitFramebuffer(0, 0, m_size.x, m_size.y, 0, 0, m_size.x, m_size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    return m_flat;
}

void WorldTarget::Release() {
    const GLuint frames[] = {m_frame, m_flatFrame};
    glDeleteFramebuffers(2, frames);
    glDeleteRenderbuffers(2, m_buffers);
    glDeleteTextures(1, &m_flat);
    m_frame = m_flatFrame = m_flat = 0;
    m_size = {0, 0};
}

} // namespace platform
