// Paint, metal, glass, concrete: whatever the light falls on.
uniform vec4 _Color = vec4(1);
uniform vec4 _EmissionColor = vec4(0, 0, 0, 1);
uniform float _Smoothness = 0.4;
uniform float _Metallic = 0;
uniform sampler2D _MainTex;
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);

LINK vec3 at;
LINK vec3 normal;
LINK vec2 uv;
LINK vec4 tint;

#ifdef VERTEX
void main() {
    at = (toWorld * vec4(vertexAt, 1.0)).xyz;
    // Divided by the scale twice, once for the scale itself: right for stretched things, too.
    vec3 scale = vec3(dot(toWorld[0].xyz, toWorld[0].xyz), dot(toWorld[1].xyz, toWorld[1].xyz), dot(toWorld[2].xyz, toWorld[2].xyz));
    normal = mat3(toWorld) * (vertexNormal / scale);
    uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = vec4(Linear(vertexColor.rgb * _Color.rgb), vertexColor.a * _Color.a);
    gl_Position = toClip * vec4(at, 1.0);
}
#else
out vec4 color;
void main() {
    vec3 n = normalize(normal);
    vec3 toEye = normalize(eye.xyz - at);
    vec4 picture = texture(_MainTex, uv);               // multiplied by its alpha
    vec4 paint = tint * vec4(Linear(picture.rgb / max(picture.a, 0.004)), picture.a);
    float facing = max(dot(n, toEye), 0.0);
    float rough = 1.0 - _Smoothness;

    float sun = max(dot(n, toSun.xyz), 0.0);
    if (sun > 0.0) sun *= Sunlit(at, n);
    vec3 light = Ambient(n) + sunLight.rgb * sun;

    vec3 shine = mix(vec3(0.04), paint.rgb, _Metallic);
    shine += (max(vec3(_Smoothness), shine) - shine) * 0.6 * pow(1.0 - facing, 5.0);
    vec3 halfway = normalize(toEye + toSun.xyz);
    float tight = exp2(10.0 * _Smoothness + 1.0);
    vec3 spot = sunLight.rgb * sun * pow(max(dot(n, halfway), 0.0), tight) * (tight + 8.0) / 25.0;

    vec3 seen = paint.rgb * (1.0 - _Metallic) * light + shine * (Surroundings(reflect(-toEye, n), rough) + spot) + Linear(_EmissionColor.rgb);
    color = vec4(Shown(seen) * paint.a, paint.a);
}
#endif
