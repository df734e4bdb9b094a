/*
 * Builds trees of objects from JSON: Instantiate makes one object from a template with parameters,
 * Build makes the list of a scene. Both let a Builder create everything inactive, noting
 * references and the wanted active switches on the way. Finish then resolves the references,
 * complete runs on each top object, and only after that are switches set. Instantiate activates
 * its object itself, while Build returns the objects in the order in which its caller has to
 * activate them.
 */
#include "engine/asset/Template.h"

#include <set>

#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"
#include "engine/asset/Formula.h"
#include "engine/object/Layers.h"
#include "engine/object/Log.h"

namespace Engine {

namespace {

// Builds the objects of a template, and those of the templates it stands on: first the ground one's whole
// object, then what this file says over it. References are looked up when everything exists, activation comes
// last.
class Builder : public Reader::Resolver {
public:
    struct Reference {
        Pin<Engine::Component> component;  // the memory that is written to
        std::string field, path;
        Reader reader;  // as it stood there: finding its line is dear, and only a fault needs it
        std::function<bool(Object*)> assign;
    };

    // Faults of the parameters are told where `user` gives them.
    SceneObject& Root(Template& file, const Json& parameters, SceneObject* parent, Reader* user = nullptr) {
        // Node looks through this list before it builds a template, so that one which contains
        // itself is a fault and not an endless recursion.
        open.push_back(&file);
        Reader reader(file.address, file.text());
        reader.resolver = this;
        const Json& node = file.json();
        auto own = node.find("parameters");
        SceneObject* made = nullptr;
        // Without parameters on either side the JSON is used as it stands, which saves the filled
        // copy.
        if (!node.is_object() || (own == node.end() && parameters.empty())) {
            made = &Node(reader, node, parent, nullptr);
        } else {
            // The template's own values are the defaults and those given replace them: with
            // "width": 2 in the file and "width": 3 given, "$width" becomes 3.
            Json names = own == node.end() ? Json::object() : *own;
            for (auto& [name, value] : parameters.items()) {
                Reader& said = user ? *user : reader;
                Reader::Step step(said, name);
                if (!names.contains(name)) said.Fault(file.address + " has no such parameter");
                names[name] = value;
            }
            if (user && !parameters.empty()) reader.user = std::make_shared<const Reader>(*user);
            made = &Node(reader, WithParameters(reader, node, names), parent, nullptr);
        }
        open.pop_back();
        // References are resolved in Finish, so it is early enough to note the root after its
        // content is built.
        roots.insert(made);
        return *made;
    }

    void Children(Reader& reader, const Json& list, SceneObject* parent) {
        if (!list.is_array()) return reader.Fault("expected a list of objects");
        // Finds two entries of this list that speak of the same ground object.
        std::set<SceneObject*> said;  // over those of the ground template
        for (size_t i = 0; i < list.size(); i++) {
            Reader::Step step(reader, std::to_string(i));
            SceneObject* there = nullptr;
            // A child with the name of one that the ground template has is said over that one.
            if (parent && list[i].is_object() && list[i].contains("name") && list[i]["name"].is_string())
                if (Transform* found =
                        parent->transform().Find(list[i]["name"].get_ref<const std::string&>()))
                    if (ground.count(&found->sceneObject())) there = &found->sceneObject();
            if (there && (!said.insert(there).second || list[i].contains("template")))
                reader.Fault("another one has this name already");
            SceneObject& made = Node(reader, list[i], parent, there);
            // A child made from a template was put into `ground` by Node. Left there, a second
            // "Lamp" in this list would be said over the first instead of becoming an object of
            // its own.
            if (!there) ground.erase(&made);  // it is of this list, and others may be called alike
            if (!parent) tops.push_back(&made);
        }
    }

