// A bright line sweeps through the world, from the horizon (0) towards the eye (1).
in vec2 uv;
out vec4 result;
uniform sampler2D scene;
uniform sampler2D depths;
uniform vec4 _ScanValue;
uniform vec4 _ScanLineWidth;
uniform vec4 _ScanLightStrength;
uniform vec4 _ScanLineColor;

void main() {
    float depth = 1.0 - exp(-texture(depths, uv).a * 0.05), off = depth - _ScanValue.x;
    float line = _ScanValue.x < 1.0 && off > 0.0 && off < _ScanLineWidth.x ? 1.0 - off / _ScanLineWidth.x : 0.0;
    vec3 c = texture(scene, uv).rgb;
    result = vec4(mix(c, _ScanLineColor.rgb, clamp(line * line * line * _ScanLightStrength.x * 0.1, 0.0, 1.0)), 1.0);
}
