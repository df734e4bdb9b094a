/*
 * Turns a list of parts from content into a mesh, keeps it under the list's text for equal lists
 * to share, and hands it to the renderer when the shape is enabled.
 */
#include "engine/render/shape/Shape.h"

#include <unordered_map>

#include "engine/render/shape/Parts.h"
#include "engine/time/Profile.h"

namespace Engine {

// A mirrored place turns triangles inside out; here they are turned back.
static void TurnMirrored(Mesh& mesh) {
    for (auto& section : mesh.sections)
        for (size_t i = 0; i + 2 < section.indices.size(); i += 3) {
            auto& a = section.vertices[section.indices[i]];
            auto &b = section.vertices[section.indices[i + 1]], &c = section.vertices[section.indices[i + 2]];
            // The corners' order must agree with their normals; where the two point apart,
            // swapping two indices turns the triangle and leaves the vertices alone.
            Vector3 front = Vector3::Cross(b.position - a.position, c.position - a.position);
            if (Vector3::Dot(front, a.normal + b.normal + c.normal) < 0)
                std::swap(section.indices[i + 1], section.indices[i + 2]);
        }
}

void ReadValue(Reader& reader, const Json& json, ShapeParts& parts) {
    Profile::Timer timer("shapes");
    static std::unordered_map<std::string, Ref<Mesh>> known;
    if (!json.is_array()) return reader.Fault("expected a list of parts");
    std::string text = json.dump();
    // An entry whose reference is empty counts as missing and is built again.
    if (auto found = known.find(text); found != known.end() && found->second) {
        parts.mesh = found->second;
        return;
    }
    Parts list;
    ReadValue(reader, json, list);
    auto mesh = list.Build(reader);
    // Has to happen before the mesh is stored, as later shapes take it as it is.
    TurnMirrored(*mesh);
    for (auto& section : mesh->sections) section.vertices.shrink_to_fit(), section.indices.shrink_to_fit();
    known[text] = Ref<Mesh>(mesh);
    parts.mesh = mesh;
}

void Shape::OnEnabled() {
    // Without built parts, the mesh set on the renderer stays.
    if (parts.mesh) mesh = parts.mesh;
    MeshRenderer::OnEnabled();
}

}  // namespace Engine
