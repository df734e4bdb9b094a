// At a quarter of the size: what is bright, the lamps' light in the fog, and the shade where things meet.
in vec2 uv;
out vec4 result;
uniform sampler2D scene;  // light, and in the opacity the depth
uniform vec2 pixel;
uniform vec3 eye;
uniform vec3 viewForward;
uniform vec3 viewRight;   // both as long as the half picture at one metre
uniform vec3 viewUp;
uniform vec4 nearLamps[FOG_LAMPS];
uniform vec4 nearLampColours[FOG_LAMPS];
uniform float nearLampCount;

void main() {
    vec4 a = texture(scene, uv + pixel * vec2(-1, -1)), b = texture(scene, uv + pixel * vec2(1, -1));
    vec4 c = texture(scene, uv + pixel * vec2(-1, 1)), d = texture(scene, uv + pixel * vec2(1, 1));
    vec3 light = (a.rgb + b.rgb + c.rgb + d.rgb) * 0.25;
    float strongest = max(light.r, max(light.g, light.b));
    light = min(light * max(strongest - 0.85, 0.0) / (strongest + 1e-3), vec3(6.0));

    float z = a.a;
    vec2 q = uv * 2.0 - 1.0;
    vec3 way = viewForward + viewRight * q.x - viewUp * q.y;
    float stretch = length(way), reach = z * stretch;
    way /= stretch;
    vec3 air = vec3(0.0);
    for (float next = 0.5; next < nearLampCount; next += 1.0) {
        int i = int(next);
        vec3 to = nearLamps[i].xyz - eye;
        float along = dot(to, way), off = sqrt(max(dot(to, to) - along * along, 0.0) + 0.09);
        air += nearLampColours[i].rgb * max((atan((reach - along) / off) + atan(along / off)) / off - 0.35, 0.0);
    }
    light += air * 0.0035;

    float shade = 0.0;
    const float around = 0.55;
    float inverse = 1.0 / z, radius = min(around * inverse / length(viewUp), 0.12);
    float phase = fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584)))) * 1.57;
    for (int i = 0; i < 6; i++) {
        float angle = phase + float(i) * 1.0472, r = radius * (0.35 + 0.65 * fract(float(i) * 0.618 + phase));
        vec2 v = vec2(cos(angle) * 0.5625, sin(angle)) * r;
        float nearer = 0.5 * (1.0 / texture(scene, uv + v).a + 1.0 / texture(scene, uv - v).a) - inverse;
        float k = nearer * z * z / around;
        shade += clamp(k * 1.6, 0.0, 1.0) * (1.0 - smoothstep(0.8, 2.5, k));
    }
    shade = shade / 6.0 * 0.8 * (1.0 - smoothstep(14.0, 32.0, z));
    result = vec4(light, shade);
}