    void Finish() {
        for (auto& reference : references) {
            // A file further up may have taken the component away with null after its reference
            // was noted.
            if (reference.component->IsDestroyed()) continue;
            SceneObject* found = Find(reference.component->sceneObject(), reference.path);
            // The object itself is offered first, then its components in order, until `assign`
            // accepts one. So a path names an object, and the field's type picks what is taken
            // from it.
            bool taken = found && reference.assign(found);
            for (size_t i = 0; found && !taken && i < found->components().size(); i++)
                taken = reference.assign(found->components()[i].Get());
            if (!taken) reference.reader.Fault("there is nothing of this kind at \"" + reference.path + "\"");
        }
        references.clear();
    }

    void ObjectReference(Reader& reader, const std::string& path,
                         std::function<bool(Object*)> assign) override {
        // `currentDepth` is the count of steps down to the component, so the step at that index is
        // its field, even when the reference lies deeper. In "Door", "targets", "2" with "Door" as
        // the last step counted, the field is "targets".
        references.push_back({current, reader.steps()[currentDepth], path, reader, std::move(assign)});
    }

    std::function<void()> told = [] {};  // of each object
    std::vector<SceneObject*> tops;
    std::unordered_map<SceneObject*, bool> active;  // as it shall be in the end

private:
    // Makes the object of one JSON node, or takes `there`, which a ground template has made
    // already, and says the node's members over it. It returns an object even after a fault, so
    // callers needn't check.
    SceneObject& Node(Reader& reader, const Json& node, SceneObject* parent, SceneObject* there) {
        std::string name = node.is_object() && node.contains("name") && node["name"].is_string()
                               ? node["name"].get<std::string>()
                               : "";
        SceneObject* object = there;
        if (!node.is_object()) {
            reader.Fault("expected an object");
            return Create(name, parent, Json::object(), reader);
        }
        // With `there` set a template is not built: the object exists, and Children has told the
        // fault.
        if (auto base = node.find("template"); base != node.end() && !object) {
            Pin<Template> file =
                base->is_string() ? Assets::Get<Template>(base->get<std::string>()) : Pin<Template>();
            if (!file)
                reader.Fault("no such template");
            else if (std::ranges::find(open, file.Get()) != open.end())
                reader.Fault("this template stands on itself");
            else {
                auto parameters = node.find("with");
                Reader::Step step(reader, "with");
                // The current reader goes along as `user`, so that a wrong parameter is told in
                // this file under "with", not in the template.
                object =
                    &Root(*file, parameters == node.end() ? Json::object() : *parameters, parent, &reader);
                // From here on the children of this node may name any of these objects to change
                // them.
                object->Walk([&](const SceneObject& one) { return ground.insert(&one), true; }, true);
            }
        }
        // Also reached when the template failed; a plain object then takes its place, and the rest
        // of the node still applies.
        if (!object) object = &Create(name, parent, node, reader);
        if (!name.empty()) object->name = name;
        Say(reader, node, *object);
        return *object;
    }

    SceneObject& Create(const std::string& name, SceneObject* parent, const Json& node, Reader& reader) {
        // Inactive for now: no component may see a half-built object.
        SceneObject* made = nullptr;
        // The transform is handed over at creation, so whether it is a rectangle has to be known
        // before the members are read.
        if (node.contains("rect")) {
            const ClassInfo* info = Classes::Find("RectTransform");
            if (info)
                made = &SceneObject::CreateWith(info->create().As<Transform>(), name, parent, false);
            else
                reader.Fault("no room knows rectangles");
        }
        if (!made) made = &SceneObject::Create(name.empty() ? "Object" : name, parent, false);
        // Only the starting value; a "layer" member of the object's own replaces it in Say.
        if (parent) made->layer = parent->layer;
        active[made] = true;
        // This may block for some frames or throw: a scene that is added rests here through
        // Slices, and is unwound from here when its work is stopped.
        told();
        return *made;
    }

