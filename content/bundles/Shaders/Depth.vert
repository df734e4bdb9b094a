in vec4 vertex;
uniform mat4 worldViewProj;
out float depth;
void main() {
    gl_Position = worldViewProj * vertex;
    depth = gl_Position.z * 0.5 + 0.5;
}
