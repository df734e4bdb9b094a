/*
 * Turns a recipe into finished samples. Play gets the notes of each layer, makes and shapes them,
 * and adds each to two buffers at once: the mix, and an echo buffer that goes through one Room for
 * each side and back onto the mix. Mix then fades the ends, scales to the loudness asked for and
 * limits last, so that the limit holds whatever the factor. Notes are drawn by chance, so the same
 * sound comes out again only from the same seed.
 */
#include "Mix.h"

#include <algorithm>
#include <cmath>

#include "Ear.h"
#include "Filter.h"
#include "Score.h"

namespace Engine {

namespace {

struct Stereo {
    Samples left, right;
    explicit Stereo(size_t frames) : left(frames), right(frames) {}
};

// An empty space: eight walls that answer one another, then four that blur.
class Room {
public:
    Room(float seconds, int spread) {
        constexpr int walls[] = {1557, 1617, 1491, 1422, 1277, 1356, 1188, 1116},
                      blurs[] = {225, 556, 441, 341};
        for (int wall : walls) {
            size_t length = size_t(wall + spread);
            // Lets a comb fall to a thousandth in `seconds`, whatever its length: 1116 samples at
            // 1 second keep exp(-0.175), or 0.84, each round. `seconds` must be above 0.
            combs.push_back(
                {Samples(length), std::exp(-6.9078f * float(length) / samplesPerSecond / seconds)});
        }
        for (int blur : blurs) passes.push_back({Samples(size_t(blur + spread)), 0.5f});
    }
    float Next(float x) {
        float sum = 0;
        for (auto& line : combs) {
            float out = line.samples[line.at];
            // Smooths what goes round again, so high tones die sooner than low ones.
            line.soft = out + 0.35f * (line.soft - out);
            line.Write(x + line.soft * line.keep);
            sum += out;
        }
        for (auto& line : passes) {
            float out = line.samples[line.at];
            line.Write(sum + out * line.keep);
            sum = out - sum;
        }
        return sum * 0.12f;
    }

private:
    struct Line {
        Samples samples;
        float keep, soft = 0;
        size_t at = 0;
        void Write(float x) {
            samples[at] = x;
            if (++at == samples.size()) at = 0;
        }
    };
    std::vector<Line> combs, passes;
};

// Rises and falls as a quarter of a wave: where two ends overlap, they are as loud as the middle.
float Edge(float place, float length) {
    // The early 1 also keeps a length of 0 from dividing; a place before 0 counts as 0, which is
    // silent.
    return length <= 0 || place >= length ? 1 : std::sin(pi / 2 * std::max(place, 0.0f) / length);
}

void Shape(Samples& sound, const Layer& layer, float seconds) {
    Filter above, below;
    // What was struck dies away before it ends.
    float release = layer.make == Maker::Strike ? std::max(layer.release, seconds / 3) : layer.release;
    // A course of one point never changes, so a low cut at 0 or a high cut at 20000 can be skipped
    // for the whole note.
    bool cutsLow = layer.above.points.size() > 1 || layer.above.At(0) > 0;
    bool cutsHigh = layer.below.points.size() > 1 || layer.below.At(0) < 20000;
    for (size_t i = 0; i < sound.size(); i++) {
        float time = float(i) / samplesPerSecond;
        // Moves the filters about every 1.5 milliseconds; i = 0 is among these steps, so they are
        // set before the first sample.
        if (i % 64 == 0) {
            above.Set(layer.above.At(time));
            below.Set(layer.below.At(time));
        }
        if (cutsLow) sound[i] = above.High(sound[i]);
        if (cutsHigh) sound[i] = below.Low(sound[i]);
        sound[i] *= layer.swell.At(time) * Edge(time, layer.attack) * Edge(seconds - time, release);
    }
}

void Add(const Samples& sound, const Note& note, float room, bool loop, Stereo& mix, Stereo& echo) {
    // Pan becomes an angle from 0 to a quarter circle, so a note keeps its power wherever it
    // stands: in the middle both sides get 0.707.
    float side = (std::clamp(note.pan, -1.0f, 1.0f) + 1) * pi / 4;
    float left = std::cos(side) * note.level, right = std::sin(side) * note.level;
    size_t at = size_t(note.start * samplesPerSecond);
    for (float sample : sound) {
        // Past the end, a note is cut off, or in a loop goes on from the start. This holds for a
        // note that starts there, too.
        if (at >= mix.left.size()) {
            if (!loop) break;
            at %= mix.left.size();
        }
        mix.left[at] += sample * left;
        mix.right[at] += sample * right;
        echo.left[at] += sample * left * room;
        echo.right[at] += sample * right * room;
        at++;
    }
}

void AddRoom(const Samples& from, Samples& to, float seconds, int spread, bool loop) {
    Room room(seconds, spread);
    // The echo of a loop's end is still heard at its start.
    size_t tail = std::min(from.size(), size_t(seconds * 1.5f * samplesPerSecond));
    // What comes out is dropped: this run only fills the room's lines. With 2 seconds of echo, the
    // last 3 seconds go through first.
    for (size_t i = from.size() - tail; loop && i < from.size(); i++) room.Next(from[i]);
    for (size_t i = 0; i < from.size(); i++) to[i] += room.Next(from[i]);
}

// Lets nothing above -2.5 decibels, and leaves what is under half of that alone.
float Limit(float x) {
    // Up to 0.36 nothing changes; above, tanh bends towards 0.72, with no kink where they meet.
    // 0.72 itself becomes 0.63.
    constexpr float most = 0.72f, free = most / 2;
    float size = std::abs(x);
    return size <= free ? x : std::copysign(free + free * std::tanh((size - free) / free), x);
}

}  // namespace

static Stereo Play(const Recipe& recipe, const std::vector<Layer>& layers,
                   const std::map<std::string, Body>& bodies) {
    size_t frames = size_t(std::lround(recipe.seconds * samplesPerSecond));
    Stereo mix(frames), echo(frames);
    for (auto& layer : layers) {
        auto body = bodies.find(layer.body);
        // Only a Strike needs its body; other makers get an empty one if the name isn't found.
        if (layer.make == Maker::Strike && body == bodies.end())
            throw std::runtime_error("there is no body \"" + layer.body + "\"");
        for (auto& note : NotesOf(layer, recipe)) {
            Samples sound = Make(layer, note, body == bodies.end() ? Body() : body->second);
            Shape(sound, layer, note.seconds);
            Add(sound, note, layer.room, recipe.loop, mix, echo);
        }
    }
    // A room of 0 would divide by zero in Room. The 23 samples more on the right make the two
    // echoes differ.
    if (recipe.room > 0) {
        AddRoom(echo.left, mix.left, recipe.room, 0, recipe.loop);
        AddRoom(echo.right, mix.right, recipe.room, 23, recipe.loop);
    }
    return mix;
}

std::vector<float> LoudnessOfLayers(const Recipe& recipe, const std::map<std::string, Body>& bodies) {
    std::vector<float> all;
    for (auto& layer : recipe.layers) {
        auto alone = Play(recipe, {layer}, bodies);
        all.push_back(Loudness(alone.left, alone.right, samplesPerSecond));
    }
    return all;
}

Samples Mix(const Recipe& recipe, const std::map<std::string, Body>& bodies) {
    Stereo mix = Play(recipe, recipe.layers, bodies);
    const size_t frames = mix.left.size();
    // A loop gets no fades, which would leave a gap at its seam. Otherwise a sound of 1 second
    // falls from 0.935 to 0.995 and is silent after that.
    if (!recipe.loop)
        for (size_t i = 0; i < frames; i++) {
            float time = float(i) / samplesPerSecond;
            float ends = Edge(time, 0.001f) * Edge(recipe.seconds - time - 0.005f, 0.06f);
            mix.left[i] *= ends;
            mix.right[i] *= ends;
        }
    float now = Loudness(mix.left, mix.right, samplesPerSecond);
    float factor = std::pow(10.0f, (recipe.loudness - now) / 20);
    Samples out;
    out.reserve(frames * 2);
    for (size_t i = 0; i < frames; i++) {
        if (recipe.stereo) {
            out.push_back(Limit(mix.left[i] * factor));
            out.push_back(Limit(mix.right[i] * factor));
        } else {
            // A note in the middle has 0.707 on each side, so the sum times 0.7071 gives back its
            // full level.
            out.push_back(Limit((mix.left[i] + mix.right[i]) * factor * 0.7071f));
        }
    }
    return out;
}

}  // namespace Engine
