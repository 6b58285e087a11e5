// Headlights that show in fog, rain and snow: along each beam of the scene lies a ribbon that turns to the camera. The mesh holds how far
// along (x, 0 to 1), on which side (y, -1 or 1), and of which beam (z).
uniform float _Strength = 1;

LINK float aside;
LINK vec3 light;

#ifdef VERTEX
void main() {
    int i = int(vertexAt.z + 0.5);
    vec4 from = beams[3 * i], way = beams[3 * i + 1], shine = beams[3 * i + 2];
    // What hangs in the air, and so catches light. Lamps that light only a fin make no beam.
    float haze = air.x * exp(-max(from.y - air.w + 1.0, 0.0) * air.y);
    float drops = max(smoothstep(0.00012, 0.0012, haze), max(0.45 * weather.z, 0.6 * weather.w * step(0.0003, air.x)));
    float far = 0.3 + vertexAt.x * vertexAt.x * 1.5 * from.w, wide = 0.2 + far * sqrt(1.0 - way.w * way.w) / way.w;
    vec3 on = from.xyz + way.xyz * far, toEye = eye.xyz - on;
    float distant = length(toEye);
    toEye /= distant;
    vec3 across = cross(way.xyz, toEye);
    float turned = max(length(across), 0.001);
    vec3 at = on + across / turned * (vertexAt.y * wide), passes, adds;
    Air(on, passes, adds);
    aside = vertexAt.y;
    // The same light fills a cone that gets ever wider. Who looks along it sees more of it at once.
    light = shine.rgb * passes * (_Strength * drops * smoothstep(1.0, 0.3, vertexAt.x) / (1.0 + 9.0 * far / from.w));
    light *= smoothstep(0.02, 0.20, turned) / max(turned, 0.35) * smoothstep(wide, 3.0 * wide + 4.0, distant);
    gl_Position = i < int(deep.w) && from.w > 30.0 && drops > 0.0 ? InPicture(at) : vec4(2.0, 2.0, 2.0, 1.0);
    vec4 front = InPicture(at + toEye * min(wide, distant * 0.5));                       // the ground does not cut it
    gl_Position.z = front.z / front.w * gl_Position.w;
}
#else
out vec4 color;
void main() {
    float middle = 1.0 - aside * aside;
    color = vec4(light * (middle * middle), 0.0);
}
#endif
