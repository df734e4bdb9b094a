/*
 * Reads, writes, copies and shows described values without knowing their C++ types. A Fields table
 * gives the name, byte place and ValueKind of each field, and the kind's function pointers do the
 * typed work, with lists handled item by item. The templates of Fields.h fill these tables and
 * pass the part that needs no type to the Detail functions, which come back through a kind for the
 * items of a list. Unfit JSON is reported to the Reader and the other fields are still read, while
 * writing or copying a type that has no function for it throws.
 */
#include "engine/object/Fields.h"

#include <algorithm>
#include <stdexcept>

#include "engine/object/SceneObject.h"

namespace Engine {

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    // Only A to Z are folded, whatever the locale: 'A' is 65 and becomes 97, 'a'. Bytes of other
    // letters have to match exactly.
    auto low = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::ranges::equal(a, b, {}, low, low);
}

const EnumValue* FindValue(std::span<const EnumValue> values, std::string_view name) {
    auto found = std::ranges::find_if(values, [&](auto& one) { return EqualIgnoringCase(one.name, name); });
    // The pointer leads into the table behind the span, so it outlives this call.
    return found == values.end() ? nullptr : &*found;
}

// Where two names share one value, the one listed first is given.
std::string NameOfValue(std::span<const EnumValue> values, int64_t value) {
    auto found = std::ranges::find(values, value, &EnumValue::value);
    return found == values.end() ? "" : found->name;
}

// Calls visit(item) for each item of a list.
template <class Visit>
static void ForEachItem(const ValueKind::List& kind, const void* list, Visit visit) {
    // The kind casts const away, so the same walk serves Redirect, which changes the items. The
    // count is taken once: visit must not resize the list.
    char* first = kind.first(list);
    for (size_t i = 0, count = kind.count(list); i < count; i++) visit(first + i * kind.size);
}

static Json Write(const ValueKind& kind, const void* value) {
    if (!kind.write) throw std::logic_error("this type is only read, not written");
    return kind.write(value);
}

static void Copy(const ValueKind& kind, const void* from, void* to) {
    if (!kind.list) {
        if (!kind.copy) throw std::logic_error("this type can't be copied");
        return kind.copy(from, to);
    }
    // Making the items replaces the storage of the target, so its first item can be asked for only
    // afterwards.
    kind.list->make(to, kind.list->count(from));
    char* next = kind.list->first(to);
    ForEachItem(*kind.list, from, [&](const char* item) {
        // Goes through the item's own kind, so a list of lists is copied to any depth.
        Copy(kind.list->item, item, next);
        next += kind.list->size;
    });
}

static void Redirect(const ValueKind& kind, void* value, const Remap& remap) {
    // A reference that keeps its target, a Pin, stays on the same object as in the original; only
    // a Ref moves to the copy.
    if (kind.reference && !kind.reference->keeps) {
        ObjectHandle* handle = kind.reference->handle(value);
        if (!handle || handle->destroyed) return;
        // A target outside of what was copied isn't in the map, and the copy goes on referring to
        // the original's target.
        if (auto found = remap.find(handle->object); found != remap.end())
            kind.reference->take(value, found->second);
    } else if (kind.list) {
        ForEachItem(*kind.list, value, [&](char* item) { Redirect(kind.list->item, item, remap); });
    } else if (kind.fields) {
        for (auto& field : kind.fields().all())
            Redirect(*field.kind, static_cast<char*>(value) + field.place, remap);
    }
}

// "Lane/Door" for an object and its components; of anything else, the class.
static std::string NameOf(const ObjectHandle* handle) {
    if (!handle || handle->destroyed || !handle->object) return "";
    if (auto* part = dynamic_cast<const Component*>(handle->object)) return part->sceneObject().Path();
    if (auto* object = dynamic_cast<const SceneObject*>(handle->object)) return object->Path();
    return handle->object->ClassName();
}

static Json Show(const ValueKind& kind, const void* value) {
    // References come first, as their writer would give only null.
    if (kind.reference) return NameOf(kind.reference->handle(value));
    if (kind.isPlain) return kind.write(value);
    // What is neither a reference, plain nor a list shows as null, a Vector3 for example.
    if (!kind.list) return {};
    Json list = Json::array();
    ForEachItem(*kind.list, value, [&](const char* item) { list.push_back(Show(kind.list->item, item)); });
    return list;
}

