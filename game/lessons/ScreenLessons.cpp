#include "game/lessons/ScreenLessons.h"

#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/ui/CommonPopup.h"
#include "game/data/AnalyticsEvent.h"
#include "game/flow/BattleKeys.h"
#include "game/growth/artifacts/FaqiUI.h"
#include "game/growth/bag/BagUI.h"
#include "game/growth/forge/WeaponUpgradeUI.h"
#include "game/lessons/CombatLessons.h"
#include "game/lessons/TeachingManager.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/finds/ItemProps.h"
#include "game/screens/LanternUI.h"
#include "game/screens/battle/GameUI.h"
#include "game/store/LotteryUI.h"

static Ref<UIBtnBase> BagButton(GameUI& screen) {
    return screen.topBtnsGroup->bagBtn;
}

void BagTeaching::Listen() {
    EventCenter::Register(Events::OnPickUpProp, {this, &BagTeaching::OnPickUp});
}

void BagTeaching::OnPickUp(const Ref<InteractiveToBag>& prop) {
    if (IsComplete() || prop.As<MoneyBase>()) return;
    if (TeachingManager::CompleteTeaching(TeachingName::WeaponEquipTeaching)) return EndTeaching();
    StartSoon();
}

bool BagTeaching::isFoundOut() const {
    return Front<BagUI>();
}

Method BagTeaching::Lesson() {
    co_await Click(0, In<GameUI>(BagButton));
    EndTeaching();
}

// A sword that could be carried.
static bool IsSpare(const Ref<WeaponEntity>& weapon) {
    return weapon && weapon->isGet() && !weapon->isEquip && weapon->isSword();
}

static bool HasSpare() {
    auto& all = WeaponManager::weaponAllEntitys;
    return std::any_of(all.begin(), all.end(), [](auto& entry) { return IsSpare(entry.second); });
}

void WeaponEquipTeaching::Listen() {
    BeginAt("WeaponEquip");
    BeginAfter(TeachingName::WeaponRandomTeaching);
}

bool WeaponEquipTeaching::isFoundOut() const {
    return ChangeWeaponTeaching::CarriesFound();
}

bool WeaponEquipTeaching::isOccasion() const {
    return HasSpare();
}

static Ref<BagCell> SpareSword(BagUI& screen) {
    for (auto& cell : screen.scrollRect->content->sceneObject().GetComponentsInChildren<BagCell>())
        if (cell->cellEntity && IsSpare(cell->cellEntity->entity.As<WeaponEntity>())) return cell;
    return {};
}

Method WeaponEquipTeaching::Lesson() {
    co_await Click(0, In<GameUI>(BagButton));
    Step tab{1, In<BagUI>([](BagUI& screen) { return screen.tabs.at(size_t(CollectionType::Weapon)); }), [] {
                 auto* screen = Front<BagUI>();
                 return screen && screen->tabs.at(size_t(CollectionType::Weapon))->isOn();
             }};
    co_await Do(tab);
    co_await Click(2, In<BagUI>(SpareSword));
    co_await Click(3, &BagUI::EquipBtn);
    EndTeaching();
}

void WeaponEquipTeaching::EndTeaching() {
    Teaching::EndTeaching();
    EventCenter::Dispatch(Events::TeachEvent, "EquipWeaponEnd");
}

void LanternTeaching::Listen() {
    EventCenter::Register(Events::Event_OpenUI, {this, &LanternTeaching::OnUIOpen});
}

void LanternTeaching::OnUIOpen(const std::string& screen) {
    if (screen == "LanternUI") StartSoon();
}

// Whoever has just learnt something else is taught the next time that he rests.
bool LanternTeaching::CanBegin() const {
    return Front<LanternUI>() && IsTime() && Time::sinceStart() >= TeachingManager::lastEnd + breather();
}

void WeaponRandomTeaching::Listen() {
    LanternTeaching::Listen();
    BeginAt("DengLongOver");  // where a level wants it at once
}

bool WeaponRandomTeaching::IsTime() const {
    bool isReady = isJustAsked() || (TeachingManager::CompleteTeaching(TeachingName::DenglongTeaching) &&
                                     TeachingManager::CompleteTeaching(TeachingName::RangedAttackTeaching));
    return isReady && MoneyInfo::GetMoneyEntity(MoneyType::LotteryOperators)->count() > 0;
}

