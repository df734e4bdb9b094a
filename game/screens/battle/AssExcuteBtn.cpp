/*
 * Keeps a button over each monster that can be killed silently or executed. AssExcuteBtnNode runs
 * once a frame: it first adds entries for monsters that newly allow it, then drops stale ones,
 * moves the rest and decides which button names its key. Buttons are loaded asynchronously, so an
 * entry in assMonsterDic stands empty until its button arrives. A button belongs to the pool and
 * goes back there when its monster leaves the map.
 */
#include "game/screens/battle/AssExcuteBtn.h"

#include "framework/core/events/EventKeys.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/monsters/Monster.h"
#include "game/player/Player.h"
#include "game/screens/battle/BattleControl.h"
#include "game/screens/battle/BattleScreen.h"
#include "game/screens/battle/UIInteractionNode.h"

void AssExcuteBtn::OnCreated() {
    if (!btnBase) btnBase = sceneObject().GetComponent<UIBtnBase>();
    if (btnBase) btnBase->AddListener({this, &AssExcuteBtn::OnClick});
}

// Called by the node, not by the button's own frame, so a hidden button can come back.
void AssExcuteBtn::UpdateNode() {
    if (monster && (monster->canAss() || monster->canExc())) return SetBtnPos();
    sceneObject().SetActive(false);
}

void AssExcuteBtn::SetBtnPos() {
    auto& player = Player::player;
    if (!monster || !player) return;
    auto place = isAssBtn ? monster->assPoint() : monster->excPoint();
    bool isSeen = place && player->evCamera->WorldToScreen(place->position()).z > 0;
    sceneObject().SetActive(isSeen);
    if (!isSeen) return;
    auto& tuning = *player->argConfig;
    // At exactly the tuned distance the monster counts as within reach.
    bool isFar = monster->toPlayerDistance() > (isAssBtn ? tuning.assDistance : tuning.excDistance);
    if (point) point->SetActive(isFar);
    UIInteractionNode::TouchableByHand(*btnBase);
    // Equal values mean that the button is in the wrong state: on while far, or off while near. So
    // the event goes out once on coming within reach, not on each frame there.
    if (btnBase->sceneObject().activeSelf() == isFar) {
        btnBase->sceneObject().SetActive(!isFar);
        if (!isFar) EventCenter::Dispatch(Events::AddAssExMonster, monster.As<Monster>(), isAssBtn, this);
    }
    RectTransform::Get(transform())
        .anchoredPosition(
            UIInteractionNode::KeepClear(UIController::Convert3DToUI(player->evCamera, place->position())));
}

void AssExcuteBtn::OnClick() {
    if (!monster || !Player::player) return;
    isAssBtn ? Player::player->AssMonster(monster) : Player::player->ExcuteMonster(monster);
}

void AssExcuteBtn::ResetBtn() {
    ObjectPool::ReturnToPool(this);
}

void AssExcuteBtnNode::OnStart() {
    EventCenter::Register(Events::MonsterTimeLine, {this, &AssExcuteBtnNode::OnMonsterTimeline});
    ObjectPool::Cache(assetPath, 1);
}

void AssExcuteBtnNode::OnAfterFrame() {
    RefeshAllMonster();
    RefeshDic();
}

void AssExcuteBtnNode::RefeshAllMonster() {
    for (auto& monster : IMonsterCtrl::Living())
        if (Allows(*monster)) TryAddMonster(monster);
}

void AssExcuteBtnNode::TryAddMonster(const Ref<IMonster>& monster) {
    // The empty entry is made before loading starts. It keeps the next frames from asking for a
    // second button for the same monster.
    if (!assMonsterDic.try_emplace(monster).second) return;
    AssetLoad::LoadSceneObject<AssExcuteBtn>(
        assetPath, transform(), [self = Ref<AssExcuteBtnNode>(this), monster](auto& button) {
            if (!button) return;
            auto entry = self ? self->assMonsterDic.find(monster) : decltype(self->assMonsterDic.end())();
            // While it loaded, the node may have gone, the monster may have been removed, or
            // another load may have filled the entry. The button is then not needed and returns to
            // the pool.
            if (!self || entry == self->assMonsterDic.end() || entry->second) return button->ResetBtn();
            button->transform().localScale({1, 1, 1});
            button->monster = monster;
            // A pooled button may come back switched on. Starting from off lets SetBtnPos see a
            // change, and send its event, if the monster is already near.
            button->btnBase->sceneObject().SetActive(false);
            button->SetBtnPos();
            entry->second = button;
        });
}

void AssExcuteBtnNode::TryRemoveMonster(const Ref<IMonster>& monster) {
    auto entry = assMonsterDic.find(monster);
    if (entry == assMonsterDic.end()) return;
    // The button is copied out first, because erasing destroys the entry that holds it.
    auto button = entry->second;
    assMonsterDic.erase(entry);
    if (button) button->ResetBtn();
}

void AssExcuteBtnNode::RefeshDic() {
    // Collected first and removed afterwards: erasing inside the loop would invalidate the
    // iterator it runs on.
    std::vector<Ref<IMonster>> gone;
    for (auto& [monster, button] : assMonsterDic)
        if (!monster || !monster->isAlive() || (!monster->canAss() && !monster->canExc()))
            gone.push_back(monster);
        else if (button)
            button->UpdateNode();
    for (auto& monster : gone) TryRemoveMonster(monster);
    auto screen = sceneObject().GetComponentInParent<BattleScreen>();
    // Asked after the removals. Without a screen the result is empty, matches no button, and no
    // key is named.
    auto chosen = screen ? screen->WithinReach() : Ref<UIBtnBase>();
    // Each button object needs a BattleControl beside its UIBtnBase, as the result is used
    // unchecked.
    for (auto& [monster, button] : assMonsterDic)
        if (button)
            button->btnBase->sceneObject().GetComponent<BattleControl>()->HasKey(button->btnBase == chosen);
}

Ref<AssExcuteBtn> AssExcuteBtnNode::GetFirstBtn() const {
    // First in the order of the map's keys, not the nearest. It may be empty while its button
    // still loads.
    return assMonsterDic.empty() ? Ref<AssExcuteBtn>() : assMonsterDic.begin()->second;
}
