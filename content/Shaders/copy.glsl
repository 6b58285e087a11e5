// A finished picture, over the whole target.
uniform sampler2D picture;
LINK vec2 uv;
#ifdef VERTEX
void main() {
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#else
out vec4 color;
void main() { color = vec4(texture(picture, uv).rgb, 1.0); }
#endif
