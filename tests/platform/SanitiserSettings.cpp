// Graphics drivers and the font library keep memory until the process ends.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libLLVM\n"
           "leak:swrast_dri\n";
}
