// A painted sky, drawn behind everything. The picture reaches from the horizon up, and to both sides of where the evening is.
uniform sampler2D _MainTex;
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);
uniform vec4 _Around = vec4(48, 24, 0, 0);      // degrees that the picture reaches to each side, and up

LINK vec4 far;
#ifdef VERTEX
void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0;
    far = fromClip * vec4(corner, 1.0, 1.0);
    gl_Position = vec4(corner, 1.0, 1.0);
}
#else
out vec4 color;
void main() {
    vec3 to = normalize(far.xyz / far.w - eye.xyz);
    vec2 at = degrees(vec2(atan(to.x, -to.z), asin(clamp(to.y, -1.0, 1.0)))) / _Around.xy;
    at.x = abs(mod(at.x + 1.0, 4.0) - 2.0) * -0.5 + 1.0;                 // mirrored beyond its ends, so nobody sees a seam
    color = vec4(textureLod(_MainTex, clamp(at, 0.002, 0.998), 0.0).rgb, 1.0);
}
#endif
