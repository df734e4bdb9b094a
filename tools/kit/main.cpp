// Photographs the pieces of the world kit and writes their part of the page about content.
//   kit PICTURES_FOLDER            every piece of Kit/
//   kit PICTURES_FOLDER NAMES…     these alone
//   kit PICTURES_FOLDER --page FILE  every piece, and the list of them between the marks in FILE
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "engine/loop/Stage.h"
#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Camera.h"
#include "engine/render/Lamp.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "game/flow/MapPiece.h"

using namespace Engine;

namespace {

constexpr int width = 240, height = 180;  // of a picture; it is drawn at twice the size, for smooth edges
const std::string open = "<!-- kit: written by tools/kit -->", close = "<!-- /kit -->";

// What is held or hung is seen from where it belongs.
struct View {
    const char* piece;
    float heading, pitch;
};
const View views[] = {{"SwordHand", 152, 14}, {"TalismanHand", 176, 6}, {"Lantern", 28, 0},
                      {"RedLantern", 28, 0},  {"Threads", 28, 0},       {"Jar", 28, 24},
                      {"Basket", 28, 24},     {"Well", 28, 16}};

void ForEachSection(SceneObject& object,
                    const std::function<void(const SceneObject&, const MeshSection&)>& visit) {
    for (auto& shown : object.GetComponentsInChildren<MeshRenderer>(true))
        if (shown->mesh)
            for (auto& section : shown->mesh->sections) visit(shown->sceneObject(), section);
}

// All that is shown of an object, in the world, but for the threads, which go on into the sky.
std::vector<Vector3> Points(SceneObject& object) {
    std::vector<Vector3> points;
    ForEachSection(object, [&](const SceneObject& one, const MeshSection& section) {
        if (section.material == "Materials/Thread.mat") return;
        for (auto& vertex : section.vertices)
            points.push_back(one.transform().TransformPoint(vertex.position));
    });
    return points;
}

int Triangles(SceneObject& object) {
    size_t count = 0;
    ForEachSection(object, [&](auto&, const MeshSection& section) { count += section.indices.size() / 3; });
    return int(count);
}

void Save(const std::string& file) {
    auto large = Renderer::TakePicture();
    std::vector<uint8_t> pixels(size_t(width) * height * 4);
    for (size_t y = 0; y < height; y++)
        for (size_t x = 0; x < width * 4; x++) {
            size_t at = y * 2 * width * 8 + x / 4 * 8 + x % 4;
            auto& from = large->pixels();
            pixels[y * width * 4 + x] =
                uint8_t((from[at] + from[at + 4] + from[at + width * 8] + from[at + width * 8 + 4] + 2) / 4);
        }
    Texture::Create(width, height, std::move(pixels))->Save(file);
}

// A moon behind the one who looks, and as much mist as makes a piece of this size stand out.
void MakeAir(float radius) {
    auto& air = SceneObject::Create("Air").AddComponent<Atmosphere>();
    air.moonAngles = {145, 30};
    air.moonStrength = 2.2f;
    air.aboveStrength = 1.5f;
    air.fogLow = air.fogHigh = air.zenith = Color::Hex(0x2A3E52);
    air.fogStrength = 0.55f;
    air.hazeStrength = 0;
    air.fogEverywhere = 0.15f / std::max(radius, 0.5f) * 0.1f;
    air.fogOnGround = 0;
}

// The middle of these points as they are seen: halfway between the outermost ones along each of the axes.
Vector3 Middle(const std::vector<Vector3>& points, std::initializer_list<Vector3> axes) {
    Vector3 middle;
    for (const Vector3& axis : axes) {
        float low = 1e9f, high = -1e9f;
        for (auto& point : points) {
            low = std::min(low, Vector3::Dot(point, axis));
            high = std::max(high, Vector3::Dot(point, axis));
        }
        middle += axis * ((low + high) / 2);
    }
    return middle;
}

// Its outline in the middle, and as near as it lets one be, with a lamp over the right shoulder.
void LookAt(const std::vector<Vector3>& points, const View& view, float radius, Camera& eyes) {
    Quaternion turn = Quaternion::Euler(view.pitch, view.heading + 180, 0);
    Vector3 right = turn * Vector3::right, up = turn * Vector3::up, ahead = turn * Vector3::forward,
            middle = Middle(points, {right, up, ahead});
    float tall = std::tan(eyes.fieldOfView / 2 * toRadians), wide = tall * float(width) / float(height),
          distance = 0;
    for (auto& point : points) {
        Vector3 from = point - middle;
        float need =
            std::max(std::abs(Vector3::Dot(from, right)) / wide, std::abs(Vector3::Dot(from, up)) / tall);
        distance = std::max(distance, need * 1.08f - Vector3::Dot(from, ahead));
    }
    eyes.transform().position(middle - ahead * distance);
    eyes.transform().rotation(turn);

    auto& lamp = SceneObject::Create("Lamp").AddComponent<Lamp>();
    lamp.transform().position(middle - ahead * distance * 0.8f + right * radius * 1.4f + up * radius * 0.7f);
    lamp.range = distance * 3;
    lamp.core = radius * radius * 2;
    lamp.flicker = 0;
    lamp.intensity = 1.6f * (lamp.core + radius * radius * 2);
}

// Gives the number of its triangles.
int Photograph(const std::string& address, const std::string& file) {
    auto piece = Assets::Get<Template>(address);
    if (!piece) return 0;
    SceneObject& object = piece->Instantiate();
    std::vector<Vector3> points = Points(object);
    if (points.empty()) points = {{-1, 0, -1}, {1, 3, 1}};  // it only shines or sparkles
    float radius = 0;
    for (auto& point : points) radius = std::max(radius, Vector3::Distance(point, points[0]) / 2);

    auto& eyes = SceneObject::Create("Eyes").AddComponent<Camera>();
    if (radius > 150) {  // the sky and what stands at its edge: from inside
        eyes.fieldOfView = 60;
        eyes.transform().position({0, 1.6f, 0});
        eyes.transform().eulerAngles({-14, 0, 0});
    } else {
        eyes.fieldOfView = 34;
        MakeAir(radius);
        std::string name = std::filesystem::path(address).stem();
        auto known = std::find_if(std::begin(views), std::end(views),
                                  [&](const View& view) { return name == view.piece; });
        LookAt(points, known == std::end(views) ? View{"", 28, 11} : *known, radius, eyes);
    }
    for (int i = 0; i < 4; i++) Stage::Frame(1 / 30.0f);
    Save(file);
    int triangles = Triangles(object);
    World::Clear();
    return triangles;
}

// The comment at the head of a template tells what it is.
std::string About(const std::string& text) {
    std::istringstream in(text);
    std::string line, about;
    while (std::getline(in, line) && line.rfind("//", 0) == 0)
        about += (about.empty() ? "" : " ") + line.substr(line.find_first_not_of("/ "));
    return about;
}

std::string Entry(const std::string& address, const std::string& picture) {
    auto piece = Assets::Get<Template>(address);
    if (!piece) return "";
    std::string name = std::filesystem::path(address).stem(), with;
    const Json parameters = piece->json().value("parameters", Json::object());
    for (auto& [parameter, value] : parameters.items())
        with += (with.empty() ? "" : ", ") + ("`" + parameter + "` " + value.dump());
    return "| ![" + name + "](" + picture + ") | **" + name + "**<br>" + About(*piece->text()) +
           (with.empty() ? "" : "<br>" + with) + " |\n";
}

void WriteBetween(const std::string& page, const std::string& list) {
    std::string text = Assets::ReadText(page);
    size_t from = text.find(open), to = text.find(close);
    if (from == text.npos || to == text.npos || to < from)
        throw std::runtime_error(page + " has no marks for the kit");
    text.replace(from + open.size(), to - from - open.size(), "\n" + list);
    std::ofstream(page, std::ios::binary) << text;
}

}  // namespace

