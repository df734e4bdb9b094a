#include "game/props/map/MapLabels.h"

#include <algorithm>

#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"
#include "framework/core/space/ExtendGeometry.h"

using namespace Module;

constexpr float gap = 4;  // pixels

static bool Meet(const Rect& a, const Rect& b) {
    return ExtendUtil::SharedArea(a, b) > 0;
}

// The part of it that lies over pictures.
static float Covers(const Rect& label, const std::vector<Rect>& pictures) {
    float area = 0;
    for (auto& one : pictures) area += ExtendUtil::SharedArea(label, one);
    return std::min(1.0f, area / (label.width * label.height));
}

// The nearest free places touch something on one side or on two.
static Vector2 Way(const Rect& label, const std::vector<Rect>& taken, const std::vector<Rect>& pictures) {
    constexpr float unread = 90;  // so many pixels further are better than to lie over a picture
    auto at = [&](Vector2 way) { return Rect{label.x + way.x, label.y + way.y, label.width, label.height}; };
    auto isFree = [&](const Rect& place) {
        return std::none_of(taken.begin(), taken.end(), [&](auto& other) { return Meet(place, other); });
    };
    if (isFree(label)) return {};
    std::vector<float> right{0}, up{0};
    for (auto& other : taken) {
        right.insert(right.end(), {other.x - gap - label.Max().x, other.Max().x + gap - label.x});
        up.insert(up.end(), {other.y - gap - label.Max().y, other.Max().y + gap - label.y});
    }
    std::vector<Vector2> ways;
    for (float x : right)
        for (float y : up) ways.push_back({x, y});
    std::stable_sort(ways.begin(), ways.end(), [](auto& a, auto& b) { return a.Length() < b.Length(); });
    Vector2 best;
    float least = 1e9f;
    for (auto& way : ways) {
        if (way.Length() >= least) break;
        if (!isFree(at(way))) continue;
        float cost = way.Length() + unread * Covers(at(way), pictures);
        if (cost < least) least = cost, best = way;
    }
    return best;
}

std::vector<Vector2> MapLabels::Aside(std::vector<Rect> signs, const std::vector<Rect>& labels,
                                      const std::vector<Rect>& pictures) {
    std::vector<Vector2> ways;
    for (auto& label : labels) {
        ways.push_back(Way(label, signs, pictures));
        signs.push_back({label.x + ways.back().x, label.y + ways.back().y, label.width, label.height});
    }
    return ways;
}

Rect MapLabels::Around(const RectTransform& element) {
    Rect rect = element.rect();
    if (auto text = element.sceneObject().GetComponent<Text>()) {
        constexpr float letters = 1.15f;  // their height, as a part of their size
        Vector2 middle = rect.Center(), size{text->preferredSize(0).x, text->size * letters};
        rect = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
    }
    Vector3 at = element.position(), scale = element.lossyScale();
    return {at.x + rect.x * scale.x, at.y + rect.y * scale.y, rect.width * scale.x, rect.height * scale.y};
}

void MapLabels::PutBack() {
    for (auto& [label, way] : std::exchange(moved, {}))
        if (label) label->anchoredPosition(label->anchoredPosition() - way);
}

void MapLabels::Arrange(const std::vector<Rect>& signs, const std::vector<Ref<RectTransform>>& labels,
                        const std::vector<Rect>& pictures) {
    PutBack();
    std::vector<Rect> wanted;
    std::vector<Ref<RectTransform>> seen;
    for (auto& label : labels)
        if (label && label->sceneObject().activeInHierarchy()) {
            wanted.push_back(Around(*label));
            seen.push_back(label);
        }
    auto ways = Aside(signs, wanted, pictures);
    for (size_t i = 0; i < seen.size(); i++) {
        if (ways[i].Length() == 0) continue;
        Vector2 way = ways[i] / seen[i]->parent()->lossyScale().x;
        seen[i]->anchoredPosition(seen[i]->anchoredPosition() + way);
        moved.push_back({seen[i], way});
    }
}
