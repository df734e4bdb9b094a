/*
 * Runs the forge's two screens: one where the player picks swords or talismans, and one where he
 * improves a single weapon. Refresh settles which weapon is current, and SelectWeapon redraws the
 * list, level, model, bars and price from it; upgrading and resetting end in SelectWeapon again,
 * so the screen follows the weapon's state. Shown, CanForge and First hold the rules for which
 * weapons appear, can be worked on and come first, and the pick screen draws on the same rules.
 * Payment and level changes are left to Forge.
 */
#include "game/growth/forge/WeaponUpgradeUI.h"

#include "engine/time/Time.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "framework/ui/UI3DShow.h"
#include "framework/ui/UIController.h"
#include "game/flow/Palette.h"
#include "game/growth/forge/Forge.h"
#include "game/player/Player.h"
#include "game/progression/Commercialize.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/Offer.h"

// Swords that are owned: first those that are carried, then the best. Talismans always in their order.
static std::vector<Ref<WeaponEntity>> Shown(bool swords) {
    std::vector<Ref<WeaponEntity>> shown;
    for (auto& [id, weapon] : WeaponManager::weaponAllEntitys) {
        if (swords ? weapon->isSword() && weapon->isGet() : weapon->isTalisman()) shown.push_back(weapon);
    }
    if (swords)
        std::stable_sort(shown.begin(), shown.end(), [](auto& a, auto& b) {
            // Compares from high to low, so being carried outweighs quality: a carried sword of
            // quality 2 stands before an uncarried one of quality 4. Equal pairs keep the order of
            // weaponAllEntitys.
            return std::pair(a->isEquip, a->weaponData.Quality) >
                   std::pair(b->isEquip, b->weaponData.Quality);
        });
    return shown;
}

static bool CanForge(const WeaponEntity& weapon) {
    // A level above 0 is enough, even if the weapon isn't owned now.
    return weapon.isGet() || weapon.level > 0;
}

static bool IsInHand(const WeaponEntity& weapon) {
    if (!Player::player) return false;
    auto& hands = *Player::player->weaponManager;
    auto held = weapon.isSword() ? hands.cSwordWeapon : hands.cPaperWeapon;
    return held && held->entity.Get() == &weapon;
}

// What the forge begins with: the one in hand, unless only others can still get better.
static Ref<WeaponEntity> First(bool swords) {
    Ref<WeaponEntity> first;
    int most = 0;
    for (auto& weapon : Shown(swords)) {
        // The rank is 4 for a weapon in hand that can get better, 3 for another that can, 2 for
        // one in hand that is fully forged, 1 for another such, and 0 for what can't be forged.
        // Only a higher rank replaces first, so ties go to the earlier one, and with nothing to
        // forge the result is null.
        int rank = CanForge(*weapon) ? 1 + 2 * bool(Forge::Next(*weapon)) + IsInHand(*weapon) : 0;
        if (rank > most) first = weapon, most = rank;
    }
    return first;
}

static std::string LevelOf(const WeaponEntity& weapon) {
    // Counts from 1, so an unforged weapon has level 1: with 5 parts and weapon.level 2 this reads
    // 3 of 6.
    return ExtendUtil::Format(Language::GetContent("1310"), {weapon.level + 1}) + " / " +
           std::to_string(WeaponManager::weaponAllPartDataDic[weapon.weaponData.ID].size() + 1);
}

static void ShowPrice(const Ref<Text>& text, const WeaponPart& next, Color enough, Color lacking) {
    auto purse = MoneyInfo::GetMoneyEntity(MoneyInfo::ConvertType(next.data.costType));
    text->text = std::to_string(next.data.cost);
    text->color = purse && purse->HasEnoughMoney(next.data.cost) ? enough : lacking;
}

void ForgeFire::Show(bool swords) {
    auto first = First(swords);
    auto* next = first ? Forge::Next(*first) : nullptr;
    weaponName->text = first ? first->Tint(Language::GetContent(first->weaponData.name)) : "";
    weaponLevel->text = first ? LevelOf(*first) : "";
    price->SetActive(next != nullptr);
    if (next) ShowPrice(cost, *next, Palette::text, Palette::danger);
}

void WeaponUpgradeSelectUI::Refresh(const Args&) {
    sword_Btn->Show(true);
    symbol_Btn->Show(false);
}

void WeaponUpgradeSelectUI::OnChildStart() {
    sword_Btn->AddListener({this, &WeaponUpgradeSelectUI::OpenSwordGradeUI});
    symbol_Btn->AddListener({this, &WeaponUpgradeSelectUI::OpenSymbolGradeUI});
}

void WeaponUpgradeSelectUI::OpenSwordGradeUI() {
    // Without a sword nothing opens. Talismans need no such check, since Shown lists them even
    // when they aren't owned.
    if (!Shown(true).empty())
        UIController::Open("WeaponUpgradeUI", UITweenType::None, {int(WeaponType::MeleeWeapon)});
}

