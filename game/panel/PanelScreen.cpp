/*
 * Runs an ImGui context as one graphic of the engine's own UI. Each frame OnFrame feeds it the
 * screen size, pointer, wheel, keys and typed text and lets Sections build the windows; Draw then
 * hands the finished triangles to the Brush. The context and the letters' texture are made in
 * OnCreated and dropped in OnDestroyed, and both OnFrame and Draw need them. ImGui counts y from
 * the top, so the pointer is flipped on its way in and the corners on their way out.
 */
#include "game/panel/PanelScreen.h"

#include <imgui.h>

#include <filesystem>

#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "engine/input/Input.h"
#include "engine/object/Classes.h"
#include "engine/object/World.h"
#include "engine/platform/Screen.h"
#include "engine/time/Time.h"
#include "engine/ui/Font.h"
#include "game/panel/Sections.h"

using namespace Engine;

static Pin<Texture> letters;

static constexpr std::pair<ImGuiKey, const char*> keys[] = {
    {ImGuiKey_Tab, "Tab"},
    {ImGuiKey_LeftArrow, "Left"},
    {ImGuiKey_RightArrow, "Right"},
    {ImGuiKey_UpArrow, "Up"},
    {ImGuiKey_DownArrow, "Down"},
    {ImGuiKey_Home, "Home"},
    {ImGuiKey_End, "End"},
    {ImGuiKey_Delete, "Delete"},
    {ImGuiKey_Backspace, "Backspace"},
    {ImGuiKey_Enter, "Return"},
    {ImGuiKey_Escape, "Escape"},
    {ImGuiKey_A, "A"},
    {ImGuiKey_C, "C"},
    {ImGuiKey_V, "V"},
    {ImGuiKey_X, "X"},
};

// The panel's own letters, and the game's for Chinese.
static void AddLetters(ImFontAtlas& fonts) {
    // The default font has to come first: MergeMode adds to the font before it, and only the
    // characters that one lacks.
    fonts.AddFontDefault();
    auto body = Assets::Get<Font>("Fonts/Body.asset");
    if (!body || body->files.empty() || !std::filesystem::exists(body->files[0])) return;
    ImFontConfig more;
    more.MergeMode = true;
    more.OversampleH = 1;  // there are 20,000
    fonts.AddFontFromFileTTF(body->files[0].c_str(), 13, &more, fonts.GetGlyphRangesChineseFull());
}

static void TellKeys(ImGuiIO& io) {
    auto isDown = [](const char* key) {  // also what was let go in the same frame
        return Input::isDown(key) || Input::wentDown(key);
    };
#if IMGUI_VERSION_NUM < 18700  // Debian 12
    io.KeyCtrl = isDown("Left Ctrl");
    // Each key is mapped to its own number, and the inner assignment gives the index into
    // KeysDown.
    for (auto [key, name] : keys) io.KeysDown[io.KeyMap[key] = key] = isDown(name);
#else
    io.AddKeyEvent(ImGuiMod_Ctrl, isDown("Left Ctrl"));
    for (auto [key, name] : keys) io.AddKeyEvent(key, isDown(name));
#endif
}

void PanelScreen::OnCreated() {
    ImGui::CreateContext();
    auto& io = ImGui::GetIO();
    // Keeps ImGui from writing imgui.ini, so windows stay where they were dragged only as long as
    // the context lives.
    io.IniFilename = nullptr;
    // A triangle has one colour.
    ImGui::GetStyle().AntiAliasedFill = ImGui::GetStyle().AntiAliasedLines = false;
    // A screen 1800 pixels high doubles the letters; at 900 or less they keep their size.
    io.FontGlobalScale = std::max(1.0f, float(Screen::height()) / 900);
    AddLetters(*io.Fonts);
    unsigned char* pixels = nullptr;
    int width = 0, height = 0;
    // This builds the atlas, so all fonts must have been added by now.
    io.Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
    letters = Texture::Create(width, height, {pixels, pixels + size_t(width) * size_t(height) * 4});
}

void PanelScreen::OnDestroyed() {
    ImGui::DestroyContext();
    letters = nullptr;
}

void PanelScreen::OnDisabled() {
    Graphic::OnDisabled();
    // OnFrame may have left this on for a text field that had the focus when the panel closed.
    Input::Listen(false);
}

void PanelScreen::OnFrame() {
    auto& io = ImGui::GetIO();
    io.DisplaySize = {float(Screen::width()), float(Screen::height())};
    // ImGui wants a time above zero, so a frame that took none counts as a millisecond.
    io.DeltaTime = std::max(Time::unscaledDeltaTime(), 0.001f);
    Vector2 mouse = Input::pointer();
    io.MousePos = {mouse.x, float(Screen::height()) - mouse.y};
    io.MouseDown[0] = !Input::touches().empty();
    io.MouseWheel = Input::wheelTurned().y;
    TellKeys(io);
    io.AddInputCharactersUTF8(Input::typedText().c_str());
    ImGui::NewFrame();
    Sections::Show(*this);
    ImGui::Render();
    Input::Listen(io.WantTextInput);
}

void PanelScreen::Draw(Brush& brush, const Rect&) {
    auto* drawn = ImGui::GetDrawData();
    // Before the first Render there is nothing to draw.
    if (!drawn) return;
    for (int i = 0; i < drawn->CmdListsCount; i++) {
        auto& list = *drawn->CmdLists[i];
        auto corner = [&](unsigned index) -> const ImDrawVert& {
            return list.VtxBuffer[list.IdxBuffer[int(index)]];
        };
        auto place = [](const ImDrawVert& one) {
            return Brush::Corner{{one.pos.x, float(Screen::height()) - one.pos.y}, {one.uv.x, one.uv.y}};
        };
        for (auto& command : list.CmdBuffer) {
            auto& clip = command.ClipRect;
            Shade shade;
            // ClipRect holds two corners, the clip a corner and a size: 10, 20, 110, 70 becomes
            // 10, 20, 100, 50.
            shade.clip = {clip.x, clip.y, clip.z - clip.x, clip.w - clip.y};
            brush.Begin(Matrix(), shade, OverlayBatch::Blend::Normal);  // in pixels
            for (unsigned at = command.IdxOffset; at < command.IdxOffset + command.ElemCount; at += 3) {
                // The first corner's colour stands for all three. Smoothed edges would need
                // corners that fade out, which is why OnCreated turns them off.
                auto color = ImGui::ColorConvertU32ToFloat4(corner(at).col);
                brush.Fan(letters, {place(corner(at)), place(corner(at + 1)), place(corner(at + 2))},
                          {color.x, color.y, color.z, color.w});
            }
            brush.End();
        }
    }
}

void PanelKey::OnFrame() {
    if (Input::wentDown("F1")) view->SetActive(!view->activeSelf());
}

void AddPanel() {
    Classes::Add<PanelScreen, PanelKey>();
}

void OpenPanel() {
    auto panel = Assets::Get<Template>("UI/Panel.prefab");
    // Without the template the log is not gathered either.
    if (!panel) return;
    auto& console = panel->Instantiate();
    console.name = "Console";
    World::Keep(console);
    Sections::Listen();
}