    // Members of the node are applied on top of what the object has, so those left out keep the
    // ground template's values. A capital letter marks a component; the others are members of the
    // object itself.
    void Say(Reader& reader, const Json& node, SceneObject& object) {
        Transform& transform = object.transform();
        for (auto& [key, value] : node.items()) {
            Reader::Step step(reader, key);
            if (!key.empty() && key[0] >= 'A' && key[0] <= 'Z') {
                Component(reader, key, value, object);
            } else if (key == "children" || key == "objects") {
                Children(reader, value, &object);
            } else if (key == "position") {
                Vector3 v;
                ReadValue(reader, value, v);
                transform.localPosition(v);
            } else if (key == "rotation") {
                Quaternion q;
                ReadValue(reader, value, q);
                transform.localRotation(q);
            } else if (key == "scale") {
                Vector3 v = Vector3::one;
                ReadValue(reader, value, v);
                transform.localScale(v);
            } else if (key == "layer") {
                int layer = value.is_string() ? Layers::Find(value.get<std::string>()) : -1;
                // Goes to all that is below by now; children made later take it from their parent
                // in Create.
                if (layer < 0)
                    reader.Fault("unknown layer");
                else
                    object.Walk([&](SceneObject& one) { return one.layer = layer, true; }, true);
            } else if (key == "active") {
                // Only noted, as nothing may become active before the references are resolved.
                ReadValue(reader, value, active[&object]);
            } else if (key == "static") {
                ReadValue(reader, value, object.isStatic);
            } else if (key == "tag") {
                ReadValue(reader, value, object.tag);
            } else if (key == "rect") {
                Fields(reader, value, transform);
            } else if (key != "name" && key != "template" && key != "with" && key != "parameters" &&
                       key != "note") {
                reader.Fault("no such member; components begin with a capital letter");
            }
        }
    }

    // "Light": {…}; a second one of a class is written "Light 2". Null takes a ground template's component
    // away.
    void Component(Reader& reader, const std::string& key, const Json& value, SceneObject& object) {
        // "Light 2" splits into the class "Light" and the number 2, and the loop stops counting up
        // at the second Light of the object. Without a blank the number is 1. When there are
        // fewer, a new component is added below.
        size_t blank = key.find(' ');
        std::string name = key.substr(0, blank);
        int wanted = blank == key.npos ? 1 : std::atoi(key.c_str() + blank + 1), count = 0;
        Engine::Component* component = nullptr;
        for (auto& one : object.components())
            if (one->ClassName() == name && ++count == wanted) component = one.Get();
        if (value.is_null()) {
            // Destroyed at once, so that a later count of this class no longer meets it; Finish
            // skips its references.
            if (component) World::DestroyNow(*component);
            return;
        }
        if (!component) {
            if (!Classes::Find(name)) return reader.Fault("there is no component of this name");
            component = object.AddComponent(name);
        }
        if (component) Fields(reader, value, *component);
    }

    void Fields(Reader& reader, const Json& value, Engine::Component& component) {
        // ObjectReference relies on these two while Read runs, so they must be set before it.
        current = Pin<Engine::Component>(&component);
        currentDepth = reader.steps().size();
        const ClassInfo* info = Classes::Of(component);
        // A field said again loses what it referred to before; its memory may be laid anew.
        if (value.is_object())
            std::erase_if(references, [&](Reference& one) {
                return one.component == current && value.contains(one.field);
            });
        // A class that has no field "enabled" still gets the switch every component has. Anything
        // but a boolean counts as true, and the member is removed from a copy so that Read doesn't
        // meet a name the class doesn't describe.
        if (value.is_object() && value.contains("enabled") &&
            std::find(info->fields.begin(), info->fields.end(), "enabled") == info->fields.end()) {
            component.enabled(value["enabled"].is_boolean() ? value["enabled"].get<bool>() : true);
            Json rest = value;
            rest.erase("enabled");
            return info->Read(reader, rest, component);
        }
        info->Read(reader, value, component);
    }

    // "." and "Arm/Hand" from the object that refers; "/Body" from the root of its template, and where that
    // has none, from the roots around it, out to the scene.
    static SceneObject* Below(SceneObject& root, const std::string& path) {
        Transform* found = root.transform().Find(path);
        return found ? &found->sceneObject() : nullptr;
    }

