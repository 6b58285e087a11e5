// Appears from the middle outwards, cell by cell: those that are opaque in the texture.
uniform float _AnimationProgress = 1;
uniform sampler2D _ProgressTexture;

vec4 Effect(vec4 color, vec2 place) {
    float reached = _AnimationProgress * 1.25 - distance(place, vec2(0.5)) * 1.41421356;
    color.a *= clamp(reached * 4.0, 0.0, 1.0) * texture(_ProgressTexture, place).a;
    return color;
}
