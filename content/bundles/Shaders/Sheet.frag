// Clouds, hills, threads, wisps, sparks: blended over the picture, lit by nothing but their own colour.
in vec3 place;
in vec3 facing;
in vec2 uv;
in vec4 tinted;
out vec4 result;
uniform sampler2D picture;
uniform vec4 substance;  // w: glow
uniform vec4 tint;

void main() {
    vec4 base = texture(picture, uv);
    vec3 c = base.rgb * tinted.rgb * tint.rgb * substance.w;
#ifdef FOGGED
    float distance = length(place);
    vec3 way = place / distance;
    c = mix(c, fogColour(way), fogAmount(way, distance));
#endif
#ifdef PLAIN
    c = finish(c);
#endif
    result = vec4(c, base.a * tinted.a * tint.a);
}
