in vec2 uv;
out vec4 result;
uniform sampler2D scene;
uniform vec2 pixel;  // the way of the blur
void main() {
    result = texture(scene, uv) * 0.2270;
    result += (texture(scene, uv + pixel * 1.385) + texture(scene, uv - pixel * 1.385)) * 0.3162;
    result += (texture(scene, uv + pixel * 3.231) + texture(scene, uv - pixel * 3.231)) * 0.0703;
}
