#pragma once

// The programs of the renderer. Few, and without branches by material: the software driver takes about 20 ms
// to build each, and the first picture waits for it.
namespace platform {

// Light, haze and bend are worked out at the corners. The faces of a mesh do not share corners, so each face
// has one tone.
constexpr const char* WorldVertexShader = R"(
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 tint;
layout(location = 3) in vec2 coordinates;
layout(location = 5) in vec4 row0;
layout(location = 6) in vec4 row1;
layout(location = 7) in vec4 row2;
layout(location = 8) in vec4 itemTint;
layout(location = 9) in vec4 surface; // lit, hazy, bent, glowing

uniform mat4 worldToClip;
uniform vec4 viewPlane; // its product with a place is the distance along the view
uniform vec3 viewRight; // level with the ground
uniform float isDeep;   // 0 without perspective: there is no horizon to bend

uniform vec4 _Bend;
uniform vec4 TRACKBEND_ON;
uniform vec4 _FogParameters = vec4(1e9, 0.0, 0.0, 0.0);
uniform vec4 _FogColor = vec4(0.8, 0.9, 0.95, 1.0);
uniform vec4 _Ambient = vec4(1.0);

out vec4 color;
#ifdef TEXTURED
out vec3 haze;
out vec2 sheetPlace;
#endif

const vec3 toLight = vec3(-0.45, 0.84, -0.30);
const vec3 shade = vec3(0.74, 0.74, 0.78);

void main() {
    vec4 point = vec4(place, 1.0);
    vec3 world = vec3(dot(row0, point), dot(row1, point), dot(row2, point));
    vec3 facing = vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal));

    float depth = dot(viewPlane, vec4(world, 1.0));
    float reach = max(depth, 0.0) * _Bend.z;
    float bend = reach * reach * TRACKBEND_ON.x * surface.z * isDeep;
    world += (viewRight * _Bend.x + vec3(0.0, _Bend.y, 0.0)) * bend;
    gl_Position = worldToClip * vec4(world, 1.0);

    float towards = dot(facing, toLight) * inversesqrt(max(dot(facing, facing), 1e-12));
    float lit = dot(normal, normal) > 0.0 ? smoothstep(-0.35, 0.62, towards) : 1.0;
    vec3 light = mix(vec3(1.0), mix(shade, vec3(1.0), lit) * _Ambient.rgb, surface.x);
    vec4 plain = tint * itemTint * vec4(light, 1.0);

    float far = clamp((depth - _FogParameters.x) * _FogParameters.y, 0.0, 1.0) * surface.y * isDeep;
    float glow = surface.w;
    // Light fades out in the haze, everything else takes its colour. Premultiplied; light covers nothing.
    float weight = plain.a * (1.0 - far * glow);
#ifdef TEXTURED
    color = vec4(plain.rgb * weight, plain.a * (1.0 - glow));
    haze = vec3(far * (1.0 - glow), weight, 0.0);
    sheetPlace = coordinates;
#else
    color = vec4(mix(plain.rgb, _FogColor.rgb, far * (1.0 - glow)) * weight, plain.a * (1.0 - glow));
#endif
}
)";

constexpr const char* WorldFragmentShader = R"(
in vec4 color;
out vec4 pixel;
#ifdef TEXTURED
in vec3 haze;
in vec2 sheetPlace;
uniform sampler2DArray sheet;
uniform vec4 _FogColor = vec4(0.8, 0.9, 0.95, 1.0);

void main() {
    vec4 texel = texture(sheet, vec3(sheetPlace, 0.0));
    vec4 plain = color * texel;
    pixel = vec4(mix(plain.rgb, _FogColor.rgb * haze.y * texel.a, haze.x), plain.a);
}
#else
void main() { pixel = color; }
#endif
)";

// A grid over the whole picture, at the far end of the depth range. The colours are worked out at its
// corners: they change slowly, and the sky covers half of the screen.
constexpr int SkyColumns = 18;
constexpr int SkyRows = 32;

constexpr const char* SkyVertexShader = R"(
uniform ivec2 grid;
uniform vec3 viewRight;
uniform vec3 viewUp;
uniform vec3 viewForward;

uniform vec4 _SkyTop = vec4(0.165, 0.498, 0.757, 1.0);
uniform vec4 _SkyMiddle = vec4(0.486, 0.788, 0.925, 1.0);
uniform vec4 _SkyHorizon = vec4(1.0, 0.890, 0.690, 1.0);
uniform vec4 _SkyHeights = vec4(0.55, 0.09, -0.11, 0.0); // where each of them is reached: the sine of the height
uniform vec4 _SunDirection = vec4(0.16, 0.19, 1.0, 0.0);
uniform vec4 _SunCore = vec4(1.0, 0.965, 0.847, 1.0);
uniform vec4 _SunGlow = vec4(1.0, 0.914, 0.659, 0.9);
uniform vec4 _SunSize = vec4(0.27, 0.0, 0.0, 0.0); // 0: no sun
uniform vec4 _FogColor = vec4(0.8, 0.9, 0.95, 1.0);
out vec3 color;
#ifdef TEXTURED
uniform vec4 _Clouds = vec4(0.0, 5.0, 0.02, 0.42); // drift, copies around the sky, lower edge, height
out vec2 cloudPlace;
#endif

