#pragma once

struct SDL_Window;

namespace platform {

// How the program takes the errors of X11. Without X11, these functions do nothing.
class X11 {
public:
    // By default, X11 prints an error and ends the program. Call this before the display is opened.
    static void IgnoreErrors();
    // Sets `isLost` when the display closes, for example because the player logs out. From then on, the
    // functions of X11 return without doing anything, but SDL would wait forever for the window to be hidden
    // or destroyed. With null, such a loss ends the program, as by default.
    static void WatchDisplay(SDL_Window* window, bool* isLost);
};

} // namespace platform
