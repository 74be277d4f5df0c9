#include "platform/window/X11.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>

#include <dlfcn.h>

namespace platform {
namespace {

// SDL loads the library only if it uses X11, so it is not linked.
template <class Function>
void Call(const char* name, auto... arguments) {
    static void* const library = dlopen("libX11.so.6", RTLD_LAZY);
    const auto function = reinterpret_cast<Function*>(library ? dlsym(library, name) : nullptr);
    if (function) function(arguments...);
}

} // namespace

void X11::IgnoreErrors() {
    Call<decltype(XSetErrorHandler)>("XSetErrorHandler", [](Display*, XErrorEvent*) { return 0; });
    Call<decltype(XSetIOErrorHandler)>("XSetIOErrorHandler", [](Display*) { return 0; });
}

void X11::WatchDisplay(SDL_Window* window, bool* isLost) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    const XIOErrorExitHandler note = [](Display*, void* flag) { *static_cast<bool*>(flag) = true; };
    Call<decltype(XSetIOErrorExitHandler)>("XSetIOErrorExitHandler", info.info.x11.display,
                                           isLost ? note : nullptr, isLost);
}

} // namespace platform
