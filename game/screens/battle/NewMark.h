#pragma once

#include "engine/object/SceneObject.h"

// What glows on a control until the player has looked at what is new there. It still does when he leaves the
// level before that, and goes on.
class NewMark {
public:
    static void Show(Engine::SceneObject& mark, bool shown);
    static void Recall(Engine::SceneObject& mark);  // when the screen is made
};