void WeaponUpgradeSelectUI::OpenSymbolGradeUI() {
    UIController::Open("WeaponUpgradeUI", UITweenType::None, {int(WeaponType::Thrown)});
}

void WeaponToggle::Show(WeaponEntity& weapon) {
    bool open = CanForge(weapon);
    std::string name = Language::GetContent(weapon.weaponData.name);
    weaponName->text = open ? weapon.Tint(name) : name;
    weaponName->color = icon->color = open ? Palette::text : Palette::dim;
    lit->color = open ? Palette::gold : icon->color;
    level->text = open ? std::to_string(weapon.level + 1) : "";
    Obj_WearingNotice->SetActive(weapon.isEquip);
    for (auto& [image, kind] : {std::pair{icon, "Normal"}, {lit, "Normal.lit"}})
        weapon.GetIcon(kind, Pictures::Into(image));
}

// Some numbers get better by getting smaller: their bars fill towards the smallest.
static float Part(float value, float base, float most) {
    // When the most lies above the base, the bar is value / most: base 10, most 30 and value 15
    // give 0.5. When it lies below, the way down is measured: base 10, most 4 and value 7 give 3 /
    // 6 = 0.5. A whole of 0 gives an empty bar instead of a division by zero.
    float whole = most >= base ? most : base - most, part = most >= base ? value : base - value;
    return whole == 0 ? 0 : std::clamp(part / whole, 0.0f, 1.0f);
}

void UpgradeSlider::Refesh(const Weapon& weapon, const std::string& name, PlayerFigures::Field field) {
    auto in = [&](const GameAttribute& attribute) {
        return float(PlayerFigures::InFight(weapon, attribute).*field);
    };
    auto* part = Forge::Next(*weapon.entity);
    // The part is added to the attribute before InFight works on the sum, so both numbers are
    // figures of the same sort. Without a next part, then equals now and the two bars match.
    float now = in(weapon.weaponAttribute), then = part ? in(weapon.weaponAttribute + part->attribute) : now;
    float base = in(weapon.baseAttribute), most = in(weapon.MaxAttribute());
    attName->text = name;
    currentLabel->text = PlayerFigures::Step(field, now, then);
    maxLabel->text = PlayerFigures::Shown(field, most);
    currentSlider->fillAmount = Part(now, base, most);
    nextSlider->fillAmount = Part(then, base, most);
}

static Ref<Weapon> Held(const WeaponEntity& weapon) {
    return Player::player ? Player::player->weaponManager->FindWeapon(weapon.weaponData.ID) : Ref<Weapon>();
}

// Those that the forge changes, under their titles.
using Number = std::pair<std::string, PlayerFigures::Field>;
static std::vector<Number> Numbers(const Weapon& weapon) {
    std::vector<Number> numbers;
    auto& parts = WeaponManager::weaponAllPartDataDic[weapon.weaponID];
    ForEachField<GameAttribute>([&](const char* name, auto field) {
        auto title = WeaponManager::GetAttName(weapon, name);
        // Parts already bought count too, so a row doesn't vanish as the weapon gets better.
        bool changes =
            std::any_of(parts.begin(), parts.end(), [&](auto& part) { return part.attribute.*field != 0; });
        if (changes && !title.empty()) numbers.emplace_back(title, field);
    });
    return numbers;
}

void WeaponUpgradeUI::OnChildStart() {
    upgradeBtn->AddListener({this, &WeaponUpgradeUI::UpgradeWeapon});
    resetGradeBtn->AddListener({this, &WeaponUpgradeUI::ResetGradeEvent});
    btn_WatchPopupAffirm->AddListener({this, &WeaponUpgradeUI::ResetGradeAffirm});
    btn_WatchPopupCancel->AddListener({this, &WeaponUpgradeUI::ResetGradeCancel});
    UI3DShow::TurnBy(*pad, winName);
}

// Whoever comes back from the store goes on where he was.
void WeaponUpgradeUI::OnOpenStart() {
    CoveringView::OnOpenStart();
    if (model.direction != UIOpenDirection::Backward) current = nullptr;
}

void WeaponUpgradeUI::OnCloseStart() {
    CoveringView::OnCloseStart();
    ResetGradeCancel();
}

void WeaponUpgradeUI::OnCloseComplete() {
    UI3DShow::OnClose(winName);
}

void WeaponUpgradeUI::OnExit(const Args& args) {
    // With the reset question open, leaving closes only that, and the screen stays.
    if (Obj_resetGradeWatchPopup->activeSelf()) return ResetGradeCancel();
    UIViewBase::OnExit(args);
}

