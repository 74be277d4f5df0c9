#pragma once

#include <epoxy/gl.h>

namespace platform {

// Where the world's shader reads what. A mesh's own arrays come first, in the order of `Mesh`.
constexpr GLuint PlaceAttribute = 0;
constexpr GLuint NormalAttribute = 1;
constexpr GLuint TintAttribute = 2;
constexpr GLuint CoordinatesAttribute = 3;
constexpr GLuint MatrixAttribute = 5; // three rows
constexpr GLuint ItemTintAttribute = 8;
constexpr GLuint SurfaceAttribute = 9;

} // namespace platform
