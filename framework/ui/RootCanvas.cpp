/*
 * Turns the screen's pixels into reference units, held upright or not, and does so again when the
 * pixel size changes.
 */
#include "framework/ui/RootCanvas.h"

#include <cmath>

#include "engine/platform/Screen.h"
#include "engine/ui/Canvas.h"

namespace Module {

static constexpr float wide = 16 / 9.0f;

void RootCanvas::ResetCanvas() {
    width = Screen::width(), height = Screen::height();
    float longer = float(std::max(width, height)), shorter = float(std::min(width, height));
    bool isWide = longer / shorter >= wide;
    // 2400 by 1080 is wider than 16:9 and gives 2400 by 1080; 1024 by 768 gives 1920 by 1440.
    Width = isWide ? longer / shorter * 1080 : 1920;
    Height = isWide ? 1080 : shorter / longer * 1920;
    Rect safe = Screen::safeArea();
    // Keeps a zero or infinite size out of the division below; SafeWidth is then 1920.
    bool known = std::isfinite(safe.width) && std::isfinite(safe.height) && safe.width > 0 && safe.height > 0;
    float safeLonger = std::max(safe.width, safe.height), safeShorter = std::min(safe.width, safe.height);
    SafeWidth = isWide && known ? std::ceil(safeLonger / safeShorter * Height) : 1920;
}

void RootCanvas::OnFrame() {
    if (width == Screen::width() && height == Screen::height()) return;
    ResetCanvas();
}

void CanvasFiter::Fit() {
    if (auto canvas = sceneObject().GetComponent<Canvas>()) canvas->match = Screen::aspect() > wide ? 1 : 0;
}

}  // namespace Module
