#pragma once

#include "engine/animation/Animator.h"
#include "game/props/things/SimpleProps.h"

// A revival lantern: home. Whoever lights it rests there, wakes there after a death, and can come back to it
// by the map. Once lit it stays so.
//     {"template": "Props/Placed.prefab", "name": "Lantern", "with": {"id": 60, "model": "FuHuoDengLong"}}
class FuHuoDengLongProp : public RestingPlace {
    LAMPLIT_OBJECT(FuHuoDengLongProp, (RestingPlace), loadSceneList, playerRevivePoint, deng_liang, deng_mie,
                   anim, restView)

public:
    static constexpr const char* reviveKey = "LastDengLongPos";
    using Answer = std::function<void(const Ref<Transform>&)>;

    std::vector<std::string> loadSceneList;  // before somebody is put here: "+Scenes_02_Night"
    Ref<Transform> playerRevivePoint;        // directly below the lantern
    Ref<SceneObject> deng_liang, deng_mie;   // seen while it is lit, and while it is not
    Ref<Animator> anim;                      // the scene in which the player lights it moves this
    Ref<SceneObject> restView;               // a camera on it and its surroundings, behind its screen

    // Of the level. Absent when there is none.
    static Ref<FuHuoDengLongProp> GetDenglongByCreatorId(int creatorId);
    static std::vector<Ref<FuHuoDengLongProp>> GetAllDenglong();
    static int GetLastReviveDenglong();  // where the player was last; 0: nowhere yet
    // The place where the dead wake, with its scenes loaded; absent without a lantern.
    static void Revive(Answer callback);
    static void Teleport(int id);
    static void HeiWuChangInteract();  // who jumps down the well finds it lit
    static void EditorUnlockAllDenglong();

    bool IsOpen() const;
    void ChangeToOn(bool on);  // the light spreads when it wasn't lit yet
    void OpenDenglong(bool fromTeleport);
    void ShowRestView(bool isShown);
    virtual void Record();  // from now on the player wakes here

    std::string tips() const override;
    void OnInteractive() override;
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;
    void OnDestroyed() override;

protected:
    void Store();
    Method SaveNextFrame();

private:
    void Show(bool lit);
    void Spread();
    void Light();
    Method OpenScreen();
    void LoadScenes(std::function<void()> callback);
    Method Arrive();

    bool isArriving = false;
    Vector3 restHome;  // of the view, when there is room
};

// One that only the level switches on: the old woman's, who tells her story to those who wake there.
class FuHuoDengLongProp2 : public FuHuoDengLongProp {
    LAMPLIT_OBJECT(FuHuoDengLongProp2, (FuHuoDengLongProp))

public:
    bool canInteractive() const override { return false; }
    void Record() override;
    void OnRunPerformance(const LevelAction& action) override;
};
