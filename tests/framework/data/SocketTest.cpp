/*
 * Connects the client socket to a real listener on the loopback address and plays the server in
 * the same thread. Bytes sent by the test wait in the system until client->OnFrame takes them,
 * cuts them into frames and raises an event named after the frame's code, which the fixture
 * collects in received. In the other direction the test reads what SendData wrote and unpacks it
 * by hand. The last tests feed the frame reader and the byte stream directly, without a
 * connection.
 */
#include <gtest/gtest.h>
#include <linux/sockios.h>
#include <netinet/in.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>
#include <zlib.h>

#include "engine/math/Random.h"
#include "engine/object/World.h"
#include "framework/core/events/EventCenter.h"
#include "framework/data/Crc16.h"
#include "framework/data/GameEncryption.h"
#include "framework/data/GameMemoryStream.h"
#include "framework/data/NetWorkSocket.h"
#include "framework/data/SocketFrame.h"

using namespace Module;

// A frame as the server makes it.
static std::string FromServer(uint16_t code, std::string message, bool compressed = false) {
    // The order matters: compress, then encrypt, then take the checksum of the encrypted bytes.
    // compressBound gives room for the worst case, and the text is cut to the size really used.
    if (compressed) {
        std::string packed(compressBound(message.size()), '\0');
        uLongf size = packed.size();
        compress(reinterpret_cast<Bytef*>(packed.data()), &size,
                 reinterpret_cast<const Bytef*>(message.data()), message.size());
        message = packed.substr(0, size);
    }
    std::string secret = GameEncryption::AESEncryptionByte(message);
    GameMemoryStream frame;
    // The length doesn't count its own two bytes: 2 for the code, 1 for the flag and 2 for the
    // checksum make the 5.
    frame.WriteUshort(uint16_t(secret.size() + 5));
    frame.WriteUshort(code);
    frame.WriteBool(compressed);
    frame.WriteUshort(Crc16::CalculateCrc16(secret));
    frame.WriteBytes(secret);
    return frame.ToArray();
}

