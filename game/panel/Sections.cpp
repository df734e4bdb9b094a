/*
 * Builds the panel's windows anew in each frame, so a button's work is done in the same call that
 * draws it. Show draws the sections first, then the tree and the fields if they are turned on.
 * Many buttons go through Do, which runs a named action and keeps its failure for the end of the
 * main window. The tree, the monsters and the player's view all set the one chosen object, whose
 * fields ShowChosen edits. Listen has to be called before the log section has lines to show.
 */
#include "game/panel/Sections.h"

#include <imgui.h>

#include <array>
#include <deque>
#include <mutex>

#include "engine/loop/State.h"
#include "engine/object/Classes.h"
#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "framework/core/run/DeveloperAids.h"
#include "framework/core/space/MaskLayer.h"
#include "game/flow/BattleController.h"
#include "game/flow/Mission.h"
#include "game/lessons/TeachingManager.h"
#include "game/monsters/Monster.h"
#include "game/monsters/MonsterCreator.h"
#include "game/panel/PanelScreen.h"
#include "game/player/Player.h"
#include "game/progression/PropEntity.h"
#include "game/props/doors/Door.h"
#include "game/props/things/Lantern.h"

static std::string fault;  // of the latest action
static Ref<SceneObject> chosen;

// The old fault is cleared first, so a message stays only until the next action. Exceptions end
// here: one that got out in the middle of a frame would leave ImGui's Begin and End unpaired.
static void Do(const std::string& action, const std::string& arguments = "") {
    fault.clear();
    try {
        State::Do(action, arguments);
    } catch (const std::exception& failure) {
        fault = action + ": " + failure.what();
    }
}

// A row of buttons ends with one that passes false; after the others the next widget stays on the
// same line.
static bool Press(const std::string& title, bool beside = true) {
    bool pressed = ImGui::Button(title.c_str());
    if (beside) ImGui::SameLine();
    return pressed;
}

// Only what holds these letters; empty: everything.
struct Filter {
    std::array<char, 40> text{};
    void Show(const char* title) { ImGui::InputText(title, text.data(), text.size()); }
    // Upper and lower case differ. The callers join number and name into one string, so either can
    // be searched for.
    bool Fits(const std::string& name) const { return name.find(text.data()) != std::string::npos; }
};

static void OpenDoorAhead(const Ray& view) {
    constexpr float reach = 20;
    RaycastHit hit;
    // Only the Door layer is asked, so a wall in between does not stop the ray.
    if (!Physics::Raycast(view, reach, hit, 1u << MaskLayer::Door)) return;
    // The collider may sit on a part of the door, so the Door is sought upwards from it.
    auto door = hit.collider->sceneObject().GetComponentInParent<Door>();
    if (!door) return;
    door->RunLogicalOnSelf(RunLogicalName::RemoveLock);
    door->RunLogicalOnSelf(RunLogicalName::On);
}

static void GoThere(const Ray& view, Player& player) {
    constexpr float reach = 200;
    RaycastHit hit;
    if (!Physics::Raycast(view, reach, hit)) return;
    // Half a unit away from the surface, so that the player does not end up in a wall: one hit at
    // x 10 that faces towards lower x gives 9.5. The height is not passed on, only x, z and the
    // present heading.
    Vector3 at = hit.point + hit.normal * 0.5f;
    Do("StandAt", std::to_string(at.x) + " " + std::to_string(at.z) + " " +
                      std::to_string(player.transform().eulerAngles().y));
}

static void ChooseAhead(const Ray& view) {
    constexpr float reach = 200;
    RaycastHit hit;
    if (Physics::Raycast(view, reach, hit)) chosen = Ref<SceneObject>(hit.collider->sceneObject());
}

// As a template places something that stands here and looks the same way.
static void LogPlace(const Vector3& at, float heading) {
    char text[100];
    // Two decimals for the place and whole degrees for the heading: 1.234 and 89.6 are written as
    // 1.23 and 90.
    std::snprintf(text, sizeof text, "\"position\": [%.2f, %.2f, %.2f], \"rotation\": [0, %.0f, 0]", at.x,
                  at.y, at.z, heading);
    Log::Info(text);
}

