#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/object/SceneObject.h"

// A model for the screens' preview, loaded when it is first asked for.
class PreviewModel {
public:
    using Answer = std::function<void(const Engine::Ref<Engine::SceneObject>&)>;

    // Always answers, without a model when there is none. `owner` is what this belongs to.
    void Get(const std::string& address, const Engine::Pin<Engine::Object>& owner, Answer callback);

private:
    Engine::Ref<Engine::SceneObject> object;
    std::vector<Answer> waiting;
};
