in vec4 vertex;
uniform mat4 worldViewProj;
uniform mat4 world;
uniform vec2 shadowHeights;  // the lowest, and one over their range
out float height;
void main() {
    gl_Position = worldViewProj * vertex;
    height = ((world * vertex).y - shadowHeights.x) * shadowHeights.y;
}
