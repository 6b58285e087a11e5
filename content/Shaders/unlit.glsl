// Lamps and far-away shapes: shown as they are painted.
uniform vec4 _Color = vec4(1);

uniform mat4 toWorld;
LINK vec4 tint;

#ifdef VERTEX
layout(location = 0) in vec3 position;
layout(location = 3) in vec4 colorIn;
void main() {
    tint = colorIn * _Color;
    gl_Position = toClip * toWorld * vec4(position, 1.0);
}
#else
out vec4 color;
void main() { color = vec4(tint.rgb * tint.a, tint.a); }
#endif
