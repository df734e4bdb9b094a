// Between death and life: the world is an ink drawing on old paper, and only flames keep their colour.
in vec2 uv;
out vec4 result;
uniform sampler2D scene;
uniform sampler2D depths;
uniform float time;

float chance(vec2 p) { return fract(sin(dot(p, vec2(12.9898, 78.233))) * 43758.5453); }
float cloudy(vec2 p) {
    vec2 i = floor(p), f = p - i;
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(chance(i), chance(i + vec2(1, 0)), f.x), mix(chance(i + vec2(0, 1)), chance(i + vec2(1, 1)), f.x), f.y);
}

void main() {
    vec3 c = texture(scene, uv).rgb;
    float light = dot(c, vec3(0.3, 0.59, 0.11)), warm = c.r - max(c.b, c.g * 0.82);
    vec2 q = uv - 0.5;
    float fibre = cloudy(uv * vec2(90.0, 420.0)) * 0.5 + cloudy(uv * vec2(310.0, 60.0)) * 0.5;
    float stain = cloudy(uv * vec2(5.0, 3.0) + time * 0.04);

    // What is near is wet ink; far things are only washed onto the paper.
    float far = 1.0 - exp(-texture(depths, uv).a * 0.045);
    float tone = pow(clamp(light * 1.5, 0.0, 1.0), mix(0.62, 0.42, far));
    vec3 drawn = mix(vec3(0.05, 0.07, 0.13), vec3(0.82, 0.77, 0.66), tone * (0.86 + 0.14 * fibre));
    drawn *= 0.9 + 0.16 * stain;
    c = mix(drawn, c * vec3(1.25, 0.8, 0.62) + vec3(0.06, 0.0, 0.0), smoothstep(0.10, 0.34, warm));

    // The sheet burns away from its edge.
    float edge = length(q * vec2(1.05, 1.25)) + 0.11 * stain + 0.03 * fibre + 0.01 * sin(time * 1.7);
    c *= 1.0 - smoothstep(0.56, 0.70, edge);
    c += vec3(1.0, 0.36, 0.10) * 0.55 * smoothstep(0.60, 0.655, edge) * smoothstep(0.71, 0.66, edge);
    result = vec4(c, 1.0);
}
