// What every shader knows about the night: the moon, and the fog that both sky and things fade into.
layout(binding = KNOWN_UNIT) uniform samplerBuffer known;  // PixelValues.h has the same order
#define moonLight texelFetch(known, 0).xyz  // the way towards its light, and its colour
#define moonColour texelFetch(known, 1).xyz
#define ambientAbove texelFetch(known, 2).xyz
#define ambientBelow texelFetch(known, 3).xyz
#define fog texelFetch(known, 4)  // everywhere 1/m, at the eye's height 1/m, falloff with height 1/m; narrowness of the haze around the moon
#define fogFrom texelFetch(known, 0).w  // where things begin to fade away altogether, and how fast, 1/m
#define fogFading texelFetch(known, 1).w
#define fogLow texelFetch(known, 5).xyz
#define fogHigh texelFetch(known, 6).xyz
#define moonSeen texelFetch(known, 7).xyz  // the way to its disc
#define moonRadius sqrt(0.34 / fog.w)  // radians
#define moonHaze vec3(texelFetch(known, 5).w, texelFetch(known, 6).w, texelFetch(known, 7).w)
#define zenith texelFetch(known, 8).xyz
#define time texelFetch(known, 8).w
#define turningFlame texelFetch(known, 9)  // its place from the eye, and the turn of the strip around it
#define squaresFrom vec2(texelFetch(known, 2).w, texelFetch(known, 3).w)
#define lampsIn(square) texelFetch(known, 10 + (square))  // the numbers of eight, two in each part
#define lampPlace(number) texelFetch(known, 10 + SQUARES * SQUARES + 2 * (number))  // from the eye, and 1 / range², below 0 for the one with turning figures
#define lampColour(number) texelFetch(known, 11 + SQUARES * SQUARES + 2 * (number))  // and core

vec3 fogBehind(vec3 way) { return mix(fogLow, fogHigh, smoothstep(-0.05, 0.35, way.y)); }

vec3 haze(vec3 way) {
    float h = 1.0 / (1.0 + fog.w - fog.w * dot(way, moonSeen));
    return moonHaze * (h * h + 0.10 * h);
}

vec3 fogColour(vec3 way) { return fogBehind(way) + haze(way); }

// An even part and a layer on the ground that thins with height, summed along the way.
float fogAmount(vec3 way, float distance) {
    float q = fog.z * way.y * distance;
    float ground = fog.y * distance * (abs(q) < 1e-3 ? 1.0 : (1.0 - exp(-q)) / q);
    float left = 1.0 - clamp((distance - fogFrom) * fogFading, 0.0, 1.0);
    return 1.0 - left * exp(-(fog.x * distance + ground));
}

vec3 film(vec3 c) { return sqrt((c * (2.51 * c + 0.03)) / (c * (2.43 * c + 0.59) + 0.14)); }

// Where no pass follows, the film curve and the colour of the shadows are laid on here.
vec3 finish(vec3 c) {
    c = film(c * 1.05);
    float light = dot(c, vec3(0.3, 0.59, 0.11));
    c = mix(c, c * vec3(0.90, 0.97, 1.16) + vec3(0.004, 0.008, 0.022), 1.0 - smoothstep(0.0, 0.5, light));
    return mix(c, c * c * (3.0 - 2.0 * c), 0.36);
}
