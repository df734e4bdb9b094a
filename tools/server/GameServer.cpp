/*
 * Answers HTTP requests on the loopback address, one connection at a time. The constructor opens
 * the listening socket, and nothing is answered until Serve is called: it waits, accepts one
 * client, has Read turn the bytes into a Request, passes that to the replaceable answer function
 * and sends the text back. The query and the body end up in the same map of fields.
 */
#include "GameServer.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

GameServer::GameServer(int port) : socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(uint16_t(port));
    socklen_t size = sizeof address;
    int reuse = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof reuse);
    // With port 0 the system picks one, so the address is read back to learn the number that url()
    // hands out.
    if (bind(socket, reinterpret_cast<sockaddr*>(&address), size) || listen(socket, 16) ||
        getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size))
        throw std::runtime_error("no server on port " + std::to_string(port));
    number = ntohs(address.sin_port);
}

GameServer::~GameServer() {
    close(socket);
}

// Turns "a%20b+c" into "a b c". A percent sign without two characters after it stays as it is.
static std::string Decoded(const std::string& text) {
    std::string result;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] == '%' && i + 2 < text.size())
            result += char(std::strtol(text.substr(i + 1, 2).c_str(), nullptr, 16)), i += 2;
        else
            result += text[i] == '+' ? ' ' : text[i];
    }
    return result;
}

// Pieces without an equals sign are skipped: "a=1&b&c=2" gives a and c. A name that comes twice
// keeps its last value.
static void ReadFields(const std::string& text, std::map<std::string, std::string>& fields) {
    for (size_t begin = 0; begin < text.size();) {
        size_t end = std::min(text.find('&', begin), text.size()), equal = text.find('=', begin);
        if (equal < end)
            fields[Decoded(text.substr(begin, equal - begin))] =
                Decoded(text.substr(equal + 1, end - equal - 1));
        begin = end + 1;
    }
}

static std::string Header(const std::string& head, const std::string& name) {
    size_t begin = head.find("\r\n" + name + ": ");
    if (begin == head.npos) return "";
    // Past the line break before the name and the colon and space after it, two characters each.
    begin += name.size() + 4;
    return head.substr(begin, head.find("\r\n", begin) - begin);
}

static GameServer::Request Read(int client) {
    std::string text;
    size_t body = std::string::npos;
    char part[4096];
    // Reads on until the blank line is there, then until the body is as long as announced; without
    // a Content-Length that is 0. A client that hangs up ends the loop early.
    while (body == text.npos ||
           text.size() < body + size_t(std::atoi(Header(text, "Content-Length").c_str()))) {
        ssize_t count = recv(client, part, sizeof part, 0);
        if (count <= 0) break;
        text.append(part, size_t(count));
        if (size_t end = text.find("\r\n\r\n"); end != text.npos) body = end + 4;
    }
    GameServer::Request request;
    size_t space = text.find(' '), end = text.find(' ', space + 1);
    if (body == text.npos || end == text.npos) return request;
    request.method = text.substr(0, space);
    std::string target = text.substr(space + 1, end - space - 1);
    request.path = target.substr(0, target.find('?'));
    if (request.path.size() < target.size())
        ReadFields(target.substr(request.path.size() + 1), request.fields);
    // After the query, so a field in the body replaces one of the same name there.
    ReadFields(text.substr(body), request.fields);
    request.authorization = Header(text.substr(0, body), "Authorization");
    return request;
}

std::string GameServer::Answer(const Request& request) {
    auto ends = [&](const std::string& path) { return request.path == "/5/game/api/v1/" + path; };
    if (ends("user/login"))
        return R"({"code": 200, "expire": 4102444800, "token": "visitor-token", "userId": "visitor-1"})";
    if (ends("activity/config")) return R"({"code": 200, "data": {"open": true}})";
    if (ends("activity/redeem")) {
        auto code = request.fields.find("code");
        if (code != request.fields.end() && code->second == "LANTERN8")
            return R"({"code": "200", "data": {"idRewards": [{"id": 20002, "count": 100}, {"id": 20032, "count": 3}]}})";
        return R"({"code": 404})";
    }
    return "404 page not found";
}

bool GameServer::Serve(int milliseconds) {
    pollfd waiting{socket, POLLIN, 0};
    if (poll(&waiting, 1, milliseconds) <= 0) return false;
    int client = accept(socket, nullptr, nullptr);
    if (client < 0) return false;
    std::string text = answer(Read(client));
    // The status is 200 for any answer; a refusal shows in the text alone.
    std::string reply = "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(text.size()) +
                        "\r\nConnection: close\r\n\r\n" + text;
    // Without MSG_NOSIGNAL a client that has already gone would end the process by a signal.
    send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
    close(client);
    return true;
}
