#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "engine/render/Overlay.h"

namespace Engine {

// Draws the world as its cameras see it, then the canvases. Needs an open window with a GL context; without
// one it stays closed and drawing does nothing.
class Renderer {
public:
    static bool Open();  // false, and a line in the log, when the machine cannot draw
    static bool isOpen();
    static void Close();

    // The canvases' part of the coming picture.
    static void SetOverlay(std::vector<OverlayBatch> batches);
    // Reads a picture and hands it to the card before it is first drawn, which would hold up that frame.
    static void Send(Texture& texture);
    // The same without holding up any: other cores read, and each coming frame sends one that is read.
    static void SendSoon(Texture& texture);
    static bool hasSentAll();
    // Whether it may. Otherwise each is sent when it is drawn, in the same frame every time.
    static void sendsSoon(bool value);
    static void Draw();  // by the frame
    // A processor may still be at work on the last picture when the frame ends. Shows it if that is done by
    // then.
    static void ShowUntil(std::chrono::steady_clock::time_point end);
    static Pin<Texture> TakePicture();                 // of the game as it is now; absent while closed
    static bool SavePicture(const std::string& file);  // the same as PNG

    // 0 low, 1 middle, 2 high: the player's setting, switched while the game runs.
    static int quality();
    static void quality(int level);
    // Draws only every n-th frame while the game steps in each.
    static void drawInterval(int frames);

    static int batches();  // of the last picture

    struct Held {
        std::string what;
        size_t bytes;
    };
    static std::vector<Held> textures();  // the largest first
};

void AddRenderClasses();

}  // namespace Engine
