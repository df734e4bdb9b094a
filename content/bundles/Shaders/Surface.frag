in vec3 place;
in vec3 facing;
in vec2 uv;
in vec4 tinted;
in vec3 onMap;
in vec2 held;
out vec4 result;
uniform sampler2D picture;
uniform sampler2D normals;
uniform sampler2D moonShadow;
uniform sampler2D shadowStrip;
uniform vec4 substance;         // gloss, translucency, rim, glow
uniform vec4 tint;              // per object: colour, opacity
uniform vec4 effect;            // per object: dissolved, flash, glow, frost

float hash(vec2 p) { return fract(sin(dot(p, vec2(12.9898, 78.233))) * 43758.5453); }

// What a processor can work out at the corners, it needn't for each pixel.
float moonReaches() {
    vec2 off = abs(held - 0.5);
    float beyond = max(off.x, off.y) * 8.0 - 3.0;  // shade fades out towards the end of the map
    if (beyond >= 1.0) return 1.0;
    // Four compares, blended: a crisp but clean stage-light edge.
    vec2 pixel = onMap.xy * SHADOW_SIZE - 0.5, first = (floor(pixel) + 0.5) / SHADOW_SIZE, part = fract(pixel);
    vec4 heights = vec4(textureLod(moonShadow, first, 0.0).r, textureLodOffset(moonShadow, first, 0.0, ivec2(1, 0)).r,
                        textureLodOffset(moonShadow, first, 0.0, ivec2(0, 1)).r, textureLodOffset(moonShadow, first, 0.0, ivec2(1, 1)).r);
    vec4 reaches = step(heights, vec4(onMap.z));
    return max(beyond, mix(mix(reaches.x, reaches.y, part.x), mix(reaches.z, reaches.w, part.x), part.y));
}

