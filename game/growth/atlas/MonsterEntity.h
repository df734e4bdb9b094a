#pragma once

#include "framework/ui/UI3DShow.h"
#include "game/flow/BattleTypes.h"
#include "game/flow/MonsterTypes.h"
#include "game/progression/PreviewModel.h"

// A kind of monster as a model to look at.
class MonsterEntity : public Object, public IModelObject {
public:
    const char* ClassName() const override { return "MonsterEntity"; }
    static Ref<MonsterEntity> GetEntity(const MonsterModelName& name);  // made at the first request

    explicit MonsterEntity(MonsterModelName name) : name(std::move(name)) {}
    const MonsterModelName name;
    std::string modelName() const override { return name.name; }
    void GetModel(std::function<void(const Ref<SceneObject>&)> callback) override {
        model.Get("3dMonster/" + modelName() + ".prefab", Pin<Object>(this), std::move(callback));
    }

private:
    PreviewModel model;
};
