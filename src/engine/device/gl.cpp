/*
 * Fills the table through which GL is called, with functions found by name or with ones that do
 * nothing.
 */
#include "engine/device/gl.h"

#include <stdexcept>
#include <string>

namespace Engine {

namespace {

template <class Result, class... Args>
void Silence(Result (*&function)(Args...)) {
    // Result() is zero, null or nothing. Generating then leaves a GlObject with the name 0, so it
    // deletes nothing either.
    function = [](Args...) { return Result(); };
}

}  // namespace

void LoadGl(void* (*find)(const char* name)) {
    const auto load = [&](auto& function, const char* name) {
        function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(find(name));
        if (!function) throw std::runtime_error(std::string(name) + " is missing: this is no OpenGL ES 3.0");
    };
#define LOAD(name) load(gl.name, "gl" #name);
    GL_FUNCTIONS(LOAD)
}

void LoadSilentGl() {
#define SILENCE(name) Silence(gl.name);
    GL_FUNCTIONS(SILENCE)
}

}  // namespace Engine
