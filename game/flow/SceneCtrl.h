#pragma once

#include "engine/render/Atmosphere.h"
#include "engine/time/Method.h"
#include "engine/ui/Sprite.h"
#include "game/flow/BattleSystem.h"
#include "game/flow/TaskNode.h"

// The scenes that make up the world of a level, beside the battle scene: they are added and removed while it
// is played, one change after another. Also its fog, its sky and each node's music.
class SceneCtrl : public BattleSystem {
    LAMPLIT_OBJECT(SceneCtrl, (BattleSystem), loadScene, LoadComplete)

public:
    Pin<RunTimeAction> loadScene;     // the scenes that the entered node names
    Pin<RunTimeAction> LoadComplete;  // closes the loading screen

    std::vector<std::string> currScene;  // added by this system, in their order
    bool isLoad = false;                 // a change is under way: nobody should be put anywhere meanwhile

    // "+Scenes_01_Night" adds, "+*Scenes_01_Night" also makes it the one that receives new objects,
    // "-Scenes_01_Day" removes; others are ignored.
    void ChangeScene(const std::vector<std::string>& changeList, std::function<void()> callback = nullptr);
    Method ChangeScene(std::vector<std::string> addScene, std::vector<std::string> removeScene,
                       std::function<void()> callback);
    // What the node says about its scenes, before somebody is put there. There a name without a mark is
    // added.
    void ChangeScene(const TaskNode& node, std::function<void()> callback);

    void SwitchFog(const Ref<TaskNode>& node, int index, float fadeTime);
    void SwitchSkyBox(const std::string& name);    // empty: a bare sky
    void BakeNav(std::function<void()> callback);  // the ground to walk on, after a change of scenery

    void StartBattle(EnterNodeType enterType) override;
    void OnNodeEnter(NodeBase& node, EnterNodeType enterType) override;
    void ExitBattle(OutGameStation station) override;
    void Save() override;

private:
    void LoadNodeScenes();
    void Enter(const std::string& scene);  // its air comes little by little to whoever sees the change
    void CloseLoading();

    Ref<Atmosphere> comes;  // and this is the air that it comes to
    Air air;
    std::vector<Pin<SpriteAtlas>> pictures;  // of the player's screen, sent while nobody sees the level
};
