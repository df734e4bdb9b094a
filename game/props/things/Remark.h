#pragma once

#include "engine/object/Component.h"
#include "engine/object/Transform.h"
#include "game/flow/BattleTypes.h"

// What there is to say of something that can't be used, to who tries it all the same: a neighbour's door. Its
// front is +z.
//     "Remark": {"line": "3264"}
class Remark : public Component {
    LAMPLIT_OBJECT(Remark, (Component), line, reach)

public:
    std::string line;    // key of a text
    float reach = 1.8f;  // metres to the eyes, on the ground

    static std::string Before(const Transform& eye);  // of what these look at; empty when there is nothing

    void OnEnabled() override { all.push_back(Ref<Remark>(this)); }
    void OnDisabled() override { std::erase(all, Ref<Remark>(this)); }

private:
    bool IsSeenFrom(const Transform& eye) const;
    static inline std::vector<Ref<Remark>> all;
};
