#pragma once

#include "engine/time/Method.h"
#include "framework/core/objects/IRewardObject.h"
#include "framework/kit/EffectBase.h"
#include "game/data/ItemTables.h"
#include "game/flow/BattleTypes.h"
#include "game/props/finds/IBag.h"

class DropBag;

// A soul on its way to the player, not quite straight.
class LingHunEffect : public MoveEffect {
    LAMPLIT_OBJECT(LingHunEffect, (MoveEffect), minheight, maxHeight)

public:
    Vector3 minheight, maxHeight;  // between these it bends aside
    Pin<LineTrack> GetLineTrack(const Vector3& origin, const Transform& target) override;
};

// What something leaves when it dies or breaks: one reward of its DropData row, chosen by weight.
//     New<Drop>(dropId)->GetDropBag(transform().position(), match);
class Drop : public Object, public IBag {
public:
    const char* ClassName() const override { return "Drop"; }
    using Answer = std::function<void(const Ref<DropBag>&)>;

    explicit Drop(int id);  // 0 and 1: nothing
    std::optional<Project::Data::DropData> dbData;
    Pin<IRewardObject> reward;
    int count = 0;
    std::vector<std::string> match;  // keys that the item shares with what it opens
    float plus = 1;                  // times as much
    // Souls that come on top, and the words that say what for. Who has earned any never finds nothing.
    struct Earned {
        float part;  // of what there is
        std::string reason;
    };
    std::vector<Earned> earned;

    // Leaves it there in a loot bag; souls are granted at once, and seen on their way. Nobody answers when
    // there is nothing to take. Without `plus`, the player's talents count.
    void GetDropBag(float plus, const Vector3& place, const std::vector<std::string>& match,
                    Answer answer = {});
    void GetDropBag(const Vector3& place, const std::vector<std::string>& match, Answer answer = {});
    float GetReward();  // what was granted

    PutToBagStyle buttonStyle() const override { return PutToBagStyle::BackToHud; }  // it is his already
    void OnButtonPutToBag() override;
    std::string GetText(const std::string& type) override;
    std::string modelName() const override;
    void GetModel(std::function<void(const Ref<SceneObject>&)> callback) override;

private:
    static Method StartFly(int count, Vector3 from);
    float GetEarned() const;
};
