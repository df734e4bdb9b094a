/*
 * Checks screen templates against the fields that Bindings has for their component classes, and
 * writes a first template for such a class. Check builds a template below an inactive object,
 * walks it with an Inspection that collects faults, joins these to the errors logged meanwhile and
 * destroys the copy. CheckAll repeats this for the .prefab files of the UI folder outside Parts.
 * Write goes the other way, from fields to elements, choosing a snippet by the kind that a field
 * wants.
 */
#include "framework/ui/ScreenTemplates.h"

#include <map>

#include "engine/asset/Template.h"
#include "framework/core/settings/ConstKey.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/UIViewBase.h"

namespace Module {

// "okBtn": null or "tabs": [] in a template says that this screen does without it.
static bool DoesWithout(const Json& json, const std::string& className, const std::string& field) {
    // The class may stand at any depth, so the whole template is searched. {"BagUI": {"okBtn":
    // null}} matches class BagUI and field okBtn, since null, [] and {} all count as empty.
    if (json.is_object()) {
        auto component = json.find(className);
        if (component != json.end() && component->is_object() && component->contains(field) &&
            (*component)[field].empty())
            return true;
    }
    // Plain values have no parts, which ends the recursion.
    return json.is_structured() && std::any_of(json.begin(), json.end(), [&](auto& part) {
               return DoesWithout(part, className, field);
           });
}

namespace {

// Gathers the faults of one template while Look is called for the objects of its built copy. It
// holds the Template by reference, so that must outlive it.
class Inspection {
public:
    Inspection(std::string address, const Template& file) : address(std::move(address)), file(file) {}

    void Look(const SceneObject& object) {
        for (auto& component : object.components()) {
            if (Bindings::Fields(component->ClassName())) LookForElements(*component);
            if (auto* label = dynamic_cast<Label*>(component.Get())) LookForText(*label);
        }
        // Names that begin with a small letter are meant for a field. Members of a list have any name.
        if (!object.name.empty() && std::islower(static_cast<unsigned char>(object.name[0])))
            LookForField(object);
    }
    std::vector<std::string> faults;

private:
    template <class... Parts>
    void Fault(const Parts&... parts) {
        std::string line = address + ": ";
        ((line += parts), ...);
        faults.push_back(line);
    }
    void LookForElements(Component& screen) {
        // Has to come before the loop, which asks of each field whether an element was found for
        // it.
        Bindings::Bind(screen);
        for (auto& field : *Bindings::Fields(screen.ClassName()))
            if (!field.isSet(screen) && !DoesWithout(file.json(), screen.ClassName(), field.name))
                Fault(screen.ClassName(), " finds no ", field.wants, " named \"", field.name, "\"");
    }
    void LookForText(const Label& label) {
        // Without a loaded table HasContent fails for every key, so nothing is checked then.
        if (!label.Key.empty() && Language::isLoaded() && !Language::HasContent(label.Key))
            Fault("there is no text ", label.Key, " for ", label.sceneObject().name);
    }
    // Climbs from the parent to the root until some component has a field of this name, or a list
    // field named like the element's direct parent: "First" below "tabs" fits a field "tabs" that
    // wants "UIToggle[]". So an element inside a nested part may belong to an outer screen. When
    // nothing fits, the nearest class with bindings is named in the fault; when there is no such
    // class above, nothing is reported.
    void LookForField(const SceneObject& element) {
        const char* nearest = nullptr;
        for (SceneObject* at = element.parent(); at; at = at->parent())
            for (auto& component : at->components())
                if (auto* fields = Bindings::Fields(component->ClassName())) {
                    if (ExtendUtil::Contains(*fields, [&](auto& field) {
                            return field.name == element.name ||
                                   (field.wants.ends_with("[]") && field.name == element.parent()->name);
                        }))
                        return;
                    if (!nearest) nearest = component->ClassName();
                }
        if (nearest) Fault(nearest, " has no field for \"", element.name, "\"");
    }

