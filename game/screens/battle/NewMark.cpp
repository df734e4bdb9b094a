#include "game/screens/battle/NewMark.h"

#include "game/data/SaveStore.h"

void NewMark::Show(Engine::SceneObject& mark, bool shown) {
    mark.SetActive(shown);
    SaveStore::Write(mark.name, shown ? "1" : "", "");
}

void NewMark::Recall(Engine::SceneObject& mark) {
    mark.SetActive(SaveStore::Read(mark.name) == "1");
}
