#include "game/screens/battle/GameUIPlayerState.h"

#include "engine/object/World.h"
#include "engine/ui/Layouts.h"
#include "framework/core/time/TimeHelper.h"
#include "game/screens/battle/Awareness.h"
#include "game/screens/battle/Gauge.h"

constexpr float lostWaits = 0.4f, lostDrains = 0.3f, gainTime = 1;  // seconds
constexpr float longest = 2;  // times as long as at first: then the bars meet what lies under the thumbs
constexpr float energyPerFlame = 10;
constexpr Color cNormalColor{0.525f, 0.722f, 0.604f, 1}, cWeakColor{0.824f, 0.278f, 0.173f, 1};
constexpr Color cNormalEmpty{0.169f, 0.129f, 0.11f, 1}, cWeakEmpty{0.541f, 0.153f, 0.086f, 1};
constexpr Color faliNormalColor{0.725f, 0.675f, 0.58f, 1}, faliWeakColor = cWeakColor;

static RectTransform& Frame(const Image& bar) {
    return RectTransform::Get(bar.sceneObject().parent()->transform());
}
static void Stretch(const Image& bar, float length, float most, float base) {
    auto& frame = Frame(bar);
    float now = length * (base > 0 ? std::min(most / base, longest) : 1);
    if (frame.sizeDelta().x != now) frame.sizeDelta({now, frame.sizeDelta().y});
}

void GameUIPlayerState::OnCreated() {
    lifeLength = Frame(*hpBar).sizeDelta().x;
    staminaLength = Frame(*strengthBar).sizeDelta().x;
    Refesh();
    if (auto player = IBattlePlayer::current)
        hpBar->fillAmount = lost = PartOf(player->condition().hp, player->condition().maxHp);
}

void GameUIPlayerState::Refesh() {
    auto player = IBattlePlayer::current;
    if (!player) return;
    auto now = player->condition();
    ShowLife(now);
    ShowEnergy(now);
    ShowEye(now);
    topRoot->ignoresParents = now.isFighting;
}

// A loss shows at once, a gain rises.
void GameUIPlayerState::ShowLife(const Condition& now) {
    float life = PartOf(now.hp, now.maxHp), &shown = hpBar->fillAmount, seconds = TimeHelper::deltaTime();
    if (std::exchange(risesTo, life) != life) gain = life - shown;
    shown = shown < life ? std::min(life, shown + gain * seconds / gainTime) : life;
    if (lost <= shown)
        lost = shown, rest = lostWaits;
    else if ((rest -= seconds) <= 0)
        lost = std::max(shown, lost - seconds / lostDrains);
    hpLost->fillAmount = lost;
    Stretch(*hpBar, lifeLength, now.maxHp, now.baseHp);

    strengthBar->fillAmount = strengthCircle->fillAmount = PartOf(now.strength, now.maxStrength);
    Stretch(*strengthBar, staminaLength, now.maxStrength, now.baseStrength);
    // Who is out of breath can't dodge until it is full again, however much there is.
    for (auto* bar : {&*strengthBar, &*strengthCircle}) {
        bar->color = now.isWeak ? cWeakColor : cNormalColor;
        Frame(*bar).sceneObject().GetComponent<Image>()->color = now.isWeak ? cWeakEmpty : cNormalEmpty;
    }
    strengthCircle->sceneObject().parent()->SetActive(now.strength < now.maxStrength || now.isFighting);
}

// One for each ten. Many stand closer together, so that their row is never longer than life was at first.
void GameUIPlayerState::FitFlames(size_t count) {
    if (flames.empty() || std::exchange(flameCount, count) == count) return;
    auto& row = *flames.front()->parent();
    while (flames.size() < count) flames.push_back(World::Copy(*flames.front(), &row));
    auto places = row.GetComponent<LayoutGroup>();
    if (!places) return;
    if (!flameSpacing) flameSpacing = places->spacing.x;
    float width = RectTransform::Get(flames.front()->transform()).sizeDelta().x;
    float closest = (lifeLength - width) / float(std::max<size_t>(count, 2) - 1) - width;
    places->spacing.x = std::min(*flameSpacing, closest);
}

void GameUIPlayerState::ShowEnergy(const Condition& now) {
    faliRoot->SetActive(now.energy < now.maxEnergy || now.isFighting);
    FitFlames(size_t(now.maxEnergy / energyPerFlame));
    for (size_t i = 0; i < flames.size(); i++) {
        float needs = energyPerFlame * float(i + 1);
        flames[i]->SetActive(now.maxEnergy >= needs);
        flames[i]->children().at(0)->SetActive(now.energy >= needs);
        flames[i]->GetComponent<Image>()->color =
            now.energy < energyPerFlame ? faliWeakColor : faliNormalColor;
    }
}

void GameUIPlayerState::ShowEye(const Condition& now) {
    auto known = Awareness();
    if (known) monsterState = now.isFighting ? int(FightState::Fight) : int(*known);
    for (int i = 0; i < int(eyes.size()); i++) eyes[size_t(i)]->SetActive(known && i == monsterState);
}

void GameUIPlayerState::OnFrame() {
    Refesh();
}
