/*
 * Keeps a framebuffer with a colour texture and a depth buffer for the last size and sample count
 * asked for. `Begin` rebuilds them when either changes. A size of zero marks the target as empty,
 * so the next `Begin` creates it again.
 */
#include "platform/drawing/driver/RenderTarget.h"

namespace platform {

void RenderTarget::Begin(glm::ivec2 size, int samples) {
    if (size != m_size || samples != m_samples) {
        // `Release` zeroes the size, so the new values are stored after it and before `Create`
        // reads them.
        Release();
        m_size = size;
        m_samples = samples;
        Create();
    }
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glViewport(0, 0, size.x, size.y);
}

void RenderTarget::Create() {
    glGenFramebuffers(1, &m_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);

    glGenTextures(1, &m_texture);
    BindTexture();
    if (IsMultisampled()) {
        glTexImage2DMultisample(TextureType(), m_samples, GL_RGBA8, m_size.x, m_size.y, GL_TRUE);
    } else {
        glTexImage2D(TextureType(), 0, GL_RGBA8, m_size.x, m_size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        glTexParameteri(TextureType(), GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    }
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, TextureType(), m_texture, 0);

    glGenRenderbuffers(1, &m_depth);
    glBindRenderbuffer(GL_RENDERBUFFER, m_depth);
    // Zero samples gives ordinary storage. The sample count must match the texture's, or the
    // framebuffer is incomplete.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, IsMultisampled() ? m_samples : 0, GL_DEPTH_COMPONENT24,
                                     m_size.x, m_size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, m_depth);
}

void RenderTarget::Release() {
    glDeleteFramebuffers(1, &m_framebuffer);
    glDeleteTextures(1, &m_texture);
    glDeleteRenderbuffers(1, &m_depth);
    m_framebuffer = m_texture = m_depth = 0; // the driver may give the names to other objects
    m_size = {0, 0};
}

} // namespace platform
