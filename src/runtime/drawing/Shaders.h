#pragma once

// What runs on the card for the scene. Only ScenePainter includes this.
namespace Runtime::Shaders {

// The first lines of what is lit. It is cheaper where all of a picture is looked at from the same direction, and where
// there is only the sun, with plain dark shadows.
constexpr const char* PERSPECTIVE = "#define COLORFUL\n#define SPREAD smooth\n";
constexpr const char* PARALLEL = "#define COLORFUL\n#define PARALLEL\n#define SPREAD noperspective\n";
constexpr const char* PARALLEL_PLAIN = "#define PARALLEL\n#define SPREAD noperspective\n";
constexpr const char* CLEAR = "#define CLEAR\n";  // for what is seen through

// What a solid brings to each of its corners, and where that puts them.
constexpr const char* SOLID = R"(
layout(location = 0) in vec3 at;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 row0;
layout(location = 3) in vec4 row1;
layout(location = 4) in vec4 row2;
layout(location = 5) in vec3 round;
layout(location = 6) in vec4 color;
layout(location = 7) in vec4 surface;

// Rounded edges keep their width however the solid is stretched.
vec3 placed(vec3 growth) {
    vec4 local = vec4(at - sign(at) * round + normal * round + growth, 1.0);
    return vec3(dot(row0, local), dot(row1, local), dot(row2, local));
}
)";

constexpr const char* SKY = "const vec3 SKY = vec3(0.61, 0.63, 0.74);\n";

constexpr const char* SOLID_VERTEX = R"(
uniform mat4 whole, shadowPlace;
uniform float deeper;
SPREAD out vec3 place, outward;
SPREAD out vec2 shade;
flat out vec4 tint, look;

void main() {
    place = placed(vec3(0.0));
    vec3 x = vec3(row0.x, row1.x, row2.x), y = vec3(row0.y, row1.y, row2.y), z = vec3(row0.z, row1.z, row2.z);
    outward = normalize(round.x > 0.0 ? normalize(x) * normal.x + normalize(y) * normal.y + normalize(z) * normal.z
                                      : cross(y, z) * normal.x + cross(z, x) * normal.y + cross(x, y) * normal.z);
    shade = (shadowPlace * vec4(place + outward * 0.04, 1.0)).xy;
    tint = color;
    look = surface;
    gl_Position = whole * vec4(place, 1.0);
    gl_Position.z += deeper;
}
)";

// The same solid, thicker by some pixels and a little further away: what still shows is its outline.
constexpr const char* OUTLINE_VERTEX = R"(
layout(location = 8) in vec3 grows;
uniform mat4 whole;
uniform vec4 ink;
uniform float thickness, parallel, deeper;
flat out vec4 tint;

void main() {
    vec3 size = sqrt(row0.xyz * row0.xyz + row1.xyz * row1.xyz + row2.xyz * row2.xyz);
    float distance = mix(max((whole * vec4(row0.w, row1.w, row2.w, 1.0)).w, 1.0), 1.0, parallel);
    vec4 place = vec4(placed(grows * thickness * distance / size), 1.0);
    gl_Position = whole * place;
    gl_Position.z += deeper / distance;
    tint = vec4(mix(color.rgb * 0.32, ink.rgb, 0.55), 1.0);
}
)";
constexpr const char* OUTLINE_LOOK = R"(
flat in vec4 tint;
out vec4 result;
void main() { result = tint; }
)";

// What lies higher throws its shadow from this height: so a byte tells all others well enough.
constexpr const char* HEIGHTS = "const float TALLEST = 4.0;\n";

// The shadow's picture tells how much is covered there and how high what covers it lies, both softened. What covers
// a place from less than `least` above doesn't count: it is the thing itself. From `least` + `until` on all of it does.
// Heights that are told in bytes are off by up to `rounding`, which shows where a shadow fades out.
constexpr const char* SUNLIGHT = R"(
SPREAD in vec3 place;
SPREAD in vec2 shade;
uniform sampler2D shadow;
uniform float shadowOpacity, rise;

float sunlight(float least, float until, float rounding) {
    vec2 cover = texture(shadow, shade).rg;
    float above = cover.g * TALLEST - rounding - cover.r * (place.y + least * rise);
    return 1.0 - shadowOpacity * clamp(above / (until * rise), 0.0, cover.r);
}
)";

// Soft light from the sky and the ground, sun with a soft shadow, and a little darkness where things meet the floor.
constexpr const char* LIGHT = R"(
SPREAD in vec3 outward;
flat in vec4 tint, look;
uniform vec3 sunToward, fillToward, eye, backward, halfway;
uniform vec4 sunColor, fillColor, shadowTint;
uniform float rounding;
out vec4 result;
)";

