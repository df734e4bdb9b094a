#include "game/monsters/MonsterAids.h"

#include <sstream>

#include "engine/loop/State.h"
#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/skills/SkillList.h"
#include "game/player/Player.h"

// The skill that runs, from where its run-up ends.
static std::string StrikeOf(const Monster& monster) {
    auto skill = monster.activeSkill<IMonsterActiveSkill>();
    return skill && !skill->isRunUp() ? skill->name() : "";
}

static Json TellMonsters() {
    Json told = Json::object();
    for (auto& creator : MonsterCreator::creatList) {
        auto monster = creator ? creator->monster : Ref<Monster>();
        if (!monster) continue;
        Json doing = Json::array();
        for (int bit = 1; bit <= int(MonsterStation::TransformBody); bit *= 2)
            if (monster->ContainStation(MonsterStation(bit))) doing.push_back(EnumName(MonsterStation(bit)));
        auto ctrl = monster->simpleBtCtrl();
        Vector3 at = monster->transform().position();
        told[std::to_string(creator->id)] = {
            {"kind", monster->modelName().name},
            {"knows", EnumName(monster->fightState())},
            {"life", EnumName(monster->initStation())},
            {"pose", EnumName(monster->idleStatus())},
            {"hp", monster->hp()},
            {"about", ctrl && ctrl->currBehavior() ? ctrl->currBehavior()->ClassName() : ""},
            {"doing", doing},
            {"strikes", StrikeOf(*monster)},
            {"x", at.x},
            {"y", at.y},
            {"z", at.z},
            {"heading", monster->transform().eulerAngles().y},
            {"distance", monster->toPlayerDistance()}};
    }
    return told;
}

static void CallMonster(const std::string& arguments) {
    std::istringstream words(arguments);
    std::string name, about = "Idle", argument;
    Vector3 at;
    if (!(words >> name >> at.x >> at.z))
        throw std::runtime_error("NAME[:ROW[:SKILLS]] X Z [BEHAVIOUR [ARGUMENT]]");
    words >> about >> argument;
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    if (!ctrl) throw std::runtime_error("no level has begun");
    RaycastHit ground;
    if (Physics::FindGround(at + Vector3{0, 20, 0}, 40, ground)) at = ground.point;

    int id = 1;
    for (auto& other : MonsterCreator::creatList) id = std::max(id, other->id + 1);
    auto& object = SceneObject::Create("Called " + name);
    object.transform().position(at);
    auto& creator = object.AddComponent<MonsterCreator>();
    creator.id = id;
    std::istringstream parts(name);
    std::string row, skills;
    std::getline(parts, creator.modeName.name, ':');
    if (std::getline(parts, row, ':')) creator.levelEditor.emplace_back().dataId = std::stoi(row);
    if (std::getline(parts, skills))
        if (auto list = Assets::Get<SkillList>("Monster/" + creator.modeName.name + "/" + skills + ".asset"))
            creator.levelEditor.front().skills = list->All();
    if (!EnumFromName(about, creator.bornStation.behavior)) throw std::runtime_error("no behaviour " + about);
    if (creator.bornStation.behavior == BehaviorType::Chase && Player::player) {
        Vector3 way = Player::player->chasePoint() - at;
        object.transform().rotation(Quaternion::LookRotation(Flat(way)));
    }
    if (!argument.empty()) creator.bornStation.Args = {argument};
    creator.resetStation = creator.bornStation;
    if (auto round = World::Find("Round"))
        for (auto& point : round->children()) creator.patrolPoint.push_back(point->transform());
    ctrl->exitMonster.push_back(creator);
    creator.initStation = InitStation::Creat;
    creator.LoadModel();
}

static AttackMonster& FindMonster(int id) {
    for (auto& creator : MonsterCreator::creatList)
        if (auto fighter = creator->id == id ? creator->monster.As<AttackMonster>() : nullptr)
            return *fighter;
    throw std::runtime_error("there is no monster " + std::to_string(id));
}

static void HurtMonster(const std::string& arguments) {
    std::istringstream words(arguments);
    int id = 0;
    Damage blow;
    std::string where = "Body";
    words >> id >> blow.damage >> where;
    for (std::string state; words >> state;) {
        if (state == "Stagger")
            blow.lagDamage = 1000;
        else if (state == "Guard")
            blow.ripDamage = 10000;
        else if (state == "Fire")
            blow.fireValue = 10000, blow.fireTime = 4, blow.fireDamage = 2;
        else if (state == "Frost")
            blow.iceValue = 10000, blow.iceTime = 4;
        else if (state == "Critical")
            blow.isCrit = true;
        else if (state == "Thunder")
            blow.electicValue = 10000, blow.electicTime = 4;
        else
            throw std::runtime_error("no blow does " + state);
    }
    MonsterPartType type = MonsterPartType::Body;
    auto part = EnumFromName(where, type) ? FindMonster(id).FindPart(type) : Ref<MonsterPart>();
    if (!part) throw std::runtime_error("it has no " + where);
    blow.hitPoint = part->transform().position();
    blow.weapon = WeaponType::MeleeWeapon;
    blow.force = WeaponArgs().attackForce;
    if (Player::player) blow.dir = (blow.hitPoint - Player::player->CenterPostion()).Normalized();
    part->OnHurt(Player::player, blow);
}

static Method ReleaseWhenReady(Ref<AttackMonster> monster, Ref<IActiveSkill> skill) {
    std::function<bool()> released = [monster, skill] { return monster->skillCtrl()->TryRelease(skill); };
    co_await Routines::Until(*monster, released);
}

// One skill and nothing else, from so far before the player: to look at it, or to try to get away.
static void LetStrike(const std::string& arguments) {
    std::istringstream words(arguments);
    int id = 0;
    std::string name;
    float metres = 2;
    if (!(words >> id >> name) || !Player::player) throw std::runtime_error("NUMBER SKILL [METRES]");
    words >> metres;
    auto& monster = FindMonster(id);
    Ref<IActiveSkill> wanted;
    for (auto& skill : monster.skillCtrl()->allSkill())
        if (skill->name() == name) wanted = skill.As<IActiveSkill>();
    if (!wanted) throw std::runtime_error("it has no " + name);
    monster.BreakAction();
    monster.SwitchFightState(FightState::Fight, false);
    monster.SwitchBehaviorTree("Idle");
    monster.SwitchStation({});
    monster.skillCtrl()->ResetSkillCD();
    auto& player = Player::player->transform();
    monster.FlashToPoint(player.position() + player.forward() * metres);
    monster.transform().rotation(Quaternion::LookRotation(-player.forward()));
    ReleaseWhenReady(monster, wanted);
}

void AddMonsterAids() {
    State::Add("monster", TellMonsters);
    State::AddAction("Monster", CallMonster);
    State::AddAction("HurtMonster", HurtMonster);
    State::AddAction("LetStrike", LetStrike);
}
