/*
 * Keeps an off-screen framebuffer with a colour texture and a depth renderbuffer, and rebuilds all
 * three only when the size or sample count changes. Begin stores both values before Make, which
 * sizes the storage and picks the texture target from them.
 */
#include "platform/drawing/driver/WorldTarget.h"

namespace platform {

void WorldTarget::Begin(glm::ivec2 size, int samples) {
    if (size != m_size || samples != m_samples) {
        Release();
        m_size = size;
        m_samples = samples;
        Make();
    }
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    glViewport(0, 0, size.x, size.y);
}

void WorldTarget::Make() {
    glGenFramebuffers(1, &m_frame);
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);

    glGenTextures(1, &m_picture);
    BindPicture();
    if (HasSamples()) {
        glTexImage2DMultisample(Kind(), m_samples, GL_RGBA8, m_size.x, m_size.y, GL_TRUE);
    } else {
        glTexImage2D(Kind(), 0, GL_RGBA8, m_size.x, m_size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        // The default minifying filter reads mipmaps, and this texture has only level 0, so
        // sampling it would fail without this.
        glTexParameteri(Kind(), GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    }
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, Kind(), m_picture, 0);

    glGenRenderbuffers(1, &m_depth);
    glBindRenderbuffer(GL_RENDERBUFFER, m_depth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, HasSamples() ? m_samples : 0, GL_DEPTH_COMPONENT24,
                                     m_size.x, m_size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, m_depth);
}

void WorldTarget::Release() {
    // Deleting name 0 does nothing, so this also works before the first Make.
    glDeleteFramebuffers(1, &m_frame);
    glDeleteTextures(1, &m_picture);
    glDeleteRenderbuffers(1, &m_depth);
    m_size = {0, 0};
}

} // namespace platform
