in vec4 vertex;
in vec4 colour;
in vec2 uv0;
uniform vec2 toScreen;
out vec2 uv;
out vec4 tinted;
void main() {
    gl_Position = vec4(vertex.x * toScreen.x - 1.0, 1.0 - vertex.y * toScreen.y, 0.0, 1.0);
    uv = uv0;
    tinted = colour;
}
