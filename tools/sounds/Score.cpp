/*
 * Turns the text of tunes, or the times and counts of a layer, into notes. WriteOut has to put the
 * phrases in first, since NotesOf knows only notes, pauses and bars. NotesOf then adds chance to
 * start, pitch, level and pan, whichever way the notes came about.
 */
#include "Score.h"

#include <cmath>
#include <sstream>

#include "engine/math/Random.h"

namespace Engine {

// "C4", "F#3", "Bb5"
static float HertzOf(const std::string& name) {
    // The place of a letter is its half tones above C, with spaces for the black keys; that is why
    // a space must be refused below.
    static const std::string letters = "C D EF G A B";
    size_t letter = name.empty() ? std::string::npos : letters.find(name[0]);
    if (letter == std::string::npos || name[0] == ' ')
        throw std::runtime_error("\"" + name + "\" is no note");
    size_t next = 1;
    int half = int(letter);
    if (name.size() > 1 && name[1] == '#')
        half++, next++;
    else if (name.size() > 1 && name[1] == 'b')
        half--, next++;
    int octave = std::stoi(name.substr(next));
    // Counted from A4: "C4" is 9 half tones below 440, about 261.6 hertz.
    return 440 * std::exp2(float(half - 9 + 12 * (octave - 4)) / 12);
}

static std::vector<Note> ReadTune(const Layer& layer) {
    std::vector<Note> notes;
    std::istringstream words(layer.tune);
    float start = 0;
    for (std::string word; words >> word;) {
        if (word == "|") continue;  // bars are for the reader
        size_t colon = word.find(':'), slide = word.find('~');
        float beats = colon == word.npos ? 1 : std::stof(word.substr(colon + 1));
        // A pause makes no note but still moves `start` on. With a beat of 0.5, "D4:2 - A3" starts
        // A3 at 1.5 seconds.
        if (word[0] != '-') {
            Note note;
            note.start = start;
            note.seconds = layer.seconds > 0 ? layer.seconds : beats * layer.beat;
            if (word[0] != 'x') {
                // A missing sign is npos, the largest number, so min and substr then run to the
                // end of the word. "A3~C4:0.5" gives "A3", then "C4".
                note.from = HertzOf(word.substr(0, std::min(colon, slide)));
                note.hertz =
                    slide == word.npos ? note.from : HertzOf(word.substr(slide + 1, colon - slide - 1));
            }
            notes.push_back(note);
        }
        start += beats * layer.beat;
    }
    return notes;
}

std::vector<Note> NotesOf(const Layer& layer, const Recipe& recipe) {
    std::vector<Note> notes;
    if (!layer.tune.empty()) {
        notes = ReadTune(layer);
    } else {
        // Each time in `at` starts a run of its own: 0 and 2, with a count of 2 every 0.5, give 0,
        // 0.5, 2 and 2.5.
        for (float at : layer.at)
            for (int i = 0; i < layer.count; i++) {
                Note note;
                note.start = at + float(i) * layer.every;
                // What fills a loop runs on into its own start.
                note.seconds = layer.seconds > 0
                                   ? layer.seconds
                                   : recipe.seconds - note.start + (recipe.loop ? layer.release : 0);
                notes.push_back(note);
            }
    }
    // The order of these draws decides what a seed sounds like. They are made even where a share
    // is 0, so giving a layer some scatter doesn't shift the chances after it.
    for (Note& note : notes) {
        float loose = layer.tune.empty() ? layer.loose * layer.every : layer.loose * layer.beat;
        // Kept from going below 0, because Add turns the start into an unsigned place.
        note.start = std::max(note.start + loose * Random::Range(-0.5f, 0.5f), 0.0f);
        note.factor = std::exp2(layer.scatter * Random::Range(-0.5f, 0.5f) / 12);
        note.level = std::pow(
            10.0f,
            (layer.level + layer.along.At(note.start) - layer.uneven * Random::Range(0.0f, 1.0f)) / 20);
        note.pan = layer.pan + layer.width * Random::Range(-1.0f, 1.0f);
    }
    return notes;
}

std::string WriteOut(const std::string& tune, const std::map<std::string, std::string>& phrases, int depth) {
    std::string whole;
    std::istringstream words(tune);
    for (std::string word; words >> word; whole += ' ') {
        size_t star = word.find('*');
        auto phrase = phrases.find(word.substr(0, star));
        if (phrase == phrases.end()) {
            // What is no phrase passes as it is, so a phrase named like a note would take that
            // note's place.
            whole += word;
            continue;
        }
        // Stops endless recursion, but also honest nesting: nine phrases within one another pass,
        // a tenth raises.
        if (depth > 8) throw std::runtime_error("the phrase \"" + word + "\" is made of itself");
        std::string part = WriteOut(phrase->second, phrases, depth + 1);
        // `part` ends in a space, so repeats don't run together; "*0" leaves the phrase out.
        for (int times = star == word.npos ? 1 : std::stoi(word.substr(star + 1)); times > 0; times--)
            whole += part;
    }
    return whole;
}

}  // namespace Engine
