/*
 * Shows models in screens, with one record for each key. OnShow leads to Show, which writes the
 * record and asks for the model; Arrived later places the object and decides whether it is seen.
 * OnClose takes the record away and, with the last one, switches off the lights and the camera.
 * Requests can overlap, so the record and lastLoadModel tell which answer still counts.
 */
#include "framework/ui/UI3DShow.h"

#include <algorithm>

#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIScrollBase.h"

namespace Module {

void UI3DShow::Lights(bool screen, bool prop, bool monster) {
    ExtendUtil::OnActive(ShowLightCamera, screen);
    ExtendUtil::OnActive(propLight, prop);
    ExtendUtil::OnActive(monsterAtlasLight, monster);
}

void UI3DShow::OnShow(const std::string& key, const Ref<IModelObject>& model, UI3DShowSourceType sourceType) {
    auto self = Instance();
    if (!self) return;
    self->Lights(true, sourceType == UI3DShowSourceType::Prop, sourceType == UI3DShowSourceType::Monster);
    // The other OnShow leaves the lights as they are; this one sets them and then shows the model
    // unrotated.
    OnShow(key, model, Vector3());
}

void UI3DShow::OnShow(const std::string& key, const Ref<IModelObject>& model, const Vector3& rotation) {
    if (auto self = Instance(); self && model) self->Show(key, model, rotation);
}

void UI3DShow::Show(const std::string& key, const Ref<IModelObject>& model, const Vector3& rotation) {
    std::string name = model->modelName();
    // Paired with the UnFreezeUI in the callback, which runs even when no object came; otherwise
    // touches would stay blocked.
    UICommpont::FreezeUI(name);
    camera->sceneObject().SetActive(true);
    auto& shown = currModel[key];
    // Hidden now, because the next line drops the record's only reference to the old object.
    if (shown.object) shown.object->SetActive(false);
    // Written before GetModel, since a model that is already loaded may answer at once and Arrived
    // looks for this record.
    shown = {model, {}};
    lastLoadModel = model;
    model->GetModel([=, self = Ref<UI3DShow>(this)](const Ref<SceneObject>& object) {
        if (self && object) self->Arrived(key, model, object, rotation);
        UICommpont::UnFreezeUI(name);
    });
}

// Its screen may have closed, or asked for another model, in the meantime.
void UI3DShow::Arrived(const std::string& key, const Ref<IModelObject>& model, const Ref<SceneObject>& object,
                       const Vector3& rotation) {
    auto shown = currModel.find(key);
    // If a key asked for A and then for B, a late A finds B in the record: it is placed below the
    // 3D point but stays hidden.
    bool wanted = shown != currModel.end() && shown->second.model == model;
    if (wanted) shown->second.object = object;
    if (auto place = UICommpont::creatPoint3D()) object->transform().SetParent(place.Get(), false);
    // Being wanted by its own key is not enough: of several keys, only the model asked for last
    // appears on arrival.
    object->SetActive(wanted && lastLoadModel == model);
    object->transform().eulerAngles(rotation);
}

void UI3DShow::OnClose(const std::string& key) {
    auto self = Instance();
    if (!self) return;
    // Taken out first, so that the search below sees only the other keys. An unknown key gives no
    // object but still reaches the check for an empty map.
    auto closed = self->currModel.extract(key);
    auto object = closed ? closed.mapped().object : Ref<SceneObject>();
    // Two keys can hold the same object; closing one must not hide it from the other.
    bool isShared = std::any_of(self->currModel.begin(), self->currModel.end(),
                                [&](auto& other) { return other.second.object == object; });
    if (object && !isShared) {
        object->SetActive(false);
        object->transform().eulerAngles({});
    }
    if (!self->currModel.empty()) return;  // another screen has opened already
    self->Lights(false, false, false);
    if (self->camera) self->camera->sceneObject().SetActive(false);
}

void UI3DShow::OnRotateModel(const std::string& key, Vector2 drag) {
    auto self = Instance();
    if (!self) return;
    auto shown = self->currModel.find(key);
    if (shown == self->currModel.end() || !shown->second.object) return;
    Transform& model = shown->second.object->transform();
    // A drag of 10 to the right at speed 5 in a frame of 0.02 seconds gives -10 * 5 * 0.02 = -1
    // degree.
    float degrees = -drag.x * self->rotateSpeed * TimeHelper::unscaledDeltaTimeIgnorePause();
    model.rotation(Quaternion::Euler({0, degrees, 0}) * model.rotation());
}

void UI3DShow::TurnBy(UIScrollBase& pad, const std::string& key) {
    pad.AddDrag([key](Vector2, Vector2 movement, float) { OnRotateModel(key, movement); });
}

}  // namespace Module
