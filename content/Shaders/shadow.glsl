// Only the depth counts.
uniform mat4 meshToClip;
#ifdef VERTEX
layout(location = 0) in vec3 position;
void main() { gl_Position = meshToClip * vec4(position, 1.0); }
#else
void main() {}
#endif
