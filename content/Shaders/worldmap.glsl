// The flat map of the world: land and sea in quiet colours, the shore as a thin line, mountains from near, and the night as it lies on the Earth
// now.
uniform sampler2D _MainTex;                     // how far the shore is, in three thirds: see content/World/worldmap.py
uniform sampler2D _Lights;                      // lamps in red; the land in a light from the north-west, and how high it is
uniform vec4 _Part = vec4(0.0);                 // where _MainTex lies if it shows a part only: shores in red, lamps in green
#ifdef NEAR
uniform sampler2D _Detail;                      // shores in red and rivers in green, above 0.5 on water; the land in that light
uniform vec4 _DetailPart = vec4(0, 0, 1, 1);    // where it lies
uniform float _DetailShown = 0.0;
#endif
uniform vec4 _SeaColor = vec4(0.07, 0.13, 0.27, 1);
uniform vec4 _LandColor = vec4(0.19, 0.35, 0.61, 1);
uniform vec4 _ShoreColor = vec4(0.40, 0.54, 0.80, 1);
uniform vec4 _NightColor = vec4(0.30, 0.20, 0.45, 1);
uniform vec4 _Area = vec4(0, 0, 1, 1);          // of the world that the surface shows: its corner, its size
uniform float _DayOfYear = 172;
uniform float _HourOfDay = 12;                  // UTC

LINK vec2 uv;                                   // x: 1 for each turn around the world
LINK vec3 sunAt;                                // sine and cosine of its latitude; x, at which it is noon

#ifdef VERTEX
void main() {
    uv = _Area.xy + vertexUv * _Area.zw;
    float tilt = -0.40928 * cos((_DayOfYear + 10.0) / 365.25 * 6.2831853);
    sunAt = vec3(sin(tilt), cos(tilt), 1.0 - _HourOfDay / 24.0);
    gl_Position = toClip * toWorld * vec4(vertexAt, 1.0);
}
#else
out vec4 color;

float Ashore(vec2 at) {
    if (_Part.z > 0.0) return texture(_MainTex, (at - _Part.xy) / _Part.zw).r;
    float x = fract(at.x) * 3.0, third = floor(x);
    vec2 place = vec2((fract(x) * 2046.0 + 1.0) / 2048.0, at.y), stretch = vec2(3.0 * 2046.0 / 2048.0, 1.0);
    vec3 all = textureGrad(_MainTex, place, dFdx(at) * stretch, dFdy(at) * stretch).rgb;
    return third < 0.5 ? all.r : third < 1.5 ? all.g : all.b;
}

// Lamps; light and shade on the land, 0 where it is even; how high it is.
vec3 LiesAt(vec2 at) {
    if (_Part.z > 0.0) return vec3(texture(_MainTex, (at - _Part.xy) / _Part.zw).g, 0.0, 0.0);
    vec3 found = texture(_Lights, vec2(fract(at.x), at.y)).rgb;
    return vec3(found.r, found.g * 2.0 - 256.0 / 255.0, found.b);
}

// High land is a little paler.
vec3 WithMountains(vec3 land, vec3 lies, float near) {
    return land * (1.0 + 0.3 * lies.y * near) + vec3(0.12, 0.02, 0.02) * (lies.z * lies.z * lies.z * near);
}

// Pixels from the shore, and how sure it is that there is one.
vec2 Shore(float land) {
    float slope = max(length(vec2(dFdx(land), dFdy(land))), 0.002);
    return vec2((land - 0.5) / slope, smoothstep(0.004, 0.02, slope));
}

void main() {
    vec2 shore = Shore(Ashore(uv));
    float pixel = dFdx(uv.x) * 2048.0;                                   // how many of those of _Lights it covers
    vec3 lies = LiesAt(uv);
    float river = 0.0;
#ifdef NEAR
    vec2 at = vec2(fract(uv.x - _DetailPart.x), uv.y - _DetailPart.y) / _DetailPart.zw, edge = min(at, 1.0 - at);
    vec3 found = texture(_Detail, at).rgb;
    float there = _DetailShown * smoothstep(0.0, 0.12, min(edge.x, edge.y));
    shore = mix(shore, Shore(1.0 - found.r), there);
    river = there * clamp(0.5 - Shore(1.0 - found.g).x, 0.0, 1.0);
    lies.y = mix(lies.y, found.b * 2.0 - 256.0 / 255.0, there);
#endif
    float away = shore.x;
    vec3 ground = WithMountains(mix(_LandColor.rgb, _SeaColor.rgb, 0.35 * river), lies, smoothstep(0.9, 0.2, pixel));
    vec3 shown = mix(_SeaColor.rgb, ground, clamp(away + 0.5, 0.0, 1.0));
    shown = mix(shown, _ShoreColor.rgb, 0.75 * shore.y * clamp(1.6 - abs(away - 0.5), 0.0, 1.0));

#ifdef CYCLE_ON
    // How high the sun stands there.
    float turn = 6.2831853, north = tanh((uv.y - 0.5) * turn * 42.0 / 64.0);                // the sine of the latitude
    float sun = north * sunAt.x + sqrt(1.0 - north * north) * sunAt.y * cos((uv.x - sunAt.z) * turn);
    if (sun < 0.35) {
        float night = smoothstep(0.16, -0.2, sun), dusk = exp(-sun * sun * 40.0);
        vec3 dark = shown * 0.66 + _NightColor.rgb * 0.12;
        vec3 lamps = vec3(1.0, 0.74, 0.36) * smoothstep(0.15, 0.9, lies.x) * 0.85 * smoothstep(0.03, 0.3, pixel);        // from near they are only spots
        shown = mix(shown, dark + lamps * clamp(away + 0.5, 0.0, 1.0), night) + _NightColor.rgb * dusk * 0.22;
    }
#endif
    color = vec4(shown, 1.0);
}
#endif
