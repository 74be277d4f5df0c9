// Memory that libraries keep until the process ends: the graphics driver's shader programs, the D-Bus
// connection and SDL's last error message.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libLLVM\n"
           "leak:swrast_dri\n"
           "leak:libgallium\n" // the same driver in newer versions
           "leak:libdbus\n"
           "leak:libSDL2-2\n";
}

#ifdef __SANITIZE_ADDRESS__
// The leak check cannot name a library that has been unloaded, such as the graphics driver after the last
// window.
extern "C" int dlclose(void*) { return 0; }
#endif

// The address sanitiser guesses the extent of thread-local memory from its address. In about one process out
// of a hundred the guess is wrong, and the leak check crashes after all tests have passed.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
