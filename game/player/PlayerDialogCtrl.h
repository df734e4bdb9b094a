#pragma once

#include "framework/kit/AudioSourceProxy.h"
#include "game/flow/IMonster.h"

class InteractiveToBag;
class Weapon;

// The player's voice: short lines for what happens to it. On each occasion it speaks for certain the first
// time ever, later only now and then; lines never overlap, and scenes silence them.
class PlayerDialogCtrl : public Component {
    LAMPLIT_OBJECT(PlayerDialogCtrl, (Component))

public:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override { Stop(); }

private:
    void Speak(const char* occasion, const std::string& line, float probability = 1);
    void Stop();

    void OnMonsterTimeLine(const Ref<IMonster>&, TimeLineType) { Stop(); }
    void OnPlayerResurgence() { Speak("OnPlayerResurgence", "Relive"); }
    void OnHurt(bool isDeath);
    void OnHurtPlayCough(bool isDeath);
    void ComeNewScene(const std::string& line) { Speak("ComeNewScene", line); }
    void PlayDialog(const std::string& line) { Speak("ExecutePlayerAudio", line); }
    void OnAttackMonster(bool lives, const Ref<IMonsterPart>&);
    void OnPaperCharge(const Ref<Weapon>& weapon);
    void OnMonsterFight(const Ref<IMonster>& monster);
    void OnPickUpProp(const Ref<InteractiveToBag>&) { Speak("OnPickUpProp", "Pick", 0.2f); }

    Ref<AudioSourceProxy> currentAudio;
    bool playing = false;  // or has just ended
    float rest = 0;        // seconds until the next line
};
