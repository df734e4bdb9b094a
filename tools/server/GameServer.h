#pragma once

#include <functional>
#include <map>
#include <string>

// A small game server on this machine, for tests and scripted runs: it knows visitors, gift codes and which
// activities are on. One request after the other.
class GameServer {
public:
    explicit GameServer(int port = 0);  // 0: any free one
    ~GameServer();

    int port() const { return number; }
    std::string url() const { return "http://127.0.0.1:" + std::to_string(number) + "/5/game/"; }

    struct Request {
        std::string method, path, authorization;
        std::map<std::string, std::string> fields;
    };
    // What it says; by default, as below. May be another for each test.
    std::function<std::string(const Request&)> answer = Answer;
    static std::string Answer(const Request& request);

    // Answers whoever asks within that time. False when nobody did.
    bool Serve(int milliseconds);

private:
    int socket = -1, number = 0;
};