int main(int count, char** words) {
    if (count < 2) {
        std::fprintf(stderr, "kit PICTURES_FOLDER [--page FILE | NAMES…]\n");
        return 2;
    }
    std::filesystem::path folder = words[1];
    std::string page = count == 4 && std::string(words[2]) == "--page" ? words[3] : "";
    std::vector<std::string> addresses;
    Assets::AddRoot(InCheckout("content/bundles"));
    for (int i = 2; i < count && page.empty(); i++)
        addresses.push_back("Kit/" + std::string(words[i]) + ".prefab");
    if (addresses.empty())
        for (auto& address : Assets::List("Kit")) addresses.push_back(address);
    Options options;
    options.width = width * 2, options.height = height * 2, options.mute = true;
    options.seed = 1;
    Stage::Open(options);
    Classes::Add<MapPiece>();  // of the game: a photograph has no use for it
    if (!Stage::hasWindow()) {
        std::fprintf(stderr, "kit: there is no display to draw on\n");
        return 1;
    }
    Renderer::quality(2);
    std::filesystem::create_directories(folder);
    std::string list = "\n| | |\n|---|---|\n";
    int code = 0;
    for (auto& address : addresses) {
        std::string file = folder / (std::filesystem::path(address).stem().string() + ".png");
        int triangles = Photograph(address, file);
        std::printf("%s %d triangles\n", address.c_str(), triangles);
        if (!page.empty())
            list +=
                Entry(address, std::filesystem::relative(file, std::filesystem::path(page).parent_path()));
    }
    try {
        if (!page.empty()) WriteBetween(page, list + "\n");
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "kit: %s\n", fault.what());
        code = 1;
    }
    Stage::Close();
    return code;
}
