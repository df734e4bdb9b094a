#pragma once

#include <deque>
#include <string>

#include "engine/object/Component.h"
#include "framework/core/waits/AsyncLoadProcess.h"

namespace Module {

// A connection to a server that speaks the game's binary protocol. Each message that comes is an event under
// its protocol code: EventCenter::Register<uint16_t, std::string>("1024", …). A few are handed over in each
// frame.
class NetWorkSocket : public Component {
    LAMPLIT_OBJECT(NetWorkSocket, (Component))

public:
    ~NetWorkSocket() override { OnClose(); }

    Pin<AsyncLoadProcess> Init(const std::string& IP, int Port);  // complete at once, whatever came of it
    bool Connect(const std::string& ip, int port);                // a numeric address; waits for the answer
    void SendData(const std::string& buffer);
    void OnClose();

    void OnFrame() override;
    void OnDestroyed() override { OnClose(); }

private:
    void Receive();
    void SplitPackages();
    void Send();
    void HandOver();

    int m_Server = -1;
    std::string m_sending;        // framed messages, in order
    std::string m_receiveStream;  // not yet split
    std::deque<std::string> m_ReceiveQueue;
    int m_ReceiveCount = 0;
};

}  // namespace Module
