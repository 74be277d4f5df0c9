// What libraries keep until the process ends: the graphics driver its programs, the desktop's message bus its
// connection, SDL the text of its last error.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libLLVM\n"
           "leak:swrast_dri\n"
           "leak:libdbus\n"
           "leak:libSDL2-2\n";
}
