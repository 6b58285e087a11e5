// Fills up from the lower left to the upper right corner, and glows, most of all where it grows.
uniform float _FillAmount = 1;
uniform float _GlowAmount = 0;
uniform vec4 _GlowColor = vec4(1, 0.88, 0.63, 1);

vec4 Effect(vec4 color, vec2 place) {
    float inside = _FillAmount * 1.02 - (place.x + place.y) * 0.5;
    float front = clamp(1.0 - abs(inside) * 8.0, 0.0, 1.0);
    color.rgb += _GlowColor.rgb * _GlowAmount * (0.25 + 0.75 * front);
    color.a *= clamp(inside * 50.0, 0.0, 1.0);
    return color;
}
