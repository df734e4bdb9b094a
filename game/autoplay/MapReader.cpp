/*
 * IsDone is called again and again until it returns true, and goes one stage further when the
 * interface isn't busy: it asks for the map, waits until that is the current screen, reads it,
 * sends it back and waits until it has gone. Reading happens within a single call. Read sets zoom,
 * position and chosen mark, WrittenOn collects the rectangles that result, and Compare blames the
 * pairs that overlap.
 */
#include "game/autoplay/MapReader.h"

#include "engine/ui/Text.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/flow/GamePlay.h"
#include "game/props/map/MapUI.h"

namespace Autoplay {

namespace {

struct Written {
    std::string what;
    Rect place;
};

std::vector<Written> WrittenOn(const MapUI& map) {
    std::vector<Written> all;
    auto& star = map.mapSignShowControl->mapMianLineSignData;
    if (star->sceneObject().activeInHierarchy()) all.push_back({"the star", star->Room()});
    // The buttons and the hints below are taken as one rectangle each, while each text on the map
    // stands for itself.
    for (auto& text : map.tsf_Map->sceneObject().GetComponentsInChildren<Text>())
        all.push_back({text->text, MapLabels::Around(text->rectTransform())});
    auto& buttons = RectTransform::Get(*map.btn_reduce->transform().parent());
    all.push_back({"what zooms", MapLabels::Around(buttons)});
    all.push_back({"the hints", MapLabels::Around(*map.notices)});
    return all;
}

void Compare(const MapUI& map, const std::function<void(const std::string&)>& blame) {
    constexpr float touching = 1;  // pixels
    auto all = WrittenOn(map);
    // With j below i, each pair is compared once and nothing with itself.
    for (size_t i = 0; i < all.size(); i++)
        for (size_t j = 0; j < i; j++) {
            auto &a = all[i].place, &b = all[j].place;
            // Both axes must overlap by more than a pixel. One label from 10 to 50 and another
            // from 49.5 to 90 share half a pixel and pass; were the second to begin at 40, they
            // would share 10.
            if (std::min(a.Max().x, b.Max().x) - std::max(a.x, b.x) > touching &&
                std::min(a.Max().y, b.Max().y) - std::max(a.y, b.y) > touching)
                blame("on the map \"" + all[i].what + "\" lies over \"" + all[j].what + "\"");
        }
}

void Read(MapUI& map, const std::function<void(const std::string&)>& blame) {
    auto& marks = *map.mapSignShowControl;
    const float zoom = map.scrollbar_MapScale->value();
    for (float nearness : {0.0f, 0.25f, 0.5f, 1.0f}) {
        map.scrollbar_MapScale->value(nearness);
        for (Vector2 side : {Vector2{}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}}) {
            // 10000 is meant to be far more than the map can move, so it ends at an edge or in a
            // corner; the zero side takes the first position instead.
            side.Length() > 0 ? map.MapImposeDistance(side * 10000) : map.FirstImposeDistance();
            // Clears the mark that the last position left chosen, so that the map is first
            // compared with none. With 3 lanterns that makes 5 comparisons for each of the 20
            // views.
            marks.ResetSignShow();
            Compare(map, blame);
            marks.MainSignEvent();
            Compare(map, blame);
            for (auto& lantern : map.mapLanternControl->btn_LanternData.items()) {
                marks.LanterEvent(*lantern);
                Compare(map, blame);
            }
        }
    }
    marks.ResetSignShow();
    map.scrollbar_MapScale->value(zoom);
}

}  // namespace

bool MapReader::IsDone(const std::function<void(const std::string&)>& blame) {
    if (UIController::isBusy()) return false;
    // The exchange lets only the first call through, so the map is asked for once.
    if (!std::exchange(isOpen, true)) return MapUI::TryOpenMap(), false;
    auto screen = UIController::currentUI();
    auto map = screen ? screen->viewBase().As<MapUI>() : Ref<MapUI>();
    if (isRead) return !map;
    if (!map) return false;
    // The language is switched before each reading, so after two turns both have been read and the
    // first one is set again.
    for (int language = 0; language < 2; language++) {
        GamePlay::Instance()->ChangeLanguage();
        map->Refresh({});
        Read(*map, blame);
    }
    isRead = true;
    map->Back();
    return false;
}

}  // namespace Autoplay
