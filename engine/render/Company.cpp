/*
 * Draws the parts below one Joined together, one batch for each material, though every part moves
 * by itself. Join gives a renderer a place among the members, Leave empties it, and Place rebuilds
 * the companies that have grown and then lets each follow its parts. A member's index ties
 * everything together: it is the part number in the vertices and the place of its matrix.
 * Companies with the same meshes in the same order share one Shape.
 */
#include "engine/render/Company.h"

#include <map>
#include <optional>
#include <tuple>
#include <unordered_map>

#include "engine/asset/Assets.h"
#include "engine/object/SceneObject.h"
#include "engine/render/FarDetail.h"
#include "engine/render/Joined.h"

namespace Engine {

// Weak, so that this table keeps no company alive; Place sweeps out the entries of those that have
// gone.
static std::unordered_map<ObjectHandle*, std::weak_ptr<Company>> companies;  // by their Joined

// What those of the same parts share.
struct Company::Shape {
    // Pinned, since the key in `all` is made of their handles and must go on meaning these meshes.
    std::vector<Pin<Mesh>> meshes;
    std::vector<std::string> materials;  // one for each batch
    Ogre::MeshPtr drawn;

    ~Shape() {
        // The static table can outlast the graphics, and then there is no manager to ask.
        if (Graphics::now) Ogre::MeshManager::getSingleton().remove(drawn);
    }
    static std::shared_ptr<Shape> Of(const std::vector<Member>& members);
    static inline std::map<std::vector<ObjectHandle*>, std::shared_ptr<Shape>> all;
};

// The order of the members belongs to the key, because each vertex carries its part's index: the
// same meshes joined in another order make another shape.
std::shared_ptr<Company::Shape> Company::Shape::Of(const std::vector<Member>& members) {
    std::vector<ObjectHandle*> key;
    for (auto& member : members) key.push_back(member.mesh.Handle());
    auto& shape = all[key];
    if (shape) return shape;
    shape = std::make_shared<Shape>();
    // Each material becomes one submesh, added in the same order as its name in `materials`;
    // Follow pairs the two by index.
    std::map<std::string, std::vector<std::pair<size_t, const MeshSection*>>> byMaterial;
    for (size_t i = 0; i < members.size(); i++) {
        shape->meshes.push_back(members[i].mesh);
        for (auto& section : members[i].mesh->sections)
            if (!section.indices.empty()) byMaterial[section.material].push_back({i, &section});
    }
    // Makes the names differ, as Ogre refuses a second mesh of the same name.
    static int count = 0;
    Ogre::ManualObject made("joined" + std::to_string(count));
    Mesh apart;  // the same with its parts far from each other, or far off they would be melted together
    for (auto& [material, sections] : byMaterial) {
        shape->materials.push_back(material);
        auto& whole = apart.sections.emplace_back();
        made.begin("BaseWhite", Ogre::RenderOperation::OT_TRIANGLE_LIST, "General");
        for (auto& [part, section] : sections) {
            // A section counts its vertices from 0, so its indices are shifted by those already
            // there: behind 24 vertices, corner 5 becomes 29. Both meshes grow in step, so one
            // shift serves for both.
            auto first = uint32_t(whole.vertices.size());
            for (auto& v : section->vertices) {
                made.position(ToOgre(v.position));
                made.normal(ToOgre(v.normal));
                made.textureCoord(v.uv.x, v.uv.y);
                // A second set of texture coordinates carries the part's number, the same index as
                // in `members` and `places`.
                made.textureCoord(float(part));
                made.colour(Stored(v.tint));
                whole.vertices.push_back(v);
                // Moves the copy alone: part 3 stands 30 aside there, while the drawn mesh keeps
                // its own position.
                whole.vertices.back().position.x += float(part) * 10;
            }
            auto& corners = section->indices;
            for (size_t i = 0; i + 2 < corners.size();
                 i += 3)  // mirrored, a triangle runs the other way round
                made.triangle(first + corners[i], first + corners[i + 2], first + corners[i + 1]);
            for (uint32_t corner : corners) whole.indices.push_back(first + corner);
        }
        made.end();
    }
    shape->drawn = made.convertToMesh("joined" + std::to_string(count++), "General");
    // Both meshes have the same vertices in the same order, so that what is worked out on the
    // spread one fits the drawn one. Whoever changes the loop above must keep them alike.
    FarDetail::Add(*shape->drawn, FarDetail::Of(apart));
    return shape;
}

// One material of a company, drawn with the matrices of all its parts. It only refers to the
// company and the submesh, so it has to be gone before either of them is.
struct Company::Batch : Ogre::SimpleRenderable {
    const Company& company;
    Ogre::SubMesh& triangles;
    Ogre::ushort level = 0;

