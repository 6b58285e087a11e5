// Points of light: squares that face the camera, with a bright middle and a soft halo. The normal's x is the radius in metres.
uniform vec4 _Color = vec4(1);
uniform float _Size = 1;

LINK vec2 place;
LINK vec3 light;

#ifdef VERTEX
void main() {
    place = vertexUv * 2.0 - 1.0;
    light = vertexColor.rgb * _Color.rgb * _Color.a;
    vec3 at = (toWorld * vec4(vertexAt, 1.0)).xyz;
    vec3 toEye = eye.xyz - at;
    float far = length(toEye);
    toEye /= far;
    vec4 middle = toClip * vec4(at + toEye * vertexNormal.x * 0.5, 1.0);      // a little nearer, out of what carries the lamp
    // Never less than two pixels, or far lights would flicker.
    vec2 scale = vec2(length(vec3(toClip[0].x, toClip[1].x, toClip[2].x)), length(vec3(toClip[0].y, toClip[1].y, toClip[2].y)));
    vec2 reach = max(vertexNormal.x * _Size * scale, 4.0 * target.zw * middle.w);
    gl_Position = middle + vec4(place * reach, 0.0, 0.0);
}
#else
out vec4 color;
void main() {
    float r = length(place);
    float halo = max(1.0 - r, 0.0);
    color = vec4(light * (halo * halo * halo * 0.7) + mix(light, vec3(1.0), 0.5) * smoothstep(0.2, 0.08, r), 0.0);
}
#endif
