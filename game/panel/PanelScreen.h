#pragma once

#include "engine/ui/Graphic.h"

// The developers' panel over the running game, with --developer: F1 opens and closes it. While it is open,
// the mouse is its own and the game goes on. Whoever builds levels opens doors, goes where he looks, takes
// things, skips stretches, watches what monsters know, and changes any field of any object.
class PanelScreen : public Engine::Graphic {
    LAMPLIT_OBJECT(PanelScreen, (Engine::Graphic), tree, fields)

public:
    // Two of its windows, as GMHelper::ShowDetail turns them on and off.
    Engine::Ref<Engine::SceneObject> tree, fields;

    void Draw(Engine::Brush& brush, const Engine::Rect& rect) override;
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;
};

// Opens it with F1.
class PanelKey : public Engine::Component {
    LAMPLIT_OBJECT(PanelKey, (Engine::Component), view)

public:
    Engine::Ref<Engine::SceneObject> view;
    void OnFrame() override;
};

void AddPanel();   // its classes
void OpenPanel();  // once the first scene stands
