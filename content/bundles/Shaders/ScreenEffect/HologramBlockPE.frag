// The picture slips sideways line by line, and its red drifts away.
in vec2 uv;
out vec4 result;
uniform sampler2D scene;
uniform float time;
uniform vec4 _Params;  // how far lines slip, from which share of them on, drift of the colours, seed

float chance(vec2 p) { return fract(sin(dot(p, vec2(12.9898, 78.233))) * 43758.5453); }

void main() {
    float line = chance(vec2(floor(uv.y * 240.0), floor(time * 24.0) + _Params.w)) * 2.0 - 1.0;
    float slip = line * step(_Params.y, abs(line)) * _Params.x, drift = sin(time * 6.0) * _Params.z;
    vec2 at = vec2(uv.x + slip, uv.y);
    result = vec4(texture(scene, at + vec2(drift, 0.0)).r, texture(scene, at).g, texture(scene, at - vec2(drift, 0.0)).b, 1.0);
}
