// A polished floor: painted with its light, darker under things, and with a soft picture of what stands on it.
uniform vec4 _Color = vec4(1);
uniform float _Shine = 0.55;
uniform float _Soft = 1.2;                     // how rough
uniform float _Shade = 0.6;                    // how dark a shadow is

uniform sampler2D mirror;
LINK vec3 at;
LINK vec3 tint;

#ifdef VERTEX
void main() {
    at = (toWorld * vec4(vertexAt, 1.0)).xyz;
    tint = Linear(vertexColor.rgb * _Color.rgb);
    gl_Position = toClip * vec4(at, 1.0);
}
#else
out vec4 color;
void main() {
    vec3 toEye = eye.xyz - at;
    float far = length(toEye), facing = toEye.y / far;
    vec2 uv = (gl_FragCoord.xy - target.xy) * target.zw;
    // What is seen further below in the picture stands higher above the floor, and its picture is softer.
    float soft = max(_Soft + 2.0 * smoothstep(0.03, 0.30, facing) + log2(float(textureSize(mirror, 0).y) / 540.0), 0.0);
    vec2 reach = exp2(soft) * 0.75 / vec2(textureSize(mirror, 0));
    vec3 seen = Linear(textureLod(mirror, uv, soft).rgb) * 0.2;
    for (int i = 0; i < 4; ++i) {
        vec2 side = vec2(i & 1, i >> 1) * 2.0 - 1.0;
        seen += Linear(textureLod(mirror, uv + side * reach, soft).rgb) * 0.2;
    }
    float shine = _Shine * (0.12 + 0.88 * pow(1.0 - facing, 4.0));
    float shadow = 1.0 - _Shade * (1.0 - Sunlit(at, vec3(0.0, 1.0, 0.0)));
    color = vec4(Shown(tint * shadow * (1.0 - shine) + seen * shine * mix(1.0, shadow, 0.5)), 1.0);
}
#endif
