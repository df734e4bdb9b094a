#include "engine/loop/State.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/progression/BagManager.h"
#include "game/props/LookPoint.h"
#include "game/props/PropsClasses.h"
#include "game/props/finds/Drop.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/things/Lantern.h"

static constexpr PropsStation stations[] = {PropsStation::Locked, PropsStation::Off, PropsStation::Hide,
                                            PropsStation::UnActive, PropsStation::Destroyed};

static PropsBase& Find(const std::string& id) {
    for (auto& creator : PropsCreator::editorList)
        if (std::to_string(creator->id) == id && creator->props) return *creator->props;
    throw std::runtime_error("there is no thing " + id);
}

// "props.12.Off": by the numbers of their creators.
static Json TellProps() {
    Json told = Json::object();
    for (auto& creator : PropsCreator::editorList) {
        auto& prop = creator->props;
        if (!prop) continue;
        auto& one = told[std::to_string(creator->id)];
        one = {
            {"class", prop->ClassName()},
            {"shown", prop->sceneObject().activeInHierarchy() && !prop->ContainStation(PropsStation::Hide)},
            {"usable", prop->canInteractive()},
            {"moves", prop->IsAnimating}};
        for (auto flag : stations) one[EnumName(flag)] = prop->ContainStation(flag);
    }
    return told;
}

// "map.home" is the lantern at which the player wakes, "map.errand" what the story wants of him, and
// "map.sign" where it leads him for that.
static Json TellMap() {
    auto map = MapCtrl::Instance();
    if (!map) return {};
    int lit = 0, signs = 0;
    for (auto& lantern : FuHuoDengLongProp::GetAllDenglong()) lit += lantern->IsOpen();
    for (int i = 0; i < MapCtrl::signCount; i++) signs += map->SignPlace(i).has_value();
    auto* errand = map->currentShowMainSignNode();
    auto sign = map->MainSignPlace();
    return {{"home", FuHuoDengLongProp::GetLastReviveDenglong()},
            {"lit", lit},
            {"signs", signs},
            {"errand", errand ? errand->boosNameKey : ""},
            {"sign", sign ? Json{{"x", sign->x}, {"z", sign->z}} : Json()}};
}

// Where its look point faces, looking at it.
static void GoTo(PropsBase& prop, float distance) {
    auto point = prop.sceneObject().GetComponentInChildren<LookPoint>(true);
    auto& at = point ? point->transform() : prop.transform();
    auto& spot = SceneObject::Create("Spot");
    Vector3 place = at.position() + at.forward() * distance;
    place.y = prop.transform().position().y + 0.02f;
    spot.transform().position(place);
    spot.transform().rotation(Quaternion::LookRotation(at.forward() * -1));
    Player::player->Place(spot.transform());
    World::DestroyNow(spot);
}

void AddPropsAids() {
    State::Add("props", TellProps);
    State::Add("map", TellMap);
    // "do Prop 12 On": as an event would.
    State::AddAction("Prop", [](auto& words) {
        auto parts = ExtendUtil::Split(words, ' ');
        RunLogicalName logical{};
        if (parts.size() != 2 || !EnumFromName(parts[1], logical))
            throw std::runtime_error("a number and an action are wanted");
        Find(parts[0]).RunLogicalOnSelfWithNoSender(logical);
    });
    // "do GoTo 12 1.3": so many metres before it.
    State::AddAction("GoTo", [](auto& words) {
        auto parts = ExtendUtil::Split(words, ' ');
        GoTo(Find(parts[0]), parts.size() > 1 ? ExtendUtil::ToFloat(parts[1]) : 1.3f);
    });
    // "do UseOn 12": what in the bag fits the thing opens it.
    State::AddAction("UseOn", [](auto& id) {
        auto& prop = Find(id);
        if (!BagManager::Match(Ref<IMatch>(prop))) throw std::runtime_error("nothing in the bag fits it");
        prop.MatchSuccess();
    });
    // "do Find 20501": as if this item had just been found.
    State::AddAction("Find", [](auto& id) {
        auto drop = New<Drop>(0);
        drop->reward = Pin<IRewardObject>(PropEntity::GetEntity(ExtendUtil::ToInt(id)).Get());
        if (!drop->reward) throw std::runtime_error("there is no item " + id);
        UIController::Open("BagInteractiveUI", UITweenType::None, {drop});
    });
    State::AddAction("Save", [](auto&) {
        if (!BattleController::GetCurMission()) throw std::runtime_error("no level has begun");
        BattleController::Save();
    });
}
