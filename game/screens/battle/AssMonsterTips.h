#pragma once

#include "engine/ui/PartTween.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/TeachingName.h"
#include "game/monsters/AttackMonster.h"

// A hint that slides in while somebody in sight could be struck down from behind: on the first difficulty,
// until the player closes it for good, has done it by himself, or has read it often enough.
class AssMonsterTips : public Component {
    LAMPLIT_OBJECT(AssMonsterTips, (Component), tipObj, what, closeBtn, hideTime, longest)

public:
    static constexpr bool bindsByName = true;
    Ref<PartTween> tipObj;
    Ref<Text> what;  // who it is: a bystander may kneel nearer
    Ref<UIBtnBase> closeBtn;
    float hideTime = 5;  // seconds that it stays at least, unless a fight begins
    float longest = 12;  // and at most: then it waits for another occasion

    bool showTip = false, isShow = false;

    void OnTeachingComplete(TeachingName lesson);
    void OnCloseBtn();
    void OnAssMonster();
    void OnStart() override;
    void OnAfterFrame() override;

private:
    bool Scan();
    static bool CanAss(const AttackMonster& monster);
    void NameHim();
    void Slide(bool in);

    std::string unaware;  // key of the name
    float m_time = 0, scanned = 0;
    bool lastState = false, isFight = false;
};