Method WeaponRandomTeaching::Lesson() {
    AnalyticsEvent::SendEvent(AnalyticsType::CompleteTeach, "Tutorial_Lottery", false);
    if (auto* screen = Front<LanternUI>()) screen->RefreshSwordBurialUnlock(true);
    co_await Click(0, &LanternUI::SwordBurial_Btn);
    co_await Click(1, &LotteryUI::Btn_DrawOneTimes);
    Remember();  // the sword of the lesson is drawn: it comes only once
    co_await Read(2, In<LotteryUI>([](LotteryUI& screen) {
                      auto& cards = *screen.ShowResultContent;
                      return cards.GetIsPlayOver() ? cards.ltteryWeaponItem.at(0) : Ref<LotteryWeaponItem>();
                  }));
    co_await Click(3, &LotteryUI::Btn_Back);
    // Back to the road, where the new sword is put on.
    if (auto* screen = Front<LotteryUI>()) screen->TeachingCloseUI();
    EndTeaching();
    UIController::Close("LanternUI", UITweenType::None);
    UIController::Open(ScreenName::GameUI, UITweenType::None, OpenFlag::Insertion);
}

bool WeaponUpgradeTeaching::isFoundOut() const {
    auto& all = WeaponManager::weaponAllEntitys;
    return std::any_of(all.begin(), all.end(), [](auto& entry) { return entry.second->level > 0; });
}

bool WeaponUpgradeTeaching::IsTime() const {
    return TeachingManager::CompleteTeaching(TeachingName::WeaponRandomTeaching) &&
           TeachingManager::CompleteTeaching(TeachingName::WeaponEquipTeaching) && LanternUI::IsForgeLit();
}

Method WeaponUpgradeTeaching::Lesson() {
    AnalyticsEvent::SendEvent(AnalyticsType::CompleteTeach, "Tutorial_WeaponUpgrade", false);
    if (auto* screen = Front<LanternUI>()) screen->RefreshForgeUnlock(true);
    co_await Click(0, &LanternUI::Forge_Btn);
    co_await Click(1, &WeaponUpgradeSelectUI::symbol_Btn);
    co_await Click(2, &WeaponUpgradeUI::upgradeBtn);
    EndTeaching();
}

static bool HasArtifact(bool (FaqiItem::*isSuch)() const) {
    auto all = FaqiCtrl::Get() ? FaqiCtrl::Get()->GetAllFaqiIsGetted() : std::vector<Ref<FaqiItem>>();
    return std::any_of(all.begin(), all.end(), [=](auto& item) { return ((*item).*isSuch)(); });
}

// Nobody is led to wear what leaves him next to no health.
bool FaqiTeaching::isOccasion() const {
    return HasArtifact(&FaqiItem::sparesHealth);
}

static bool IsWorn() {
    return HasArtifact(&FaqiItem::IsEquip);
}

bool FaqiTeaching::CanBegin() const {
    if (!IsWorn()) return Teaching::CanBegin();
    auto* screen = Front<FaqiUI>();
    return screen && !screen->xilianUi->activeSelf() && !CommonPopup::isPopup;
}

// He refines one.
bool FaqiTeaching::isFoundOut() const {
    auto* screen = Front<FaqiUI>();
    return screen && screen->Effect_1->activeSelf();
}

static Ref<FaqiItemUI> SecondPlace(FaqiUI& screen) {
    return screen.faqiEquipList.at(1);
}

Method FaqiTeaching::Lesson() {
    if (!IsWorn()) {
        co_await Click(0, In<GameUI>([](GameUI& screen) { return screen.topBtnsGroup->faqiBtn; }));
        co_await Click(1, In<FaqiUI>(SecondPlace));
        co_await Click(2, &FaqiUI::equipBtn);
        AnalyticsEvent::SendEvent(AnalyticsType::CompleteTeach, "FaqiTeaching1", false);
    }
    co_await Click(3, &FaqiUI::xilianBtn);
    if (auto* screen = Front<FaqiUI>()) screen->GiveRefining();
    co_await Click(4, &FaqiUI::xilianBtn_watch);
    EndTeaching();
}

void PageTeaching::Listen() {
    EventCenter::Register(Events::Event_OpenUI, {this, &PageTeaching::OnUIOpen});
}

void PageTeaching::OnUIOpen(const std::string& opened) {
    if (opened != screen || IsComplete()) return;
    auto view = UIController::Get(screen)->sceneObject();
    auto* found = view ? view->transform().Find("Teaching") : nullptr;
    auto button = found ? found->sceneObject().GetComponentInChildren<UIBtnBase>(true) : Ref<UIBtnBase>();
    if (!button) return EndTeaching();  // there is nothing to read
    found->sceneObject().SetActive(true);
    if (page.Get() == &found->sceneObject()) return;  // not pressed the last time
    page = found->sceneObject();
    button->AddListener({this, &PageTeaching::OnButton});
}

void PageTeaching::OnButton() {
    page->SetActive(false);
    if (!IsComplete()) EndTeaching();
}
