// A polished floor: its light is a picture, it is darker under things, and shows softly what stands on it.
uniform vec4 _Color = vec4(1);
uniform sampler2D _MainTex;                     // the light, half as bright as it is
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);
uniform float _Shine = 0.62;
uniform float _Soft = 1.2;                      // how rough
uniform float _Shade = 0.6;                     // how dark a shadow is

uniform sampler2D mirror;
LINK vec3 at;
LINK vec3 tint;
LINK vec2 uv;

#ifdef VERTEX
void main() {
    at = (toWorld * vec4(vertexAt, 1.0)).xyz;
    tint = Linear(vertexColor.rgb * _Color.rgb);
    uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = InPicture(at);
}
#else
out vec4 color;
void main() {
    vec3 toEye = eye.xyz - at;
    float far = length(toEye), facing = toEye.y / far;
    vec2 here = (gl_FragCoord.xy - target.xy) * target.zw;
    // What is seen further below in the picture stands higher above the floor: its picture is softer, and fades.
    float soft = max(_Soft + 2.0 * smoothstep(0.03, 0.30, facing) + log2(float(textureSize(mirror, 0).y) / 540.0), 0.0);
    vec2 reach = exp2(soft) * 0.75 / vec2(textureSize(mirror, 0));
    vec3 seen = Linear(textureLod(mirror, here, soft).rgb) * 0.2;
    for (int i = 0; i < 4; ++i) {
        vec2 side = vec2(i & 1, i >> 1) * 2.0 - 1.0;
        seen += Linear(textureLod(mirror, here + side * reach, soft).rgb) * 0.2;
    }
    float shine = _Shine * (0.05 + 0.95 * pow(1.0 - facing, 9.0));
    float shadow = 1.0 - _Shade * (1.0 - Sunlit(at, vec3(0.0, 1.0, 0.0)));
    vec3 light = Linear(texture(_MainTex, uv).rgb) * 2.0;
    color = vec4(Shown(tint * light * shadow * (1.0 - shine) + seen * shine * mix(1.0, shadow, 0.5)), 1.0);
}
#endif
