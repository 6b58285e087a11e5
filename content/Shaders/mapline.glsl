// Lines on a map, as wide at any zoom: both edges lie on the line, and their normals lead away from it.
uniform vec4 _Color = vec4(1);
uniform float _Width = 0.003;                   // to each side, in half screen heights

#ifdef VERTEX
void main() {
    gl_Position = toClip * toWorld * vec4(vertexAt, 1.0);
    gl_Position.xy += vertexNormal.xy * vec2(toClip[0][0] / toClip[1][1], 1.0) * _Width;
}
#else
out vec4 color;
void main() { color = vec4(_Color.rgb * _Color.a, _Color.a); }
#endif
