// Lamps, far-away shapes, words in the air: shown as they are painted.
uniform vec4 _Color = vec4(1);
uniform float _AlphaFactor = 1;
uniform sampler2D _MainTex;
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);    // its scale and offset

LINK vec4 tint;
LINK vec2 uv;

#ifdef VERTEX
void main() {
    tint = vertexColor * _Color;
    uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = InPicture((toWorld * vec4(vertexAt, 1.0)).xyz);
}
#else
out vec4 color;
void main() { color = vec4(tint.rgb * tint.a, tint.a) * _AlphaFactor * texture(_MainTex, uv); }
#endif
