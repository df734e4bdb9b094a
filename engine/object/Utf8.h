#pragma once

#include <cstdint>
#include <string>

namespace Engine {

struct Utf8 {
    // The character at a byte, which then stands on the next one. What is no UTF-8 reads as U+FFFD, byte by
    // byte.
    static uint32_t Next(const std::string& text, size_t& at) {
        auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
        uint8_t first = byte(at++);
        if (first < 0x80) return first;
        int more = first >= 0xF0 && first < 0xF8   ? 3
                   : first >= 0xE0 && first < 0xF0 ? 2
                   : first >= 0xC2 && first < 0xE0 ? 1
                                                   : 0;
        if (!more) return 0xFFFD;
        uint32_t value = first & (0x3F >> more);
        for (int i = 0; i < more; i++) {
            if ((byte(at + size_t(i)) & 0xC0) != 0x80) return 0xFFFD;
            value = value << 6 | (byte(at + size_t(i)) & 0x3F);
        }
        at += size_t(more);
        return value;
    }
    static bool isRight(const std::string& text) {
        size_t at = 0;
        while (at < text.size())
            if (size_t from = at; Next(text, at) == 0xFFFD && at - from == 1) return false;
        return true;
    }
    static size_t Length(const std::string& text) {
        size_t count = 0;
        for (size_t at = 0; at < text.size(); count++) Next(text, at);
        return count;
    }
    // Where the character before this byte begins.
    static size_t Before(const std::string& text, size_t at) {
        if (at) at--;
        while (at && (uint8_t(text[at]) & 0xC0) == 0x80) at--;
        return at;
    }
};

}  // namespace Engine
