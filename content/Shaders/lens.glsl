// The finished picture, through a lens: colours can drain away, the corners darken, and all of it be covered. Each 0 to 1.
uniform sampler2D picture;
uniform float _GreyscaleValue = 0;
uniform float _VignettingValue = 0;
uniform float _Value = 0;                       // covered
uniform vec4 _Color = vec4(0.039, 0.086, 0.188, 1);                     // with this

LINK vec2 uv;
#ifdef VERTEX
void main() {
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#else
out vec4 color;
void main() {
    vec3 c = texture(picture, uv).rgb;
    vec2 aside = uv * 2.0 - 1.0;
    c = mix(c, vec3(dot(c, vec3(0.299, 0.587, 0.114))), _GreyscaleValue);
    c *= 1.0 - _VignettingValue * 0.85 * smoothstep(0.25, 1.6, dot(aside, aside));
    color = vec4(mix(c, _Color.rgb, _Value), 1.0);
}
#endif