void main() {
    float distance = length(place);
    vec3 view = -place / distance;
    vec4 base = texture(picture, uv);
#ifdef BUMP  // where a neighbour is discarded, cards know no slopes any more
    vec3 texel = texture(normals, uv).rgb, p1 = dFdx(place), p2 = dFdy(place);
    vec2 u1 = dFdx(uv), u2 = dFdy(uv);
#endif
#ifdef CUT
    if (base.a < 0.5) discard;
#endif
    vec3 albedo = base.rgb * base.rgb * tinted.rgb * tint.rgb;
#ifdef TOUCHED
    float grain = hash(floor(uv * 96.0));
    if (grain < effect.x || grain > tint.a) discard;
    albedo = mix(albedo, vec3(0.30, 0.55, 0.75), effect.w * 0.75);
#endif
    vec3 n = normalize(facing);
#ifdef THIN
    if (dot(n, view) < 0.0) n = -n;
#endif
    float gloss = substance.x;
#ifdef BUMP
    vec2 bump = (texel.rg - 0.5) * 2.0;
    gloss *= texel.b;
    vec3 q2 = cross(p2, n), q1 = cross(n, p1);
    vec3 tx = q2 * u1.x + q1 * u2.x, ty = q2 * u1.y + q1 * u2.y;
    n = normalize(n + (tx * bump.x + ty * bump.y) * inversesqrt(max(max(dot(tx, tx), dot(ty, ty)), 1e-12)));
#endif

    vec3 light = mix(ambientBelow, ambientAbove, n.y * 0.5 + 0.5);
    vec3 shine = vec3(0.0);
    float lit = moonReaches(), toMoon = dot(n, moonLight);
    float moonFalls = lit * max(toMoon, 0.0);
#ifdef THIN
    moonFalls += substance.y * 1.1 * max(-toMoon, 0.0);
#endif
    light += moonColour * moonFalls;
#ifdef SHINE
    shine += moonColour * lit * pow(max(dot(n, normalize(view + moonLight)), 0.0), 8.0 + gloss * 90.0) * gloss * 3.0;
#endif
#ifdef MOONPATH
    // Without the shine of everything else, the moon still lies on wet stones.
    float wet = max(dot(n, normalize(view + moonLight)), 0.0);
    wet *= wet; wet *= wet; wet *= wet;
    shine += moonColour * (lit * wet * wet * gloss * 3.4 * base.g * base.g);
#endif
#ifdef TURNING
    // Paper-cut figures turn around one flame: walls show them whole, the floor long spokes.
    vec3 from = place - turningFlame.xyz;
    float around = atan(from.x, from.z) * 0.15915494 + turningFlame.w, rise = from.y * inversesqrt(dot(from.xz, from.xz) + 0.01);
    float figures = 0.1 + 0.9 * textureLod(shadowStrip, vec2(around * 3.0, clamp(0.54 - 0.52 * rise / (0.17 + abs(rise)), 0.11, 0.87)), 1.0).r;
#endif
#ifdef SHINE
    float ahead = dot(n, view);
#endif
    // Where no lamp shines, the first one is black.
    ivec2 square = ivec2(clamp((place.xz - squaresFrom) / SQUARE_SIZE, 0.0, float(SQUARES) - 1.0));
    ivec4 numbers = ivec4(lampsIn(square.y * SQUARES + square.x));
    do {
        int number = numbers.x & 4095;
        numbers.x >>= 12;
        if (numbers.x == 0) numbers = ivec4(numbers.yzw, 0);
        vec4 flame = lampPlace(number), colour = lampColour(number);
        vec3 way = flame.xyz - place;
        float d2 = dot(way, way), away = sqrt(d2 + 0.02), reach = max(1.0 - d2 * abs(flame.w), 0.0);
        float towards = dot(n, way), strength = reach * reach / ((d2 + colour.a) * away);
#ifdef TURNING
        if (flame.w < 0.0) strength *= figures;
#endif
        float falls = max(towards * 0.82 + 0.18 * away, 0.0);
#ifdef THIN
        falls += substance.y * 0.7 * max(-towards, 0.0);
#endif
        light += colour.rgb * (strength * falls);
#ifdef SHINE
        // The square of how squarely the surface lies between eye and flame, to the 24th.
        float x = max(ahead * away + towards, 0.0);
        x *= x / (2.0 * away * (away + dot(view, way)) + 1e-4);
        x *= x; x *= x; x *= x;
        shine += colour.rgb * (strength * away * gloss * 4.0 * x * x * x);
#endif
    } while (numbers.x > 0);
    vec3 c = albedo * light + shine;
#ifdef METAL
    vec3 mirrored = reflect(-view, n);
    float m = max(dot(mirrored, moonLight), 0.0), k = smoothstep(-0.16, 0.05, mirrored.y);
    c = c * 0.4 + albedo * (mix(vec3(0.015, 0.018, 0.03), vec3(0.16, 0.20, 0.27), k) + fogHigh * k +
                            moonColour * (0.25 * m + 1.3 * smoothstep(0.80, 0.97, m)));
#endif
    // A pale rim, only where the moon stands behind the thing.
    float edge = 1.0 - max(dot(n, view), 0.0), behind = max(-dot(view, moonLight), 0.0);
    c += (1.5 * moonColour + 0.5 * ambientAbove) * (substance.z * smoothstep(0.45, 1.0, edge) * edge * (0.12 + 0.88 * behind * behind * behind) * (0.6 + 0.4 * n.y));
#ifdef GLOW
    c = mix(c, albedo * substance.w * effect.z * (0.55 + 0.45 * dot(n, view) * dot(n, view)), base.a);
#endif
#ifdef TOUCHED
    c += effect.y * vec3(1.0, 0.85, 0.65);
#endif
    float hidden = fogAmount(-view, distance);
#ifdef GLOW
    hidden *= 0.75;
#endif
    c = mix(c, fogColour(-view), hidden);
#ifdef PLAIN
    result = vec4(finish(c), 1.0);
#else
    result = vec4(c, 1.0 / gl_FragCoord.w);  // the depth
#endif
}
