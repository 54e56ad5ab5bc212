// The shaders. They avoid branches, because the software renderer executes both sides of each. All use high precision:
// converting to a lower one takes that renderer 50 % longer, and shaders this short gain nothing from it.
#pragma once

namespace programs {

inline constexpr const char* Common = R"(#version 300 es
precision highp float;
precision highp sampler2DArray;
)";

// The vertex attributes. Positions are in camera or canvas units; uv is in 1/32 pixel of a 1024 pixel page. The last
// byte is the sprite's texel density, which selects the mipmap level more cheaply than per-pixel derivatives.
inline constexpr const char* VertexInput = R"(
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 bytes;
layout(location = 3) in vec4 color;
uniform vec4 eye;
uniform vec2 eyeAt;
uniform vec4 firstLayers;  // of the bound texture arrays, ascending
flat out vec3 reached;     // 1 for each further array that begins at or below the vertex's layer

// The place in the texture array that holds the vertex's layer.
vec3 Spot() {
    reached = step(firstLayers.yzw, bytes.xxx);
    return vec3(uv / 32768.0, bytes.x - firstLayers.x - dot(reached, firstLayers.yzw - firstLayers.xyz));
}
)";

// A program is compiled for the number of texture arrays that it samples, ARRAYS, so that it pays only for those.
inline constexpr const char* PixelInput = R"(
uniform sampler2DArray pages[ARRAYS];
flat in vec3 reached;
out vec4 pixel;

#define PAGE_1(read, at, detail) read(pages[0], at, detail)
#define PAGE_2(read, at, detail) mix(PAGE_1(read, at, detail), read(pages[1], at, detail), reached.x)
#define PAGE_3(read, at, detail) mix(PAGE_2(read, at, detail), read(pages[2], at, detail), reached.y)
#define PAGE_4(read, at, detail) mix(PAGE_3(read, at, detail), read(pages[3], at, detail), reached.z)
)";

inline constexpr const char* SpriteVertex = R"(
uniform float sharpness;
out vec3 spot;
flat out float level;
out vec2 amount;
out vec4 tint;

void main() {
    gl_Position = vec4(eye.xy * place.x + eye.zw * place.y + eyeAt, 0.0, 1.0);
    spot = Spot();
    level = clamp(floor(bytes.w / 16.0 - sharpness), 0.0, 2.0);
    amount = bytes.yz / 255.0;
    tint = color;
}
)";

// Applies the grey and white amounts. White ignores pixels with alpha below 0.5, or soft shadows would glow.
inline constexpr const char* SpritePixel = R"(
in vec3 spot;
flat in float level;
in vec2 amount;
in vec4 tint;

void main() {
    vec4 c = PAGE(textureLod, spot, level);
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), amount.x);
    c = mix(c, vec4(clamp(2.0 * c.a - 1.0, 0.0, 1.0)), amount.y);
    pixel = c * tint;
}
)";

inline constexpr const char* GroundPixel = R"(
uniform float groundLevel;
in vec3 spot;
in vec4 tint;

void main() { pixel = PAGE(textureLod, spot, groundLevel) * tint; }
)";

inline constexpr const char* MaskPixel = R"(
in vec3 spot;
flat in float level;

void main() {
    if (PAGE(textureLod, spot, level).a < 0.5) discard;
    pixel = vec4(0.0);
}
)";

// Draws pictures, glyphs and rounded corners in one call. Glyphs are distance fields in the alpha channel: 'edge' is
// the threshold of the outline, and the screen-space derivative sets the width of the antialiasing.
inline constexpr const char* CanvasVertex = R"(
out vec3 spot;
out vec4 amount;  // grey, white, letter's edge, letter's softness in pixels of its field
out vec2 corner;
flat out float letter;
out vec4 tint;

void main() {
    gl_Position = vec4(eye.xy * place.x + eye.zw * place.y + eyeAt, 0.0, 1.0);
    spot = Spot();
    vec2 values = bytes.yz / 255.0;
    letter = float(bytes.w == 1.0);
    float picture = float(bytes.w == 0.0);
    amount = vec4(values.x * picture + float(bytes.w == 3.0), values.y * picture + letter, values.x, values.y * 16.0);
    corner = values * float(bytes.w >= 2.0);
    tint = color;
}
)";

