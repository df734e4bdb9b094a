#include "game/screens/battle/GameUIEffect.h"

#include "framework/core/time/TimeHelper.h"

void GameUIEffect::Show() {
    if (restarts) sceneObject().SetActive(false);
    sceneObject().SetActive(true);
    tempTime = time + (fades ? fadeTime : 0);
    if (fades) sceneObject().GetComponent<CanvasGroup>()->alpha = 1;
}

void GameUIEffect::OnFrame() {
    tempTime -= isContinue ? TimeHelper::deltaTime() : TimeHelper::unscaledDeltaTimeIgnorePause();
    if (fades && tempTime < fadeTime) sceneObject().GetComponent<CanvasGroup>()->alpha = tempTime / fadeTime;
    if (tempTime > 0) return;
    pool() ? ObjectPool::ReturnToPool(this) : sceneObject().SetActive(false);
}
