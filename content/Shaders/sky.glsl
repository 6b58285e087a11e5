// The sky at dusk, from the horizon up. Drawn behind everything.
uniform vec4 _HorizonColor = vec4(0.95, 0.71, 0.49, 1);
uniform vec4 _GlowColor = vec4(0.87, 0.60, 0.48, 1);
uniform vec4 _HazeColor = vec4(0.56, 0.45, 0.55, 1);
uniform vec4 _MiddleColor = vec4(0.29, 0.35, 0.59, 1);
uniform vec4 _TopColor = vec4(0.11, 0.21, 0.46, 1);
uniform vec4 _Sun = vec4(0, 0, -1, 1);         // where it went down; w: how much it still shines
uniform float _Height = 9;                     // degrees up to the top colour
uniform float _Clouds = 0.5;

LINK vec4 far;
#ifdef VERTEX
void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0;
    far = fromClip * vec4(corner, 1.0, 1.0);
    gl_Position = vec4(corner, 1.0, 1.0);
}
#else
out vec4 color;

float Noise(vec2 p) {
    vec2 cell = floor(p), part = p - cell;
    part = part * part * (3.0 - 2.0 * part);
    vec4 corners = fract(sin(vec4(0.0, 1.0, 57.0, 58.0) + dot(cell, vec2(1.0, 57.0))) * 43758.5453);
    return mix(mix(corners.x, corners.y, part.x), mix(corners.z, corners.w, part.x), part.y);
}

void main() {
    vec3 to = normalize(far.xyz / far.w - eye.xyz);
    float up = max(degrees(asin(clamp(to.y, -1.0, 1.0))) / _Height, 0.0);
    vec3 c = mix(_HorizonColor.rgb, _GlowColor.rgb, smoothstep(0.0, 0.20, up));
    c = mix(c, _HazeColor.rgb, smoothstep(0.14, 0.46, up));
    c = mix(c, _MiddleColor.rgb, smoothstep(0.36, 0.70, up));
    c = mix(c, _TopColor.rgb, smoothstep(0.62, 1.15, up));

    float sun = max(dot(to, normalize(_Sun.xyz)), 0.0);
    c += (_HorizonColor.rgb * vec3(0.30, 0.22, 0.10)) * _Sun.w * pow(sun, 90.0);

    // Long thin clouds that drift, lit from below.
    if (_Clouds > 0.0 && up < 3.0) {
        vec2 p = vec2(atan(to.x, -to.z) * 16.0 + eye.w * 0.012, up * 7.0);
        float n = Noise(p) * 0.6 + Noise(p * vec2(2.3, 3.1) + 7.0) * 0.3 + Noise(p * vec2(5.1, 6.3)) * 0.1;
        float cloud = smoothstep(0.52, 0.85, n) * smoothstep(0.12, 0.5, up) * smoothstep(2.2, 0.9, up) * _Clouds;
        c = mix(c, mix(_HorizonColor.rgb, _HazeColor.rgb, smoothstep(0.1, 0.9, up)) * 1.04, cloud);
    }
    color = vec4(c, 1.0);
}
#endif
