#include "game/store/LotteryUI.h"

#include <cmath>

#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"
#include "game/player/Player.h"
#include "game/player/PlayerFigures.h"
#include "game/player/weapons/Weapon.h"
#include "game/player/weapons/WeaponManager.h"

// Each louder and brighter than the one before.
static const char* const qualityName[] = {"514", "515", "516"};
static const char* const qualityAudio[] = {"UI_chouka2", "UI_chouka3", "UI_chouka4"};

static size_t Place(const LuckyDrawDataStruct& data) {
    return size_t(std::clamp(data.quality() - 1, 0, 2));
}

// Where the drawn sword is most ahead of the one in the hand: each is good at something.
static std::string BesideHeld(int drawn) {
    if (!Player::player) return "";
    auto& weapons = *Player::player->weaponManager;
    auto held = weapons.cSwordWeapon, sword = weapons.FindWeapon(drawn);
    if (!held || !sword) return "";
    auto now = PlayerFigures::InFight(*held, held->weaponAttribute),
         then = PlayerFigures::InFight(*sword, sword->weaponAttribute);
    std::string best;
    float most = 0;
    ForEachField<GameAttribute>([&](const char* name, auto field) {
        auto title = WeaponManager::GetAttName(*sword, name);
        float ahead = now.*field > 0 ? then.*field / (now.*field) : 0.0f;
        if (title.empty() || ahead <= most) return;
        most = ahead;
        best = title + "\n" + PlayerFigures::Step(field, now.*field, then.*field);
    });
    return best;
}

void LotteryWeaponItem::Refresh(const LuckyDrawDataStruct& data) {
    auto weapon = data.weapon();
    if (!weapon)
        return GameDebug::LogError("WeaponData 不存在此 抽奖获取的武器id ", data.luckyDrawData.RewardID);
    value_Quality = Place(data);
    auto& color = qualityColor[value_Quality];
    for (auto& [key, image] :
         {std::pair{weapon->weaponData.LuckyIcon, icon}, {weapon->weaponData.LuckyIcon + ".lit", lit}})
        SpriteLoader::LoadIcon(key, Pictures::Into(image), true);
    weaponName->text = Language::GetContent(weapon->weaponData.name);
    qualityText->text = Language::GetContent(qualityName[value_Quality]);
    qualityText->color = PropEntity::GetGradeInk(PropQuality(data.quality()));
    lit->color = light->color = color;
    light->color.a = 0.5f + 0.25f * float(value_Quality);
    owned->SetActive(!data.isFirstGet);
    merit->text = data.isFirstGet ? BesideHeld(weapon->weaponData.ID) : "";
    conversion->text = "×" + std::to_string(data.luckyDrawData.Conversion);
}

void LotteryWeaponItem::Show(bool isShow) {
    Async::StopAsync(this);
    sceneObject().SetActive(isShow);
    face->SetActive(false);
    back->SetActive(true);
    light->sceneObject().SetActive(false);
    if (isShow) Turn();
}

Method LotteryWeaponItem::Turn() {
    flip->Rewind();
    co_await Async::WaitforSecondsRealTime(DataShowTimes[value_Quality], this);
    AudioManager::PlayUI(qualityAudio[value_Quality]);
    flip->Restart();
}

void LotteryWeaponItem::TurnOver() {
    back->SetActive(false);
    face->SetActive(true);
    light->sceneObject().SetActive(true);
}

void LotteryWeaponItem::TurnNow() {
    Async::StopAsync(this);
    sceneObject().SetActive(true);
    if (!face->activeSelf()) TurnOver();
}

void LotteryShowResultContent::RevertDefaultShow() {
    Async::StopAsync(this);
    isPlayOver = false;
    for (auto& card : ltteryWeaponItem)
        if (card) card->Show(false);
}

void LotteryShowResultContent::Refresh(const LotteryCtrl::Results& results) {
    RevertDefaultShow();
    count = int(std::min(results.size(), ltteryWeaponItem.size()));
    for (int i = 0; i < count; i++) ltteryWeaponItem[size_t(i)]->Refresh(results[size_t(i)]);
    row->alignment = count == 1 ? Vector2{0.5f, 0.5f} : Vector2{0, 1};
    row->transform().localScale(Vector3::one * (count == 1 ? 1.35f : 1));
    Reveal();
}

Method LotteryShowResultContent::Reveal() {
    for (int i = 0; i < count; i++) {
        auto card = ltteryWeaponItem.at(size_t(i));
        card->Show(true);
        co_await Async::WaitforSecondsRealTime(card->GetQualityTurnTime(), this);
    }
    isPlayOver = true;
}

void LotteryShowResultContent::TurnAll() {
    Async::StopAsync(this);
    for (int i = 0; i < count; i++) ltteryWeaponItem.at(size_t(i))->TurnNow();
    AudioManager::PlayUI(qualityAudio[0]);
    isPlayOver = true;
}