inline constexpr const char* CanvasPixel = R"(
uniform float bias;
in vec3 spot;
in vec4 amount;
in vec2 corner;
flat in float letter;
in vec4 tint;

void main() {
    vec4 c = PAGE(texture, spot, bias);
    float size = length(vec2(dFdx(spot.x), dFdy(spot.x))) * 1024.0;
    float slope = mix(2.0, 16.0 / max(size, amount.w), letter);
    float shift = mix(-1.0, 0.5 - amount.z * slope, letter);
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), amount.x);
    c = mix(c, vec4(clamp(c.a * slope + shift, 0.0, 1.0)), amount.y);

    float reach = length(corner);
    float step = max(length(vec2(dFdx(reach), dFdy(reach))), 0.0001);
    pixel = c * tint * clamp((1.0 - reach) / step + 0.5, 0.0, 1.0);
}
)";

// A full-screen triangle that needs no vertex buffer.
inline constexpr const char* ScreenVertex = R"(
out vec2 spot;

void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    gl_Position = vec4(corner * 4.0 - 1.0, 0.0, 1.0);
    spot = vec2(corner.x * 2.0, 1.0 - corner.y * 2.0);
}
)";

// Dithering hides the banding of such a shallow gradient.
inline constexpr const char* DaylightPixel = R"(
uniform vec4 shape;  // centre, 1 / radius
uniform vec3 stops;
uniform vec4 first, second, third;
in vec2 spot;

void main() {
    float t = length((spot - shape.xy) * shape.z);
    vec4 c = mix(first, second, clamp((t - stops.x) / (stops.y - stops.x), 0.0, 1.0));
    c = mix(c, third, clamp((t - stops.y) / (stops.z - stops.y), 0.0, 1.0));
    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
    c.a += noise / 255.0;
    pixel = vec4(c.rgb * c.a, c.a);
}
)";

// Colour grading, reading from a copy of the frame.
inline constexpr const char* GradePixel = R"(
uniform highp sampler2D frame;
uniform vec4 values;  // saturation, contrast, brightness, vignette
uniform vec3 tone;
in vec2 spot;

void main() {
    vec3 c = texture(frame, vec2(spot.x, 1.0 - spot.y)).rgb;
    c = mix(vec3(dot(c, vec3(0.3, 0.59, 0.11))), c, values.x);
    c = ((c - 0.5) * values.y + 0.5) * values.z * tone;
    vec2 away = (spot - 0.5) * 1.4142;
    pixel = vec4(c * (1.0 - values.w * smoothstep(0.4, 1.0, length(away))), 1.0);
}
)";

// The factor of a grade that only darkens and tints. Blending multiplies the frame by it.
inline constexpr const char* ShadePixel = R"(
uniform vec4 shade;  // colour, vignette
in vec2 spot;

void main() {
    vec2 away = (spot - 0.5) * 1.4142;
    pixel = vec4(shade.rgb * (1.0 - shade.a * smoothstep(0.4, 1.0, length(away))), 1.0);
}
)";

// One direction of a blur: 'reach' is half its standard deviation.
inline constexpr const char* BlurPixel = R"(
uniform highp sampler2D frame;
uniform vec2 reach;
in vec2 spot;

void main() {
    vec2 at = vec2(spot.x, 1.0 - spot.y);
    vec3 sum = texture(frame, at).rgb * 0.1997;
    sum += (texture(frame, at + reach).rgb + texture(frame, at - reach).rgb) * 0.1762;
    sum += (texture(frame, at + 2.0 * reach).rgb + texture(frame, at - 2.0 * reach).rgb) * 0.1211;
    sum += (texture(frame, at + 3.0 * reach).rgb + texture(frame, at - 3.0 * reach).rgb) * 0.0648;
    sum += (texture(frame, at + 4.0 * reach).rgb + texture(frame, at - 4.0 * reach).rgb) * 0.0270;
    sum += (texture(frame, at + 5.0 * reach).rgb + texture(frame, at - 5.0 * reach).rgb) * 0.0088;
    sum += (texture(frame, at + 6.0 * reach).rgb + texture(frame, at - 6.0 * reach).rgb) * 0.0022;
    pixel = vec4(sum, 1.0);
}
)";

}  // namespace programs
