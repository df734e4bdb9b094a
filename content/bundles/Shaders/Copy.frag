in vec2 uv;
out vec4 result;
uniform sampler2D scene;
void main() { result = textureLod(scene, uv, 0.0); }
