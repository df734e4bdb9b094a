#include "engine/video/Film.h"

#include <dlfcn.h>

#include <stdexcept>

namespace Engine {

std::unique_ptr<Film> Film::Open(const std::filesystem::path& file, int width, int height) {
    using Opener = Film* (*)(const std::filesystem::path&, int, int);
    static const Opener open = [] {
        void* library = dlopen(LAMPLIT_FILMS, RTLD_NOW | RTLD_LOCAL);
        return library ? reinterpret_cast<Opener>(dlsym(library, "OpenFilm")) : nullptr;
    }();
    if (!open) throw std::runtime_error("films can't be decoded here: " LAMPLIT_FILMS " is missing");
    return std::unique_ptr<Film>(open(file, width, height));
}

}  // namespace Engine
