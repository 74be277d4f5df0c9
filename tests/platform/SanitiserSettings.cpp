// The graphics driver and the desktop's message bus keep memory until the process ends.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libLLVM\n"
           "leak:swrast_dri\n"
           "leak:libdbus\n";
}
