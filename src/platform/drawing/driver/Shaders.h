/*
 * Holds the GLSL for the world, the sky, the copy of a render target to the screen, and the
 * interface. The texts have no version line, and the defines that they test are put in front when
 * a program is built. Where a define adds an output to a vertex shader, it adds the matching input
 * to the fragment shader, so both stages need the same defines. World and interface colours leave
 * the shaders premultiplied by alpha, which the blending has to match.
 */
#pragma once

// The renderer's shader sources. There are few programs and no variants per material, because the software
// driver takes about 20 ms to compile each one and the first frame has to wait.
namespace platform {

// Lighting, fog and bend are computed per vertex. The corners of a flat face have one normal, so it has one
// tone.
constexpr const char* WorldVertexShader = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 tint;
layout(location = 3) in vec2 coordinates;
layout(location = 5) in vec4 row0;
layout(location = 6) in vec4 row1;
layout(location = 7) in vec4 row2;
layout(location = 8) in vec4 itemTint;
layout(location = 9) in vec4 surface; // lit, fogged and bent, transparent in fog, glowing

uniform mat4 worldToClip;
uniform vec4 viewPlane; // its dot product with a position is the view depth
uniform vec3 viewRight; // horizontal
uniform float isPerspective; // 0 for orthographic views, which have neither bend nor fog

uniform vec4 _Bend;
uniform vec4 TRACKBEND_ON;
uniform vec4 _FogParameters = vec4(1e9, 0.0, 0.0, 0.0);
uniform vec4 _FogColor = vec4(0.8, 0.9, 0.95, 1.0);
uniform vec4 _Ambient = vec4(1.0);

out vec4 color;
#ifdef TEXTURED
out vec2 fog;
out vec2 uv;
#endif

const vec3 toLight = vec3(-0.45, 0.84, -0.30);
const vec3 shade = vec3(0.74, 0.74, 0.78);

void main() {
    vec4 point = vec4(position, 1.0);
    vec3 world = vec3(dot(row0, point), dot(row1, point), dot(row2, point));
    vec3 facing = vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal));

    float depth = dot(viewPlane, vec4(world, 1.0));
    float reach = max(depth, 0.0) * _Bend.z;
    float bend = reach * reach * TRACKBEND_ON.x * surface.y * isPerspective;
    world += (viewRight * _Bend.x + vec3(0.0, _Bend.y, 0.0)) * bend;
    gl_Position = worldToClip * vec4(world, 1.0);

    float incidence = dot(facing, toLight) * inversesqrt(max(dot(facing, facing), 1e-12));
    float lit = dot(normal, normal) > 0.0 ? smoothstep(-0.35, 0.62, incidence) : 1.0;
    vec3 light = mix(vec3(1.0), mix(shade, vec3(1.0), lit) * _Ambient.rgb, surface.x);
    vec4 base = tint * itemTint * vec4(light, 1.0);

    float fogAmount = clamp((depth - _FogParameters.x) * _FogParameters.y, 0.0, 1.0) * surface.y * isPerspective;
    // The output is premultiplied, and glow has an alpha of 0 so that it adds.
    float weight = base.a * (1.0 - fogAmount * surface.z);
    float alpha = weight * (1.0 - surface.w);
    fogAmount *= 1.0 - surface.z;
#ifdef TEXTURED
    color = vec4(base.rgb * weight, alpha);
    fog = vec2(fogAmount, weight);
    uv = coordinates;
#else
    color = vec4(mix(base.rgb, _FogColor.rgb, fogAmount) * weight, alpha);
#endif
}
)";

// With TEXTURED the fog is mixed in here, because it must cover the texture instead of being
// multiplied by it. `fog.x` is the amount of fog and `fog.y` the weight of the surface. The fog
// colour is scaled by that weight and the texel's alpha to stay premultiplied: with a weight of
// 0.5, a texel alpha of 0.5 and full fog, the result is a quarter of the fog colour. The texel
// must be premultiplied too. `_FogColor` has an initialiser in both stages, and GLSL requires them
// to be equal.
constexpr const char* WorldFragmentShader = R"(
in vec4 color;
out vec4 pixel;
#ifdef TEXTURED
in vec2 fog;
in vec2 uv;
uniform sampler2D image;
uniform vec4 _FogColor = vec4(0.8, 0.9, 0.95, 1.0);

void main() {
    vec4 texel = texture(image, uv);
    vec4 base = color * texel;
    pixel = vec4(mix(base.rgb, _FogColor.rgb * fog.y * texel.a, fog.x), base.a);
}
#else
void main() { pixel = color; }
#endif
)";

