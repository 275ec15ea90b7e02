#pragma once

#include <cstdlib>
#include <new>

// Counts the allocations of a test program. One of its source files includes this.
namespace Engine {
inline thread_local size_t allocations = 0;  // the sound's thread has nothing to do with what a test measures
}

#ifndef __SANITIZE_ADDRESS__  // which counts on operators of its own
[[gnu::noinline]] void* operator new(size_t size) {
    ++Engine::allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif
