// What every shader knows about the night: the camera, the moon, and the fog that both sky and things fade into.
uniform vec3 eye;
uniform float time;
uniform vec3 moonLight;    // the way towards its light, and its colour
uniform vec3 moonColour;
uniform vec3 ambientAbove;
uniform vec3 ambientBelow;
uniform vec4 fog;          // everywhere 1/m, at the eye's height 1/m, falloff with height 1/m; narrowness of the haze
uniform vec2 fogReach;     // where things begin to fade away altogether, and how fast, 1/m
uniform vec3 fogLow;
uniform vec3 fogHigh;
uniform vec3 moonHaze;
uniform vec4 moonSeen;     // the way to its disc, and its radius in radians

vec3 fogBehind(vec3 way) { return mix(fogLow, fogHigh, smoothstep(-0.05, 0.35, way.y)); }

vec3 haze(vec3 way) {
    float h = 1.0 / (1.0 + fog.w - fog.w * dot(way, moonSeen.xyz));
    return moonHaze * (h * h + 0.10 * h);
}

vec3 fogColour(vec3 way) { return fogBehind(way) + haze(way); }

// An even part and a layer on the ground that thins with height, summed along the way.
float fogAmount(vec3 way, float distance) {
    float q = fog.z * way.y * distance;
    float ground = fog.y * distance * (abs(q) < 1e-3 ? 1.0 : (1.0 - exp(-q)) / q);
    float left = 1.0 - clamp((distance - fogReach.x) * fogReach.y, 0.0, 1.0);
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
