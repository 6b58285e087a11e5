// Lamps, far-away shapes, words in the air: shown as they are painted.
uniform vec4 _Color = vec4(1);
uniform float _AlphaFactor = 1;
uniform sampler2D _MainTex;

LINK vec4 tint;
LINK vec2 uv;

#ifdef VERTEX
void main() {
    tint = vertexColor * _Color;
    uv = vertexUv;
    gl_Position = InPicture((toWorld * vec4(vertexAt, 1.0)).xyz);
}
#else
out vec4 color;
void main() { color = vec4(tint.rgb * tint.a, tint.a) * _AlphaFactor * texture(_MainTex, uv); }
#endif
