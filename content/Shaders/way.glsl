// A way that the player follows: a clear band with bright edges, and arrows that run ahead. v grows by 1 with each width of it.
uniform vec4 _Color = vec4(0.39, 0.86, 0.97, 1);
uniform float _Near = 60.0;     // metres: it begins to show
uniform float _Far = 20000.0;   // and is gone
uniform float _Every = 1.0;     // widths from one arrow to the next
uniform float _Speed = 0.6;     // arrows a second

LINK vec2 uv;
LINK vec3 place;

#ifdef VERTEX
void main() {
    place = (toWorld * vec4(vertexAt, 1.0)).xyz;
    uv = vertexUv;
    gl_Position = InPicture(place);
}
#else
out vec4 color;
void main() {
    float across = abs(uv.x * 2.0 - 1.0), far = distance(place, eye.xyz);
    vec2 pixel = fwidth(uv);
    float edge = smoothstep(0.93 - 2.0 * pixel.x, 0.95, across) * (0.55 + 0.45 * smoothstep(1.0, 0.97, across));
    // An arrow is a bar that the middle runs ahead of. Where they are too small to be told apart, their mean shows.
    float along = uv.y / _Every - eye.w * _Speed + across * 0.16, step = pixel.y / _Every;
    float at = abs(fract(along) - 0.5), soft = clamp(step, 0.002, 0.5);
    float bar = mix(smoothstep(0.09 + soft, 0.09 - soft, at), 0.18, smoothstep(0.15, 0.5, step));
    bar *= smoothstep(0.62 + pixel.x, 0.62 - pixel.x, across);
    float cover = max(max(0.10, edge * 0.95), bar * 0.62) * smoothstep(_Near, _Near * 3.0, far) * smoothstep(_Far, _Far * 0.3, far) * _Color.a;
    color = vec4(mix(_Color.rgb, vec3(1.0), bar * 0.45) * cover, cover);
}
#endif
