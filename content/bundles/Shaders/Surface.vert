in vec4 vertex;
in vec3 normal;
in vec4 colour;
in vec2 uv0;
uniform mat4 worldViewProj;
uniform mat4 world;
uniform vec4 depthPlane;  // forward, and minus its product with the eye
uniform float time;
out vec3 place;
out vec3 facing;
out vec2 uv;
out vec4 tinted;
out float depth;

void main() {
    vec4 v = vertex;
#ifdef SWAY
    // Opacity of the vertex colour says how freely this point hangs.
    vec3 at = (world * v).xyz;
    v.xyz += colour.a * 0.12 * vec3(sin(time * 1.3 + at.x * 0.7 + at.z * 0.5), 0.0, 0.6 * cos(time * 1.04 + at.x * 0.5));
#endif
    gl_Position = worldViewProj * v;
    vec4 w = world * v;
    place = w.xyz;
    facing = mat3(world) * normal;
    uv = uv0;
    tinted = vec4(colour.rgb * colour.rgb * 2.0, colour.a);  // stored as the root of its half
    depth = dot(depthPlane.xyz, w.xyz) + depthPlane.w;
}
