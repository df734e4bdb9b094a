// Edges without steps: where neighbours differ, each pixel takes in some of them.
in vec2 uv;
out vec4 result;
uniform sampler2D scene;
uniform vec2 pixel;

void main() {
    vec3 c = texelFetch(scene, ivec2(uv / pixel), 0).rgb;
    vec3 a = textureLod(scene, uv + pixel * 0.5, 0.0).rgb, b = textureLod(scene, uv - pixel * 0.5, 0.0).rgb, around = (a + b) * 0.5;
    float differ = dot(abs(a - b) + 2.0 * abs(around - c), vec3(0.33));
    result = vec4(mix(c, around, smoothstep(0.06, 0.25, differ)), 1.0);
}