    SceneObject* Find(SceneObject& from, const std::string& path) {
        if (path.empty() || path[0] != '/') return Below(from, path);
        std::string below = path.substr(1);
        // The nearest template root that has the path wins; objects between the roots are passed
        // over.
        for (SceneObject* at = &from; at; at = at->parent())
            if (SceneObject* found = roots.count(at) ? Below(*at, below) : nullptr) return found;
        // The top objects have no common parent to search from, so the first part of the path is
        // compared with their names: "/Room/Door" finds the top "Room", then "Door" below it. The
        // first top whose name fits decides, even if nothing is found there. Instantiate leaves
        // this list empty.
        for (SceneObject* top : tops) {
            if (top->name == below) return top;
            if (below.rfind(top->name + "/", 0) == 0) return Below(*top, below.substr(top->name.size() + 1));
        }
        return nullptr;
    }

    std::vector<Reference> references;
    // `roots` are where paths with a leading "/" may start; `ground` is what came from templates
    // and may be said over by name.
    std::set<const SceneObject*> roots, ground;
    Pin<Engine::Component> current;  // whose fields are being read
    size_t currentDepth = 0;
    std::vector<const Template*> open;  // those being built, each for the one before it
};

void Activate(Builder& builder, SceneObject& top) {
    // Children first take their own switch while nothing is active yet; then the whole comes to life at once.
    for (auto& [object, active] : builder.active)
        if (object != &top) object->SetActive(active);
    top.SetActive(builder.active[&top]);
}

}  // namespace

Pin<Asset> Template::Load(const std::string& address, const std::filesystem::path& file) {
    auto made = New<Template>();
    made->address = address;
    // The text is kept beside the parsed JSON, since the readers need it to tell the place of a
    // fault. A syntax fault leaves here as an exception.
    made->source = std::make_shared<const std::string>(Assets::ReadText(file));
    made->root = ParseAuthored(*made->source);
    return made;
}

SceneObject& Template::Instantiate(SceneObject* parent, const Json& parameters) {
    Builder builder;
    SceneObject& object = builder.Root(*this, parameters, parent);
    builder.Finish();
    object.name += "(Clone)";
    // Runs with all references in place and before anything is active.
    complete(object);
    Activate(builder, object);
    return object;
}

// What only holds others comes to life before them; everything else with all that is below it.
static void Order(Builder& builder, SceneObject& object, std::vector<Ref<SceneObject>>& order) {
    // A single component is the transform alone. Such a holder goes into the list and its children
    // follow one by one, so that a caller can spread them over frames: "Room" with "Lamp" and
    // "Box" gives Room, Lamp, Box.
    bool onlyHolds = object.components().size() == 1;
    if (builder.active[&object]) order.push_back(Ref<SceneObject>(object));
    if (builder.active[&object] && onlyHolds) {
        for (auto& child : object.children()) Order(builder, *child, order);
        return;
    }
    object.Walk(
        [&](SceneObject& one) {
            // Sets the switches below while the object itself is still inactive, so they take
            // effect together when the caller activates it. An object that shall stay inactive
            // isn't listed, but what is below it is switched too.
            if (&one != &object) one.SetActive(builder.active[&one]);
            return true;
        },
        true);
}

// `made` is called after each object is created. The list holds Refs because an object may be gone
// by the time its turn comes; callers test each before they activate it.
std::vector<Ref<SceneObject>> Template::Build(std::function<void()> made) {
    Builder builder;
    builder.told = std::move(made);
    Reader reader(address, source);
    reader.resolver = &builder;
    std::vector<Ref<SceneObject>> order;
    if (!root.is_object() || !root.contains("objects")) {
        reader.Fault("a scene needs a list \"objects\"");
        // An empty list means that nothing was built, and the fault has been told.
        return order;
    }
    Reader::Step step(reader, "objects");
    builder.Children(reader, root["objects"], nullptr);
    builder.Finish();
    // All tops are completed before the first switch is set in Order, so this step sees the whole
    // scene inactive.
    for (SceneObject* top : builder.tops) complete(*top);
    for (SceneObject* top : builder.tops) Order(builder, *top, order);
    return order;
}

}  // namespace Engine
