// Boards that are read from afar: they shine by themselves, as they are painted, and fade in fog and rain as all that stands there does.
uniform vec4 _Color = vec4(1);

LINK vec3 painted;
LINK vec3 veil;                 // what the air before it looks like
LINK vec3 passes;

#ifdef VERTEX
void main() {
    vec3 at = (toWorld * vec4(vertexAt, 1.0)).xyz, adds;
    painted = vertexColor.rgb * _Color.rgb;
    Air(at, passes, adds);
    veil = Shown(adds / max(1.0 - passes, 0.001));
    gl_Position = InPicture(at);
}
#else
out vec4 color;
void main() { color = vec4(mix(veil, painted, passes), 1.0); }
#endif
