#include "game/player/PlayerDialogCtrl.h"

#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/values/RandomHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponManager.h"

void PlayerDialogCtrl::OnCreated() {
    auto follow = [this](auto& event, auto operation) { EventCenter::Register(event, {this, operation}); };
    follow(Events::OnPlayerDeath, &PlayerDialogCtrl::Stop);
    follow(Events::MonsterTimeLine, &PlayerDialogCtrl::OnMonsterTimeLine);
    follow(Events::OnPlayerResurgence, &PlayerDialogCtrl::OnPlayerResurgence);
    follow(Events::OnHurtUnDeath, &PlayerDialogCtrl::OnHurt);
    follow(Events::OnHurtUnDeathPlayCough, &PlayerDialogCtrl::OnHurtPlayCough);
    follow(Events::ComeNewScene, &PlayerDialogCtrl::ComeNewScene);
    follow(Events::PlayDialog, &PlayerDialogCtrl::PlayDialog);
    follow(Events::HitMonster, &PlayerDialogCtrl::OnAttackMonster);
    follow(Events::PaperCharge, &PlayerDialogCtrl::OnPaperCharge);
    follow(Events::onMonsterFight, &PlayerDialogCtrl::OnMonsterFight);
    follow(Events::OnPickUpProp, &PlayerDialogCtrl::OnPickUpProp);
}

void PlayerDialogCtrl::Speak(const char* occasion, const std::string& line, float probability) {
    if (Player::player && Player::player->inTimeline) return Stop();
    if (playing || line.empty()) return;
    bool isFirst = LocalFileMgr::GetInt(occasion) != 1;
    if (!isFirst && !RandomHelper::RandomValue(probability)) return;
    currentAudio = AudioManager::Play(line, transform());
    playing = true;
    rest = 2;
    if (isFirst) LocalFileMgr::SetInt(occasion, 1);
}

void PlayerDialogCtrl::Stop() {
    if (currentAudio) currentAudio->Stop(true);
    currentAudio = nullptr;
    playing = false;
}

void PlayerDialogCtrl::OnFrame() {
    if (!playing) return;
    auto status = currentAudio ? currentAudio->status() : AudioSourceStatus::None;
    if (status == AudioSourceStatus::Loading || status == AudioSourceStatus::Playing) return;
    currentAudio = nullptr;
    if ((rest -= Time::unscaledDeltaTime()) <= 0) playing = false;
}

static bool OnlyDrinks() {
    return Player::player && Player::player->station() == PlayerStation::UsePill;
}

void PlayerDialogCtrl::OnHurt(bool isDeath) {
    if (!isDeath && !OnlyDrinks()) Speak("OnHurt", "InJured");
}

void PlayerDialogCtrl::OnHurtPlayCough(bool isDeath) {
    if (!isDeath && !OnlyDrinks()) Speak("OnHurtPlayCough", "Cough");
}

void PlayerDialogCtrl::OnAttackMonster(bool lives, const Ref<IMonsterPart>&) {
    if (lives || !Player::player || !Player::player->currentWeapon) return;
    auto type = Player::player->currentWeapon->weaponType;
    Speak("OnAttackMonster",
          type == WeaponType::MeleeWeapon ? "SwordKill"
          : type == WeaponType::Thrown    ? "PaperKill"
                                          : "",
          0.33f);
}

void PlayerDialogCtrl::OnPaperCharge(const Ref<Weapon>& weapon) {
    auto talisman = weapon ? WeaponManager::Find(weapon->weaponID) : Ref<WeaponEntity>();
    if (talisman && !talisman->weaponData.chargeWords.empty())
        Speak("OnPlayPaperCharge", talisman->weaponData.chargeWords, 0.3f);
}

void PlayerDialogCtrl::OnMonsterFight(const Ref<IMonster>& monster) {
    static const std::map<std::string, const char*> lines{{"WhiteNoCommon", "WhiteWords"},
                                                          {"BlackNoCommon", "BlackWords"},
                                                          {"LiuSon", "LiusonWords"},
                                                          {"GhostLiu", "LiuwifeWords1"},
                                                          {"GhostLiu2", "LiuwifeWords2"}};
    if (!monster || monster->hp() < monster->maxHp()) return;
    auto line = lines.find(monster->modelName().name);
    if (line != lines.end()) Speak("OnMonsterFight", line->second);
}
