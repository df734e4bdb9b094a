#include "framework/ui/UILocation.h"

#include "engine/input/Input.h"
#include "engine/platform/Screen.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/Setting.h"

namespace Module {

UILocation::UILocation(std::string uiName, std::string itemName, const std::string& key)
    : uiName(std::move(uiName)), itemName(std::move(itemName)) {
    if (key.empty()) return;
    auto fields = ExtendUtil::ToFloatArray(key, '_');
    if (fields.size() < 4) {
        GameDebug::LogError(Entry(), " holds no place: ", key);
        return;
    }
    position = {fields[0], fields[1], 0};
    scale = fields[2];
    alpha = fields[3];
    hasKey = true;
}

UILocation::UILocation(std::string uiName, std::string itemName, Vector2 position, float scale, float alpha)
    : uiName(std::move(uiName)),
      itemName(std::move(itemName)),
      position(position.x, position.y, 0),
      scale(scale),
      alpha(alpha),
      hasKey(true) {}

void UILocation::Set(Vector2 place, float newScale, float newAlpha) {
    *this = UILocation(uiName, itemName, place, newScale, newAlpha);
    LocalFileMgr::SetString(Entry(), ToString());
}

void UILocation::Delete() const {
    LocalFileMgr::RemoveKey(Entry());
}

std::string UILocation::ToString() const {
    return Culture::Text(position.x) + "_" + Culture::Text(position.y) + "_" + Culture::Text(scale) + "_" +
           Culture::Text(alpha);
}

static void Apply(const UILocation& location, UILocationFlag flag, Transform& transform,
                  const Ref<CanvasGroup>& group) {
    if (Has(flag, UILocationFlag::Position))
        transform.localPosition({location.position.x, location.position.y, transform.localPosition().z});
    if (Has(flag, UILocationFlag::Scale))
        transform.localScale({location.scale, location.scale, transform.localScale().z});
    if (Has(flag, UILocationFlag::Alpha) && group) group->alpha = location.alpha;
}

static Vector2 SizeAround(const Transform& control) {
    auto* area = RectTransform::Of(control.parent());
    return area ? Vector2{area->rect().width, area->rect().height} : Vector2();
}

static std::string AreaKey(const std::string& uiName) {
    return uiName + "_Area";
}

// In a window of another shape a control keeps its distance from the edge; only what stands near the middle
// stays there.
static float Moved(float place, float then, float now) {
    if (then <= 0) return place;
    return place + std::clamp(place / then * 6, -1.0f, 1.0f) * (now - then) / 2;
}

static UILocation Find(const std::string& uiName, const std::string& itemName, const Transform& control) {
    auto stored = Setting::uiLocationSetting.GetPositon(uiName, itemName);
    if (!stored.hasKey || !LocalFileMgr::ContainKey(AreaKey(uiName))) return stored;
    Vector2 then = LocalFileMgr::GetVector2(AreaKey(uiName), '_'), now = SizeAround(control);
    stored.position.x = Moved(stored.position.x, then.x, now.x);
    stored.position.y = Moved(stored.position.y, then.y, now.y);
    return stored;
}

void UILocationRead::OnCreated() {
    screen = sceneObject().GetComponentInParent<ILocaltionReadingUI>();
    itemName = sceneObject().name;
    canvasGroup = sceneObject().GetComponent<CanvasGroup>();
}

UILocation UILocationRead::Stored() const {
    return screen ? Find(screen->uiName(), itemName, transform()) : UILocation();
}

void UILocationRead::ResetValue() {
    auto stored = Stored();
    if (stored.hasKey) Apply(stored, flag, transform(), canvasGroup);
}

void UILocationWrite::OnCreated() {
    screen = sceneObject().GetComponentInParent<ILocationSettingUI>();
    if (screen) uiRec = screen->uiRect();
    itemName = sceneObject().name;
    if (!canvasGroup) canvasGroup = sceneObject().GetComponent<CanvasGroup>();
    resetValue = Now();
}

UILocation UILocationWrite::Now() const {
    auto& place = transform().localPosition();
    return UILocation(uiName(), itemName, {place.x, place.y}, transform().localScale().x,
                      canvasGroup ? canvasGroup->alpha : 1);
}

void UILocationWrite::ResetValue() {
    auto stored = Find(uiName(), itemName, transform());
    Apply(stored.hasKey ? stored : resetValue, flag, transform(), canvasGroup);
    isChanged = false;
}

void UILocationWrite::Save() {
    auto now = Now();
    now.Set({now.position.x, now.position.y}, now.scale, now.alpha);
    LocalFileMgr::SetVector2(AreaKey(uiName()), SizeAround(transform()), '_');
    isChanged = false;
}

void UILocationWrite::ResetDefault() {
    Now().Delete();
}

void UILocationWrite::OnDraggItem(Vector2 eventData, bool isBtnMove) {
    Move(eventData, isBtnMove);
    for (auto& bound : bindingTar)
        if (bound) bound->Move(eventData, isBtnMove);
    onDrag(Ref<UILocationWrite>(this));
}

// The finger's place on the screen is the control's place in the editing area.
void UILocationWrite::Move(Vector2 to, bool isBtnMove) {
    isChanged = true;
    if (screen) uiRec = screen->uiRect();  // a desktop's window changes its shape
    if (!isBtnMove) {
        Vector2 finger = Input::pointer();
        to.x = (finger.x - float(Screen::width() / 2)) * (uiRec.width / float(Screen::width()));
        to.y = (finger.y - float(Screen::height() / 2)) * (uiRec.height / float(Screen::height()));
    }
    transform().localPosition(
        {ExtendUtil::Clamp(to.x, uiRec.x, -uiRec.x), ExtendUtil::Clamp(to.y, uiRec.y, -uiRec.y), 0});
}

}  // namespace Module
