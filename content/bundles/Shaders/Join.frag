// The near and the wide glow as one, so that the last pass reads only one of them for each pixel.
in vec2 uv;
out vec4 result;
uniform sampler2D scene;
uniform sampler2D wideGlow;
void main() {
    vec4 near = texture(scene, uv);
    result = vec4(near.rgb * 0.55 + texture(wideGlow, uv).rgb * 0.495, near.a);
}
