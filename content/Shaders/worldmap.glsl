// The flat map of the world: land and sea in quiet colours, the shore as a thin line, and the night as it lies on the Earth now.
uniform sampler2D _MainTex;                     // how far the shore is, in three thirds: see content/World/worldmap.py
uniform sampler2D _Lights;
uniform vec4 _Part = vec4(0.0);                 // where _MainTex lies if it shows a part only: shores in red, lamps in green
uniform vec4 _SeaColor = vec4(0.07, 0.13, 0.27, 1);
uniform vec4 _LandColor = vec4(0.19, 0.35, 0.61, 1);
uniform vec4 _ShoreColor = vec4(0.40, 0.54, 0.80, 1);
uniform vec4 _NightColor = vec4(0.30, 0.20, 0.45, 1);
uniform vec4 _Area = vec4(0, 0, 1, 1);          // of the world that the surface shows: its corner, its size
uniform float _Cycle = 1;                       // 0: it is day everywhere
uniform float _DayOfYear = 172;
uniform float _HourOfDay = 12;                  // UTC

LINK vec2 uv;                                   // x: 1 for each turn around the world

#ifdef VERTEX
void main() {
    uv = _Area.xy + vertexUv * _Area.zw;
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

float LampsIn(vec2 at) {
    return _Part.z > 0.0 ? texture(_MainTex, (at - _Part.xy) / _Part.zw).g : texture(_Lights, vec2(fract(at.x), at.y)).r;
}

void main() {
    float land = Ashore(uv), slope = max(length(vec2(dFdx(land), dFdy(land))), 0.002);
    float away = (land - 0.5) / slope;                                   // pixels from the shore
    vec3 shown = mix(_SeaColor.rgb, _LandColor.rgb, clamp(away + 0.5, 0.0, 1.0));
    shown = mix(shown, _ShoreColor.rgb, 0.75 * clamp(1.6 - abs(away - 0.5), 0.0, 1.0) * smoothstep(0.004, 0.02, slope));

    color = vec4(shown, 1.0);
    if (_Cycle == 0.0) return;

    // How high the sun stands there.
    float turn = 6.2831853;
    float north = asin(tanh((uv.y - 0.5) * turn * 42.0 / 64.0));
    float tilt = -0.40928 * cos((_DayOfYear + 10.0) / 365.25 * turn);
    float hour = (uv.x * 24.0 - 12.0 + _HourOfDay - 12.0) / 24.0 * turn;
    float sun = sin(north) * sin(tilt) + cos(north) * cos(tilt) * cos(hour);
    float night = smoothstep(0.16, -0.2, sun);
    float dusk = exp(-sun * sun * 40.0);
    vec3 dark = shown * 0.66 + _NightColor.rgb * 0.12;
    vec3 lamps = vec3(1.0, 0.74, 0.36) * smoothstep(0.15, 0.9, LampsIn(uv))
        * 0.85 * smoothstep(0.03, 0.3, dFdx(uv.x) * 2048.0);               // from near they are only spots
    shown = mix(shown, dark + lamps * clamp(away + 0.5, 0.0, 1.0), night) + _NightColor.rgb * dusk * 0.22;
    color = vec4(shown, 1.0);
}
#endif
