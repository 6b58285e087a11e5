// Not available now: no colour, a little darker.
uniform float _Amount = 1;

vec4 Effect(vec4 color, vec2 place) {
    float grey = dot(color.rgb, vec3(0.3, 0.59, 0.11));
    return vec4(mix(color.rgb, vec3(0.55, 0.62, 0.75) * grey + 0.04, _Amount), color.a);
}
