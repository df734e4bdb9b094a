#pragma once

#include "engine/object/SceneObject.h"
#include "engine/time/Method.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace Module {
using namespace Engine;

// The dark between scenes, with one line of text on it. It covers the screens that are open; one that opens
// later stands before it.
class BlackMaskChange : public Component {
    LAMPLIT_OBJECT(BlackMaskChange, (Component), maskImage, text, endText, deathLabel, resurrectionCurve)

public:
    static inline Ref<BlackMaskChange> Instance;

    Ref<Image> maskImage;
    Ref<Text> text;
    std::string endText = "0";
    std::vector<std::string> deathLabel{"2304", "2305", "2306", "2307", "2308", "2330"};
    Curve resurrectionCurve = Curve::Linear(0, 0, 1, 1);

    // Fades go on while the game is paused; the latest one counts.
    void Open(float time, bool showBanner = false);
    void Close(float time);  // 0: at once
    void Resurrection(float time);
    void Black();
    void OnComplete(std::function<void()> action) { onComplete = std::move(action); }  // of the next fade

    // A line types itself, and is gone four seconds later.
    void ShowText(const std::string& line);
    void ShowText();  // one of death, also while the game is paused
    static std::string DeathLine();
    void ShowEndText();

    void OnCreated() override;

private:
    void Cover(float alpha);
    Tween& Fade(float alpha, float time);
    void ClearText();
    void Type(const std::string& line, bool unscaled);
    Tween& FadeText(float alpha);
    Method HideText();

    Ref<Tween> fade, tweener1, tweener2;
    std::function<void()> onComplete;
    std::string lastDeath;  // its line isn't told twice in a row
};

}  // namespace Module
