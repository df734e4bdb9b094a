#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Shapes.h"
#include "engine/object/Json.h"
#include "engine/object/Object.h"

namespace Engine {

// Reads authored JSON into described values. A wrong value is named in the log with file and line, the field
// keeps its default, and reading goes on.
class Reader {
public:
    // `text` is the file's own text, needed only to find the line of a fault.
    explicit Reader(std::string file, std::shared_ptr<const std::string> text = nullptr)
        : file(std::move(file)), text(std::move(text)) {}

    void Fault(const std::string& message);
    int Faults() const { return faults; }
    void TellTwins();  // of two members of one name only the last one is read
    std::string Place() const;
    const std::vector<std::string>& steps() const { return path; }

    // While it lives, faults are reported below this member or element.
    class Step {
    public:
        Step(Reader& reader, std::string name) : reader(reader) { reader.path.push_back(std::move(name)); }
        ~Step() { reader.path.pop_back(); }

    private:
        Reader& reader;
    };

    // The template loader, which finds objects and components by their path once all of them exist. `assign`
    // is offered the object, then each of its components, until it takes one.
    struct Resolver {
        virtual ~Resolver() = default;
        virtual void ObjectReference(Reader& reader, const std::string& path,
                                     std::function<bool(Object*)> assign) = 0;
    };
    Resolver* resolver = nullptr;
    // Set by the asset room: the asset at an address, or null.
    static Object* (*findAsset)(const std::string& address);

    std::string file;
    std::shared_ptr<const Reader> user;  // where the parameters were said that this file was filled with

private:
    std::shared_ptr<const std::string> text;
    std::vector<std::string> path;
    int faults = 0;
};

// How each type is written. A room that stores a type of its own gives one more overload beside the type;
// lists, references and whatever is described are read in Fields.h.
void ReadValue(Reader& reader, const Json& json, bool& value);
void ReadValue(Reader& reader, const Json& json, float& value);
void ReadValue(Reader& reader, const Json& json, std::string& value);
void ReadValue(Reader& reader, const Json& json, Json& value);
void ReadValue(Reader& reader, const Json& json, Vector2& value);
void ReadValue(Reader& reader, const Json& json, Vector3& value);  // one number is all three
void ReadValue(Reader& reader, const Json& json, Vector4& value);
void ReadValue(Reader& reader, const Json& json, Rect& value);
void ReadValue(Reader& reader, const Json& json, Bounds& value);
void ReadValue(Reader& reader, const Json& json, Quaternion& value);  // Euler angles
void ReadValue(Reader& reader, const Json& json, Color& value);
void ReadValue(Reader& reader, const Json& json, Curve& value);

bool ReadNumbers(Reader& reader, const Json& json, float* numbers, int count);
bool ReadColor(Reader& reader, const Json& json, Color& color);
// What other kinds of numbers are read by; false leaves the value alone.
bool ReadWhole(Reader& reader, const Json& json, int64_t& value, int64_t least, int64_t most);
bool ReadFraction(Reader& reader, const Json& json, double& value);

}  // namespace Engine
