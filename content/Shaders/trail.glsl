// Ribbons in the air. Each square leads from one point to the next: `toWorld` holds both places with the width there, both ways on, as
// long as the ribbon is thick, its colour in one number, and how far along it all is.
uniform float _Soft = 0.5;
uniform sampler2D _Clouds;

LINK vec2 uv;
LINK vec4 tint;
LINK vec3 adds;

#ifdef VERTEX
void main() {
    float end = vertexUv.y;
    vec3 at = mix(toWorld[0].xyz, toWorld[1].xyz, end), way = end < 0.5 ? toWorld[2].xyz : toWorld[3].xyz;
    float wide = mix(toWorld[0].w, toWorld[1].w, end), thick = length(way), rgb = toWorld[2].w;
    vec3 toEye = eye.xyz - at;
    float far = length(toEye);
    toEye /= far;
    vec3 side = cross(way / thick, toEye);
    uv = vec2(vertexUv.x, (toWorld[3].w + end * distance(toWorld[0].xyz, toWorld[1].xyz)) / 400.0);
    at += normalize(side + 1e-4) * (vertexUv.x - 0.5) * wide;
    vec3 light = sunLight.rgb * (0.65 + 0.8 * pow(max(dot(-toEye, toSun.xyz), 0.0), 4.0)) + skyLight.rgb * 0.9, passes;
    Air(at, passes, adds);
    tint = vec4(light * passes * Linear(vec3(floor(rgb / 65536.0), mod(floor(rgb / 256.0), 256.0), mod(rgb, 256.0)) / 255.0),
                thick * min(length(side) * 2.0, 1.0) * smoothstep(0.0, 2.0, far));           // thin when it leads away
    gl_Position = InPicture(at);
}
#else
out vec4 color;
void main() {
    float across = abs(uv.x * 2.0 - 1.0), rough = texture(_Clouds, vec2(uv.y, uv.x * 0.12)).b - 0.5;
    float cover = clamp(smoothstep(1.0, 1.0 - _Soft * 1.6, across + rough * _Soft) * tint.a * (1.0 + rough * 0.8), 0.0, 1.0);
    color = vec4(Shown(tint.rgb + adds) * cover, cover);
}
#endif
