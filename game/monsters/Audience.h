#pragma once

#include "engine/time/Method.h"
#include "game/flow/NodeBase.h"
#include "game/monsters/Monster.h"

// Who is there when a stretch of a level is entered: somebody for each monster that the player let live.
//     "Audience": {"souls": 20, "seats": [{"monster": 102, "who": "Bride"}]}
// Its places are objects below it that begin inactive.
class Audience : public Component {
    LAMPLIT_OBJECT(Audience, (Component), seats, scenery, souls, all, some, none, after)

public:
    struct Seat {
        LAMPLIT_DESCRIBE(Seat, (), monster, who)
        int monster = 0;  // its spawner
        Ref<SceneObject> who;
    };
    std::vector<Seat> seats;
    Ref<SceneObject> scenery;     // what shows with them that the play is over
    int souls = 0;                // that each gives, once
    std::string all, some, none;  // keys of what the player is told
    std::string after;            // and of what is left to do

    void OnCreated() override;
    void OnDestroyed() override;

private:
    void Remember(const Ref<Monster>& monster, const Ref<MonsterPart>&, DeadType, const Damage&);
    void Rise(Ref<NodeBase> node);
    Method Tell(std::string told);
};