    const std::string address;
    const Template& file;
};

}  // namespace

std::vector<std::string> ScreenTemplates::Check(const std::string& address) {
    std::vector<std::string> faults;
    // Listens before the template is loaded, so that errors logged while loading, building and
    // binding count as faults too.
    auto listener = LogListener::ErrorsInto(faults);
    // Below a sleeping object nothing begins to live.
    SceneObject& place = SceneObject::Create<RectTransform>("Check", nullptr, false);
    if (auto file = Assets::Get<Template>(address)) {
        Inspection inspection(address, *file);
        file->Instantiate(&place).Walk(
            [&](const SceneObject& object) { return inspection.Look(object), true; }, true);
        faults.insert(faults.end(), inspection.faults.begin(), inspection.faults.end());
    }
    // Gone before the return, so CheckAll has no more than one built template at a time.
    World::DestroyNow(place);
    return faults;
}

std::vector<std::string> ScreenTemplates::CheckAll() {
    std::vector<std::string> faults;
    for (auto& address : Assets::List(ConstKey::GetFolder(AssetFolderType::UI) + "/")) {
        if (!address.ends_with(".prefab") || address.find("/Parts/") != address.npos) continue;
        for (auto& fault : Check(address)) faults.push_back(fault);
    }
    return faults;
}

// What stands for a field of a kind. Other components get an empty element.
static const std::map<std::string, std::string> elements{
    {"UIBtnBase", R"("template": "UI/Parts/Button.prefab", "name": "$", "with": {"text": "$"})"},
    {"UIToggle", R"("template": "UI/Parts/Switch.prefab", "name": "$")"},
    {"UIToggleGroup", R"("template": "UI/Parts/Groove.prefab", "name": "$", "children": [
        {"template": "UI/Parts/Choice.prefab", "name": "First", "with": {"text": "1"}}, {"template": "UI/Parts/Choice.prefab", "name": "Second", "with": {"text": "2"}}])"},
    {"Slider", R"("template": "UI/Parts/Slider.prefab", "name": "$")"},
    {"Text", R"("template": "UI/Parts/Label.prefab", "name": "$", "with": {"text": "$"})"},
    {"Label", R"("template": "UI/Parts/Label.prefab", "name": "$", "with": {"text": "$"})"},
    {"InputField", R"("template": "UI/Parts/Field.prefab", "name": "$", "with": {"hint": "$"})"},
    {"ScrollRect", R"("template": "UI/Parts/List.prefab", "name": "$")"},
    {"Image", R"("name": "$", "rect": {}, "Image": {"sprite": "Art/ui.asset#Cell"})"},
    {"UIScrollBase", R"("name": "$", "rect": {}, "Image": {"color": "#00000000"}, "UIScrollBase": {})"},
    {"SceneObject", R"("name": "$", "rect": {})"},
    {"Transform", R"("name": "$", "rect": {})"},
    {"RectTransform", R"("name": "$", "rect": {})"},
};

// A Text named "title" becomes {"template": "UI/Parts/Label.prefab", "name": "title", "with":
// {"text": "title"}}. A kind that the table lacks, say "BagItem", becomes an element with an empty
// rect and an empty "BagItem" component.
static std::string ElementFor(const std::string& name, const std::string& wants) {
    auto known = elements.find(wants);
    std::string text =
        known != elements.end() ? known->second : R"("name": "$", "rect": {}, ")" + wants + R"(": {})";
    // Runs until no $ is left, so the name itself must not hold one.
    for (size_t at; (at = text.find('$')) != text.npos;) text.replace(at, 1, name);
    return "{" + text + "}";
}

std::string ScreenTemplates::Write(const std::string& name) {
    // Without a slash find gives npos, and npos + 1 wraps to 0: "BagUI" stays whole, while
    // "BagUI/BagItem" gives "BagItem".
    std::string className = name.substr(name.find('/') + 1), list;
    auto* fields = Bindings::Fields(className);
    if (!fields) throw std::runtime_error("no screen class of this name is added to Bindings: " + className);
    for (auto& field : *fields) {
        std::string element;
        // A field "tabs" that wants "UIToggle[]" becomes an object "tabs" with two equal elements
        // "Item" in it. Cutting the last two characters leaves the kind of one member.
        if (field.wants.ends_with("[]")) {
            std::string one = ElementFor("Item", field.wants.substr(0, field.wants.size() - 2));
            element = "{\"name\": \"" + field.name +
                      "\", \"rect\": {}, \"LayoutGroup\": {}, \"children\": [\n        " + one +
                      ",\n        " + one + "]}";
        } else {
            element = ElementFor(field.name, field.wants);
        }
        // The comma goes before each element but the first, as JSON allows none after the last.
        list += (list.empty() ? "      " : ",\n      ") + element;
    }
    // Leaves its "children" list open; both returns below close it after the elements.
    std::string grid =
        R"("LayoutGroup": {"flow": "Grid", "cell": [400, 112], "spacing": [32, 16]}, "children": [)";
    // The two differ when the name had a folder, which means an item: a box of its own with the
    // grid in it. A screen builds on Screen.prefab instead and has its grid in "Work" below
    // "Safe".
    if (className != name)
        return "{\n  \"name\": \"" + className + "\", \"rect\": {\"size\": [864, 400]}, \"" + className +
               "\": {},\n  " + grid + "\n" + list + "]\n}\n";
    return "{\n  \"template\": \"UI/Parts/Screen.prefab\", \"name\": \"" + className + "\",\n  \"" +
           className + "\": {},\n  \"children\": [{\"name\": \"Safe\", \"children\": [\n" +
           "    {\"name\": \"Title\", \"Text\": {\"text\": \"" + className + "\"}},\n" +
           "    {\"name\": \"Work\", \"rect\": {\"hold\": \"Fill\", \"position\": [0, -60], \"size\": [-192, "
           "-216]}, " +
           grid + "\n" + list + "]}]}]\n}\n";
}

}  // namespace Module