static const Fields& BoundsFields() {
    static const Fields fields = [] {
        Fields made;
        made.Add("center", offsetof(Bounds, center), kindOf<Vector3>);
        made.Add("size", offsetof(Bounds, size), kindOf<Vector3>);
        return made;
    }();
    return fields;
}

// Places are counted from the start of the derived class: a field at 8 in a base that stands at 16
// is entered at 24.
void Fields::Inherit(const Fields& base, ptrdiff_t place) {
    for (Field field : base.fields) {
        field.place += place;
        fields.push_back(field);
    }
    // All fields so far count as inherited, so the bases have to come before the first own field,
    // as FieldsOf does it. Otherwise own() would leave that field out.
    inherited = fields.size();
    calls.insert(calls.end(), base.calls.begin(), base.calls.end());
}

void Fields::Add(const char* name, ptrdiff_t place, const ValueKind& kind) {
    // It hides one of a base.
    auto hidden = std::ranges::find(fields, std::string_view(name), &Field::name);
    if (hidden != fields.end()) {
        fields.erase(hidden);
        // Keeps own() at the right start: with three inherited fields and one of them hidden, the
        // own ones begin at index 2.
        inherited--;
    }
    fields.push_back({name, place, &kind});
}

void Fields::Add(const Operation& operation) {
    // Unlike a field, an operation replaces none of the same name; inherited ones stay ahead of
    // it.
    calls.push_back(operation);
}

void Fields::Read(Reader& reader, const Json& json, void* object, bool namesMayBeOthers) const {
    if (!json.is_object()) return reader.Fault("expected names with values");
    size_t known = 0;
    for (auto& field : fields) {
        auto found = json.find(field.name);
        // A field that the JSON doesn't name keeps the value it has.
        if (found == json.end()) continue;
        known++;
        Reader::Step step(reader, field.name);
        field.kind->read(reader, *found, static_cast<char*>(object) + field.place);
    }
    // When as many fields were found as the JSON has names, none is unknown, and the search below
    // is spared.
    if (known == json.size() || namesMayBeOthers) return;
    for (auto& [name, item] : json.items()) {
        if (std::ranges::any_of(fields, [&](auto& field) { return name == field.name; })) continue;
        Reader::Step step(reader, name);
        reader.Fault("no such field");
    }
}

// Within the members, Engine:: is needed to reach the free functions, since the plain name would
// find the member.
Json Fields::Write(const void* object) const {
    Json json = Json::object();
    for (auto& field : fields)
        json[field.name] = Engine::Write(*field.kind, static_cast<const char*>(object) + field.place);
    return json;
}

void Fields::Copy(const void* from, void* to, const Remap& remap) const {
    for (auto& field : fields) {
        void* value = static_cast<char*>(to) + field.place;
        Engine::Copy(*field.kind, static_cast<const char*>(from) + field.place, value);
        // Must follow the copying, which has just put the original's target here. The map should
        // already hold every copied object, as a target missing from it is left as it is.
        Redirect(*field.kind, value, remap);
    }
}

Json Fields::Show(const void* object) const {
    // Starts as null and turns into an object with the first name, so a class without fields shows
    // as null, where Write gives an empty object.
    Json json;
    for (auto& field : fields)
        json[field.name] = Engine::Show(*field.kind, static_cast<const char*>(object) + field.place);
    return json;
}

void ReadValue(Reader& reader, const Json& json, Bounds& value) {
    BoundsFields().Read(reader, json, &value);
}

void ReadValue(Reader& reader, const Json& json, std::vector<bool>& list) {
    if (!json.is_array()) return reader.Fault("expected a list");
    list.assign(json.size(), false);
    for (size_t i = 0; i < json.size(); i++) {
        Reader::Step step(reader, std::to_string(i));
        // The list packs its items into bits, so none can be passed as a bool&; each is read into
        // a variable first.
        bool item = false;
        ReadValue(reader, json[i], item);
        list[i] = item;
    }
}

