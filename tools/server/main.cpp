// The small game server, until it is ended:  gameserver [PORT]
// In a scripted run, "do GameServer http://127.0.0.1:PORT/5/game/" makes the game use it.

#include <cstdio>
#include <cstdlib>

#include "GameServer.h"

int main(int count, char** words) {
    GameServer server(count > 1 ? std::atoi(words[1]) : 0);
    std::printf("%s\n", server.url().c_str());
    std::fflush(stdout);
    while (true) server.Serve(-1);
}