static void ShowPlayer() {
    auto& player = Player::player;
    if (!player || !player->evCamera) return ImGui::Text("Nobody plays.");
    auto at = player->transform().position();
    ImGui::Text("%.2f  %.2f  %.2f   heading %.0f", at.x, at.y, at.z, player->transform().eulerAngles().y);
    // The ray starts at the camera and not at the body, so the buttons below mean what is in the
    // middle of the view.
    Ray view{player->evCamera->transform().position(), player->evCamera->transform().forward()};
    if (Press("Open the door ahead")) OpenDoorAhead(view);
    if (Press("Go where I look", false)) GoThere(view, *player);
    if (Press("Choose what I look at")) ChooseAhead(view);
    if (Press("Log this place", false)) LogPlace(at, player->transform().eulerAngles().y);
    if (Press("+100 health")) player->ChangeHp(100);
    if (Press("stamina")) player->ChangeStrength(100);
    if (Press("energy", false)) player->ChangeEnergy(100);
    ImGui::SliderFloat("speed", &player->moveMul, 1, 10, "%.0f");
}

// Does the action with the name that is picked.
static void Pick(const char* title, const char* action, const std::vector<std::string>& names) {
    // True only while the list is open, and only then may EndCombo be called. The preview stays
    // empty because no choice is remembered.
    if (!ImGui::BeginCombo(title, "")) return;
    for (auto& name : names)
        if (ImGui::Selectable(name.c_str())) Do(action, name);
    ImGui::EndCombo();
}

static void ShowLevel() {
    std::vector<std::string> missions, lessons;
    for (auto& mission : Mission::missionList) missions.push_back(std::to_string(mission->dbData.ID));
    for (auto& [name, lesson] : TeachingManager::teachingDic) lessons.push_back(EnumName(name));
    Pick("enter", "EnterMission", missions);
    Pick("teach", "Teach", lessons);
    Json told = State::Tell();
    // A key that is absent is shown as null.
    ImGui::Text("mission %s, stretch %s", told.value("mission", Json()).dump().c_str(),
                told.value("node", Json()).dump().c_str());
    if (Press("Next stretch")) Do("SkipNode");
    if (Press("Save")) Do("Save");
    if (Press("Win", false)) Do("WinMission");
    if (Press("All lessons known")) Do("FinishLessons");
    if (Press("Light all lanterns", false)) FuHuoDengLongProp::EditorUnlockAllDenglong();
    auto props = told.find("props");
    if (props == told.end() || !props->is_object()) return;
    // Static, since ImGui writes into this buffer and the text has to last from frame to frame.
    static Filter filter;
    filter.Show("thing");
    ImGui::BeginChild("props", {0, 160});
    // The loop walks the state as it was told above, a copy, so an action that changes the level
    // does not disturb it.
    for (auto& [id, prop] : props->items()) {
        std::string name = id + " " + prop.value("class", "");
        if (!filter.Fits(name)) continue;
        // ImGui hides what follows ## but counts it into the button's identity. Without the id all
        // rows would share one Go.
        if (Press("Go##" + id)) Do("GoTo", id);
        if (Press("Use##" + id)) Do("UseOn", id);
        ImGui::TextUnformatted(name.c_str());
    }
    ImGui::EndChild();
}

static void ShowThings() {
    static Filter filter;
    static int count = 1;
    filter.Show("name or number");
    ImGui::InputInt("count", &count);
    // True just in the frame of the click; the loop below then grants whatever passes the filter.
    bool takesAll = Press("Take all of these");
    if (Press("Achievements")) Do("GMUnlockAchievement");
    if (Press("Atlas", false)) Do("OpenAtlas");
    ImGui::BeginChild("things", {0, 200});
    for (auto& item : PropEntity::entityList) {
        std::string id = std::to_string(item->dbData.ID), name = id + " " + item->dbData.prefab;
        if (!filter.Fits(name)) continue;
        // Press stands before takesAll so that the button is drawn in either case. Number 12 with
        // a count of 3 becomes the arguments "12 3".
        if (Press("Take##" + id) || takesAll) Do("Grant", id + " " + std::to_string(count));
        ImGui::TextUnformatted(name.c_str());
    }
    ImGui::EndChild();
}

// "Chase", "CheckLook", "MBClaw": what a monster is about, what it does for that, and how it strikes.
static std::string Doings(const Json& monster) {
    // With "Chase" as about, "CheckLook" as the one doing and "MBClaw" as strikes this gives
    // "Chase CheckLook MBClaw". A monster that the state does not tell of gives a single space.
    std::string text = monster.value("about", "");
    for (auto& one : monster.value("doing", Json::array())) text += " " + one.get<std::string>();
    return text + " " + monster.value("strikes", "");
}