void WeaponUpgradeUI::Refresh(const Args& args) {
    if (!args.empty()) isMeleeWeapon = ExtendUtil::ToInt(args[0]) != int(WeaponType::Thrown);
    ResetGradeCancel();
    // Keeps the current weapon only while it is still in the list, which also drops a sword when
    // talismans are asked for. If nothing can be forged, only the list is drawn.
    if (!current || !ExtendUtil::Contains(Shown(isMeleeWeapon), current)) {
        toggle_Scroll->ToStart();
        current = First(isMeleeWeapon);
        if (!current) return ShowList();
    }
    SelectWeapon(current);
}

void WeaponUpgradeUI::ShowList() {
    toggles.Fill(toggle_Scroll->content, Shown(isMeleeWeapon), [this](WeaponToggle& item, auto& weapon) {
        item.Show(*weapon);
        auto button = item.sceneObject().template GetComponent<UIBtnBase>();
        button->isSelected(weapon == current);
        // The button keeps its own Ref, because weapon refers to an element of the list handed to
        // Fill, which needn't live until the press.
        button->AddListener([this, weapon = Ref<WeaponEntity>(weapon)] {
            AudioManager::PlayUI("tongyong2");
            if (!CanForge(*weapon))
                return CommonPopup::Popup(weapon->GetText("Title"), weapon->GetText("Where"));
            SelectWeapon(weapon);
        });
    });
}

void WeaponUpgradeUI::SelectWeapon(const Ref<WeaponEntity>& weapon) {
    current = weapon;
    ShowList();
    weaponName->text = Language::GetContent(weapon->weaponData.name);
    weaponName->color = PropEntity::GetGradeInk(PropQuality(weapon->dbData.Grade));
    weaponLevel->text = LevelOf(*weapon);
    UI3DShow::OnShow(winName, Ref<IModelObject>(weapon.Get()), UI3DShowSourceType::Prop);

    auto held = Held(*weapon);
    // held is null when the player doesn't have the weapon. The list of numbers is then empty, so
    // the callback has no row for which to read it.
    sliders.Fill(upgradeSliders, held ? Numbers(*held) : std::vector<Number>(),
                 [&](UpgradeSlider& slider, const Number& number) {
                     slider.Refesh(*held, number.first, number.second);
                 });

    auto* next = Forge::Next(*weapon);
    for (auto& shown : {Ref(upgradeBtn->sceneObject()), Ref(upgradeCost->sceneObject()), costIcon})
        shown->SetActive(next != nullptr);
    complete->SetActive(!next);
    resetGradeBtn->sceneObject().SetActive(weapon->level > 0);
    if (next) ShowPrice(upgradeCost, *next, Palette::ink, Palette::vermilion);
}

// Who presses twice doesn't buy the next level, too.
void WeaponUpgradeUI::UpgradeWeapon() {
    constexpr double twice = 0.5;  // seconds
    // Upgrade stands last, as it is the step that pays. boughtAt moves only after a purchase:
    // bought at 10.0, a press at 10.3 does nothing and one at 10.5 counts, while a refused one can
    // be tried again at once.
    if (!current || Time::unscaledSinceStart() < boughtAt + twice || !Forge::Upgrade(current)) return;
    boughtAt = Time::unscaledSinceStart();
    AudioManager::PlayUI("shengji");
    upEffect->Restart();
    SelectWeapon(current);
}

// Only puts the question, with the refund and the figures that would change; ResetGradeAffirm does
// the deed.
void WeaponUpgradeUI::ResetGradeEvent() {
    if (!current || current->level == 0) return;
    Offer::Show(Forge::resetOffer);
    std::string text = ExtendUtil::Format(Language::GetContent("1330"), {Forge::Refund(*current)});
    if (auto held = Held(*current))
        for (auto& [title, field] : Numbers(*held)) {
            auto shown = [&, field = field](const GameAttribute& own) {
                return PlayerFigures::Shown(field, PlayerFigures::InFight(*held, own).*field);
            };
            std::string now = shown(held->weaponAttribute), then = shown(held->baseAttribute);
            // Compared as shown text, so a change too small to be seen in the printed figure adds
            // no line.
            if (now != then) text += "\n" + title + "  " + now + " → " + then;
        }
    txt_watchPopupResetContent->text = text;
    Obj_resetGradeWatchPopup->SetActive(true);
}

void WeaponUpgradeUI::ResetGradeAffirm() {
    ResetGradeCancel();
    // Read before the reset, since at level 0 Refund gives 0.
    int refund = Forge::Refund(*current);
    // The callback may come late, so it carries the weapon rather than reading current, which
    // another choice could have changed, and it does nothing if the view is gone.
    Forge::Reset(current, [self = Ref<WeaponUpgradeUI>(this), weapon = current, refund] {
        if (!self) return;
        self->SelectWeapon(weapon);
        UIController::Popup("RewardUI", UITweenType::None,
                            {Commercialize::GetRewardContent(int(MoneyType::Soul), float(refund))});
    });
}
