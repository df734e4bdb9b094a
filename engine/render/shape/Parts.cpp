/*
 * Reads a list of parts from JSON and lays them into one mesh. ReadValue hands each entry to
 * ReadPart, which finds the reading function in kinds, fills the part and checks it. What fails
 * goes to reader.Fault and is replaced by a box, so the list keeps one part for each entry. Build
 * then lays the parts through LayPart, and swaps a part that overflows the mesh for a box as well.
 */
#include "engine/render/shape/Parts.h"

#include <set>
#include <stdexcept>

#include "engine/asset/Assets.h"
#include "engine/render/shape/Cloths.h"
#include "engine/render/shape/Figures.h"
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

// A new kind of part needs its line here. The map is sorted by name, so PartKinds gives its names
// in that order.
static const std::map<std::string, Read> kinds = {
    {"Ball", ReadAs<BallPart>},     {"Bamboo", ReadAs<BambooPart>}, {"BareTree", ReadAs<BareTreePart>},
    {"Beam", ReadAs<BeamPart>},     {"Blade", ReadAs<BladePart>},   {"Box", ReadAs<BoxPart>},
    {"Cloth", ReadAs<ClothPart>},   {"Disc", ReadAs<DiscPart>},     {"Finger", ReadAs<FingerPart>},
    {"Gable", ReadAs<GablePart>},   {"Ground", ReadAs<GroundPart>}, {"Group", ReadAs<GroupPart>},
    {"Hand", ReadAs<HandPart>},     {"Hills", ReadAs<HillsPart>},   {"HipRoof", ReadAs<HipRoofPart>},
    {"Lathe", ReadAs<LathePart>},   {"Leaves", ReadAs<LeavesPart>}, {"Limb", ReadAs<LimbPart>},
    {"Mask", ReadAs<MaskPart>},     {"Mound", ReadAs<MoundPart>},   {"Picture", ReadAs<PicturePart>},
    {"Pine", ReadAs<PinePart>},     {"Prism", ReadAs<PrismPart>},   {"Reeds", ReadAs<ReedsPart>},
    {"Ribbon", ReadAs<RibbonPart>}, {"Ridge", ReadAs<RidgePart>},   {"Robe", ReadAs<RobePart>},
    {"Rod", ReadAs<RodPart>},       {"Roof", ReadAs<RoofPart>},     {"Scatter", ReadAs<ScatterPart>},
    {"Slope", ReadAs<SlopePart>},   {"Steps", ReadAs<StepsPart>},   {"Talismans", ReadAs<TalismansPart>},
    {"Thread", ReadAs<ThreadPart>}, {"Tube", ReadAs<TubePart>},
};

static void LayPart(const Part& part, MeshBuilder& builder) {
    // The mirror lies outside the part's own place, so the copy lands across the parent's x = 0
    // and not on the part itself.
    for (int side = 0; side < (part.mirror ? 2 : 1); side++)
        builder.At({}, {}, {side ? -1.0f : 1.0f, 1, 1}, [&] {
            for (int i = 0; i < part.repeat; i++) {
                float k = float(i);
                // The first copy stays unmoved: with repeat 3 and a step of 2 along x they stand
                // at 0, 2 and 4 from at.
                builder.At(part.at + part.step * k, part.turn + part.stepTurn * k, part.scale,
                           [&] { part.Build(builder); });
            }
        });
}

void Parts::Lay(MeshBuilder& builder) const {
    for (auto& part : list) LayPart(*part, builder);
}

// Stands where the wrong part would.
static std::unique_ptr<Part> PlainBox(const Part* wrong) {
    auto plain = std::make_unique<BoxPart>();
    plain->size = {0.5f, 0.5f, 0.5f};
    plain->at = (wrong ? wrong->at : Vector3{}) + Vector3{0, 0.25f, 0};
    plain->material = "Paper";
    return plain;
}

Pin<Mesh> Parts::Build(Reader& reader) {
    auto mesh = New<Mesh>();
    MeshBuilder builder(*mesh);
    for (size_t i = 0; i < list.size(); i++) {
        try {
            LayPart(*list[i], builder);
        } catch (const std::length_error& fault) {
            Reader::Step step(reader, std::to_string(i));
            reader.Fault(fault.what());
            list[i] = PlainBox(list[i].get());
            // The mesh already holds the vertices laid before the error, so the work starts again
            // with a new one, now with the box in the list.
            return Build(reader);
        }
    }
    return mesh;
}

// Each name is looked for once: there are thousands of parts.
static bool IsMaterial(const std::string& name) {
    static std::set<std::string> known;
    // Only names that were found are kept; a missing one is looked for again.
    if (known.contains(name)) return true;
    bool isThere = !Assets::Find("Materials/" + name + ".mat").empty();
    if (isThere) known.insert(name);
    return isThere;
}

static void CheckMaterial(Reader& reader, Part& part) {
    if (IsMaterial(part.material)) return;
    Reader::Step step(reader, "material");
    reader.Fault("there is no material \"" + part.material + "\"");
    part.material = Part::plain;
}

static std::unique_ptr<Part> ReadPart(Reader& reader, const Json& json) {
    std::string kind =
        json.is_object() && json.contains("shape") && json["shape"].is_string() ? json["shape"] : "";
    auto found = kinds.find(kind);
    std::unique_ptr<Part> part;
    if (found == kinds.end()) {
        reader.Fault("there is no such shape: \"" + kind + "\"");
    } else {
        // A copy without the kind's name, so that ReadFields gets just the part's own fields.
        Json measures = json;
        measures.erase("shape");
        part = found->second(reader, measures);
        if (measures.contains("material")) CheckMaterial(reader, *part);
        const char* wrong = part->Wrong();
        if (!wrong && (part->repeat < 1 || part->repeat > 1000)) wrong = "a part repeats 1 to 1000 times";
        if (!wrong) return part;
        reader.Fault(wrong);
    }
    // part is still null if the shape was unknown, and the box then stands at the origin;
    // otherwise it takes the wrong part's at.
    return PlainBox(part.get());
}

void ReadValue(Reader& reader, const Json& json, Parts& parts) {
    // A second read replaces the first; anything but a list leaves it empty, which GroupPart
    // counts as wrong.
    parts.list.clear();
    if (!json.is_array()) return reader.Fault("expected a list of parts");
    for (size_t i = 0; i < json.size(); i++) {
        Reader::Step step(reader, std::to_string(i));
        parts.list.push_back(ReadPart(reader, json[i]));
    }
}

std::vector<std::string> PartKinds() {
    std::vector<std::string> names;
    for (auto& [name, read] : kinds) names.push_back(name);
    return names;
}

}  // namespace Engine
