#pragma once

#include "engine/time/Method.h"
#include "framework/core/run/GameEntry.h"
#include "framework/core/waits/RunTimeSequence.h"
#include "framework/kit/RenderFeatures.h"
#include "game/flow/BattleTypes.h"

// The entry of the game, in the start scene: it starts everything, one step after another, opens the first
// screen, and drives every frame from then on.
class GamePlay : public GameEntry<GamePlay> {
    LAMPLIT_OBJECT(GamePlay, (GameEntry<GamePlay>), firstGame, GMUI, debugManager, renderData)

public:
    bool firstGame = true;  // no level has placed the player in this run yet
    bool GMUI = true;       // developer aids; --developer turns them on, the start scene off
    Ref<SceneObject> debugManager;
    Ref<RenderData> renderData;  // the game's looks, of which scenes and death switch some on and off

    // All rooms have added their classes, so what is still missing is a mistake that the log tells. Tests do
    // without some.
    static inline bool isWhole = false;

    // A step of the start that lives in a room above. The order is that of GamePlay.cpp. The step gets the
    // shared process, calls Reset when it must be waited for, and SetComplete when it is done.
    using Step = std::function<void(const Pin<AsyncLoadProcess>&)>;
    static void AddStep(const std::string& name, Step step);

    void ChangeLanguage();  // between the two

    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override;
    void Back() override;
    void OnPause() override;
    void OnContinue() override;

private:
    static void TellState();  // to scripted runs
    static void TellMissing();
    Method StartRoutine();
    void Prepare();
    void StartGame();
    void ShiMing(const Pin<RunTimeSequence>& sequence);     // the real-name check
    void FangChenMi(const Pin<RunTimeSequence>& sequence);  // the time that minors may play
    void AppStartUI();
    void KeepProgress();
};
