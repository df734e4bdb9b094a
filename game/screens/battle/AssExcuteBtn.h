#pragma once

#include <map>

#include "framework/core/loading/IPoolObject.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/IMonster.h"

// Hovers over a monster that can be killed silently, or executed: a mark from afar, a button within reach.
class AssExcuteBtn : public Component, public IPoolObject {
    LAMPLIT_OBJECT(AssExcuteBtn, (Component), isAssBtn, btnBase, point)

public:
    static constexpr bool bindsByName = true;
    bool isAssBtn = true;  // else of executions
    Ref<UIBtnBase> btnBase;
    Ref<SceneObject> point;  // the mark
    Ref<IMonster> monster;

    void UpdateNode();
    void SetBtnPos();
    void OnClick();
    void ResetBtn();

    void OnCreated() override;
    void ReturnToPool() override { monster = nullptr; }
};

// One such button for each monster that allows it at present.
class AssExcuteBtnNode : public Component {
    LAMPLIT_OBJECT(AssExcuteBtnNode, (Component), isAssNode, assetPath)

public:
    bool isAssNode = true;
    std::string assetPath = "UI/GameUI/AssBtn.prefab";

    Ref<AssExcuteBtn> GetFirstBtn() const;

    void OnStart() override;
    void OnAfterFrame() override;

private:
    bool Allows(const IMonster& monster) const { return isAssNode ? monster.canAss() : monster.canExc(); }
    void RefeshAllMonster();
    void RefeshDic();
    void TryAddMonster(const Ref<IMonster>& monster);
    void TryRemoveMonster(const Ref<IMonster>& monster);
    void OnMonsterTimeline(const Ref<IMonster>& monster, TimeLineType) { TryRemoveMonster(monster); }

    std::map<Ref<IMonster>, Ref<AssExcuteBtn>> assMonsterDic;  // absent while it is being fetched
};
