in vec2 uv;
out vec4 result;
uniform sampler2D scene;
uniform vec4 drawn;  // how far the picture goes, and the middle of its last pixel
void main() { result = textureLod(scene, min(uv * drawn.xy, drawn.zw), 0.0); }
