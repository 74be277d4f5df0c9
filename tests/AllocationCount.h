#pragma once

#include <atomic>

#include <cstddef>

// Of the address sanitiser, with which every test is built; g++ brings no header for it.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*made)(const volatile void*, std::size_t),
                                                         void (*freed)(const volatile void*));

// Counts the allocations of the program, so that a test can ask that a quiet frame makes none.
class AllocationCount {
public:
    AllocationCount() {
        [[maybe_unused]] static const int installed = __sanitizer_install_malloc_and_free_hooks(
            [](const volatile void*, std::size_t) { ++s_made; }, [](const volatile void*) {});
        Restart();
    }

    void Restart() { m_start = s_made; }
    int SinceStart() const { return s_made - m_start; }

private:
    static inline std::atomic<int> s_made = 0;
    int m_start = 0;
};