void main() {
    // Two triangles a cell: corners 0 1 3 and 0 3 2.
    int cell = gl_VertexID / 6;
    int corner = int[6](0, 1, 3, 0, 3, 2)[gl_VertexID % 6];
    vec2 place = vec2(cell % grid.x + corner % 2, cell / grid.x + corner / 2) / vec2(grid) * 2.0 - 1.0;
    gl_Position = vec4(place, 1.0, 1.0);

    vec3 towards = normalize(viewForward + viewRight * place.x + viewUp * place.y);
    float height = towards.y;
    vec3 heights = _SkyHeights.xyz;
    vec3 sky = mix(_SkyHorizon.rgb, _SkyMiddle.rgb, clamp((height - heights.z) / (heights.y - heights.z), 0.0, 1.0));
    sky = mix(sky, _SkyTop.rgb, clamp((height - heights.y) / (heights.x - heights.y), 0.0, 1.0));
    float away = length(towards - normalize(_SunDirection.xyz)) / max(_SunSize.x, 1e-4);
    float core = 1.0 - smoothstep(0.0, 0.5, away);
    float glow = _SunGlow.a * (1.0 - smoothstep(0.2, 1.0, away));
    // Light first brightens the blue and then takes over: a plain blend would turn it grey on the way.
    sky = 1.0 - (1.0 - sky) * (1.0 - _SunGlow.rgb * glow * 0.4);
    sky = mix(sky, mix(_SunGlow.rgb, _SunCore.rgb, core), max(glow * mix(glow, 1.0, 0.4), core));
    // Towards the horizon the sky becomes what the ground fades into.
    color = mix(_FogColor.rgb, sky, smoothstep(-0.04, 0.04, height));

#ifdef TEXTURED
    // Counted from the direction of the view, so that the seam of the circle is always behind it.
    vec2 ahead = normalize(viewForward.xz + vec2(0.0, 1e-5));
    float turn = atan(dot(towards.xz, vec2(ahead.y, -ahead.x)), dot(towards.xz, ahead)) + atan(ahead.x, ahead.y);
    cloudPlace = vec2((turn / 6.2831853 + _Clouds.x) * _Clouds.y, (height - _Clouds.z) / _Clouds.w);
#endif
}
)";

constexpr const char* SkyFragmentShader = R"(
in vec3 color;
out vec4 pixel;
#ifdef TEXTURED
in vec2 cloudPlace;
uniform sampler2DArray sheet;
uniform vec4 _CloudColor = vec4(1.0);
#endif

void main() {
    vec3 sky = color;
#ifdef TEXTURED
    vec4 cloud = textureLod(sheet, vec3(fract(cloudPlace.x), cloudPlace.y, 0.0), 0.0) * _CloudColor;
    sky = sky * (1.0 - cloud.a) + cloud.rgb;
#endif
    // Half a step of noise hides the bands of a slow gradient.
    float noise = fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584))));
    pixel = vec4(sky + (noise - 0.5) / 255.0, 1.0);
}
)";

// Brings a view to the screen, whatever size that has by now, and merges its samples. The driver could do so
// by itself, but would build its own program for it at every start: 100 ms that the first picture has not.
constexpr const char* ShowVertexShader = R"(
void main() {
    gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, 1.0);
}
)";

constexpr const char* ShowFragmentShader = R"(
uniform vec2 scale;
out vec4 pixel;
#ifdef SAMPLES
uniform sampler2DMS picture;
void main() {
    ivec2 place = ivec2(gl_FragCoord.xy * scale);
    pixel = (texelFetch(picture, place, 0) + texelFetch(picture, place, 1) + texelFetch(picture, place, 2) +
             texelFetch(picture, place, 3)) * 0.25;
}
#else
uniform sampler2D picture;
void main() { pixel = texelFetch(picture, ivec2(gl_FragCoord.xy * scale), 0); }
#endif
)";

constexpr const char* InterfaceVertexShader = R"(
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 coordinates;
layout(location = 2) in vec2 secondCoordinates;
layout(location = 3) in float layer;
layout(location = 4) in vec4 tint;
uniform mat4 pixelsToClip;
out vec3 sheetPlace;
out vec4 color;
#ifdef CHEVRONS
out vec2 along;
#endif

void main() {
    gl_Position = pixelsToClip * vec4(place, 0.0, 1.0);
    sheetPlace = vec3(coordinates, layer);
    color = vec4(tint.rgb * tint.a, tint.a);
#ifdef CHEVRONS
    // The interface is ten units high, whatever the screen.
    along = vec2(secondCoordinates.x, gl_Position.y * 5.0);
#endif
}
)";

constexpr const char* InterfaceFragmentShader = R"(
in vec3 sheetPlace;
in vec4 color;
out vec4 pixel;
uniform sampler2DArray sheet;
#ifdef CHEVRONS
in vec2 along;
uniform vec4 _ScrollOffset;
#endif

void main() {
    pixel = texture(sheet, sheetPlace) * color;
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
