// Lamps and far-away shapes: shown as they are painted.
uniform vec4 _Color = vec4(1);

LINK vec4 tint;

#ifdef VERTEX
void main() {
    tint = vertexColor * _Color;
    gl_Position = toClip * toWorld * vec4(vertexAt, 1.0);
}
#else
out vec4 color;
void main() { color = vec4(tint.rgb * tint.a, tint.a); }
#endif
