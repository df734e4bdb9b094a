#include "engine/loop/ContentCheck.h"

#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "engine/object/Log.h"
#include "engine/render/ParticleSystem.h"

namespace Engine {

static void Check(const std::string& address, SceneObject& shelf) {
    Reader(address, std::make_shared<const std::string>(Assets::ReadText(Assets::Find(address)))).TellTwins();
    auto asset = Assets::GetAny(address);
    if (asset) asset->MakeParts();
    if (!asset || !address.ends_with(".prefab")) return;
    SceneObject& made = asset.As<Template>()->Instantiate(&shelf);
    for (auto& sparks : made.GetComponentsInChildren<ParticleSystem>(true))
        if (!sparks->material || !sparks->material->texture)
            Log::Error(sparks->sceneObject().Path(), " lets hard squares fly: its material has no picture");
    World::DestroyNow(made);
}

void CheckContent(const std::string& folder) {
    int faults = 0, checked = 0;
    const LogListener listener([&](Log::Level level, const std::string& line) {
        // What a template wants of its surroundings, it has not here.
        bool above = line.find("at \"..") != line.npos;
        if (level == Log::Level::Error && !above) faults++;
    });
    // Below something inactive: what is said of a thing is read, but nothing of it comes to life.
    SceneObject& shelf = SceneObject::Create("Shelf", nullptr, false);
    for (auto& address : Assets::List()) {
        if (!address.starts_with(folder) || !Assets::Loads(address)) continue;
        checked++;
        Guarded(address.c_str(), [&] { Check(address, shelf); });
    }
    World::DestroyNow(shelf);
    Log::Info("checked ", checked, " assets of \"", folder, "\", ", faults, " faults");
    if (faults > 0) throw std::runtime_error(std::to_string(faults) + " faults in the content");
    if (checked == 0) throw std::runtime_error("there is no content in \"" + folder + "\"");
}

}  // namespace Engine
