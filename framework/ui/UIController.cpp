#include "framework/ui/UIController.h"

#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIViewBase.h"

namespace Module {

Ref<UIObject> UIController::Get(const std::string& win) {
    auto& ui = Instance().m_windows[win];
    if (!ui) ui = New<UIObject>(win);
    return ui;
}

Ref<UIObject> UIController::Open(const std::string& win, UITweenType tweenType, OpenFlag flag, Args args) {
    return Request(win, tweenType, flag, false, std::move(args));
}

Ref<UIObject> UIController::Popup(const std::string& win, UITweenType tweenType, OpenFlag flag, Args args) {
    return Request(win, tweenType, flag, true, std::move(args));
}

Ref<UIObject> UIController::Request(const std::string& win, UITweenType tweenType, OpenFlag flag,
                                    bool isPopup, Args args) {
    auto ui = Get(win);
    Instance().readyOpenWindow.push_back({ui, tweenType, flag, isPopup, std::move(args)});
    return ui;
}

Ref<UIObject> UIController::Close(const std::string& win, UITweenType tweenType) {
    auto& self = Instance();
    auto found = ExtendUtil::Find(self.m_winPool, [&](auto& ui) { return ui->m_winName == win; });
    if (found) self.readyCloseWin.push_back({found, tweenType});
    return found;
}

void UIController::Update() {
    auto& self = Instance();
    if (self.running && self.running->isLost()) self.running->Abandon();
    if (self.running) return;
    auto release = [self = Ref<UIController>(self)] {
        if (self) self->running = nullptr;
    };
    if (!self.readyCloseWin.empty()) {
        CloseInfo request = std::move(self.readyCloseWin.front());
        self.readyCloseWin.pop_front();
        self.running = request.ui;
        request.ui->Close(request.tween, release);
    } else if (!self.readyOpenWindow.empty()) {
        OpenInfo request = std::move(self.readyOpenWindow.front());
        self.readyOpenWindow.pop_front();
        self.running = request.ui;
        request.ui->Open(request.tween, request.flag, request.isPopup, request.args, release);
    }
}

void UIController::SortStack(const Pin<UIObject>& ui, OpenFlag flag) {
    if (flag == OpenFlag::Insertion)
        while (!m_winPool.empty() && !(m_winPool.back() == ui)) m_winPool.pop_back();
    if (flag == OpenFlag::Inorder || (flag == OpenFlag::Insertion && m_winPool.empty()))
        m_winPool.push_back(ui);
}

void UIController::ClearStack(bool destroyThem, bool ContainCurrent) {
    auto& self = Instance();
    Pin<UIObject> top = ContainCurrent ? Ref<UIObject>() : currentUI();
    self.m_winPool.clear();
    self.readyOpenWindow.clear();  // asked for over what is gone
    self.readyCloseWin.clear();
    if (top) self.m_winPool.push_back(top);
    if (destroyThem)
        for (auto& [name, ui] : self.m_windows)
            if (!(ui == top)) ui->Destroy();
    if (self.running && !(self.running == top)) Pin<UIObject>(self.running)->Abandon();
}

void UIController::Back() {
    if (CommonPopup::isPopup) return CommonPopup::PhysicsBtnBack();
    auto top = currentUI();
    if (top && top->viewBase()) top->viewBase()->OnExit({});
}

// The button of a page that a screen shows over itself, by the name "Teaching", until it was read.
static Ref<Button> PageButton(UIViewBase& screen) {
    auto* page = screen.transform().Find("Teaching");
    return page && page->sceneObject().activeSelf() ? page->sceneObject().GetComponentInChildren<Button>()
                                                    : Ref<Button>();
}

bool UIController::PhysicalBack() {
    auto top = currentUI();
    if (!top || !top->viewBase() || !canPhysiceback()) return false;
    if (!CommonPopup::isPopup) {
        if (auto seen = PageButton(*top->viewBase())) return Pointers::Click(seen->sceneObject()), true;
        if (!top->viewBase()->canPhysicExit) return false;
    }
    Back();
    return true;
}

Ref<UIObject> UIController::currentUI() {
    auto& stack = winList();
    return stack.empty() ? Ref<UIObject>() : Ref<UIObject>(stack.back());
}

bool UIController::canPhysiceback() {
    return Instance()._canPhysiceBack && !UICommpont::isFreezed();
}

static void MoveLast(Transform& transform) {
    if (Transform* parent = transform.parent()) transform.siblingIndex(parent->childCount() - 1);
}

void UIController::SortUI() {
    if (auto top = currentUI(); top && top->viewBase()) MoveLast(top->viewBase()->transform());
    if (auto mask = UICommpont::Mask()) MoveLast(mask->transform());
}

static RectTransform* CanvasRect() {
    auto canvas = UICommpont::UICanvas();
    return canvas ? RectTransform::Of(&canvas->transform()) : nullptr;
}

Vector2 UIController::Convert3DToUI(const Ref<Camera>& camera, const Vector3& pos) {
    return camera ? ConvertScreenToUI(Convert3DToUIWorld(camera, pos)) : Vector2();
}

// The canvas lies on the screen: its world is measured in pixels.
Vector2 UIController::Convert3DToUIWorld(const Ref<Camera>& camera, const Vector3& pos) {
    if (!camera) return {};
    Vector3 pixels = camera->WorldToScreen(pos);
    return {pixels.x, pixels.y};
}

Vector2 UIController::ConvertScreenToUI(Vector2 point) {
    auto* canvas = CanvasRect();
    return canvas ? canvas->ScreenToLocal(point) : Vector2();
}

Vector2 UIController::ConverUI2NewParent(const RectTransform& newParent, const RectTransform& ui,
                                         const Ref<Camera>&) {
    Vector3 pixels = ui.position();
    Rect own = ui.rect();
    Vector2 toCenter = Vector2{0.5f, 0.5f} - ui.pivot();
    return newParent.ScreenToLocal({pixels.x, pixels.y}) +
           Vector2{own.width * toCenter.x, own.height * toCenter.y};
}

}  // namespace Module
