in vec3 place;
in vec3 facing;
in vec2 uv;
in vec4 tinted;
out vec4 result;
uniform sampler2D picture;

float hash(vec3 p) {
    p = fract(p * 0.3183099 + vec3(0.71, 0.113, 0.419)) * 17.0;
    return fract(p.x * p.y * p.z * (p.x + p.y + p.z));
}

void main() {
    vec3 way = normalize(place);
    vec3 c = mix(fogBehind(way), zenith, smoothstep(0.0, 0.75, sqrt(max(way.y, 0.0)) * 0.95)) + haze(way);
    // Stars: pinpricks in the paper, one in every sixth cell.
    vec3 cells = way * 70.0, cell = floor(cells);
    float h = hash(cell);
    vec3 off = fract(cells) - 0.5 - (vec3(hash(cell + 7.0), hash(cell + 13.0), hash(cell + 29.0)) - 0.5) * 0.6;
    c += step(0.83, h) * (1.0 - smoothstep(0.02, 0.10, length(off))) * (0.7 + 0.3 * sin(time * (1.0 + 3.0 * h) + h * 60.0)) *
         vec3(0.75, 0.8, 1.0) * 0.55 * smoothstep(0.08, 0.4, way.y);
#ifdef MOON
    // A paper disc with faint stains, darker outward, and a bright cut edge.
    vec3 moon = moonSeen, u = normalize(cross(vec3(0.0, 1.0, 0.0), moon)), v = cross(moon, u);
    vec2 m = vec2(dot(way, u), dot(way, v)) / moonRadius;
    float r = length(m);
    if (dot(way, moon) > 0.0 && r < 1.02) {
        vec3 paper = textureLod(picture, m * 0.9 + 0.5, 1.0).rgb;
        float stains = textureLod(picture, m * 0.16 + vec2(0.21, 0.43), 4.0).r * 0.62 + textureLod(picture, m * 0.4 + vec2(0.7, 0.13), 3.0).r * 0.38;
        vec3 disc = mix(vec3(0.58, 0.60, 0.58), vec3(1.0, 0.95, 0.82), smoothstep(0.855, 0.93, stains)) * paper * paper;
        disc *= 1.0 - 0.30 * smoothstep(0.35, 1.0, r);
        disc += vec3(0.30, 0.28, 0.22) * smoothstep(0.955, 0.985, r);
        c = mix(c, disc, 1.0 - smoothstep(0.99, 1.008, r));
    }
#endif
#ifdef PLAIN
    result = vec4(finish(c), 1.0);
#else
    result = vec4(c, 1000.0);
#endif
}
