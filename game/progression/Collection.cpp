/*
 * Builds a book entry for each item marked as a collection item, sorted by index, and listens for
 * the item being got. Needs PropEntity::entityList to be filled before Init.
 */
#include "game/progression/Collection.h"

#include "framework/core/run/EndOfRun.h"

void Collection::Init(const Pin<AsyncLoadProcess>&) {
    EndOfRun::Add([] { collectionList.clear(); });
    collectionList.clear();
    for (auto& entity : PropEntity::entityList)
        if (entity->dbData.isCollection == 1) collectionList.push_back(New<Collection>(entity));
    std::stable_sort(collectionList.begin(), collectionList.end(), [](auto& a, auto& b) {
        return a->target->dbData.collectionIndex < b->target->dbData.collectionIndex;
    });
}

std::vector<Ref<IRedPoint>> Collection::Dots() {
    std::vector<Ref<IRedPoint>> dots;
    for (auto& entry : collectionList) dots.push_back(Ref<Collection>(entry));
    return dots;
}

Collection::Collection(const Ref<PropEntity>& target) : target(target) {
    target->onGetCollection.Add({this, &Collection::OnGetCollection});
}

void Collection::OnGetCollection(const Ref<ICollection>&) {
    // Getting it again after it was seen leaves the station alone, so the dot doesn't light up
    // anew.
    if (station() == CollectionStation::UnGet) SetStation(CollectionStation::NewGet);
}
