// Memory that libraries keep until the process ends: the graphics driver's shader programs, the D-Bus
// connection and SDL's last error message.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libLLVM\n"
           "leak:swrast_dri\n"
           "leak:libdbus\n"
           "leak:libSDL2-2\n";
}
