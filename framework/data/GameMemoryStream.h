/*
 * Packs numbers and texts into one byte buffer and unpacks them again. Typed calls copy a value's
 * memory and pass it to WriteBytes or ReadBytes, which move the one position that reading and
 * writing share. No types or names are stored, so a reader must ask for the same types in the
 * order in which they were written.
 */
#pragma once

#include <cstdint>
#include <cstring>
#include <string>

namespace Module {

// Bytes with a place where reading and writing goes on; numbers lie with their lowest byte first. Reading
// past the end gives zeros.
class GameMemoryStream {
public:
    GameMemoryStream() = default;
    // The position starts at 0: a filled stream is read from its beginning, and writing replaces
    // its first bytes.
    explicit GameMemoryStream(std::string bytes) : bytes(std::move(bytes)) {}

    void WriteShort(int16_t value) { Write(value); }
    void WriteUshort(uint16_t value) { Write(value); }
    void WriteInt(int32_t value) { Write(value); }
    void WriteUint(uint32_t value) { Write(value); }
    void WriteLong(int64_t value) { Write(value); }
    void WriteUlong(uint64_t value) { Write(value); }
    void WriteFloat(float value) { Write(value); }
    void WriteDouble(double value) { Write(value); }
    void WriteBool(bool value) { Write(uint8_t(value)); }
    void WriteUTF8String(const std::string& value);  // raises std::length_error from 65536 bytes on
    void WriteBytes(const std::string& value);

    int16_t ReadShort() { return Read<int16_t>(); }
    uint16_t ReadUshort() { return Read<uint16_t>(); }
    int32_t ReadInt() { return Read<int32_t>(); }
    uint32_t ReadUint() { return Read<uint32_t>(); }
    int64_t ReadLong() { return Read<int64_t>(); }
    uint64_t ReadUlong() { return Read<uint64_t>(); }
    float ReadFloat() { return Read<float>(); }
    double ReadDouble() { return Read<double>(); }
    // Only 1 counts as true; any other byte, and the end of the data, gives false.
    bool ReadBool() { return Read<uint8_t>() == 1; }
    std::string ReadUTF8String() { return ReadBytes(ReadUshort()); }
    std::string ReadBytes(size_t count);  // fewer at the end

    const std::string& ToArray() const { return bytes; }
    size_t Position() const { return position; }
    // May lie past the end: Left is then 0, and the next write fills the gap with zeros.
    void Position(size_t value) { position = value; }
    size_t Left() const { return position < bytes.size() ? bytes.size() - position : 0; }

private:
    template <class T>
    void Write(T value) {
        WriteBytes(std::string(reinterpret_cast<const char*>(&value), sizeof value));
    }
    template <class T>
    T Read() {
        std::string raw = ReadBytes(sizeof(T));
        // Zeroed first because fewer bytes may come: an int read from the last two bytes 01 02
        // gives 0x0201 = 513.
        T value{};
        std::memcpy(&value, raw.data(), raw.size());
        return value;
    }

    std::string bytes;
    size_t position = 0;
};

}  // namespace Module
