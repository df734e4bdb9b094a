/*
 * Starts the program, runs it and gives back its exit code. The options are parsed and the data
 * folder is claimed first, inside one try, so a failure there ends with code 2 before any asset
 * root, stage or class is set up. The first scene is asked for once the classes have been added,
 * and Stage::Run then gives the code that is returned after Stage::Close.
 */
#include <cstdio>

#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Scenes.h"
#include "engine/input/Window.h"
#include "engine/loop/Stage.h"
#include "engine/platform/Storage.h"
#include "framework/core/CoreClasses.h"
#include "framework/data/DataClasses.h"
#include "framework/kit/KitClasses.h"
#include "framework/ui/UIClasses.h"
#include "game/autoplay/Autoplay.h"
#include "game/data/GameDataClasses.h"
#include "game/flow/FlowClasses.h"
#include "game/flow/GamePlay.h"
#include "game/growth/GrowthClasses.h"
#include "game/lessons/LessonsClasses.h"
#include "game/monsters/MonstersClasses.h"
#include "game/panel/PanelScreen.h"
#include "game/player/PlayerClasses.h"
#include "game/progression/ProgressionClasses.h"
#include "game/props/PropsClasses.h"
#include "game/samples/AgentSample.h"
#include "game/samples/PlayerSample.h"
#include "game/samples/ScreensSample.h"
#include "game/screens/ScreensClasses.h"
#include "game/store/StoreClasses.h"

using namespace Engine;

int main(int count, char** words) {
    Options options;
    bool isPlayer = false;  // who has no terminal before him
    try {
        options = Options::Parse(count, words);
        // Set only after Parse has come back, so words that can't be parsed are reported on stderr
        // alone, without Window::Tell.
        isPlayer = !options.headless && options.script.empty();
        // Help goes out before the claim, so it can be printed while another running game holds
        // the data.
        if (options.help) {
            std::printf("Lamplit\n\n%s", Options::Help().c_str());
            return 0;
        }
        if (!Storage::Claim(options.data))
            throw std::runtime_error("The game is running already, with the data in " +
                                     Storage::folder().string() + "\n游戏已经开着了，用的是同一份数据。");
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "lamplit: %s\n", fault.what());
        if (isPlayer) Window::Tell("Lamplit", fault.what());
        return 2;
    }
    Assets::AddRoot(InBuild("bundles"));  // what the build made of content/
    Assets::AddRoot(InCheckout("content/bundles"));
    Stage::Open(options);
    Module::AddCoreClasses();
    Module::AddDataClasses();
    Module::AddKitClasses();
    Module::AddUIClasses();
    AddGameDataClasses();
    AddFlowClasses();
    AddProgressionClasses();
    AddPlayerClasses();
    AddPropsClasses();
    AddMonstersClasses();
    AddGrowthClasses();
    AddStoreClasses();
    AddScreenClasses();
    AddLessonsClasses();
    Samples::AddScreensSample();
    Samples::AddAgentSample();
    Samples::AddPlayerSample();
    Autoplay::AddAutoplay();
    AddPanel();
    GamePlay::isWhole = true;
    // Without a scene option it is "Start". A scene that can't be loaded quits with code 1; the
    // panel waits for a scene that has loaded, and also needs the developer option and a window.
    Scenes::Load(options.scene.empty() ? "Start" : options.scene, false, [](bool loaded) {
        if (!loaded) return Stage::Quit(1);
        if (Stage::options().developer && Stage::hasWindow()) OpenPanel();
    });
    int code = Stage::Run();
    Stage::Close();
    return code;
}
