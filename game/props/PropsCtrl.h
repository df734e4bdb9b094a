#pragma once

#include "game/flow/BattleSystem.h"
#include "game/flow/TaskNode.h"
#include "game/props/PropsCreator.h"

class LookPoint;

struct CountDownSave {
    LAMPLIT_DESCRIBE(CountDownSave, (), creatorId, countdown)
    int creatorId = 0;
    float countdown = 0;
};

// The things of a level: all are there when a node begins, and all are saved together.
class PropsCtrl : public BattleSystem {
    LAMPLIT_OBJECT(PropsCtrl, (BattleSystem), loadPros)

public:
    static constexpr const char *countListKey = "PropCountList", *popupedPropKey = "popupedPropKey";

    Pin<RunTimeAction> loadPros;
    std::vector<int> propPopupedMarkList;  // items that a popup has shown in this level
    std::vector<CountDownSave> countDownList;

    void PopupedMark(int id) { propPopupedMarkList.push_back(id); }
    bool IsPopuped(int id) const;
    void AddCountDownCreator(const CountDownSave& countDown);
    bool HaveCountDownCreator(int id) const;

    // The prompt of a point: the battle screen shows it (true, and calls back once it is there) or puts it
    // away.
    using Told = std::function<void()>;
    static inline Event<bool, const Ref<LookPoint>&, const Told&> onShowLookPoint;
    static void OnShowLookPoint(bool show, const Ref<LookPoint>& point, const Told& callBack) {
        onShowLookPoint(show, point, callBack);
    }

    void OnNodeEnter(NodeBase& node, EnterNodeType enterType) override;
    void Save() override;

private:
    void LoadPros();
    void ReadLists();

    Ref<TaskNode> node;
    EnterNodeType enterType{};
};
