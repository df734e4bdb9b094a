// A small light that goes along with the player: what is near brightens, warm in the middle.
in vec2 uv;
out vec4 result;
uniform sampler2D scene;
uniform sampler2D depths;

void main() {
    vec3 c = texture(scene, uv).rgb;
    vec2 q = (uv - 0.5) * vec2(1.78, 1.0);
    float near = 1.0 / (1.0 + texture(depths, uv).a * 0.6), middle = 1.0 - smoothstep(0.1, 0.9, length(q));
    result = vec4(c * (1.0 + near * middle * vec3(1.1, 0.8, 0.45)), 1.0);
}