void LotteryIntroduceItem::Show(const LuckyDrawDataStruct& data) {
    auto weapon = data.weapon();
    weaponName->text = weapon ? Language::GetContent(weapon->weaponData.name) : "";
    // Two decimals are as exact as anybody needs it.
    float percent = std::round(LotteryCtrl::Chance(data.luckyDrawData) * 10000) / 100;
    range->text = Value(percent).ToString() + "%";
    weaponName->color = range->color = grade->color = PropEntity::GetGradeInk(PropQuality(data.quality()));
    isGet->SetActive(weapon && weapon->collectionStation() != CollectionStation::UnGet);
}

void LotteryIntroducePopup::OnEnabled() {
    if (LotteryCtrl::luckyDrawData.empty()) LotteryCtrl::FillPool();
    LotteryCtrl::Results all;  // the rarest, which stand last, come first
    for (auto row = LotteryCtrl::luckyDrawData.rbegin(); row != LotteryCtrl::luckyDrawData.rend(); ++row)
        all.push_back({*row});
    entries.Fill(pool, all, [](LotteryIntroduceItem& entry, auto& data) { entry.Show(data); });
}

void LotteryUI::OnChildStart() {
    Btn_DrawOneTimes->AddListener({this, &LotteryUI::DrawTimes}, 1);
    Btn_DrawTenTimes->AddListener({this, &LotteryUI::DrawTimes}, 10);
    Btn_IntroducePopup->AddListener([popup = Obj_LotteryIntroducePopup] { popup->Show(); });
    Obj_LotteryIntroducePopup->Btn_CloseOne->AddListener(
        [popup = Obj_LotteryIntroducePopup] { popup->Hide(); });
}

void LotteryUI::OnOpenStart() {
    PausingView::OnOpenStart();
    if (model.direction == UIOpenDirection::Backward) return;
    Obj_LotteryIntroducePopup->Hide();
    ShowDrawPage();
}

void LotteryUI::OnCloseStart() {
    Async::StopAsync(this);
    PausingView::OnCloseStart();
}

void LotteryUI::ShowDrawPage() {
    isShowResult = false;
    for (auto& part : {Effect_Lottery, Effect_Baoz, Ref<SceneObject>(ShowResultContent->sceneObject()),
                       Ref<SceneObject>(Btn_Take->sceneObject())})
        part->SetActive(false);
    drawPage->SetActive(true);
    Btn_Back->OnActive(true);
    auto [isEarly, draws] = LotteryCtrl::NextPromise(rules);
    auto early = WeaponManager::Find(rules.beforeDrawWeaponId);
    std::string due = isEarly && early ? early->GetText("Title")
                                       : Language::GetContent(qualityName[rules.minimumQuality - 1]);
    const char* text = isEarly ? "3320" : draws ? "3321" : "3331";
    // The draw of the lesson isn't counted.
    promise->text = AboveFlow::completeTeaching(TeachingName::WeaponRandomTeaching)
                        ? ExtendUtil::Format(Language::GetContent(text), {draws, due, rules.minimumDrawTimes})
                        : "";
}

void LotteryUI::DrawTimes(int times) {
    if (isShowResult) return;
    if (!LotteryCtrl::UnEnoughDraw(times)) {
        auto toStore = [] { UIController::Open("StoreUIChinese", UITweenType::None, {2}); };
        return CommonPopup::Ask("3322", {{nullptr, CommonPopup::notNow}, {toStore, "3323"}});
    }
    results = LotteryCtrl::Draw(times, rules);
    if (!results.empty()) Play();
}

Method LotteryUI::Play() {
    isShowResult = true;
    drawPage->SetActive(false);
    Btn_Back->OnActive(false);
    size_t best = 0;
    for (auto& result : results) best = std::max(best, Place(result));
    for (auto& image : Img_bao) image->color = qualityColor[best];
    Effect_Lottery->SetActive(true);
    AudioManager::PlayUI("UI_chouka1");
    co_await Async::WaitforSecondsRealTime(5.3f, this);
    Effect_Baoz->SetActive(true);
    co_await Async::WaitforSecondsRealTime(1.2f, this);
    ShowResults();
}

void LotteryUI::ShowResults() {
    Effect_Lottery->SetActive(false);
    Effect_Baoz->SetActive(false);
    for (auto& way : {Btn_Back, Btn_Take}) way->OnActive(true);
    ShowResultContent->sceneObject().SetActive(true);
    ShowResultContent->Refresh(results);
}

// Back by one step: the grave gives up what was drawn, then all its cards turn over.
void LotteryUI::OnExit(const Args& args) {
    if (Obj_LotteryIntroducePopup->isActiveAndEnabled()) return Obj_LotteryIntroducePopup->Hide();
    if (!isShowResult) return PausingView::OnExit(args);
    if (!ShowResultContent->isActiveAndEnabled()) {
        Async::StopAsync(this);
        return ShowResults();
    }
    if (!ShowResultContent->GetIsPlayOver()) return ShowResultContent->TurnAll();
    ShowDrawPage();
}

void LotteryUI::TeachingCloseUI() {
    ShowDrawPage();
    UIController::Back();
}
