/*
 * While it lives, this stands in the hook that completes whatever is made from a template, and
 * hides one named part before the former hook gets to see it. AddStep first makes the list of
 * parts from the whole prefabs. Step then shows each screen for some frames without the part at
 * the front of the list, and drops that part. The frame counter also serves as the switch: at 0,
 * everything is made whole.
 */
#include "game/autoplay/MissingParts.h"

#include <cstdio>
#include <set>
#include <sstream>

#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/settings/ConstKey.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"

namespace Autoplay {

MissingParts::MissingParts() : complete(Template::complete) {
    // The new hook points at this object, so it must stay where it is and has to be destroyed
    // before the pointer goes stale. The part goes first, so that the former hook already misses
    // it.
    Template::complete = [this](SceneObject& made) {
        TakeOut(made);
        complete(made);
    };
}

MissingParts::~MissingParts() {
    // Puts back what was there at construction; of two that overlap, the later one must therefore
    // go first.
    Template::complete = complete;
}

static std::string Folder() {
    return ConstKey::GetFolder(AssetFolderType::UI) + "/";
}

static std::vector<std::string> AllScreens() {
    std::vector<std::string> all;
    for (auto& address : Assets::List(Folder())) {
        std::filesystem::path path = address;
        // A screen's main prefab bears the name of its folder: BagUI/BagUI.prefab counts,
        // BagUI/Item.prefab doesn't.
        if (path.stem() == path.parent_path().filename()) all.push_back(path.stem());
    }
    return all;
}

void MissingParts::AddStep() {
    State::AddStep("without_parts", [](const std::string& words) {
        auto self = std::make_shared<MissingParts>();
        std::istringstream read(words);
        // While this lists, frames is still 0, so the hook renames nothing and the prefabs show
        // all their parts.
        for (std::string screen; read >> screen;) self->List(screen);
        if (words.empty())
            for (auto& screen : AllScreens()) self->List(screen);
        return [self] { return self->Step(); };
    });
}

// Also those of the items in its folder.
void MissingParts::List(const std::string& screen) {
    std::set<std::string> known;
    auto listParts = [&](const SceneObject& object) {
        for (auto& component : object.components())
            if (auto* fields = Bindings::Fields(component->ClassName()))
                for (auto& field : *fields)
                    if (Bindings::Find(component->sceneObject(), field.name) &&
                        known.insert(component->ClassName() + ("." + field.name)).second)
                        parts.push_back({screen, component->ClassName(), field.name});
        return true;
    };
    // The copies are made below a parent that is switched off, and are destroyed with it once they
    // have been walked through.
    SceneObject& asleep = SceneObject::Create<RectTransform>("Parts", nullptr, false);
    for (auto& address : Assets::List(Folder() + screen))
        if (address.ends_with(".prefab"))
            Assets::Get<Template>(address)->Instantiate(&asleep).Walk(listParts, true);
    World::DestroyNow(asleep);
}

// By another name it isn't found.
void MissingParts::TakeOut(SceneObject& made) const {
    // Without a part in turn, or between two of them, objects are left whole.
    if (parts.empty() || !frames) return;
    made.Walk(
        [this](SceneObject& object) {
            for (auto& component : object.components())
                if (component->ClassName() == parts.front().owner)
                    if (auto* part = Bindings::Find(object, parts.front().name)) part->name = "Renamed";
            return true;
        },
        true);
}

void MissingParts::Show() const {
    // Here name is the screen and part is the name of the part, following the order of the fields
    // in Part.
    auto& [name, owner, part] = parts.front();
    std::printf("%s without %s.%s\n", name.c_str(), owner.c_str(), part.c_str());
    std::fflush(stdout);  // should it be the last word
    ObjectPool::Clear();  // whose items are whole
    // A screen that is already open is built anew, since otherwise it would keep the objects it
    // was made with before.
    auto screen = UIController::Get(name);
    if (UIController::currentUI() == screen && screen->viewBase())
        screen->ReloadUI();
    else
        UIController::Open(name, UITweenType::None);
}

bool MissingParts::Step() {
    constexpr int patience = 8;  // frames that each is shown
    if (parts.empty()) return true;
    // The counter goes up before Show runs, so it is 1 when the screen is made and TakeOut acts.
    // The eighth call ends the turn.
    if (frames++ == 0) Show();
    if (frames < patience) return false;
    frames = 0;
    // Must be asked before the front is dropped, as it compares the first two.
    bool isLast = parts.size() == 1 || parts[1].screen != parts[0].screen;
    parts.pop_front();
    if (CommonPopup::isPopup) CommonPopup::Close();
    // After the last part of a screen the battle's own screen comes back, made whole since frames
    // is 0 again.
    if (isLast) UIController::Open(BattleController::screen(), UITweenType::None, OpenFlag::Insertion);
    return false;
}

}  // namespace Autoplay
