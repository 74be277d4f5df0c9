/*
 * Creates an OpenGL context through EGL on Mesa's surfaceless platform and makes it current. The
 * constructor goes from display to configuration, context and pixel buffer, and throws as soon as
 * one of its checks fails. The handles live in System from the start, so its destructor also
 * releases what was created before a throw.
 */
#include "platform/window/Offscreen.h"

#include <epoxy/egl.h>

#include "platform/Errors.h"

namespace platform {

struct Offscreen::System {
    EGLDisplay Display = EGL_NO_DISPLAY;
    EGLContext Context = EGL_NO_CONTEXT;
    EGLSurface Surface = EGL_NO_SURFACE;

    // The display stays open, because the driver is slow to load and the next context can reuse it.
    ~System() {
        if (Display == EGL_NO_DISPLAY) return;
        // EGL keeps a current context and surface alive until they are released, so they are
        // unbound before they are destroyed.
        eglMakeCurrent(Display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        if (Surface != EGL_NO_SURFACE) eglDestroySurface(Display, Surface);
        if (Context != EGL_NO_CONTEXT) eglDestroyContext(Display, Context);
    }
};

Offscreen::Offscreen(glm::ivec2 size) : m_system(std::make_unique<System>()), m_size(size) {
    const auto require = [](bool succeeded) {
        if (!succeeded) {
            throw Error("There is no OpenGL driver for offscreen rendering: install the packages libegl1 and "
                        "libgl1-mesa-dri.");
        }
    };
    // This extension is queried without a display, and must be present before the call that asks
    // for a display of that platform.
    require(epoxy_has_egl() && epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"));
    m_system->Display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    // EGL defaults to OpenGL ES, so desktop OpenGL has to be bound before the context is created.
    require(eglInitialize(m_system->Display, nullptr, nullptr) && eglBindAPI(EGL_OPENGL_API));

    constexpr EGLint wanted[] = {EGL_SURFACE_TYPE,
                                 EGL_PBUFFER_BIT,
                                 EGL_RENDERABLE_TYPE,
                                 EGL_OPENGL_BIT,
                                 EGL_RED_SIZE,
                                 8,
                                 EGL_ALPHA_SIZE,
                                 8,
                                 EGL_NONE};
    EGLConfig config = nullptr;
    EGLint found = 0;
    // The call can succeed with no match, so the count is tested too.
    require(eglChooseConfig(m_system->Display, wanted, &config, 1, &found) && found > 0);

    constexpr EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION,
                                  3,
                                  EGL_CONTEXT_MINOR_VERSION,
                                  3,
                                  EGL_CONTEXT_OPENGL_PROFILE_MASK,
                                  EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT,
                                  EGL_NONE};
    m_system->Context = eglCreateContext(m_system->Display, config, EGL_NO_CONTEXT, version);
    const EGLint area[] = {EGL_WIDTH, size.x, EGL_HEIGHT, size.y, EGL_NONE};
    m_system->Surface = eglCreatePbufferSurface(m_system->Display, config, area);
    require(eglMakeCurrent(m_system->Display, m_system->Surface, m_system->Surface, m_system->Context));
}

// Defined here because unique_ptr needs the complete System to delete it.
Offscreen::~Offscreen() = default;

} // namespace platform
