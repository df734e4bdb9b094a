#pragma once

#include "engine/object/SceneObject.h"
#include "engine/ui/Graphic.h"
#include "framework/core/waits/AsyncLoadProcess.h"

namespace Module {

// Developer actions of scripted runs: "do ClearCache".
class GMHelper {
public:
    static Pin<AsyncLoadProcess> Init(Pin<AsyncLoadProcess> process);
    static void ShowDetail();  // shows or hides the two large panels of a scene's console
    static void ClearCache();  // every preference of this device
    static void CheckAlive();  // raises std::runtime_error when more is alive than at the last call
};

// A picture of the design over a screen, to compare them: half transparent or whole.
class DesignSketch : public Component {
    LAMPLIT_OBJECT(DesignSketch, (Component), touming, butouming, Show, Hide)

public:
    float touming = 0.5f;  // opacity when hidden
    float butouming = 1;   // and when shown

    void Show() { SetOpacity(butouming); }
    void Hide() { SetOpacity(touming); }
    void OnCreated() override { image = sceneObject().GetComponent<Graphic>(); }

private:
    void SetOpacity(float alpha) { image->color = {1, 1, 1, alpha}; }
    Ref<Graphic> image;
};

}  // namespace Module