static void ShowMonsters() {
    Json told = State::Tell().value("monster", Json::object());
    static bool areHidden = false;
    // The box acts only in the frame in which it is clicked, on the monsters that are there then.
    // One that is made later is left alone until the next click.
    bool isToggled = ImGui::Checkbox("hidden", &areHidden);
    for (auto& creator : MonsterCreator::creatList) {
        auto monster = creator ? creator->monster : Ref<Monster>();
        if (!monster) continue;
        // The labels below are the same for each monster, so the creator's id keeps them apart.
        // The check for an absent monster comes before it, or PopID would be missed.
        ImGui::PushID(creator->id);
        if (isToggled) monster->sceneObject().SetActive(!areHidden);
        bool isWatched = monster->isLog();
        if (ImGui::Checkbox("senses", &isWatched)) monster->isLog(isWatched);
        ImGui::SameLine();
        if (Press("Choose")) chosen = Ref<SceneObject>(monster->sceneObject());
        ImGui::Text("%d %s: %s, %.0f, %.0f m", creator->id, monster->modelName().name.c_str(),
                    EnumName(monster->fightState()).c_str(), monster->hp(), creator->toPlayerDistance);
        ImGui::TextDisabled("    %s",
                            Doings(told.value(std::to_string(creator->id), Json::object())).c_str());
        ImGui::PopID();
    }
}

// As in a script: "Monster ManBody 3 10". An unknown name is answered with all that there are.
static void ShowActions() {
    static std::array<char, 80> line{};
    bool isWritten = ImGui::InputText("do", line.data(), line.size(), ImGuiInputTextFlags_EnterReturnsTrue);
    if (!isWritten) return;
    std::string action = line.data();
    line.fill(0);
    // Gives the focus back to the input field just drawn, so that the next action can be typed at
    // once.
    ImGui::SetKeyboardFocusHere(-1);
    // "Monster ManBody 3 10" is cut at 7 into "Monster" and "ManBody 3 10". In "Save" there is no
    // space, so both cuts are held at its length, 4, and the arguments are empty; substr would
    // throw for a start beyond the end.
    size_t end = std::min(action.find(' '), action.size());
    Do(action.substr(0, end), action.substr(std::min(end + 1, action.size())));
}

// The oldest line comes first. Touch it only while holding the mutex below.
static std::deque<std::pair<Log::Level, std::string>> lines;
static std::mutex writing;  // other threads log, too

void Sections::Listen() {
    constexpr size_t kept = 200;
    // Static, so a second call adds no second listener, and this one stays until the program ends.
    static const LogListener listener([](Log::Level level, const std::string& line) {
        std::scoped_lock lock(writing);
        if (lines.size() == kept) lines.pop_front();
        lines.emplace_back(level, line);
    });
}

static void ShowLog() {
    // Held while the lines are drawn. Nothing in here may write to the log, as the listener locks
    // the same mutex, which is not recursive.
    std::scoped_lock lock(writing);
    ImGui::BeginChild("log", {0, 160});
    for (auto& [level, line] : lines) {
        bool isFault = level != Log::Level::Info;
        if (isFault) ImGui::PushStyleColor(ImGuiCol_Text, {1, 0.6f, 0.4f, 1});
        ImGui::TextWrapped("%s", line.c_str());
        if (isFault) ImGui::PopStyleColor();
    }
    // Follows new lines only when the view is already at the bottom, so whoever has scrolled up
    // keeps his place.
    if (ImGui::GetScrollY() >= ImGui::GetScrollMaxY()) ImGui::SetScrollHereY(1);
    ImGui::EndChild();
}

static void ShowTree(SceneObject& object) {
    // Objects may share a name, so the address tells their nodes apart.
    ImGui::PushID(&object);
    // With OpenOnArrow a click on the name only chooses the object, and the arrow unfolds it.
    int flags = ImGuiTreeNodeFlags_OpenOnArrow | (object.children().empty() ? ImGuiTreeNodeFlags_Leaf : 0) |
                (chosen.Raw() == &object ? ImGuiTreeNodeFlags_Selected : 0);
    if (!object.activeInHierarchy()) ImGui::PushStyleColor(ImGuiCol_Text, {0.6f, 0.6f, 0.6f, 1});
    bool isOpen = ImGui::TreeNodeEx(object.name.c_str(), flags);
    if (!object.activeInHierarchy()) ImGui::PopStyleColor();
    // This asks about the item drawn last, so it has to stand before the children.
    if (ImGui::IsItemClicked()) chosen = Ref<SceneObject>(object);
    if (isOpen) {
        for (auto& child : object.children()) ShowTree(*child);
        ImGui::TreePop();
    }
    ImGui::PopID();
}