class Socket : public testing::Test {
protected:
    Socket() {
        Log::Quiet(true);
        listener = socket(AF_INET, SOCK_STREAM, 0);
        // The port stays 0, so the system picks a free one, and getsockname reads it back for the
        // client.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 1);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        client = &SceneObject::Create("Connection").AddComponent<NetWorkSocket>();
        EXPECT_TRUE(client->Connect("127.0.0.1", ntohs(address.sin_port)));
        // The system completes the connection through the backlog, so Connect can return before
        // accept is called. The other way round, accept would wait forever in this single thread.
        server = accept(listener, nullptr, nullptr);
        // After thirty seconds a read gives up, so a message that never comes fails the test
        // instead of hanging it.
        timeval patience{30, 0};
        setsockopt(server, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        EventCenter::Register<uint16_t, std::string>(
            "7", [this](uint16_t, const std::string& text) { received.push_back(text); });
    }
    ~Socket() override {
        // The handler holds a pointer to this fixture, so it has to be gone before the fixture is.
        World::Clear();
        EventCenter::Clear();
        close(server);
        close(listener);
        Log::Quiet(false);
    }
    void Say(const std::string& bytes) {
        send(server, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        AwaitArrival();
    }
    void AwaitArrival() {
        // SIOCOUTQ counts the bytes the other side hasn't acknowledged yet. At 0 they lie in the
        // client's receive buffer, and the next OnFrame can find them.
        for (int left = 0; ioctl(server, SIOCOUTQ, &left) == 0 && left > 0;) usleep(100);
    }
    std::string Hear(size_t bytes) {
        std::string text(bytes, '\0');
        // Waits for the full count; after a timeout the missing bytes stay zero.
        recv(server, text.data(), bytes, MSG_WAITALL);
        return text;
    }
    int listener, server;
    Ref<NetWorkSocket> client;
    std::vector<std::string> received;
};

TEST_F(Socket, FramesArriveHoweverTheyAreCut) {
    std::string frames =
        FromServer(7, "first") + FromServer(7, std::string(5000, 'x'), true) + FromServer(7, "third");
    // Pieces of three bytes split lengths and headers as well as contents. The client reads after
    // every third piece, so it has to keep an unfinished frame from one OnFrame to the next.
    for (size_t at = 0; at < frames.size(); at += 3) {
        send(server, frames.data() + at, std::min<size_t>(3, frames.size() - at), MSG_NOSIGNAL);
        if (at % 9 == 0) client->OnFrame();
    }
    AwaitArrival();
    for (int i = 0; i < 4; i++) client->OnFrame();
    EXPECT_EQ(received, (std::vector<std::string>{"first", std::string(5000, 'x'), "third"}));
}

TEST_F(Socket, ABurstIsSpreadOverFrames) {
    std::string burst;
    for (int i = 0; i < 10; i++) burst += FromServer(7, std::to_string(i));
    Say(burst);
    client->OnFrame();
    // One OnFrame hands out six messages; the other four must wait for the next without being
    // lost.
    EXPECT_EQ(received.size(), 6u);
    client->OnFrame();
    EXPECT_EQ(received.size(), 10u);
}

TEST_F(Socket, MessagesReachTheServerWhole) {
    // The limit lies between these two: 200 bytes go as they are, 201 are compressed.
    std::string longest(200, 'a'), longer(201, 'a');
    client->SendData(longest);
    client->SendData(longer);
    for (auto& message : {longest, longer}) {
        // Frames to the server carry no code, so 3 bytes, flag and checksum, come before the
        // encrypted part.
        size_t length = GameMemoryStream(Hear(2)).ReadUshort();
        GameMemoryStream stream(Hear(length));
        bool compressed = stream.ReadBool();
        EXPECT_EQ(compressed, message.size() > 200);
        uint16_t checksum = stream.ReadUshort();
        std::string secret = stream.ReadBytes(length - 3), text = GameEncryption::AESDecryptionByte(secret);
        EXPECT_EQ(checksum, Crc16::CalculateCrc16(secret));
        // The compressed text isn't unpacked here; 0x78 is the byte a zlib stream usually begins
        // with.
        if (!compressed)
            EXPECT_EQ(text, message);
        else
            EXPECT_EQ(text[0], '\x78');
    }
    // Noise hardly shrinks, so it stays above the 65535 a two-byte length can tell. As many zeros
    // would have fitted after compression.
    std::string noise(70000, '\0');
    for (char& c : noise) c = char(Random::Range(0, 256));
    EXPECT_THROW(client->SendData(noise), std::length_error);
}

TEST_F(Socket, DamagedAndForeignBytesAreDropped) {
    std::string damaged = FromServer(7, "damaged");
    // Changes one bit of the encrypted part. The length is still right, so the client can find the
    // good frame behind it.
    damaged.back() ^= 1;
    Say(damaged + FromServer(7, "good"));
    client->OnFrame();
    EXPECT_EQ(received, std::vector<std::string>{"good"});
    // A length of 2 can't even hold the five header bytes, so the place of the next frame can't be
    // relied on. The valid one behind it isn't delivered either, and sending afterwards must not
    // throw.
    Say(std::string("\x02\x00\x01\x02\x03", 5) + FromServer(7, "after nonsense"));
    client->OnFrame();
    client->OnFrame();
    EXPECT_EQ(received.size(), 1u);
    client->SendData("into a closed connection");
}

TEST(SocketFrame, AnyBytesAreReadOrRefused) {
    Random::Seed(9);
    // The reader takes a frame without its length, so the checksum lies at bytes 3 and 4 and the
    // contents begin at 5.
    std::string good = FromServer(7, std::string(3000, 'x'), true).substr(2);
    for (int i = 0; i < 3000; i++) {
        std::string bytes = good.substr(0, size_t(Random::Range(0, int(good.size()) + 1)));
        // Changes up to three places. XOR with a value from 1 to 255 makes sure that each step
        // alters its byte.
        for (int k = Random::Range(0, 4); k > 0 && !bytes.empty(); k--)
            bytes[size_t(Random::Range(0, int(bytes.size())))] ^= char(Random::Range(1, 256));
        if (i % 2 && bytes.size() > 5) {  // a right checksum lets the rest be tried
            uint16_t sum = Crc16::CalculateCrc16(std::string_view(bytes).substr(5));
            bytes[3] = char(sum & 255);
            bytes[4] = char(sum >> 8);
        }
        // The answer doesn't matter here; the test is that no input throws or crashes.
        SocketFrame::MakeReceiveData(bytes);
    }
    std::string bomb =
        FromServer(7, std::string(100 << 20, '\0'), true);  // does not fit a frame, but the reader can't know
    // The zeros shrink to a tiny part of their 100 MiB, so the reader has to limit what it
    // unpacks, not just what it is given.
    EXPECT_FALSE(SocketFrame::MakeReceiveData(bomb.substr(2)));
}

TEST(GameMemoryStream, NumbersLieWithTheirLowestByteFirst) {
    GameMemoryStream stream;
    stream.WriteUshort(0x1234);
    stream.WriteInt(-2);
    stream.WriteDouble(0.5);
    stream.WriteUTF8String("灯");
    // 0x1234 lies as 34 12, and FE is the lowest byte of -2.
    EXPECT_EQ(stream.ToArray().substr(0, 3), "\x34\x12\xFE");
    stream.Position(0);
    EXPECT_EQ(stream.ReadUshort(), 0x1234);
    EXPECT_EQ(stream.ReadInt(), -2);
    EXPECT_EQ(stream.ReadDouble(), 0.5);
    EXPECT_EQ(stream.ReadUTF8String(), "灯");
    // Reading past the end gives empty or zero values, also for a half number: the missing high
    // byte of the lone 0x34 counts as 0.
    EXPECT_EQ(stream.ReadUTF8String(), "");
    EXPECT_EQ(GameMemoryStream("\x34").ReadUshort(), 0x34);
    EXPECT_FALSE(GameMemoryStream("\x02").ReadBool());
    // One byte more than a two-byte length can count.
    EXPECT_THROW(stream.WriteUTF8String(std::string(65536, 'a')), std::length_error);
}
