#include "framework/data/NetWorkSocket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "framework/core/events/EventCenter.h"
#include "framework/core/run/GameDebug.h"
#include "framework/data/SocketFrame.h"

namespace Module {

static constexpr int readsAFrame = 6;
static constexpr int partsAFrame = 64;  // of a server that sends without a pause, the rest waits

Pin<AsyncLoadProcess> NetWorkSocket::Init(const std::string& IP, int Port) {
    Connect(IP, Port);
    auto process = New<AsyncLoadProcess>();
    process->SetComplete();
    return process;
}

bool NetWorkSocket::Connect(const std::string& ip, int port) {
    if (m_Server >= 0) return false;
    m_sending.clear();
    m_receiveStream.clear();
    m_ReceiveQueue.clear();
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    timeval patience{5, 0};
    m_Server = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    setsockopt(m_Server, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
    bool numeric = inet_pton(AF_INET, ip.c_str(), &address.sin_addr) == 1;
    if (!numeric || connect(m_Server, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) {
        GameDebug::LogError("连接失败", numeric ? std::strerror(errno) : "no numeric address");
        OnClose();
        return false;
    }
    fcntl(m_Server, F_SETFL, O_NONBLOCK);
    return true;
}

void NetWorkSocket::OnClose() {
    if (m_Server < 0) return;
    shutdown(m_Server, SHUT_RDWR);
    close(m_Server);
    m_Server = -1;
}

void NetWorkSocket::SendData(const std::string& buffer) {
    m_sending += SocketFrame::MakeSendData(buffer);
    Send();
}

void NetWorkSocket::Send() {
    while (m_Server >= 0 && !m_sending.empty()) {
        ssize_t sent = send(m_Server, m_sending.data(), m_sending.size(), MSG_NOSIGNAL);
        if (sent > 0)
            m_sending.erase(0, size_t(sent));
        else if (errno == EAGAIN || errno == EWOULDBLOCK)
            return;
        else if (errno != EINTR)
            return OnClose();
    }
}

void NetWorkSocket::Receive() {
    char part[2048];
    for (int parts = 0; m_Server >= 0 && parts < partsAFrame; parts++) {
        ssize_t received = recv(m_Server, part, sizeof part, 0);
        if (received > 0) {
            m_receiveStream.append(part, size_t(received));
            SplitPackages();
        } else if (received < 0 && (errno == EAGAIN || errno == EWOULDBLOCK)) {
            return;
        } else if (received == 0 || errno != EINTR) {
            return OnClose();
        }
    }
}

void NetWorkSocket::SplitPackages() {
    constexpr size_t shortest = 5;  // code, flag and checksum
    size_t begin = 0;
    while (m_receiveStream.size() - begin > 2) {
        size_t length = uint8_t(m_receiveStream[begin]) | size_t(uint8_t(m_receiveStream[begin + 1])) << 8;
        if (length < shortest) {
            GameDebug::LogError("the server sends no frames of this protocol, the connection is closed");
            m_receiveStream.clear();
            return OnClose();
        }
        if (m_receiveStream.size() - begin < length + 2) break;
        m_ReceiveQueue.push_back(m_receiveStream.substr(begin + 2, length));
        begin += length + 2;
    }
    m_receiveStream.erase(0, begin);
}

void NetWorkSocket::HandOver() {
    // Looks into an empty queue count, too: after quiet frames a burst begins with fewer messages.
    while (m_ReceiveCount < readsAFrame) {
        m_ReceiveCount++;
        if (m_ReceiveQueue.empty()) return;
        std::string bytes = std::move(m_ReceiveQueue.front());
        m_ReceiveQueue.pop_front();
        if (auto frame = SocketFrame::MakeReceiveData(bytes))
            EventCenter::Dispatch<uint16_t, std::string>(std::to_string(frame->code), frame->code,
                                                         frame->message);
        else
            GameDebug::LogError("a damaged frame of ", bytes.size(), " bytes was dropped");
    }
    m_ReceiveCount = 0;
}

void NetWorkSocket::OnFrame() {
    Receive();
    Send();
    HandOver();
}

}  // namespace Module