// A field that is no number tells what stands in it, and is written as in a template.
static void ShowField(Object& object, const ClassInfo& info, const std::string& name, const Json& value) {
    // Empty in each frame: ImGui itself keeps what is being typed, and the present value is seen
    // as the hint behind it.
    std::array<char, 120> text{};
    if (!ImGui::InputTextWithHint(name.c_str(), value.is_null() ? "JSON" : value.dump().c_str(), text.data(),
                                  text.size(), ImGuiInputTextFlags_EnterReturnsTrue))
        return;
    // Parsed without exceptions. What is no JSON is taken as a string, so Box needs no quotes,
    // while 12 becomes a number and true a truth value.
    Json written = Json::parse(text.data(), nullptr, false);
    if (written.is_discarded()) written = std::string(text.data());
    Reader reader("what was written in the panel");
    info.Read(reader, Json::object({{name, written}}), object);
}

static void ShowFields(Object& object) {
    auto* info = Classes::Of(object);
    if (!info || !ImGui::CollapsingHeader(object.ClassName(), ImGuiTreeNodeFlags_DefaultOpen)) return;
    ImGui::PushID(&object);
    // Floats are changed in place, in the object's own memory, without the Reader that the other
    // fields go through.
    for (auto& [name, floats] : info->floats)
        ImGui::DragScalarN(name.c_str(), ImGuiDataType_Float, floats.at(object), floats.count, 0.01f);
    Json values = info->Show(object);
    ImGui::PushStyleColor(ImGuiCol_TextDisabled, {0.8f, 0.8f, 0.8f, 1});  // it is what stands there
    for (auto& name : info->fields)
        if (!info->floats.contains(name)) ShowField(object, *info, name, values[name]);
    ImGui::PopStyleColor();
    for (auto& [name, operation] : info->operations)
        if (ImGui::SmallButton(name.c_str())) Classes::Call(object, name);
    ImGui::PopID();
}

static void ShowChosen() {
    if (!chosen) return ImGui::Text("Choose an object in the tree.");
    ImGui::TextUnformatted(chosen->Path().c_str());
    bool isActive = chosen->activeSelf();
    if (ImGui::Checkbox("active", &isActive)) chosen->SetActive(isActive);
    auto& place = chosen->transform();
    // These are copies, written back only when a drag has changed them, so an object that is
    // merely looked at is not moved.
    Vector3 at = place.localPosition(), turn = place.localEulerAngles();
    if (ImGui::DragFloat3("position", &at.x, 0.02f)) place.localPosition(at);
    if (ImGui::DragFloat3("rotation", &turn.x, 0.5f)) place.localEulerAngles(turn);
    // Walks a copy of the list, since an operation started from a button may add or remove
    // components.
    for (auto& component : std::vector(chosen->components())) ShowFields(*component);
}

void Sections::Show(PanelScreen& panel) {
    ImGui::SetNextWindowPos({10, 10}, ImGuiCond_FirstUseEver);
    ImGui::SetNextWindowSize({420, 560}, ImGuiCond_FirstUseEver);
    ImGui::Begin("Lamplit (F1)");
    constexpr std::pair<const char*, void (*)()> sections[] = {
        {"Player", ShowPlayer},     {"Level", ShowLevel},     {"Things", ShowThings},
        {"Monsters", ShowMonsters}, {"Actions", ShowActions}, {"Log", ShowLog},
    };
    // The function of a folded section is not called, so ShowLevel and ShowMonsters ask for the
    // state only while they are open.
    for (auto& [title, show] : sections)
        if (ImGui::CollapsingHeader(title, show == ShowPlayer ? ImGuiTreeNodeFlags_DefaultOpen : 0)) show();
    if (Press("Tree and fields", false)) GMHelper::ShowDetail();
    if (!fault.empty()) ImGui::TextWrapped("%s", fault.c_str());
    ImGui::End();

    static Ref<SceneObject> shown;
    // Only a change of the choice opens the fields, so they can be closed and stay closed until
    // another object is chosen. A click in the tree below is noticed in the next frame.
    if (!(shown == chosen)) panel.fields->SetActive(true);  // wherever it was chosen
    shown = chosen;
    if (panel.tree->activeSelf()) {
        // The windows start side by side with gaps of 10: the first ends at 430, this one reaches
        // from 440 to 800, and the fields begin at 810.
        ImGui::SetNextWindowPos({440, 10}, ImGuiCond_FirstUseEver);
        ImGui::SetNextWindowSize({360, 560}, ImGuiCond_FirstUseEver);
        ImGui::Begin("Objects");
        for (auto& scene : World::scenes())
            if (ImGui::CollapsingHeader(scene->name.c_str()))
                for (auto& root : scene->roots()) ShowTree(*root);
        ImGui::End();
    }
    if (panel.fields->activeSelf()) {
        ImGui::SetNextWindowPos({810, 10}, ImGuiCond_FirstUseEver);
        ImGui::SetNextWindowSize({420, 560}, ImGuiCond_FirstUseEver);
        ImGui::Begin("Fields");
        ShowChosen();
        ImGui::End();
    }
}
