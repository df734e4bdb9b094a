#include "engine/render/shape/Shape.h"

#include <unordered_map>

#include "engine/render/shape/Parts.h"

namespace Engine {

static void Lay(MeshBuilder& builder, const Part& part) {
    for (int side = 0; side < (part.mirror ? 2 : 1); side++) {
        builder.At({}, {}, {side ? -1.0f : 1.0f, 1, 1}, [&] {
            for (int i = 0; i < part.repeat; i++)
                builder.At(part.at + part.step * float(i), part.turn + part.stepTurn * float(i), part.scale, [&] { part.Build(builder); });
        });
    }
}

// A mirrored place turns triangles inside out; here they are turned back.
static void TurnMirrored(Mesh& mesh) {
    for (auto& section : mesh.sections)
        for (size_t i = 0; i + 2 < section.indices.size(); i += 3) {
            auto& a = section.vertices[section.indices[i]];
            auto &b = section.vertices[section.indices[i + 1]], &c = section.vertices[section.indices[i + 2]];
            Vector3 front = Vector3::Cross(b.position - a.position, c.position - a.position);
            if (Vector3::Dot(front, a.normal + b.normal + c.normal) < 0) std::swap(section.indices[i + 1], section.indices[i + 2]);
        }
}

void ReadValue(Reader& reader, const Json& json, ShapeParts& parts) {
    static std::unordered_map<std::string, Ref<Mesh>> known;
    if (!json.is_array()) return reader.Fault("expected a list of parts");
    std::string text = json.dump();
    if (auto found = known.find(text); found != known.end() && found->second) {
        parts.mesh = found->second;
        return;
    }
    auto mesh = New<Mesh>();
    MeshBuilder builder(*mesh);
    for (size_t i = 0; i < json.size(); i++) {
        Reader::Step step(reader, std::to_string(i));
        Json measures = json[i];
        std::string kind = measures.is_object() && measures.contains("shape") && measures["shape"].is_string() ? measures["shape"] : "";
        if (measures.is_object()) measures.erase("shape");
        auto part = ReadPart(reader, kind, measures);
        const char* wrong = part ? part->Wrong() : "there is no such shape";
        if (part && !wrong && (part->repeat < 1 || part->repeat > 1000)) wrong = "a part repeats 1 to 1000 times";
        if (wrong) {
            reader.Fault(wrong + (part ? "" : ": \"" + kind + "\""));
            builder.Use("Paper", {});
            builder.At(part ? part->at : Vector3{}, {}, Vector3::one, [&] { builder.Box({0, 0.25f, 0}, {0.5f, 0.5f, 0.5f}); });
        } else {
            Lay(builder, *part);
        }
    }
    TurnMirrored(*mesh);
    known[text] = Ref<Mesh>(mesh);
    parts.mesh = mesh;
}

void Shape::OnEnabled() {
    if (parts.mesh) mesh = parts.mesh;
    MeshRenderer::OnEnabled();
}

}  // namespace Engine
