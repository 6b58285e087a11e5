// Appears from the middle outwards, cell by cell: those that are opaque in the texture. The others follow towards the end.
uniform float _AnimationProgress = 1;
uniform sampler2D _ProgressTexture;

// Soft at its edges, as clouds are.
float Cell(vec2 place) {
    ivec2 last = textureSize(_ProgressTexture, 0) - 1;
    vec2 at = place * vec2(last + 1) - 0.5;
    ivec2 low = clamp(ivec2(floor(at)), ivec2(0), last), high = min(low + 1, last);
    vec2 part = smoothstep(0.0, 1.0, fract(at));
    float below = mix(texelFetch(_ProgressTexture, low, 0).a, texelFetch(_ProgressTexture, ivec2(high.x, low.y), 0).a, part.x);
    float above = mix(texelFetch(_ProgressTexture, ivec2(low.x, high.y), 0).a, texelFetch(_ProgressTexture, high, 0).a, part.x);
    return mix(below, above, part.y);
}

vec4 Effect(vec4 color, vec2 place) {
    float reached = _AnimationProgress * 1.25 - distance(place, vec2(0.5)) * 1.41421356;
    float cell = max(Cell(place), smoothstep(0.3, 1.0, _AnimationProgress));
    color.a *= clamp(reached * 4.0, 0.0, 1.0) * cell;
    return color;
}
