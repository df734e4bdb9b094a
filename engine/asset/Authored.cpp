/*
 * Parses JSON that people write and words its faults for them. A syntax fault on a line that isn't
 * valid UTF-8 is told as an encoding fault; others pass on unchanged, with the file's path in
 * front when read by ReadAuthored.
 */
#include "engine/asset/Authored.h"

#include <algorithm>
#include <stdexcept>

#include "engine/asset/Assets.h"
#include "engine/object/Utf8.h"

namespace Engine {

Json ParseAuthored(const std::string& text) {
    try {
        return Json::parse(text, nullptr, true, true);
    } catch (const Json::parse_error& fault) {
        // On the first line rfind gives npos, and npos + 1 wraps to 0, the text's start.
        size_t at = std::min(fault.byte, text.size()), begin = text.rfind('\n', at ? at - 1 : 0) + 1;
        if (Utf8::isRight(text.substr(begin, text.find('\n', at) - begin))) throw;
        throw std::runtime_error("line " + std::to_string(1 + std::count(&text[0], &text[begin], '\n')) +
                                 " is in another encoding; save the file as UTF-8");
    }
}

Json ReadAuthored(const std::filesystem::path& file) {
    try {
        return ParseAuthored(Assets::ReadText(file));
    } catch (const std::exception& fault) {
        throw std::runtime_error(file.string() + ": " + fault.what());
    }
}

}  // namespace Engine
