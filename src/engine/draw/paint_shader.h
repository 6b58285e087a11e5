#pragma once

namespace engine {

// Draws all of 2D. Colours are blended as they are written in a style guide: sRGB values, plain alpha.
// A material adds `vec4 Effect(vec4 color, vec2 place)` from content/Shaders: place is 0 to 1 in the graphic's rectangle.
inline constexpr const char* kPaintShader = R"glsl(
uniform vec2 target;                    // pixels
uniform sampler2D records;              // of each graphic: where it goes, its tint, its clip
uniform sampler2D coverage, colors;     // glyphs
uniform sampler2D picture;

LINK vec4 color;
LINK vec2 texel;
LINK vec2 place;                        // units from the middle of a rounded rectangle
LINK vec2 pixel;                        // gl_FragCoord may stand upside down in the first frame that a layer is drawn in
flat LINK vec4 shape;                   // its half size, radius, edge
flat LINK vec4 edge;
flat LINK vec2 clipRadiusAndSoft;
flat LINK vec4 clip;                    // middle and half size, pixels
flat LINK vec4 fade;                    // 1 / pixels, from its left, lower, right, upper edge
flat LINK int source;                   // 0 plain, 1 picture, 2 glyph, 3 coloured glyph

#ifdef VERTEX
layout(location = 0) in vec2 inAt;
layout(location = 1) in vec2 inTexel;
layout(location = 2) in vec2 inPlace;
layout(location = 3) in vec2 inHalf;
layout(location = 4) in vec4 inColor;
layout(location = 5) in vec4 inEdge;
layout(location = 6) in vec3 inShape;
layout(location = 7) in int inSource;

void main() {
    int record = inSource & 0xffffff;
    ivec2 at = ivec2((record & 255) * 5, record >> 8);
    vec4 right = texelFetch(records, at, 0);
    vec4 up = texelFetch(records, at + ivec2(1, 0), 0);
    vec4 tint = texelFetch(records, at + ivec2(2, 0), 0);
    clip = texelFetch(records, at + ivec2(3, 0), 0);
    fade = texelFetch(records, at + ivec2(4, 0), 0);
    pixel = vec2(dot(right.xy, inAt) + right.z, dot(up.xy, inAt) + up.z);
    gl_Position = vec4(pixel / target * 2.0 - 1.0, 0.0, 1.0);
    color = inColor * tint;
    edge = inEdge * tint;
    texel = inTexel;
    place = inPlace;
    shape = vec4(inHalf, inShape.xy);
    clipRadiusAndSoft = vec2(right.w, inShape.z);
    source = inSource >> 24;
}
#else
out vec4 result;

float Outside(vec2 at, vec2 extent, float radius) {
    vec2 q = abs(at) - extent + radius;
    return min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - radius;
}

#ifdef EFFECT
vec4 Effect(vec4 color, vec2 place);
#endif

void main() {
    vec4 c = color;
    vec2 across = vec2(dFdx(place.y), dFdy(place.y));
    vec4 seen = source == 1 ? texture(picture, texel) : vec4(1.0);
    if (source == 2) c.a *= texture(coverage, texel / vec2(textureSize(coverage, 0))).r;
    if (source == 3) seen = texture(colors, texel / vec2(textureSize(colors, 0)));
    if (seen.a > 0.0) seen.rgb /= seen.a;
    c *= seen;
    if (shape.x > 0.0) {
        float perUnit = 1.0 / max(length(across), 1e-6);
        float beyond = Outside(place, shape.xy, shape.z);
        float soft = clipRadiusAndSoft.y;
        if (soft > 0.0) {
            float x = beyond / soft * 1.41421356;
            c.a /= 1.0 + exp(x * (2.25675833 + 0.2018 * x * x));
        } else {
            if (shape.w != 0.0) {
                float inner = shape.w > 0.0 ? beyond + shape.w : Outside(place - vec2(0.0, shape.w), shape.xy, shape.z);
                float rim = edge.a * clamp(inner * perUnit + 0.5, 0.0, 1.0);
                float a = rim + c.a * (1.0 - rim);
                c = vec4(mix(c.rgb * c.a, edge.rgb, rim) / max(a, 1e-6), a);
            }
            c.a *= clamp(0.5 - beyond * perUnit, 0.0, 1.0);
        }
    }
#ifdef EFFECT
    c = Effect(c, place / max(shape.xy, 1e-6) * 0.5 + 0.5);
#endif
    vec2 inside = pixel - clip.xy;
    c.a *= clamp(0.5 - Outside(inside, clip.zw, clipRadiusAndSoft.x), 0.0, 1.0);
    vec4 edges = clamp(vec4(clip.zw + inside, clip.zw - inside) * fade, 0.0, 1.0);
    c.a *= edges.x * edges.y * edges.z * edges.w;
    // Less than a step of colour, different from pixel to pixel: wide dark gradients show no bands.
    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
    result = vec4((c.rgb + noise / 256.0) * c.a, c.a);
}
#endif
)glsl";

// A finished group, which fades as a whole.
inline constexpr const char* kFadeShader = R"glsl(
uniform sampler2D picture;
uniform float alpha;
#ifdef VERTEX
void main() { gl_Position = vec4(vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0, 0.0, 1.0); }
#else
out vec4 color;
void main() { color = texelFetch(picture, ivec2(gl_FragCoord.xy), 0) * alpha; }
#endif
)glsl";

}  // namespace engine