    Batch(const Company& company, Ogre::SubMesh& triangles) : company(company), triangles(triangles) {
        setVisibilityFlags(company.flags);
        setRenderQueueGroup(Ogre::RENDER_QUEUE_6);  // with the other things, after the scenery
    }
    unsigned short getNumWorldTransforms() const override { return Ogre::ushort(company.places.size()); }
    void getWorldTransforms(Ogre::Matrix4* places) const override {
        std::copy(company.places.begin(), company.places.end(), places);
    }
    void getRenderOperation(Ogre::RenderOperation& operation) override {
        triangles._getRenderOperation(operation, level);
    }
    const Ogre::AxisAlignedBox& getBoundingBox() const override { return company.around; }
    Ogre::Real getBoundingRadius() const override { return company.around.getHalfSize().length(); }
    Ogre::Real getSquaredViewDepth(const Ogre::Camera* camera) const override {
        return company.around.getCenter().squaredDistance(camera->getDerivedPosition());
    }
    void _notifyCurrentCamera(Ogre::Camera* camera) override {
        SimpleRenderable::_notifyCurrentCamera(camera);
        // Measured from the ball around the box, so it is negative inside. The level rises until
        // the next one begins farther off than this: with limits of 20 and 50, a distance of 30
        // gives level 1.
        float away = std::sqrt(getSquaredViewDepth(camera)) - getBoundingRadius();
        auto& mesh = *triangles.parent;
        for (level = 0; level + 1 < mesh.getNumLodLevels(); level++)
            if (mesh.getLodLevel(Ogre::ushort(level + 1)).userValue > away) break;
    }
};

Company::~Company() {
    // Before the first Build there is no node to destroy. Otherwise the batches go first, as they
    // hang on it.
    if (!Graphics::now || !node) return;
    batches.clear();
    Graphics::now->scene->destroySceneNode(node);
}

// False leaves the renderer out of any company. A Joined has one company at a time, and the first
// renderer to join sets its flags; those with other flags are turned away, as are shadow casters
// and those with a material of their own.
bool Company::Join(MeshRenderer& renderer, uint32_t flags) {
    auto& device = Drawn::DeviceOf(renderer);
    if (device.alone || renderer.material || (flags & ShadowCaster)) return false;
    auto joined = renderer.sceneObject().GetComponentInParent<Joined>();
    if (!joined) return false;
    auto& known = companies[joined.Handle()];
    auto company = known.lock();
    if (!company) {
        known = company = std::make_shared<Company>();
        company->flags = flags;
    }
    if (company->flags != flags) return false;
    auto& members = company->members;
    // A renderer that left and comes back with the same mesh gets its old place, which spares a
    // Build. `who` outlives the renderer's stay for this comparison alone.
    auto place = std::find_if(members.begin(), members.end(), [&](auto& member) {
        return !member.renderer && member.who == &renderer && member.mesh == renderer.mesh;
    });
    if (place == members.end()) {
        if (members.size() == mostParts) return false;
        // The shape doesn't contain this part yet, so the company is marked for a Build. Until
        // then the member has no matrix.
        members.push_back({nullptr, &renderer, renderer.mesh, never, {}});
        place = members.end() - 1;
        company->grown = true;
    }
    place->renderer = &renderer;
    device.company = company;
    return true;
}

void Company::Leave(const MeshRenderer& renderer) {
    for (size_t i = 0; i < members.size(); i++)
        if (members[i].renderer == &renderer) {
            members[i].renderer = nullptr;
            // Whoever takes this place again counts as moved, so that Follow writes the matrix
            // anew.
            members[i].seen = never;
            // A member that joined after the last Build has no matrix to clear.
            if (i < places.size()) places[i] = Ogre::Matrix4::ZERO;  // all its corners in one point
        }
}

void Company::Build() {
    grown = false;
    auto& scene = *Graphics::now->scene;
    if (!node) node = scene.getRootSceneNode()->createChildSceneNode();
    // The batches refer to submeshes of the old shape, so they go before it is replaced.
    batches.clear();
    shape = Shape::Of(members);
    // Zero hides the members without a renderer, whose vertices are still in the shape. For the
    // others Follow writes the true matrix, since they count as never seen.
    places.assign(members.size(), Ogre::Matrix4::ZERO);
    for (auto& member : members) member.seen = never;
    for (auto& triangles : shape->drawn->getSubMeshes()) {
        batches.push_back(std::make_unique<Batch>(*this, *triangles));
        node->attachObject(batches.back().get());
    }
    // New batches have no material yet, and Follow gives them one only when the look differs from
    // the remembered one.
    tint.x = -1;  // to be told anew
}

// Where its parts are, and how they all look.
void Company::Follow() {
    const MeshRenderer* any = nullptr;
    Ogre::AxisAlignedBox now;
    for (size_t i = 0; i < members.size(); i++) {
        auto* renderer = members[i].renderer;
        if (!renderer) continue;
        any = renderer;
        auto& transform = renderer->transform();
        // A part that hasn't moved costs neither a new box nor a new matrix. Its remembered box is
        // still merged below, because the whole is put together afresh each time.
        if (members[i].seen != transform.changes()) {
            members[i].seen = transform.changes();
            members[i].around = Drawn::BoxAround(*renderer);
            Vector3 size = transform.lossyScale();
            places[i].makeTransform(ToOgre(transform.position()), {size.x, size.y, size.z},
                                    ToOgre(transform.rotation()));
        }
        now.merge(members[i].around);
    }
    // With no part shown, the last box and look stay.
    if (!any) return;
    around = now;
    // The box can change while the node itself stands still, so the node must be told to work out
    // its bounds again.
    node->needUpdate();
    auto values = Drawn::ValuesOf(*any);
    if (values.first == tint && values.second == effect) return;
    std::tie(tint, effect) = values;
    // Whether the look is touched has a say in which material is used, so the material is chosen
    // again along with the values.
    needs.touched = Drawn::IsTouched(tint, effect);
    for (size_t i = 0; i < batches.size(); i++) {
        auto& material = shape->materials[i];
        batches[i]->setMaterial(Materials::UseTouchable(
            material.empty() ? nullptr : Assets::Get<Material>(material).Get(), needs));
        Drawn::SetValues(*batches[i], tint, effect);
    }
}

// A batch has a single tint and effect, so this names the renderers that differ from the first
// shown one of their company. With looks A, A, B it gives the third; with B, A, A the last two.
// Nothing is changed here.
std::vector<MeshRenderer*> Company::Odd() {
    std::vector<MeshRenderer*> odd;
    for (auto& [joined, known] : companies) {
        auto company = known.lock();
        if (!company) continue;
        std::optional<std::pair<Ogre::Vector4, Ogre::Vector4>> usual;
        for (auto& member : company->members) {
            if (!member.renderer) continue;
            auto values = Drawn::ValuesOf(*member.renderer);
            if (!usual) usual = values;
            if (values != *usual) odd.push_back(member.renderer);
        }
    }
    return odd;
}

void Company::Place() {
    for (auto entry = companies.begin(); entry != companies.end();) {
        auto company = entry->second.lock();
        if (!company) {
            entry = companies.erase(entry);
            continue;
        }
        // Build has to come first: it makes `places` as long as `members`, and Follow writes into
        // it by the member's index.
        if (company->grown) company->Build();
        company->Follow();
        ++entry;
    }
}

// Shapes that nobody shows any more, of a scene that has gone.
void Company::Forget() {
    // A count of 1 means that the table alone still holds the shape.
    std::erase_if(Shape::all, [](auto& entry) { return entry.second.use_count() == 1; });
}

// Companies in use aren't ended by this, only forgotten: the next Join below the same Joined
// starts a new one.
void Company::Clear() {
    companies.clear();
    Shape::all.clear();
}

}  // namespace Engine
