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
    float fibre = cloudy(uv * vec2(90.0, 420.0)) * 0.5 + cloudy(uv * vec2(310.0, 60.0)) * 0.5;
    float stain = cloudy(uv * vec2(5.0, 3.0) + time * 0.04);

    // What is near is wet ink; far away there is more and more bare paper.
    float far = 1.0 - exp(-texture(depths, uv).a * 0.03), tone = pow(clamp(light * 1.6, 0.0, 1.0), 0.6);
    tone = mix(smoothstep(0.04, 0.9, tone), 0.5 + 0.5 * tone, far * 0.8);
    vec3 drawn = mix(vec3(0.04, 0.055, 0.11), vec3(0.86, 0.80, 0.67), tone * (0.9 + 0.1 * fibre)) * (0.88 + 0.14 * stain);
    c = mix(drawn, c * vec3(1.2, 0.78, 0.6) + vec3(0.05, 0.0, 0.0), smoothstep(0.12, 0.34, warm));

    // The sheet chars and glows along its edge.
    vec2 p = uv * vec2(16.0, 9.0);
    float torn = cloudy(p * 0.7 + time * 0.05) * 0.6 + cloudy(p * 2.3) * 0.25 + cloudy(p * 7.0) * 0.1 + cloudy(p * 21.0) * 0.05;
    float edge = length((uv - 0.5) * vec2(1.0, 1.08)) + 0.12 * (torn - 0.5);
    c *= mix(vec3(1.0), vec3(0.32, 0.17, 0.09), smoothstep(0.46, 0.60, edge));
    c *= 1.0 - smoothstep(0.600, 0.606, edge);
    float glow = smoothstep(0.590, 0.603, edge) * (1.0 - smoothstep(0.604, 0.616, edge)) * (0.7 + 0.3 * sin(time * 3.0 + torn * 40.0));
    result = vec4(c + vec3(1.0, 0.42, 0.12) * glow, 1.0);
}
