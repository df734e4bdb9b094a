#pragma once

#include "engine/object/Callback.h"
#include "framework/core/objects/Targets.h"
#include "framework/ui/UI3DShow.h"
#include "game/data/ItemTables.h"

LAMPLIT_DEFINE_ENUM(CollectionStation, locked, UnGet, Get, NewGet)  // NewGet: nobody has looked at it yet

LAMPLIT_DEFINE_ENUM(CollectionType, Weapon, Resources, Prop, Faqi)  // the tabs of bag and collections

// Something that the player can find, and that remembers it.
class ICollection : public virtual Module::IModelObject {
public:
    virtual bool isGet() const = 0;
    virtual CollectionStation collectionStation() const = 0;
    virtual void collectionStation(CollectionStation value) = 0;
    virtual CollectionType collectionType() const = 0;
    virtual const Project::Data::ICollectionData& collectionData() const = 0;
    virtual void GetIcon(CollectionStation station,
                         std::function<void(const Module::Pin<Engine::Sprite>&)> callback) = 0;

    Engine::Event<const Module::Ref<ICollection>&> onGetCollection;  // at each grant and interaction
};
