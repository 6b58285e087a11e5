// Only the depth counts.
uniform mat4 meshToClip;
#ifdef VERTEX
void main() { gl_Position = meshToClip * vec4(vertexAt, 1.0); }
#else
void main() {}
#endif
