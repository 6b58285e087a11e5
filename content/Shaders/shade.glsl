// The shade of something on the ground below it: as dark as its picture is opaque.
uniform vec4 _Color = vec4(0.02, 0.045, 0.11, 1);
uniform sampler2D _MainTex;
uniform float _Fade = 1;
uniform float _Soft = 0;                          // how much of its outline is lost

LINK vec2 uv;
LINK float clear;

#ifdef VERTEX
void main() {
    vec3 at = (toWorld * vec4(vertexAt, 1.0)).xyz;
    vec3 passes, adds;
    Air(at, passes, adds);
    clear = passes.g;                                  // haze lies over it, too
    uv = vertexUv;
    gl_Position = InPicture(at);
}
#else
out vec4 color;
void main() {
    float dark = texture(_MainTex, uv, _Soft).a * _Fade * _Color.a * clear;
    color = vec4(_Color.rgb * dark, dark);
}
#endif