constexpr const char* SOLID_LOOK = R"(
void main() {
    vec3 n = outward * (1.5 - 0.5 * dot(outward, outward));  // nearly normalize(), as it is nearly of length 1
#ifdef PARALLEL
    vec3 toEye = backward, gleaming = halfway;
#else
    vec3 toEye = normalize(eye - place), gleaming = normalize(sunToward + toEye);
#endif
    float lit = sunlight(0.16, 0.24, rounding);
    float sun = clamp(dot(n, sunToward) / 1.05 + 0.05 / 1.05, 0.0, 1.0);
    sun *= sun * (3.0 - 2.0 * sun) * lit;
    float near = 0.78 + 0.22 * clamp(place.y * 1.1, 0.0, 1.0);
    // Sky and earth, mixed beforehand: each step counts for a processor.
    vec3 light = (vec3(0.381, 0.390, 0.559) + vec3(0.070, 0.101, 0.167) * n.y) * near + sunColor.rgb * (sun * 0.86);
#ifdef COLORFUL
    light += shadowTint.rgb * (0.3 - 0.3 * lit) + fillColor.rgb * (max(dot(n, fillToward), 0.0) * 0.35);
#endif
    float edge = 1.0 - max(dot(n, toEye), 0.0);
    float gleam = max(dot(n, gleaming), 0.0), sharp = mix(10.0, 60.0, look.x);
    gleam = gleam / (sharp - sharp * gleam + gleam) * look.x * (0.3 + 0.7 * sun);  // nearly pow(gleam, sharp)
    vec3 color = tint.rgb * mix(light, vec3(1.12), look.z);
    color += SKY * (edge * edge * edge * look.y * (0.28 + 0.42 * max(n.y, 0.0))) + vec3(0.6, 0.576, 0.528) * gleam;
#ifdef CLEAR
    float alpha = mix(tint.a, 1.0, edge * edge * step(tint.a, 0.99) * 0.8) * look.w;
    result = vec4(color * alpha, alpha);
#else
    result = vec4(color, 1.0);
#endif
}
)";

// What glows fully, neither shines nor has a rim, looks the same in every light: skies, mostly.
constexpr const char* PLAIN_LOOK = R"(
flat in vec4 tint;
out vec4 result;
void main() { result = vec4(tint.rgb * 1.12, 1.0); }
)";

// Floors have large quiet patterns instead of an even colour: red for tiles, green for meadows, from 0.8 to 1.2 times
// the floor's own. They fit together every 16 units.
constexpr const char* PATTERNS_LOOK = R"(
in vec2 at;
out vec4 result;

float random(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453); }
float noise(float cells) {
    vec2 cell = floor(at * cells), in_ = fract(at * cells), next = mod(cell + 1.0, cells);
    in_ = in_ * in_ * (3.0 - 2.0 * in_);
    return mix(mix(random(cell), random(vec2(next.x, cell.y)), in_.x),
               mix(random(vec2(cell.x, next.y)), random(next), in_.x), in_.y);
}

void main() {
    vec2 tile = at * 8.0;
    tile.x += mod(floor(tile.y), 2.0) * 0.5;
    vec2 inside = abs(fract(tile) - 0.5) * 2.0;
    float joint = smoothstep(0.94, 0.985, max(inside.x, inside.y));
    float tiles = 0.95 + 0.09 * random(mod(floor(tile), 8.0)) - 0.1 * joint;
    float meadow = 0.9 + 0.12 * noise(6.0) + 0.05 * noise(20.0) + 0.03 * noise(80.0);
    result = vec4((tiles - 0.8) / 0.4, (meadow - 0.8) / 0.4, 0.0, 1.0);
}
)";

// A floor is large and even: its light is worked out at its corners, with sun and without.
constexpr const char* GROUND_VERTEX = R"(
uniform mat4 whole, shadowPlace;
uniform float deeper;
uniform vec3 sunToward;
uniform vec4 sunColor, shadowTint;
SPREAD out vec3 place, shaded, sunny;
SPREAD out vec2 shade;
flat out vec2 pattern;

const vec3 EARTH = vec3(0.42, 0.37, 0.40);

void main() {
    place = placed(vec3(0.0));
    vec3 x = vec3(row0.x, row1.x, row2.x), y = vec3(row0.y, row1.y, row2.y), z = vec3(row0.z, row1.z, row2.z);
    vec3 outward = normalize(cross(y, z) * normal.x + cross(z, x) * normal.y + cross(x, y) * normal.z);
    vec3 soft = mix(EARTH, SKY, outward.y * 0.5 + 0.5) * vec3(0.74, 0.78, 0.95) + shadowTint.rgb * 0.3;
    vec3 sun = sunColor.rgb * max(dot(outward, sunToward), 0.0) * 0.8 - shadowTint.rgb * 0.3;
    shaded = color.rgb * mix(soft, vec3(1.12), surface.z);
    sunny = color.rgb * sun * (1.0 - surface.z);
    shade = (shadowPlace * vec4(place + outward * 0.04, 1.0)).xy;
    pattern = surface.w * 255.0 < 1.5 ? vec2(0.4, 0.0) : vec2(0.0, 0.4);
    gl_Position = whole * vec4(place, 1.0);
    gl_Position.z += deeper;
}
)";
constexpr const char* GROUND_LOOK = R"(
SPREAD in vec3 shaded, sunny;
flat in vec2 pattern;
uniform sampler2D patterns;
out vec4 result;

