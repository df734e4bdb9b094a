in vec4 vertex;
in vec3 normal;
in vec4 colour;
in vec2 uv0;
#ifdef JOINED
in float uv1;  // the number of the part that this is a corner of
uniform vec4 parts[JOINED];  // three rows for each
uniform mat4 viewProj;
#else
uniform mat4 worldViewProj;
uniform mat4 world;
#endif
uniform mat4 shadowView;   // to the moon's map: its two axes, which begin again at 1, and the height
uniform vec4 shadowRange;  // the part of the axes that the map now holds
uniform vec3 eye;
uniform vec3 moonLight;
uniform float time;
uniform float sway;        // how far, in metres, what hangs freely is blown
out vec3 place;  // from the eye
out vec3 facing;
out vec2 uv;
out vec4 tinted;
out vec3 onMap;  // where the map has the ray of moonlight that ends here
out vec2 held;   // 0 to 1: the map has it at all

void main() {
    vec4 v = vertex;
#ifdef JOINED
    int part = int(uv1 + 0.5) * 3;
    mat4 world = transpose(mat4(parts[part], parts[part + 1], parts[part + 2], vec4(0.0, 0.0, 0.0, 1.0)));
#endif
#ifdef SWAY
    // Opacity of the vertex colour says how freely this point hangs.
    vec3 at = (world * v).xyz;
    v.xyz += colour.a * sway * vec3(sin(time * 1.3 + at.x * 0.7 + at.z * 0.5), 0.0, 0.6 * cos(time * 1.04 + at.x * 0.5));
#endif
#ifdef JOINED
    gl_Position = viewProj * world * v;
#else
    gl_Position = worldViewProj * v;
#endif
    vec3 there = (world * v).xyz;
    place = there - eye;
    facing = mat3(world) * normal;
    uv = uv0;
    tinted = vec4(colour.rgb * colour.rgb * 2.0, colour.a);  // stored as the root of its half
    // A little towards the moon, or things would shade themselves.
    vec3 off = normalize(facing) * (dot(facing, moonLight) < 0.0 ? -0.04 : 0.04);
    onMap = (shadowView * vec4(there + off, 1.0)).xyz;
    held = (onMap.xy - shadowRange.xy) / max(shadowRange.zw - shadowRange.xy, 1e-6);
}