namespace Detail {

// A number that nothing has a name for would be used as an index or a state that doesn't exist. 0 is what
// saves hold where nothing was chosen yet.
static bool IsValue(std::span<const EnumValue> values, bool isSet, int64_t number) {
    int64_t all = 0;
    for (auto& each : values) {
        if (each.value == number) return true;
        all |= each.value;
    }
    // Flags may be combined from known bits: with values 1, 2 and 4, `all` is 7, so 5 passes and 8
    // doesn't. An enumeration without names takes any number.
    return !number || values.empty() || (isSet && !(number & ~all));
}

// On false, `value` is untouched and the fault has been reported.
bool ReadEnum(Reader& reader, const Json& json, std::span<const EnumValue> values, bool isSet,
              int64_t& value) {
    if (json.is_number_integer()) {
        auto number = json.get<int64_t>();
        if (!IsValue(values, isSet, number)) {
            reader.Fault("unknown number " + std::to_string(number));
            return false;
        }
        value = number;
        return true;
    }
    if (json.is_string() && !values.empty()) {
        auto& name = json.get_ref<const std::string&>();
        auto* found = FindValue(values, name);
        if (found)
            value = found->value;
        else
            reader.Fault("unknown name \"" + name + "\"");
        return found;
    }
    if (!json.is_array() || !isSet || values.empty()) {
        reader.Fault("expected a name");
        return false;
    }
    for (auto& name : json) {
        int64_t one = 0;
        // Bits are added to what `value` holds, so the caller starts it at 0. Names worth 1 and 4
        // give 5; an unknown name is reported and the rest still count.
        if (ReadEnum(reader, name, values, isSet, one)) value |= one;
    }
    return true;
}

void ReadPath(Reader& reader, const Json& json, void* reference, const ValueKind::Reference& kind) {
    if (json.is_null()) return;
    if (!json.is_string()) return reader.Fault("expected a path");
    if (!reader.resolver) return reader.Fault("no objects can be referred to here");
    // The resolver gets the raw place of the reference, which must not move until the resolver has
    // called back. `take` refuses an object of another class.
    reader.resolver->ObjectReference(
        reader, json.get<std::string>(),
        [reference, take = kind.take](Object* found) { return take(reference, found); });
}

void ReadAddress(Reader& reader, const Json& json, void* reference, const ValueKind::Reference& kind) {
    if (json.is_null()) return;
    if (!json.is_string()) return reader.Fault("expected an address");
    auto& address = json.get_ref<const std::string&>();
    Object* asset = Reader::findAsset ? Reader::findAsset(address) : nullptr;
    // Without an asset, or with one of another class, `take` returns false and the reference keeps
    // what it held. An empty address is no fault.
    if (!kind.take(reference, asset) && !address.empty())
        reader.Fault("no such asset of this kind: \"" + address + "\"");
}

void ReadList(Reader& reader, const Json& json, void* list, const ValueKind::List& kind) {
    if (!json.is_array()) return reader.Fault("expected a list");
    kind.make(list, json.size());  // before reading: references are assigned later, into their final place
    for (size_t i = 0; i < json.size(); i++) {
        Reader::Step step(reader, std::to_string(i));
        kind.item.read(reader, json[i], kind.first(list) + i * kind.size);
    }
}

void ReadArguments(const char* operation, const Json& arguments, std::span<const ValueKind* const> kinds,
                   void* const* values) {
    // Anything but a list leaves every argument at its default. Of a list, surplus items are
    // ignored, and with one item for two parameters the second keeps its default.
    if (!arguments.is_array()) return;
    Reader reader(std::string("arguments of ") + operation);
    for (size_t i = 0; i < kinds.size() && i < arguments.size(); i++)
        kinds[i]->read(reader, arguments[i], values[i]);
}

Json WriteEnum(std::span<const EnumValue> values, int64_t value) {
    std::string name = NameOfValue(values, value);
    // A combination such as 1 | 4 without a name of its own is written as 5, which ReadEnum
    // accepts again for flags.
    return name.empty() ? Json(value) : Json(name);
}

Json WriteFloats(const float* numbers, int count) {
    Json list = Json::array();
    for (int i = 0; i < count; i++) list.push_back(numbers[i]);
    return list;
}

Json WriteBounds(const Bounds& bounds) {
    return BoundsFields().Write(&bounds);
}

Json WriteCurve(const Curve& curve) {
    Json keys = Json::array();
    // Each key becomes a list of four numbers, told apart only by their order.
    for (auto& key : curve.keys) keys.push_back({key.time, key.value, key.inTangent, key.outTangent});
    return keys;
}

Json WriteList(const void* list, const ValueKind::List& kind) {
    Json json = Json::array();
    // An item type without a writer throws here, but only once the list holds an item.
    ForEachItem(kind, list, [&](const char* item) { json.push_back(Write(kind.item, item)); });
    return json;
}

}  // namespace Detail

}  // namespace Engine
