/*
 * Makes the raw sound of one layer of a note. Make sets up a buffer as long as the note and hands
 * it to the one maker the layer names, which fills it sample by sample. The makers ask Note::Pitch
 * for the pitch as time goes on, and most bend it with Vibrato. All draw on Random, so the same
 * note comes out differently unless Random starts from the same state.
 */
#include "Makers.h"

#include <array>
#include <cmath>

#include "Filter.h"
#include "engine/math/Random.h"
#include "engine/math/Scalar.h"

namespace Engine {

namespace {

constexpr float step = 1.0f / samplesPerSecond;
constexpr float thousandth = 6.9078f;  // a sound is gone when a thousandth is left: e to the minus this

float Hiss() {
    return Random::Range(-1.0f, 1.0f);
}

// Wanders softly between 0 and 1.
class Wander {
public:
    // Heads for a new random goal perSecond times a second: with 5, each takes 0.2 seconds. The
    // curve in Next is flat at both ends, so there is no kink where one goal follows another.
    explicit Wander(float perSecond) : pace(perSecond * step) {}
    float Next() {
        if ((place += pace) >= 1) {
            place -= 1;
            from = to;
            to = Random::Range(0.0f, 1.0f);
        }
        return Lerp(from, to, place * place * (3 - 2 * place));
    }

private:
    float pace, place = 0, from = Random::Range(0.0f, 1.0f), to = Random::Range(0.0f, 1.0f);
};

// A sine of so many turns; looked up, as most of what is struck is made of hundreds.
float Wave(float turns) {
    // One entry more than the 4096 steps, so that the last step has a neighbour to blend with.
    // Turns must be at least 0 and below 1; Strike wraps its phase for that.
    static const std::array<float, 4097> table = [] {
        std::array<float, 4097> all;
        for (size_t i = 0; i < all.size(); i++) all[i] = std::sin(2 * pi * float(i) / 4096);
        return all;
    }();
    float place = turns * 4096;
    auto index = size_t(place);
    return Lerp(table[index], table[index + 1], place - float(index));
}

float Vibrato(const Layer& layer, float time) {
    if (layer.vibrato.y == 0) return 1;
    // The depth is in semitones and grows over 0.4 seconds once the delay z is over. A depth of 1
    // swings the pitch by a factor of up to 1.059.
    float depth = SmoothStep(layer.vibrato.z, layer.vibrato.z + 0.4f, time) * layer.vibrato.y;
    return std::exp2(depth * std::sin(2 * pi * layer.vibrato.x * time) / 12);
}

// Nothing is quite round: each tone is two that lie side by side and beat, as one hears in bells and gongs.
void Strike(const Layer& layer, const Note& note, const Body& body, Samples& out) {
    // In turns per sample, worked out once, since each tone of the body runs through it twice.
    Samples pitch(out.size());
    for (size_t i = 0; i < out.size(); i++) pitch[i] = note.Pitch(layer, float(i) * step) * step;
    for (auto& [times, seconds, share] : body) {
        float detune = times * Random::Range(0.995f, 1.005f), decay = std::exp(-thousandth * step / seconds);
        // With bloom, tones swell instead of starting at full strength, the higher ones later: a
        // tone at 3 times the pitch takes twice as long as one at 1 time.
        float comes = layer.bloom > 0 ? 1 - std::exp(-step / (layer.bloom * std::log2(1 + times))) : 1;
        for (float part : {0.7f, 0.3f}) {
            float phase = Random::Range(0.0f, 0.3f),
                  beat = part < 0.5f ? Random::Range(0.4f, 2.5f) * step : 0;
            float loudness = share * part, still = layer.bloom > 0 ? 1 : 0;
            for (size_t i = 0; i < out.size() && loudness > 1e-5f; i++, loudness *= decay) {
                phase += pitch[i] * detune + beat;
                if (phase >= 1) phase -= std::floor(phase);
                out[i] += loudness * (1 - still) * Wave(phase);
                still -= still * comes;
            }
        }
    }
    Filter filter;
    filter.Set(note.Pitch(layer, 0) * 3);
    // The knock of the blow itself: with hard at 1 it falls from 2 to 1e-4 in about 33
    // milliseconds.
    float blow = layer.hard * 2;
    for (size_t i = 0; i < out.size() && blow > 1e-4f; i++, blow *= 1 - 300 * step)
        out[i] += filter.Low(Hiss()) * blow;
}

void Noise(const Layer& layer, Samples& out) {
    Wander gust(std::max(layer.gust.y, 0.01f));
    for (float& sample : out) {
        // Without grains a steady hiss; otherwise about that many single clicks a second, with the
        // silence of the buffer left between them.
        if (layer.grains == 0) {
            sample = Hiss();
        } else if (Random::Range(0.0f, 1.0f) < layer.grains * step) {
            float size = Random::Range(0.0f, 1.0f);
            sample = Hiss() * size * size * 8;  // many small ones, few great ones
        }
        if (layer.gust.x > 0) {
            float now = gust.Next();
            // At now = 1 the sound is whole, at 0 it keeps 1 - gust.x. With gust.x at 0.5 and now
            // at 0.5 it is 0.625.
            sample *= 1 - layer.gust.x * (1 - now * now);
        }
    }
}

void Tone(const Layer& layer, const Note& note, Samples& out) {
    float table[1025] = {};
    for (size_t i = 0; i < 1025; i++)
        for (size_t k = 0; k < layer.harmonics.size(); k++)
            table[i] += layer.harmonics[k] * std::sin(2 * pi * float(k + 1) * float(i) / 1024);
    Filter air;
    Wander unsteady(6);
    float phase = 0;
    for (size_t i = 0; i < out.size(); i++) {
        float time = float(i) * step, hertz = note.Pitch(layer, time) * Vibrato(layer, time);
        // Set takes a tangent, so the filter follows the pitch every 64 samples rather than at
        // each.
        if (i % 64 == 0) air.Set(hertz * 2, 3);
        phase += hertz * step;
        phase -= std::floor(phase);
        float place = phase * 1024;
        int index = int(place);
        out[i] = Lerp(table[index], table[index + 1], place - float(index)) * (0.9f + 0.1f * unsteady.Next());
        if (layer.breath > 0) out[i] += air.Band(Hiss()) * layer.breath * (1 + 2 * std::exp(-time * 12));
    }
}

// A wave runs along the string and loses a little, the high tones more, each time it comes round.
void Pluck(const Layer& layer, const Note& note, Samples& out) {
    // The string is a ring, written at "at" and read one wave further back. A whole wave must fit,
    // so the pitch has to stay above samplesPerSecond / 2048.
    constexpr size_t longest = 2048;
    float string[longest] = {};
    float hertz = note.Pitch(layer, 0), round = samplesPerSecond / hertz;
    Filter finger;
    finger.Set(Lerp(7000, 900, layer.dull));
    size_t length = size_t(round);
    for (size_t i = 0; i < length; i++) string[i] = finger.Low(Hiss());
    // From the end backwards, so that what is subtracted has not been changed yet.
    for (size_t i = length; i-- > length / 5;) string[i] -= string[i - length / 5];  // plucked near the end
    // The softening lets a constant through, so an offset left in the string would ring on with
    // the note.
    float mean = 0;
    for (size_t i = 0; i < length; i++) mean += string[i] / float(length);
    for (size_t i = 0; i < length; i++) string[i] -= mean;

    float soft = 0.1f + 0.4f * layer.dull, last = 0;
    // The loss for one round. At 200 hertz and 1 second there are 200 rounds, each keeping 0.966,
    // which leaves a thousandth.
    float keep = std::exp(-thousandth / (hertz * std::max(note.seconds, 0.1f)));
    for (size_t i = 0, at = length; i < out.size(); i++, at++) {
        // The softening below delays by its own share; the rest is how far back the wave is read.
        round =
            samplesPerSecond / (note.Pitch(layer, float(i) * step) * Vibrato(layer, float(i) * step)) - soft;
        float back = float(at) - round;
        size_t index = size_t(back);
        float wave = Lerp(string[index % longest], string[(index + 1) % longest], back - float(index));
        out[i] = string[at % longest] = keep * Lerp(wave, last, soft);
        last = wave;
    }
}

// The hair holds the string and lets it slip, once in each wave; the skin of the body has tones of its own.
void Bow(const Layer& layer, const Note& note, Samples& out) {
    constexpr Vector3 tones[] = {{420, 2.5f, 0.7f}, {900, 3, 1}, {1900, 2.5f, 0.8f}, {3300, 2, 0.35f}};
    Filter body[4], hair;
    for (int i = 0; i < 4; i++) body[i].Set(tones[i].x, tones[i].y);
    hair.Set(2600, 0.8f);
    Wander hand(5);
    float phase = 0;
    for (float& sample : out) {
        float time = float(&sample - out.data()) * step;
        float pace = note.Pitch(layer, time) * Vibrato(layer, time) * step;
        phase += pace;
        phase -= std::floor(phase);
        // The slip is as short as a string allows, and rounded: a sharp one would be heard as an edge.
        float slip = std::max(0.08f, 2 * pace);
        // Rises from -1 to 1 while the string sticks, then falls back within the slip.
        float wave = phase < 1 - slip ? 2 * phase / (1 - slip) - 1 : 1 - 2 * SmoothStep(1 - slip, 1, phase);
        wave *= 0.85f + 0.15f * hand.Next();
        wave += hair.Band(Hiss()) * (layer.breath * (0.3f + 3 * std::exp(-time * 25)) + 0.02f);
        sample = 0.25f * wave;
        for (int i = 0; i < 4; i++) sample += tones[i].z * body[i].Band(wave);
    }
}

struct Vowel {
    char name;
    float tones[3];
};
constexpr Vowel vowelTable[] = {{'a', {760, 1250, 2600}},
                                {'e', {480, 1800, 2550}},
                                {'i', {300, 2200, 3000}},
                                {'o', {480, 860, 2500}},
                                {'u', {330, 720, 2300}}};

float VowelTone(char name, int tone) {
    for (auto& vowel : vowelTable)
        if (vowel.name == name) return vowel.tones[tone];
    // Letters that are not in the table sound as the first vowel.
    return vowelTable[0].tones[tone];
}

void Mouth(const Layer& layer, const Note& note, Samples& out) {
    Filter throat[3], teeth;
    teeth.Set(3100 / std::sqrt(layer.size), 1.2f);
    Wander shake(30);
    float phase = 0, pulse = 1, before = 0;
    const std::string& vowels = layer.vowels;
    for (size_t i = 0; i < out.size(); i++) {
        float time = float(i) * step;
        if (i % 64 == 0) {
            // Spreads the vowels evenly over the note; there must be at least one, as the size
            // less 1 would wrap round. The throat rests on a vowel for the first and last fifth of
            // each step and glides in between.
            float place = time / note.seconds * float(vowels.size() - 1);
            size_t index = std::min(size_t(place), vowels.size() - 1),
                   next = std::min(index + 1, vowels.size() - 1);
            for (int tone = 0; tone < 3; tone++)
                throat[tone].Set(Lerp(VowelTone(vowels[index], tone), VowelTone(vowels[next], tone),
                                      SmoothStep(0.2f, 0.8f, place - float(index))) /
                                     layer.size,
                                 7);
        }
        phase += note.Pitch(layer, time) * Vibrato(layer, time) *
                 (1 + layer.rough * 0.35f * (shake.Next() - 0.5f)) * step;
        if (phase >= 1) {
            phase -= 1;
            // Drawn once per wave, so roughness makes whole pulses uneven.
            pulse = 1 - layer.rough * Random::Range(0.0f, 0.8f);
        }
        // The vocal folds open slowly and close at once.
        float folds = pulse * (phase < 0.6f ? phase * phase * (0.6f - phase) * 20 : 0);
        float air = folds - 0.4f * pulse + Hiss() * (layer.breath + layer.rough * folds);
        out[i] = throat[0].Band(air) + 0.6f * throat[1].Band(air) + 0.3f * throat[2].Band(air);
        if (layer.bite > 0) out[i] += 2.5f * layer.bite * teeth.Band(air - std::exchange(before, air));
    }
}

}  // namespace

float Note::Pitch(const Layer& layer, float time) const {
    // Without a pitch of its own the note follows the curve of the layer. Otherwise it slides by
    // ratio, not by hertz: from 200 to 400 it passes 283 halfway.
    if (hertz == 0) return layer.pitch.At(time) * factor;
    return from == hertz ? hertz : from * std::pow(hertz / from, SmoothStep(0.12f, 0.4f, time));
}

Samples Make(const Layer& layer, const Note& note, const Body& body) {
    Samples out(size_t(note.seconds * samplesPerSecond));
    switch (layer.make) {
        case Maker::Strike:
            Strike(layer, note, body, out);
            break;
        case Maker::Noise:
            Noise(layer, out);
            break;
        case Maker::Tone:
            Tone(layer, note, out);
            break;
        case Maker::Pluck:
            Pluck(layer, note, out);
            break;
        case Maker::Bow:
            Bow(layer, note, out);
            break;
        case Maker::Mouth:
            Mouth(layer, note, out);
            break;
    }
    return out;
}

}  // namespace Engine
