#pragma once

#include "framework/core/events/RedPoint.h"
#include "game/progression/PropEntity.h"

// An entry in the book of what the player has found, which goes on through all games. Whether it was found,
// and looked at since, its item knows.
class Collection : public Object, public IModelObject, public IRedPoint {
public:
    const char* ClassName() const override { return "Collection"; }
    static inline std::vector<Pin<Collection>> collectionList;  // in the order of the book
    static void Init(const Pin<AsyncLoadProcess>& process);     // start-up step
    static std::vector<Ref<IRedPoint>> Dots();

    explicit Collection(const Ref<PropEntity>& target);
    const Ref<PropEntity> target;

    CollectionStation station() const { return target->collectionStation(); }
    void SetStation(CollectionStation value) {
        if (target->SetStation(value)) onSwitchStation();
    }
    void OnGetCollection(const Ref<ICollection>& item);

    bool redPointIsOn() const override { return station() == CollectionStation::NewGet; }
    std::string modelName() const override { return target->modelName(); }
    void GetModel(std::function<void(const Ref<SceneObject>&)> callback) override {
        target->GetModel(std::move(callback));
    }
};
