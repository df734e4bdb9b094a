#include "engine/render/shape/Parts.h"

#include "engine/render/shape/Plants.h"
#include "engine/render/shape/Roofs.h"
#include "engine/render/shape/Solids.h"

namespace Engine {

using Read = std::unique_ptr<Part> (*)(Reader&, const Json&);

template <class T>
static std::unique_ptr<Part> ReadAs(Reader& reader, const Json& json) {
    auto part = std::make_unique<T>();
    ReadFields(reader, json, *part);
    return part;
}

static const std::map<std::string, Read> kinds = {
    {"Ball", ReadAs<BallPart>},           {"Bamboo", ReadAs<BambooPart>},   {"BareTree", ReadAs<BareTreePart>}, {"Beam", ReadAs<BeamPart>},
    {"Box", ReadAs<BoxPart>},             {"Cloth", ReadAs<ClothPart>},     {"Disc", ReadAs<DiscPart>},         {"Gable", ReadAs<GablePart>},
    {"Ground", ReadAs<GroundPart>},       {"Hills", ReadAs<HillsPart>},     {"HipRoof", ReadAs<HipRoofPart>},   {"Lathe", ReadAs<LathePart>},
    {"Leaves", ReadAs<LeavesPart>},       {"Mound", ReadAs<MoundPart>},     {"Picture", ReadAs<PicturePart>},   {"Pine", ReadAs<PinePart>},
    {"Prism", ReadAs<PrismPart>},         {"Reeds", ReadAs<ReedsPart>},     {"Ridge", ReadAs<RidgePart>},       {"Rod", ReadAs<RodPart>},
    {"Roof", ReadAs<RoofPart>},           {"Scatter", ReadAs<ScatterPart>}, {"Slope", ReadAs<SlopePart>},       {"Steps", ReadAs<StepsPart>},
    {"Talismans", ReadAs<TalismansPart>}, {"Tube", ReadAs<TubePart>},
};

std::unique_ptr<Part> ReadPart(Reader& reader, const std::string& kind, const Json& json) {
    auto found = kinds.find(kind);
    return found == kinds.end() ? nullptr : found->second(reader, json);
}

std::vector<std::string> PartKinds() {
    std::vector<std::string> names;
    for (auto& [name, read] : kinds) names.push_back(name);
    return names;
}

}  // namespace Engine
