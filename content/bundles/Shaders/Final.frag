// Ink lines and pale cut edges from the depth, glow, the film curve, and the colours of the night.
in vec2 uv;
out vec4 result;
uniform sampler2D scene;
uniform sampler2D glow;
uniform vec2 pixel;

void main() {
    ivec2 at = ivec2(uv / pixel), last = ivec2(1.0 / pixel + 0.5) - 1;
    vec4 s = texelFetch(scene, at, 0), near = texture(glow, uv);
    vec3 c = s.rgb * (1.0 - near.a);

    vec4 l = texelFetch(scene, max(at - ivec2(1, 0), 0), 0), r = texelFetch(scene, min(at + ivec2(1, 0), last), 0);
    vec4 u = texelFetch(scene, max(at - ivec2(0, 1), 0), 0), d = texelFetch(scene, min(at + ivec2(0, 1), last), 0);
    float fold = (1.0 / l.a + 1.0 / r.a + 1.0 / u.a + 1.0 / d.a - 4.0 / s.a) * s.a;
    vec4 weight = 1.0 / (1.0 + vec4(dot(l.rgb, vec3(1)), dot(r.rgb, vec3(1)), dot(u.rgb, vec3(1)), dot(d.rgb, vec3(1))));
    float own = 1.6 / (1.0 + dot(s.rgb, vec3(1)));
    vec3 smoothed = (l.rgb * weight.x + r.rgb * weight.y + u.rgb * weight.z + d.rgb * weight.w + s.rgb * own) / (dot(weight, vec4(1)) + own);
    c = mix(c, smoothed * (c / (s.rgb + 1e-4)), smoothstep(0.015, 0.08, abs(fold)));
    float line = smoothstep(0.5, 1.6, s.a) / (1.0 + s.a * 0.05);
    c *= 1.0 - 0.50 * line * smoothstep(0.06, 0.3, fold);
    c *= 1.0 + 0.20 * line * smoothstep(0.04, 0.2, -fold);

    c += near.rgb;
    c = film(c * 1.05);

    float light = dot(c, vec3(0.3, 0.59, 0.11));
    c = mix(c, c * vec3(0.90, 0.97, 1.16) + vec3(0.004, 0.008, 0.022), 1.0 - smoothstep(0.0, 0.5, light));
    c = mix(c, c * vec3(1.04, 1.0, 0.92), smoothstep(0.45, 1.0, light));
    c = max(mix(vec3(dot(c, vec3(0.3, 0.59, 0.11))), c, 1.08), 0.0);
    c = mix(c, c * c * (3.0 - 2.0 * c), 0.36);
    vec2 q = uv - 0.5;
    c *= 1.0 - 0.58 * smoothstep(0.10, 0.52, dot(q * vec2(1.0, 0.95), q));
    vec2 k = fract((gl_FragCoord.xy + fract(time * 7.0) * 91.0) * vec2(0.1031, 0.1030));
    k += dot(k, k.yx + 33.33);
    c += (fract((k.x + k.y) * k.x) - 0.5) * 0.018;
    result = vec4(c, 1.0);
}
