#include "game/monsters/Audience.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/waits/Async.h"
#include "game/data/SaveStore.h"
#include "game/flow/NodeParent.h"
#include "game/progression/MoneyInfo.h"

static constexpr const char *slain = "Slain_", *thanked = "AudienceThanked", *group = "Audience";

void Audience::OnCreated() {
    Monster::OnMonsterDead.Add({this, &Audience::Remember});
    EventCenter::Register(Events::OnNodeEnter, {this, &Audience::Rise});
}

void Audience::OnDestroyed() {
    Async::StopAsync(this);
}

// A lantern may bring the monster back; what was done to it stays done.
void Audience::Remember(const Ref<Monster>& monster, const Ref<MonsterPart>&, DeadType, const Damage&) {
    for (auto& seat : seats)
        if (seat.monster == monster->creatorId())
            SaveStore::Write(slain + std::to_string(seat.monster), "1", group);
}

void Audience::Rise(Ref<NodeBase> node) {
    auto own = sceneObject().GetComponentInParent<NodeParent>();
    if (!own || own->node.Get() != node.Get()) return;
    if (scenery) scenery->SetActive(true);
    size_t there = 0;
    for (auto& seat : seats) {
        bool lives = SaveStore::Read(slain + std::to_string(seat.monster)).value_or("").empty();
        if (seat.who) seat.who->SetActive(lives);
        there += lives;
    }
    if (!SaveStore::Read(thanked).value_or("").empty()) return;
    SaveStore::Write(thanked, "1", group);
    if (there && souls) MoneyInfo::OwnMoney(MoneyType::Soul, float(souls) * float(there));
    auto& told = there == seats.size() ? all : there ? some : none;
    Tell(told);
}

// When whoever died on the stage has had his moment.
Method Audience::Tell(std::string told) {
    co_await Async::WaitforSeconds(7, this);
    for (auto& line : {told, after}) {
        if (!line.empty()) EventCenter::Dispatch(Events::piao1, line, std::string());
        co_await Async::WaitforSeconds(4, this);
    }
}