// The sky is a full-screen grid at the far plane. Its colours are computed per vertex, because they change
// slowly and the sky covers half of the screen.
constexpr int SkyColumns = 18;
// Rows count from the bottom of the screen. The whole grid has 18 * 32 cells of 6 vertices, which
// makes 3456. `WorldPainter` passes the grid size to the shader and derives its vertex counts from
// the same constants, so the two stay in step.
constexpr int SkyRows = 32;
// How far below the horizon the shader's blend to the fog colour ends.
constexpr float SkyHazeHeight = 0.04f;

// Positions come from `gl_VertexID` alone, so no vertex buffer is needed. Vertex 110 is in cell
// 18, the first of the second row, and is its corner 3, so it lies at (1, 2) in the grid and at
// (-0.889, -0.875) on the screen. `_SkyHeights` must fall from x to z, because the differences are
// divisors. The 0.04 in the last blend must equal `SkyHazeHeight`: rows that lie below the blend
// are not drawn, and the clear colour stands in for them. With the default horizon of -0.11 the
// blend ends at -0.15.
constexpr const char* SkyVertexShader = R"(
uniform ivec2 grid;
uniform vec3 viewRight;
uniform vec3 viewUp;
uniform vec3 viewForward;

uniform vec4 _SkyTop = vec4(0.165, 0.498, 0.757, 1.0);
uniform vec4 _SkyMiddle = vec4(0.486, 0.788, 0.925, 1.0);
uniform vec4 _SkyHorizon = vec4(1.0, 0.890, 0.690, 1.0);
uniform vec4 _SkyHeights = vec4(0.55, 0.09, -0.11, 0.0); // the sine of each colour's elevation
uniform vec4 _SunDirection = vec4(0.16, 0.19, 1.0, 0.0);
uniform vec4 _SunCore = vec4(1.0, 0.965, 0.847, 1.0);
uniform vec4 _SunGlow = vec4(1.0, 0.914, 0.659, 0.9);
uniform vec4 _SunSize = vec4(0.27, 0.0, 0.0, 0.0); // 0: no sun
uniform vec4 _FogColor = vec4(0.8, 0.9, 0.95, 1.0);
uniform vec4 _SkyTint = vec4(1.0); // also of the clouds
out vec3 color;
#ifdef TEXTURED
uniform vec4 _Clouds = vec4(0.0, 5.0, 0.02, 0.42); // drift, repeats around the sky, bottom, height
out vec2 cloudUv;
#endif

void main() {
    // Two triangles per cell: corners 0 1 3 and 0 3 2.
    int cell = gl_VertexID / 6;
    int corner = int[6](0, 1, 3, 0, 3, 2)[gl_VertexID % 6];
    vec2 position = vec2(cell % grid.x + corner % 2, cell / grid.x + corner / 2) / vec2(grid) * 2.0 - 1.0;
    gl_Position = vec4(position, 1.0, 1.0);

    vec3 direction = normalize(viewForward + viewRight * position.x + viewUp * position.y);
    float height = direction.y;
    vec3 heights = _SkyHeights.xyz;
    vec3 sky = mix(_SkyHorizon.rgb, _SkyMiddle.rgb, clamp((height - heights.z) / (heights.y - heights.z), 0.0, 1.0));
    sky = mix(sky, _SkyTop.rgb, clamp((height - heights.y) / (heights.x - heights.y), 0.0, 1.0));
    float sunDistance = length(direction - normalize(_SunDirection.xyz)) / max(_SunSize.x, 1e-4);
    float core = 1.0 - smoothstep(0.0, 0.5, sunDistance);
    float glow = _SunGlow.a * (1.0 - smoothstep(0.2, 1.0, sunDistance));
    // The glow first brightens the blue and then replaces it. A plain blend would pass through grey.
    sky = 1.0 - (1.0 - sky) * (1.0 - _SunGlow.rgb * glow * 0.4);
    sky = mix(sky, mix(_SunGlow.rgb, _SunCore.rgb, core), max(glow * mix(glow, 1.0, 0.4), core));
    // At the horizon the sky blends to the fog colour, as the ground does.
    color = mix(_FogColor.rgb, sky * _SkyTint.rgb, smoothstep(-0.04, 0.04, height - heights.z));

#ifdef TEXTURED
    // The angle is measured from the view direction, so the wrap-around seam stays behind the camera.
    vec2 ahead = normalize(viewForward.xz + vec2(0.0, 1e-5));
    float azimuth = atan(dot(direction.xz, vec2(ahead.y, -ahead.x)), dot(direction.xz, ahead)) + atan(ahead.x, ahead.y);
    cloudUv = vec2((azimuth / 6.2831853 + _Clouds.x) * _Clouds.y, (height - _Clouds.z) / _Clouds.w);
#endif
}
)";

