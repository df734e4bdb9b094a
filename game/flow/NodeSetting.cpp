#include "game/flow/NodeSetting.h"

#include "engine/asset/Assets.h"
#include "framework/kit/AudioDataSO.h"

void ReadValue(Reader& reader, const Json& json, SceneSetting& scene) {
    ReadFields(reader, json, scene);
    std::string name =
        scene.sceneName.substr(std::min(scene.sceneName.find_first_not_of("+-*"), scene.sceneName.size()));
    Reader::Step step(reader, "sceneName");
    if (Assets::Find("Scenes/" + name + ".scene").empty()) reader.Fault("there is no scene \"" + name + "\"");
}

void ReadValue(Reader& reader, const Json& json, NodeSetting& setting) {
    ReadFields(reader, json, setting);
    auto sounds =
        setting.bgm.empty() ? Pin<AudioDataSO>() : Assets::Get<AudioDataSO>("AudioData/AudioData.asset");
    Reader::Step step(reader, "bgm");
    if (sounds && !sounds->Find(setting.bgm)) reader.Fault("there is no music \"" + setting.bgm + "\"");
}
