#pragma once

#include <map>

#include "framework/core/objects/IRewardObject.h"
#include "framework/core/objects/Match.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "game/flow/BattleTypes.h"
#include "game/progression/ICollection.h"
#include "game/progression/PreviewModel.h"

class BagItem;

LAMPLIT_DEFINE_ENUM(PropQuality, Fan, Qi, Jue, Chuan, Shen)

LAMPLIT_DEFINE_ENUM(DropType, None, FirstShow, AlwaysShow, AlwaysShowAndPopup, JustPopup)

// An item: one row of PropData, for the whole run. Everything countable reaches the player through its
// GetReward. What is special about an item lives in a class of its own, which the row names and which its
// room adds at the start of the game:
//     class WeaponEntity : public PermanentEntity {
//         LAMPLIT_OBJECT(WeaponEntity, (PermanentEntity))
//     public:
//         using PermanentEntity::PermanentEntity;
//     …
//     PropEntity::Add<WeaponEntity>();
class PropEntity : public Object, public IRewardObject, public ICollection {
    LAMPLIT_OBJECT(PropEntity, ())

public:
    using SpriteAnswer = std::function<void(const Pin<Sprite>&)>;

    static inline std::vector<Pin<PropEntity>> entityList;  // in the order of the table
    static inline int putBagCount = 0;                      // how many of them go into the bag
    static void Init(Pin<AsyncLoadProcess> process);        // start-up step
    static Ref<PropEntity> GetEntity(int id);

    template <class T>
    static void Add() {
        classes()[T::className] = [](const Project::Data::PropData& row) {
            return Pin<PropEntity>(New<T>(row));
        };
    }
    template <class First, class Second, class... Others>
    static void Add() {
        Add<First>();
        Add<Second, Others...>();
    }

    explicit PropEntity(Project::Data::PropData row);
    const Project::Data::PropData dbData;
    const DropType dropType;

    virtual bool canAddMap() const { return true; }  // a prop that holds it is marked on the map
    virtual bool showProgress() const { return true; }

    // "Normal", "High", "MiniIcon", "Achievement", "Collection"; no answer for other kinds. With ".lit"
    // behind it comes the icon's lit piece.
    void GetIcon(const std::string& type, SpriteAnswer callback) override;
    void GetIcon(CollectionStation station, SpriteAnswer callback) final;
    // "Title", "Des", "BagDes", "GetDes".
    std::string GetText(const std::string& type) override;
    const std::string& GetPropArg(int index) const;

    int stationCode() const override { return 0; }
    float GetReward(float count, RewardFlag flag) final { return GetReward(count, 0, {}, flag); }
    // `editorId` is that of the level's object it comes from, 0 for everything else; `match` the locks that
    // it opens. Gives the amount that was granted.
    virtual float GetReward(float count, int editorId, const std::vector<std::string>& match,
                            RewardFlag flag);
    // What would be granted now for this count: for whoever names it beforehand.
    float Granted(float count, int editorId) const;

    virtual bool OnInteractive();  // with a prop that holds it; false refuses
    void Unlock();

    // In the bag, which `prop` may have opened to ask for something that fits.
    virtual bool IsShowButton(const Ref<IMatch>& prop, const Ref<BagItem>& item);
    virtual void OnButtonInBag(const Ref<BagItem>& item);

    bool isGet() const final {
        return station == CollectionStation::Get || station == CollectionStation::NewGet;
    }
    virtual bool isSpare() const;  // the player has it for good: another one is of no use
    CollectionStation collectionStation() const final { return station; }
    void collectionStation(CollectionStation value) final { station = value; }
    bool SetStation(CollectionStation value);  // kept at once; true when dots that follow it may have changed
    CollectionType collectionType() const final { return CollectionType(dbData.collectionType); }
    const Project::Data::ICollectionData& collectionData() const final { return dbData; }

    std::string modelName() const final { return dbData.prefab; }
    void GetModel(std::function<void(const Ref<SceneObject>&)> callback) override;

    static std::string GetPropQualityStringText(PropQuality quality);  // key of its name
    static Color GetGradeColor(PropQuality quality);
    static std::string GetPropQualitySetTitleColor(PropQuality quality);  // the same, for texts
    std::string Tint(const std::string& text) const;                      // in the colour of its grade
    static Color GetGradeInk(PropQuality quality);                        // its colour on paper
    static std::string TintOnPaper(PropQuality quality, const std::string& text);
    static std::string GetPropQualityColorHex(PropQuality quality);
    virtual void GetPropGradeIamg(PropQuality quality, SpriteAnswer callback);  // the frame around its icon

protected:
    virtual bool isDoubled() const { return false; }  // when it lies in the level

private:
    using Create = Pin<PropEntity> (*)(const Project::Data::PropData&);
    static std::map<std::string, Create>& classes();

    CollectionStation station = CollectionStation::UnGet;
    PreviewModel model;
};

// Stays with the player when a new game begins.
class PermanentEntity : public PropEntity {
    LAMPLIT_OBJECT(PermanentEntity, (PropEntity))

public:
    using PropEntity::PropEntity;
};
