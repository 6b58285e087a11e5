// Windsocks: they hang down in calm air and stand out in the wind, which sways them. The texture coordinate is how high it
// hangs, and metres along the sock; 0 is its pole.
uniform vec4 _Wind = vec4(0, 0, 1, 0);          // where it blows to; m/s

LINK vec3 at;
LINK vec3 normal;
LINK vec3 tint;
LINK vec3 passes;
LINK vec3 adds;

#ifdef VERTEX
void main() {
    at = (toWorld * vec4(vertexAt, 1.0)).xyz;
    normal = mat3(toWorld) * vertexNormal;
    if (vertexUv.y > 0.0) {
        float s = vertexUv.y, blows = smoothstep(0.5, 9.0, _Wind.w), time = eye.w + dot(toWorld[3].xz, vec2(0.37, 0.23));
        float down = mix(1.45, 0.06, blows) * (0.80 + 0.03 * s) + sin(time * (3.0 + _Wind.w * 0.5) - s * 1.6) * 0.018 * s * blows;
        float turn = sin(time * 0.9) * 0.10 + sin(time * 2.3 - s) * 0.05;
        vec3 to = vec3(_Wind.x * cos(turn) - _Wind.z * sin(turn), 0.0, _Wind.x * sin(turn) + _Wind.z * cos(turn)), right = vec3(to.z, 0.0, -to.x);
        vec3 along = to * cos(down) - vec3(0.0, sin(down), 0.0), up = to * sin(down) + vec3(0.0, cos(down), 0.0);
        at = toWorld[3].xyz + vec3(0.0, vertexUv.x, 0.0) + along * s + right * vertexAt.x + up * (vertexAt.y - vertexUv.x);
        normal = right * vertexNormal.x + up * vertexNormal.y + along * vertexNormal.z;
    }
    tint = Linear(vertexColor.rgb);
    Air(at, passes, adds);
    gl_Position = InPicture(at);
}
#else
out vec4 color;
void main() {
    vec3 n = normalize(normal);
    if (!gl_FrontFacing) n = -n;
    vec3 light = Ambient(n) + sunLight.rgb * (max(dot(n, toSun.xyz), 0.0) + 0.25 * max(dot(-n, toSun.xyz), 0.0)) + vec3(1.0, 0.85, 0.65) * (0.45 * weather.x);      // a lamp above it by night
    color = vec4(Shown(tint * light * passes + adds), 1.0);
}
#endif
