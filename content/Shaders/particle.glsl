// Particles: squares that face the camera. `toWorld` holds the middle and half the size; the way along which it is drawn out, and how far
// it is turned; the colour; the part of the picture. Pictures of smoke say how it looks in the light from the right (red), from above
// (green) and from the left (blue); those of what shines say its colour.
uniform vec4 _TintColor = vec4(1);
uniform float _Shine = 0;                       // 0: the sun lights it; more: it shines by itself, so brightly
uniform float _Solid = 1;                       // how much it hides of what is behind it; flames only add
uniform sampler2D _MainTex;

LINK vec2 uv;
LINK vec4 from;                                 // light from the right, above, the left, ahead
LINK vec2 more;                                 // from behind, below
LINK vec4 tint;
LINK vec3 passes;
LINK vec3 adds;

#ifdef VERTEX
void main() {
    vec3 middle = toWorld[0].xyz, way = toWorld[1].xyz, toEye = eye.xyz - middle;
    float size = toWorld[0].w, drawn = length(way), far = length(toEye);
    toEye /= far;
    vec3 up = drawn > 0.0 ? way / drawn : vec3(0.0, 1.0, 0.0), right = normalize(cross(toEye, up) + vec3(1e-4, 0.0, 0.0));
    if (drawn == 0.0) up = cross(right, toEye);
    vec2 corner = vertexUv * 2.0 - 1.0, turn = vec2(cos(toWorld[1].w), sin(toWorld[1].w));
    vec3 across = right * turn.x + up * turn.y, along = up * turn.x - right * turn.y;
    vec3 at = middle + across * corner.x * size + along * corner.y * (size + drawn * 0.5);
    uv = toWorld[3].xy + vertexUv * toWorld[3].zw;
    vec3 light = vec3(dot(toSun.xyz, across), dot(toSun.xyz, along), dot(toSun.xyz, toEye));
    from = vec4(max(light.x, 0.0), max(light.y, 0.0), max(-light.x, 0.0), max(light.z, 0.0));
    more = vec2(max(-light.z, 0.0), max(-light.y, 0.0));
    tint = vec4(Linear(toWorld[2].rgb * _TintColor.rgb), toWorld[2].a * _TintColor.a * smoothstep(size * 0.25, size * 1.5 + 0.2, far));
    Air(middle, passes, adds);
    gl_Position = InPicture(at);
    vec4 front = InPicture(at + toEye * min(size * 0.7, far * 0.5));                     // as deep as round things are: the ground does not cut them
    gl_Position.z = front.z / front.w * gl_Position.w;
}
#else
out vec4 color;
void main() {
    vec4 seen = texture(_MainTex, uv);
    vec3 sides = seen.rgb / max(seen.a, 0.01);
    float cover = seen.a * tint.a;
    if (_Shine > 0.0) {
        color = vec4(Shown(Linear(sides) * tint.rgb * _Shine * passes + adds * _Solid) * cover, cover * _Solid);
        return;
    }
    float mean = dot(sides, vec3(0.33)), below = clamp(sides.r + sides.b - sides.g, 0.0, 1.0);
    float sun = dot(sides, from.rgb) + below * more.y + (0.35 + 0.65 * mean) * from.a + more.x * (0.34 * mean + 1.2 * (1.0 - seen.a) * (1.0 - seen.a));
    vec3 light = sunLight.rgb * sun + skyLight.rgb * (0.55 + 0.5 * mean);
    color = vec4(Shown(light * tint.rgb * passes + adds) * cover, cover);
}
#endif
