#include "game/flow/MonsterTypes.h"

#include "engine/asset/Assets.h"

void ReadValue(Reader& reader, const Json& json, MonsterModelName& kind) {
    Engine::ReadValue(reader, json, kind.name);
    if (!kind.name.empty() && Assets::Find("Monster/" + kind.name + "/" + kind.name + ".prefab").empty())
        reader.Fault("there is no monster " + kind.name);
}
