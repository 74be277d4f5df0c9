#pragma once

#include <epoxy/gl.h>

namespace platform {

// The vertex attribute locations of the world shader. The per-vertex attributes come first, in the order of
// `Mesh::Array`. The per-instance attributes follow.
constexpr GLuint PositionAttribute = 0;
constexpr GLuint NormalAttribute = 1;
constexpr GLuint TintAttribute = 2;
constexpr GLuint CoordinatesAttribute = 3;
constexpr GLuint MatrixAttribute = 5; // three rows
constexpr GLuint ItemTintAttribute = 8;
constexpr GLuint SurfaceAttribute = 9;

} // namespace platform
