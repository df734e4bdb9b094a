in vec4 vertex;
uniform float up;
out vec2 uv;
void main() {
    gl_Position = vec4(vertex.xy, 0.0, 1.0);
    uv = vec2(vertex.x, vertex.y * up) * 0.5 + 0.5;
}
