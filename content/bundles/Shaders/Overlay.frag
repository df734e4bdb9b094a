in vec2 uv;
in vec4 tinted;
out vec4 result;
uniform sampler2D picture;
uniform float covers;  // 0: its light is added
// Small text stays crisp. This isn't said by the sampler: a processor that draws would make every shader once more for each
// setting of the one before.
void main() {
    vec4 c = texture(picture, uv, -0.5) * tinted;
    result = vec4(c.rgb * c.a, c.a * covers);
}
