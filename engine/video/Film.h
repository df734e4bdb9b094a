#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

namespace Engine {

// Private to this room: reads a film picture by picture, each brought to the size asked for. May work in a
// thread of its own, but only in one at a time. What decodes it lies in a library of its own (engine/films),
// which is loaded for the first film: most runs of the game show none.
class Film {
public:
    // Raises std::runtime_error for a file that it can't read.
    static std::unique_ptr<Film> Open(const std::filesystem::path& file, int width, int height);
    virtual ~Film() = default;

    const int width, height;                // of its pictures
    virtual void Next(double seconds) = 0;  // to the first picture that is due then or later
    virtual void Rewind() = 0;
    virtual double length() const = 0;

    bool isOver() const { return over; }  // there was no next picture
    const std::vector<uint8_t>& pixels() const { return rgba; }
    double time() const { return shownAt; }  // when the picture is due

protected:
    Film(int width, int height) : width(width), height(height), rgba(size_t(width) * size_t(height) * 4) {}

    std::vector<uint8_t> rgba;
    double shownAt = 0;
    bool over = false;
};

}  // namespace Engine
