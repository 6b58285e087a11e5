// Stands before every shader of the 3D picture. Colours in files are as on the screen; calculations are in linear light.
layout(std140) uniform Scene {
    mat4 toClip, toShadow, fromClip;
    vec4 eye;                   // w: seconds since the scene was loaded
    vec4 toSun;                 // w: size of a shadow's pixel in metres, 0 without shadows
    vec4 sunLight;
    vec4 skyLight;              // w: 1 when there is a probe
    vec4 groundLight;
    vec4 target;                // lower left pixel, 1 / size
};

vec3 Linear(vec3 c) { return c * (c * (c * 0.305306011 + 0.682171111) + 0.012522878); }

// Back to the screen. Plain colours stay as they are; only what is brighter than white is eased into it.
vec3 Shown(vec3 light) {
    vec3 over = max(light - 0.7, 0.0);
    light = min(light, 0.7) + 0.3 * over / (over + 0.3);
    return max(1.055 * pow(light, vec3(1.0 / 2.4)) - 0.055, 0.0);
}

#ifdef VERTEX
uniform mat4 toWorld;
layout(location = 0) in vec3 vertexAt;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec2 vertexUv;
layout(location = 3) in vec4 vertexColor;
#endif

#ifdef FRAGMENT
uniform highp sampler2DShadow shadowMap;
uniform highp samplerCube probe;

// How much of the sun arrives: 0 to 1. The map's pixels are as wide as the light is soft, so a few taps make an even edge.
float Sunlit(vec3 at, vec3 normal) {
    if (toSun.w == 0.0) return 1.0;
    vec3 p = (toShadow * vec4(at + normal * toSun.w * 1.5, 1.0)).xyz;
    if (any(greaterThan(abs(p - 0.5), vec3(0.5)))) return 1.0;
    float pixel = 1.0 / float(textureSize(shadowMap, 0).x), sum = 0.0;
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x) sum += texture(shadowMap, vec3(p.xy + vec2(x, y) * pixel, p.z));
    return sum / 9.0;
}

// Light from everywhere but the sun, on a surface that faces this way.
vec3 Ambient(vec3 normal) { return mix(groundLight.rgb, skyLight.rgb, normal.y * 0.5 + 0.5); }

// What is seen in this direction, the rougher the softer.
vec3 Surroundings(vec3 direction, float roughness) {
    if (skyLight.w == 0.0) return Ambient(direction);
    vec3 c = Linear(textureLod(probe, direction, roughness * 7.0).rgb);
    float white = dot(c, vec3(0.3333));
    return c * (1.0 + 3.0 * white * white * white * white);             // lamps are brighter than a picture can say
}
#endif
