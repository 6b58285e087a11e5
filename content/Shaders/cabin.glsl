// What one sees through an open door: the room behind it, which nobody had to model. The texture coordinate is metres from the middle of the
// door towards the nose, and up from its sill.
uniform vec4 _Color = vec4(1.0, 0.86, 0.68, 1.0);             // its lamps

LINK vec2 door;
LINK vec3 ray;                  // from the eye: inwards, up, towards the nose
LINK vec3 day;                  // what comes in from outside
LINK vec3 passes;
LINK vec3 adds;

#ifdef VERTEX
void main() {
    vec3 at = (toWorld * vec4(vertexAt, 1.0)).xyz, way = at - eye.xyz;
    vec3 outwards = normalize(toWorld[0].xyz);
    door = vertexUv;
    ray = vec3(-dot(way, outwards), dot(way, normalize(toWorld[1].xyz)), dot(way, normalize(toWorld[2].xyz)));
    day = skyLight.rgb + sunLight.rgb * max(dot(outwards, toSun.xyz), 0.0);
    Air(at, passes, adds);
    gl_Position = InPicture(at);
}
#else
out vec4 color;

// 1 in a rectangle around `middle`, with soft edges.
float Box(vec2 p, vec2 middle, vec2 half_) {
    vec2 inside = (half_ - abs(p - middle)) / 0.025;
    return clamp(min(inside.x, inside.y), 0.0, 1.0);
}

void main() {
    const vec3 low = vec3(0.0, 0.0, -1.0), high = vec3(2.7, 2.1, 0.8);        // metres: a galley ahead, the seats behind a wall
    vec3 from = vec3(0.0, clamp(door.y, 0.01, 2.09), clamp(door.x, -0.9, 0.7)), to = vec3(max(ray.x, 1e-3), ray.yz + 1e-5);
    vec3 ends = (mix(low, high, step(0.0, to)) - from) / to;
    float way = min(ends.x, min(ends.y, ends.z));
    vec3 p = from + to * way;

    vec3 paint = vec3(0.62, 0.58, 0.52);
    float glows = 0.0;
    if (way == ends.y) {
        paint = to.y > 0.0 ? vec3(0.75, 0.72, 0.66) : vec3(0.045, 0.065, 0.13);
        if (to.y > 0.0) glows = Box(p.xz, vec2(1.35, 0.0), vec2(0.16, 0.7));
    } else if (way == ends.x) {                        // the door on the other side
        float panel = Box(p.zy, vec2(0.0, 0.95), vec2(0.44, 0.93)), frame = Box(p.zy, vec2(0.0, 0.95), vec2(0.47, 0.96)) - panel;
        paint = mix(paint, vec3(0.50, 0.50, 0.50), panel) * (1.0 - 0.6 * frame);
        paint = mix(paint, vec3(0.10, 0.13, 0.20), Box(p.zy, vec2(0.0, 1.40), vec2(0.10, 0.14)));
        paint = mix(paint, vec3(0.16, 0.17, 0.20), Box(p.zy, vec2(0.0, 0.92), vec2(0.22, 0.04)));
    } else if (to.z > 0.0) {                           // cupboards of the galley
        vec2 drawer = abs(fract(p.xy / vec2(0.45, 0.52)) - 0.5);
        paint = vec3(0.30, 0.33, 0.38) * (1.0 - 0.55 * smoothstep(0.455, 0.485, max(drawer.x, drawer.y)));
    } else {                                           // the aisle leads to the seats
        float aisle = Box(p.xy, vec2(1.35, 0.98), vec2(0.30, 0.98));
        paint = mix(vec3(0.20, 0.26, 0.44), vec3(0.50, 0.42, 0.34), aisle);
        glows = 0.35 * aisle * smoothstep(0.6, 1.9, p.y);
    }

    // Lamps hang in the middle of the ceiling; a step inside hardly any daylight is left.
    vec3 lamp = Linear(_Color.rgb) * mix(0.42, 0.95, weather.x);
    float near = 1.0 / (0.55 + 0.5 * dot(p - vec3(1.35, 2.0, 0.0), p - vec3(1.35, 2.0, 0.0)));
    vec3 seen = paint * (lamp * near + day * 0.30 * exp(-1.6 * p.x)) + lamp * glows;
    color = vec4(Shown(seen * passes + adds), 1.0);
}
#endif