void main() {
    float tone = 0.8 + dot(texture(patterns, place.xz / 16.0).rg, pattern);
    float lit = sunlight(-0.1, 0.1, 0.0);  // heights are told in bytes, which are not that exact
    result = vec4(tone * (shaded + sunny * lit), 1.0);
}
)";

constexpr const char* SHADOW_VERTEX = R"(
uniform mat4 whole;
out float height;
void main() {
    vec4 place = vec4(placed(vec3(0.0)), 1.0);
    height = place.y / TALLEST;
    gl_Position = whole * place;
}
)";
constexpr const char* SHADOW_LOOK = R"(
in float height;
uniform float lowest;
out vec4 result;
void main() { result = vec4(1.0, height, 0.0, 1.0) * step(lowest, height); }
)";
// Four taps between the pixels, which the card blends: done twice, edges become soft.
constexpr const char* SOFTEN_LOOK = R"(
in vec2 at;
uniform sampler2D picture, mask;
uniform float reach, fade;
out vec4 result;
void main() {
    // A shadow that reaches the picture's edge fades out before it ends.
    vec2 inside = smoothstep(0.0, fade, min(at, 1.0 - at));
    result = inside.x * inside.y * texture(mask, at).a * (texture(picture, at + vec2(-reach, -reach)) + texture(picture, at + vec2(reach, -reach))
        + texture(picture, at + vec2(-reach, reach)) + texture(picture, at + vec2(reach, reach))) * 0.25;
}
)";

constexpr const char* FLAT_VERTEX = R"(
layout(location = 0) in vec2 vertex;
layout(location = 1) in vec3 corner;
layout(location = 2) in vec3 across;
layout(location = 3) in vec3 up;
layout(location = 4) in vec4 part;
layout(location = 5) in vec4 from;
layout(location = 6) in vec4 to;
uniform mat4 whole;
out vec2 texel;
out vec4 tint;
void main() {
    texel = vec2(part.x + vertex.x * part.z, 1.0 - part.y - vertex.y * part.w);
    tint = mix(from, to, vertex.x);
    gl_Position = whole * vec4(corner + across * vertex.x + up * vertex.y, 1.0);
}
)";
// What glows has no alpha of its own: its light is added.
constexpr const char* FLAT_LOOK = R"(
in vec2 texel;
in vec4 tint;
uniform sampler2D picture;
out vec4 result;
void main() { result = texture(picture, texel) * tint; }
)";

// One triangle that covers the whole target.
constexpr const char* SCREEN_VERTEX = R"(
out vec2 at;
void main() {
    at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(at * 2.0 - 1.0, 1.0, 1.0);
}
)";
constexpr const char* BACKGROUND_LOOK = R"(
in vec2 at;
uniform vec4 top, bottom;
out vec4 result;
void main() {
    vec2 off = at - vec2(0.5, 0.6);
    vec3 color = mix(bottom.rgb, top.rgb, smoothstep(-0.1, 1.05, at.y)) * (1.06 - 0.35 * dot(off, off));
    // A trace of noise, or wide gradients show steps.
    float grain = fract(sin(dot(gl_FragCoord.xy, vec2(12.9898, 78.233))) * 43758.5453) - 0.5;
    result = vec4(color + grain / 160.0, 1.0);
}
)";

// The same as two triangles. Plain pictures in upright boxes are by far the fastest to draw by processor.
constexpr const char* BOX_VERTEX = R"(
uniform vec2 inset;
out vec2 at;
void main() {
    const vec2 CORNERS[6] = vec2[](vec2(0, 0), vec2(1, 0), vec2(1, 1), vec2(0, 0), vec2(1, 1), vec2(0, 1));
    vec2 corner = CORNERS[gl_VertexID];
    at = mix(inset, 1.0 - inset, corner);
    gl_Position = vec4(corner * 2.0 - 1.0, 1.0, 1.0);
}
)";
constexpr const char* SHOW_LOOK = R"(
in vec2 at;
uniform sampler2D picture;
out vec4 result;
void main() { result = texture(picture, at); }
)";

// What darkens the scene towards the corners of the window, to be laid over it.
constexpr const char* CORNERS_LOOK = R"(
in vec2 at;
out vec4 result;
void main() { result = vec4(0.051, 0.039, 0.129, 1.0) * 0.45 * smoothstep(0.28, 0.75, length(at - 0.5)); }
)";

}  // namespace Runtime::Shaders
