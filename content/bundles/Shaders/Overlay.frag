in vec2 uv;
in vec4 tinted;
out vec4 result;
uniform sampler2D picture;
// Small text stays crisp. This isn't said by the sampler: a processor that draws would make every shader once more for each
// setting of the one before.
void main() { result = texture(picture, uv, -0.5) * tinted; }
