#pragma once

#include <deque>

#include "engine/time/Method.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/flow/Damage.h"
#include "game/flow/MonsterTypes.h"
#include "game/flow/TextTipType.h"
#include "game/screens/battle/GameUIEffect.h"

class GameUI;
class Monster;
class MonsterPart;

// One thing to tell; others wait behind it.
struct PropInfo {
    Pin<Sprite> sp{};     // absent: words alone
    std::string str{};    // the line
    int arg = 0;          // souls before this gain,
    float count = 0;      // and how many it brings
    std::string sound{};  // when it is shown
};

// What happens, told at the edge of the picture: things and souls that were got, what is lacking, the
// chapter, and whom the player has laid to rest.
class GameUITips : public Component {
    LAMPLIT_OBJECT(GameUITips, (Component), textTips, propIcon, propText, propTip, porpTipTime, soulText,
                   soulAddText, soulTip, soulTipTime, chapterTip, chapterText, winBossUI)

public:
    static constexpr bool bindsByName = true;
    std::vector<Ref<GameUIEffect>> textTips;  // for each TextTipType
    Ref<Image> propIcon;
    Ref<Text> propText;
    Ref<SceneObject> propTip;
    float porpTipTime = 1;
    Ref<Text> soulText, soulAddText;
    Ref<SceneObject> soulTip;  // there from the first soul on
    float soulTipTime = 1;
    Ref<GameUIEffect> chapterTip;
    Ref<Text> chapterText;
    std::string winBossUI;  // the banner
    Ref<GameUI> gameui;     // around it

    void GetProp(const Pin<Sprite>& icon, float amount, const std::string& name);
    void GetSoul(const Pin<Sprite>&, float amount);
    void ShowTextTip(TextTipType type);
    void PiaoZi(const std::string& key);
    void PiaoZi1(const std::string& key, const std::string&);
    void ShowWinBossUI();
    void KillMonster(const Ref<Monster>& monster, const Ref<MonsterPart>&, DeadType, const Damage&);

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void ShowPorpTip();
    void ShowSoulTip();
    void CountSouls(float seconds);
    void Say();
    void KeepOffFaces();
    Method WinBossPause();

    std::deque<PropInfo> propInfos, soulInfos;  // the first one is shown
    float propTime = 0, soulTime = 0;           // since when
    float countFrom = 0, countTo = 0, countTime = 0;
    bool isPausing = false;  // for a boss that died
    bool isBannerComing = false;
    Ref<GameUIEffect> banner;
    std::string said;            // by the level
    bool isSayingLater = false;  // once the banner or the scene is gone
    bool isSaidLow = false;      // below the middle
    float height = 0;            // at which it is said else
};