// The cloud texel is premultiplied, so it is added to what its alpha leaves of the sky. `fract`
// repeats the clouds around the horizon. It jumps from 1 to 0 at each repeat, and automatic mipmap
// selection would take that for a steep gradient and show a blurred line there, so level 0 is read
// explicitly. The dither shifts a channel by at most half of an 8-bit step. `_SkyTint` is shared
// with the vertex stage, and the two initialisers must be equal.
constexpr const char* SkyFragmentShader = R"(
in vec3 color;
out vec4 pixel;
#ifdef TEXTURED
in vec2 cloudUv;
uniform sampler2D image;
uniform vec4 _CloudColor = vec4(1.0);
uniform vec4 _SkyTint = vec4(1.0);
#endif

void main() {
    vec3 sky = color;
#ifdef TEXTURED
    vec4 cloud = textureLod(image, vec2(fract(cloudUv.x), cloudUv.y), 0.0) * _CloudColor;
    sky = sky * (1.0 - cloud.a) + cloud.rgb * _SkyTint.rgb;
#endif
    // Dithering hides the banding of slow gradients.
    float noise = fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584))));
    pixel = vec4(sky + (noise - 0.5) / 255.0, 1.0);
}
)";

// Copies a render target to the screen, scales it to the current size and resolves its samples. The driver
// could do this, but it would compile its own program at every start and delay the first frame by 100 ms.
constexpr const char* BlitVertexShader = R"(
void main() {
    gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, 1.0);
}
)";

constexpr const char* BlitFragmentShader = R"(
uniform vec2 scale;
out vec4 pixel;
#ifdef SAMPLES
uniform sampler2DMS picture;
void main() {
    ivec2 position = ivec2(gl_FragCoord.xy * scale);
    pixel = (texelFetch(picture, position, 0) + texelFetch(picture, position, 1) + texelFetch(picture, position, 2) +
             texelFetch(picture, position, 3)) * 0.25;
}
#else
uniform sampler2D picture;
void main() { pixel = texelFetch(picture, ivec2(gl_FragCoord.xy * scale), 0); }
#endif
)";

// The tint is premultiplied here, so white with an alpha of 0.5 becomes 0.5 in all four channels.
// `along.y` runs from -5 at the bottom of the screen to 5 at the top, which holds as long as
// `pixelsToClip` leaves w at 1. The locations must match the attributes set up by
// `InterfacePainter`.
constexpr const char* InterfaceVertexShader = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 coordinates;
layout(location = 2) in vec2 secondCoordinates;
layout(location = 3) in vec4 tint;
uniform mat4 pixelsToClip;
out vec2 uv;
out vec4 color;
#ifdef CHEVRONS
out vec2 along;
#endif

void main() {
    gl_Position = pixelsToClip * vec4(position, 0.0, 1.0);
    uv = coordinates;
    color = vec4(tint.rgb * tint.a, tint.a);
#ifdef CHEVRONS
    // The interface is ten world units high on every screen.
    along = vec2(secondCoordinates.x, gl_Position.y * 5.0);
#endif
}
)";

// The chevrons repeat every half world unit and point up, because the centre at `along.x` = 0.5 is
// ahead of the sides. A growing `_ScrollOffset.x` moves them up. Half of each repeat is lightened:
// an `arrow` of 0 gives 8, clamped to 1, and mixes in 30 percent of white, while 0.5 gives -7,
// clamped to 0, and changes nothing. White is `pixel.a` here because the colour is premultiplied.
// The factor 30 keeps the edges soft. The grey weights add up to 1, so grey stays within alpha as
// well.
constexpr const char* InterfaceFragmentShader = R"(
in vec2 uv;
in vec4 color;
out vec4 pixel;
uniform sampler2D image;
#ifdef CHEVRONS
in vec2 along;
uniform vec4 _ScrollOffset;
#endif

void main() {
    pixel = texture(image, uv) * color;
#ifdef CHEVRONS
    float arrow = fract(2.0 * (along.y - _ScrollOffset.x) + abs(along.x - 0.5));
    pixel.rgb = mix(pixel.rgb, vec3(pixel.a), 0.3 * clamp((abs(arrow - 0.5) - 0.25) * 30.0 + 0.5, 0.0, 1.0));
#endif
#ifdef GREYSCALE
    pixel.rgb = vec3(dot(pixel.rgb, vec3(0.299, 0.587, 0.114)));
#endif
}
)";

} // namespace platform
