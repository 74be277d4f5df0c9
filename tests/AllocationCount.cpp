#include "tests/AllocationCount.h"

#include <cstddef>

namespace {

thread_local long s_allocations = 0;

} // namespace

// g++ 12 and clang each have their own way to tell that a sanitiser replaces malloc.
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
#define HAS_SANITISER
#elif defined(__has_feature)
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
#define HAS_SANITISER
#endif
#endif

#ifdef HAS_SANITISER

// Part of the sanitisers' interface; g++ ships no header for it.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, std::size_t),
                                                         void (*onFree)(const volatile void*));

[[maybe_unused]] static const int s_hooksInstalled = __sanitizer_install_malloc_and_free_hooks(
    [](const volatile void*, std::size_t) { ++s_allocations; }, [](const volatile void*) {});

#else

// Without the sanitiser, the program's own malloc takes the place of the C library's and forwards to it.
extern "C" void* __libc_malloc(std::size_t size);

extern "C" void* malloc(std::size_t size) noexcept {
    ++s_allocations;
    return __libc_malloc(size);
}

#endif

long AllocationCount::Total() { return s_allocations; }
