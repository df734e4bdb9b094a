#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/object/Fields.h"

namespace Engine {

constexpr int samplesPerSecond = 44100;

// A value that changes along a note: one number, or [seconds, value] points with straight lines between them.
struct Course {
    std::vector<Vector2> points;
    Course(float value = 0) : points{{0, value}} {}
    float At(float seconds) const;
};
void ReadValue(Reader& reader, const Json& json, Course& course);

LAMPLIT_DEFINE_ENUM(Maker,
                    Strike,  // something hit: the tones of a body, each dying away
                    Noise,   // wind, cloth, crackling
                    Tone,    // a steady tone, blown or hummed
                    Pluck,   // a silk string
                    Bow,     // a silk string over snake skin, bowed
                    Mouth    // whatever has a throat
)

// One kind of sound within a sound, played as one note or many.
struct Layer {
    LAMPLIT_DESCRIBE(Layer, (), make, at, count, every, loose, tune, beat, seconds, pitch, scatter, level,
                     along, uneven, swell, attack, release, above, below, pan, width, room, body, hard, bloom,
                     grains, gust, harmonics, vibrato, breath, dull, vowels, size, rough, bite)

    Maker make = Maker::Noise;

    // When: at these seconds; or `count` times, `every` so many, loosely by a share of that; or the notes of
    // a tune, "D4:2 -  A3~C4:0.5 x" (a pause, a slide, the layer's own pitch; beats after the colon), one
    // beat lasting `beat` seconds. "verse*3" is a phrase of the book, three times.
    std::vector<float> at{0};
    int count = 1;
    float every = 0, loose = 0;
    std::string tune;
    float beat = 0.5f;

    float seconds = 0;  // of each note; 0: the whole sound, or the note's beats
    Course pitch{220};  // in hertz, where no tune gives it
    float scatter = 0;  // half tones, by chance for each note
    float level = 0;    // decibels
    Course along{0};    // decibels over the whole sound: who comes in later, who steps back
    float uneven = 0;   // decibels, by chance for each note
    Course swell{1};    // loudness along the note
    float attack = 0.002f, release = 0.02f;
    Course above{0}, below{20000};  // only what lies between these hertz is let through
    float pan = 0, width = 0;       // -1 left, 1 right; and how far notes stray from there
    float room = 0;                 // how much of the sound's room it takes

    std::string body = "wood";        // Strike: whose tones
    float hard = 0.3f;                // Strike: how much of the blow itself is heard
    float bloom = 0;                  // Strike: seconds until a gong has opened, its high tones last
    float grains = 0;                 // Noise: so many grains a second; 0: a steady hiss
    Vector2 gust;                     // Noise: how deep it comes and goes (0 to 1), and how often a second
    std::vector<float> harmonics{1};  // Tone
    Vector3 vibrato;           // Tone, Bow, Mouth: how often a second, half tones, seconds until it comes
    float breath = 0;          // Tone, Mouth: air beside the tone; Bow: how the hair scratches
    float dull = 0.5f;         // Pluck: 0 like metal, 1 like felt
    std::string vowels = "a";  // Mouth: spoken one after the other
    float size = 1;            // Mouth: of the throat; 1 is a person's
    float rough = 0;           // Mouth: 0 to 1
    float bite = 0;            // Mouth: what cuts through, 2000 hertz and more, 0 to 1
};

// What a player needs it for: `listen` asks whether it is heard.
LAMPLIT_DEFINE_ENUM(Role, None, Step, Blow, Warning)

struct Recipe {
    LAMPLIT_DESCRIBE(Recipe, (), role, like, seconds, loop, stereo, loudness, variants, room, layers)

    Role role{};
    std::string like;  // another sound of the book, whose layers it has, too: a later act of a piece
    float seconds = 1;
    bool loop = false;  // the end runs into the start
    bool stereo = false;
    float loudness = -16;  // in LUFS, of its loudest moment: this is how sounds are balanced
    int variants = 0;      // "Step" becomes "Step1", "Step2", … that differ by chance
    float room = 0;        // seconds of echo
    std::vector<Layer> layers;
};

// Who cries: the cries of a book are made for each of its voices, as VOICE_CRY.
struct Throat {
    LAMPLIT_DESCRIBE(Throat, (), pitch, size, rough, breath, bite, vibrato, vowels, syllables, bend, level,
                     with)

    float pitch = 1, size = 1;              // factors on the cry's own
    float rough = 0, breath = 0, bite = 0;  // on top of it
    float vibrato = 0;                      // half tones
    std::string vowels;                     // instead of its own
    int syllables = 1;                      // that it is broken into: a laugh, a sob, a bark
    Course bend{0};                         // half tones on top, over the whole cry as from 0 to 1
    float level = 0;                        // decibels of its throat beside what it brings along
    std::vector<Layer> with;                // in each of its cries: rattling chains, a lid
    Recipe Cry(const Recipe& cry) const;

private:
    std::vector<Layer> Syllables(const Layer& cry) const;
};

// A file of content/sounds.
struct RecipeBook {
    LAMPLIT_DESCRIBE(RecipeBook, (), phrases, bodies, sounds, cries, voices)

    std::map<std::string, std::string> phrases;  // parts of tunes by name
    std::map<std::string, std::vector<Vector3>>
        bodies;  // tones as [times the pitch, seconds until gone, share]
    std::map<std::string, Recipe> sounds, cries;
    std::map<std::string, Throat> voices;
};

}  // namespace Engine
