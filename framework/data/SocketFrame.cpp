#include "framework/data/SocketFrame.h"

#include <zlib.h>

#include <stdexcept>

#include "framework/data/Crc16.h"
#include "framework/data/GameEncryption.h"
#include "framework/data/GameMemoryStream.h"

namespace Module {

static constexpr size_t compressFrom = 201, longestMessage = 16 << 20;

static std::string Deflate(const std::string& text) {
    uLongf size = compressBound(uLong(text.size()));
    std::string result(size, '\0');
    if (compress2(reinterpret_cast<Bytef*>(result.data()), &size, reinterpret_cast<const Bytef*>(text.data()),
                  uLong(text.size()), 1) != Z_OK)
        throw std::runtime_error("no memory to compress a message");
    result.resize(size);
    return result;
}

// A few bytes can stand for gigabytes: what grows too long counts as damaged.
static std::optional<std::string> Inflate(const std::string& bytes) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) return {};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    std::string result;
    int state = Z_OK;
    while (state == Z_OK && result.size() < longestMessage) {
        char part[16384];
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        state = inflate(&stream, Z_NO_FLUSH);
        result.append(part, sizeof part - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END) return {};
    return result;
}

std::string SocketFrame::MakeSendData(std::string message) {
    bool compressed = message.size() >= compressFrom;
    if (compressed) message = Deflate(message);
    std::string secret = GameEncryption::AESEncryptionByte(message);
    if (secret.size() + 3 > UINT16_MAX) throw std::length_error("the message is too long for one frame");
    GameMemoryStream frame;
    frame.WriteUshort(uint16_t(secret.size() + 3));
    frame.WriteBool(compressed);
    frame.WriteUshort(Crc16::CalculateCrc16(secret));
    frame.WriteBytes(secret);
    return frame.ToArray();
}

std::optional<SocketFrame> SocketFrame::MakeReceiveData(const std::string& bytes) {
    GameMemoryStream stream(bytes);
    SocketFrame frame;
    frame.code = stream.ReadUshort();
    bool compressed = stream.ReadBool();
    uint16_t checksum = stream.ReadUshort();
    std::string secret = stream.ReadBytes(bytes.size());
    if (Crc16::CalculateCrc16(secret) != checksum) return {};
    try {
        frame.message = GameEncryption::AESDecryptionByte(secret);
    } catch (const std::runtime_error&) {
        return {};
    }
    if (!compressed) return frame;
    auto whole = Inflate(frame.message);
    if (!whole) return {};
    frame.message = std::move(*whole);
    return frame;
}

}  // namespace Module
