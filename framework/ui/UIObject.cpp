#include "framework/ui/UIObject.h"

#include "engine/render/Renderer.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/waits/Async.h"
#include "framework/core/waits/Voter.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UIProcedure.h"
#include "framework/ui/UIViewBase.h"

namespace Module {

UIObject::UIObject(std::string name)
    : m_winName(std::move(name)),
      path(ConstKey::GetFolder(AssetFolderType::UI) + "/" + m_winName + "/" + m_winName + ".prefab") {}

bool UIObject::exists() const {
    return !Assets::Find(path).empty();
}
Ref<SceneObject> UIObject::sceneObject() const {
    return _mViewBase ? Ref<SceneObject>(_mViewBase->sceneObject()) : nullptr;
}
bool UIObject::isVisiable() const {
    return _mViewBase && _mViewBase->sceneObject().activeInHierarchy();
}
void UIObject::isVisiable(bool value) {
    if (_mViewBase) _mViewBase->sceneObject().SetActive(value);
}

AsyncTask UIObject::UntilSeen(const Identity& key) {
    return Async::WaitUntil([self = Ref(this)] { return !self->exists() || self->isVisiable(); }, key);
}

void UIObject::Tell(const char* what, const std::function<void(UIViewBase&)>& step) {
    if (_mViewBase) Guarded((m_winName + " " + what).c_str(), [&] { step(*_mViewBase); });
}

void UIObject::Dispatch(const EventKey<std::string>& key) const {
    Guarded(key.name, [&] { EventCenter::Dispatch(key, m_winName); });
}

void UIObject::Animate(void (UIViewBase::*animator)(std::function<void()>), const Pin<Voter>& voter) {
    auto told = std::make_shared<bool>(false);
    auto finish = [voter, told] {
        if (!std::exchange(*told, true)) voter->Add();
    };
    try {
        if (_mViewBase)
            (_mViewBase.Get()->*animator)(finish);
        else
            finish();
    } catch (const std::exception& failure) {
        Log::Error(m_winName, ": ", failure.what());
        finish();
    }
}

// What makes way for a screen that opens: the one on top, or all that lie over its place.
static std::vector<Pin<UIObject>> LyingOver(const Pin<UIObject>& opened, OpenFlag flag) {
    std::vector<Pin<UIObject>> over;
    auto& stack = UIController::winList();
    for (auto one = stack.rbegin(); one != stack.rend() && !(*one == opened); ++one) {
        if (!ExtendUtil::Contains(over, *one)) over.push_back(*one);
        if (flag != OpenFlag::Insertion) break;
    }
    return over;
}

void UIObject::Open(UITweenType tweenType, OpenFlag flag, bool isPopup, const Args& args,
                    std::function<void()> callback) {
    auto& stack = UIController::Instance().m_winPool;
    Pin<UIObject> self(this);
    UIModel request{.tweenType = tweenType,
                    .flag = flag,
                    .isPopup = isPopup,
                    .args = args,
                    .lastUI = UIController::currentUI()};
    if (request.lastUI == Ref<UIObject>(this) && isVisiable()) {
        request.direction = UIOpenDirection::Stay;
        Take(request);
        Refresh(nullptr, args);
        return callback();
    }
    if (flag == OpenFlag::Insertion && ExtendUtil::Contains(stack, self))
        request.direction = UIOpenDirection::Backward;

    auto readyClose = LyingOver(self, flag);
    // Popups further down would lie over the new screen.
    for (auto& entry : stack)
        if (entry->asPopup && entry->isVisiable() && !(entry == self) &&
            !ExtendUtil::Contains(readyClose, entry))
            readyClose.push_back(entry);

    auto before = stack;
    if (isPopup && asPopup) std::erase(stack, self);  // closing it would hide both
    UIController::Instance().SortStack(self, flag);
    procedure = New<UIProcedure>(m_winName, std::move(callback));
    Load(isPopup, [=, this, procedure = procedure] {
        if (procedure->isOver()) return;
        if (_mViewBase) return Enter(procedure, request, readyClose);
        UIController::Instance().m_winPool = before;
        procedure->End();
    });
}

void UIObject::Take(const UIModel& request) {
    UIModel& model = _mViewBase->model;
    bool stays = request.direction == UIOpenDirection::Stay;
    UIModel next = request;
    next.time = stays ? model.time : 0;
    if (stays) next.isPopup = model.isPopup;  // it still lies over what it lay over
    next.lastUI = model.lastUI;               // the refresh brings a new one
    next.visitCount = model.visitCount + 1;
    model = std::move(next);
}

void UIObject::Enter(const Pin<UIProcedure>& procedure, const UIModel& request,
                     const std::vector<Pin<UIObject>>& readyClose) {
    Take(request);
    Tell("OnOpenStart", [](UIViewBase& view) { view.OnOpenStart(); });
    Dispatch(Events::UIOpenStart);
    if (procedure->isOver()) return;

    auto done = [procedure] { procedure->End(); };
    auto open = New<Voter>(2, done);
    JustOpen(request.tweenType, [open](bool over) {
        if (over) open->Add();
    });
    Animate(&UIViewBase::EnterAnimator, open);
    Refresh(request.lastUI, request.args);
    if (request.isPopup || readyClose.empty()) return procedure->End();
    if (procedure->isOver()) return;

    auto close = New<Voter>(2 * int(readyClose.size()), done);
    for (auto& covered : readyClose) {
        covered->Animate(&UIViewBase::ExitAnimator, close);
        if (!covered->_mViewBase)
            close->Add();
        else if (!covered->JustClose(UIModel::Invert(request.tweenType), [close](bool over) {
                     if (!over) close->Add();
                 }))
            close->Add();
    }
}

void UIObject::Close(UITweenType tweenType, std::function<void()> callback) {
    auto& stack = UIController::Instance().m_winPool;
    if (stack.empty()) GameDebug::LogError("当前页面为空,无法关闭当前界面");
    if (!ExtendUtil::Contains(stack, Pin<UIObject>(this))) return callback();  // it was closed meanwhile
    procedure = New<UIProcedure>(m_winName, std::move(callback));
    auto close = New<Voter>(2, [procedure = procedure] { procedure->End(); });
    Animate(&UIViewBase::ExitAnimator, close);
    if (!_mViewBase || !JustClose(tweenType, [close](bool over) {
            if (over) close->Add();
        }))
        close->Add();

    Ref<UIObject> lastUI = UIController::currentUI();
    ExtendUtil::RemoveBack(stack, Pin<UIObject>(this));
    if (Ref<UIObject> uncovered = UIController::currentUI()) uncovered->RefreshSelf(lastUI);
}

bool UIObject::isLost() const {
    return procedure && !procedure->isOver() && !loading && !_mViewBase;
}

void UIObject::Abandon() {
    if (!procedure || procedure->isOver()) return;
    GameDebug::Log(m_winName, " ended in the middle of its transition");
    procedure->End();
}

static Ref<Transform> ParentOf(bool popup) {
    return popup ? UICommpont::topParent() : UICommpont::winParent();
}

void UIObject::Load(bool isPopup, std::function<void()> callback) {
    asPopup = isPopup;
    if (_mViewBase) _mViewBase->transform().SetParent(ParentOf(isPopup).Get(), false);
    if (_mViewBase && !whenLoaded) return callback();
    whenLoaded = std::move(callback);
    if (_mViewBase || std::exchange(loading, true)) return;
    AssetLoad::LoadSceneObject(
        path, ParentOf(isPopup),
        [self = Pin<UIObject>(this)](const Ref<SceneObject>& object) { self->Loaded(object); });
}

void UIObject::Prepare() {
    if (exists() && !_mViewBase && !loading) Load(false, [] {});
}

Method UIObject::Loaded(Ref<SceneObject> object) {
    loading = false;
    if (object) _mViewBase = object->GetComponent<UIViewBase>();
    if (_mViewBase) {
        object->transform().SetParent(ParentOf(asPopup).Get(), false);
        _mViewBase->uiConfig = Ref<UIObject>(this);
        Tell("Init", [this](UIViewBase& view) { view.Init(m_winName); });
        object->transform().localPosition({});
        object->SetActive(false);
        OnLoadView(_mViewBase);
    } else {
        GameDebug::LogError(path, ": there is no such screen");
        if (object) AssetLoad::Destroy(*object);
    }
    // The frame that shows it would wait for its pictures.
    if (!Renderer::hasSentAll()) co_await Async::WaitUntil(Renderer::hasSentAll, this);
    if (loading) co_return;  // this view is gone, and who asked anew waits for the next one
    if (auto next = std::exchange(whenLoaded, nullptr)) next();
    initialised = isActive();
}

void UIObject::Refresh(const Ref<UIObject>& lastUI, const Args& args) {
    if (!_mViewBase) return;
    if (lastUI) _mViewBase->model.lastUI = lastUI;
    setDelay.reset();
    setInterval.reset();
    Tell("Refresh", [&](UIViewBase& view) { view.Refresh(args); });
    Dispatch(Events::Event_OpenUI);
}

void UIObject::RefreshSelf(const Ref<UIObject>& lastUI) {
    if (_mViewBase) Refresh(lastUI, Args(_mViewBase->model.args));
}

void UIObject::Destroy() {
    if (!_mViewBase) return;
    AssetLoad::Destroy(_mViewBase->sceneObject());
    Tweens::Kill(*this);
    _mViewBase = nullptr;
}

void UIObject::ReloadUI(std::function<void()> callback) {
    if (!_mViewBase) return;
    UIModel model = _mViewBase->model;
    Tweens::Kill(*this);
    AssetLoad::DestroyImmediate(_mViewBase->sceneObject());
    Assets::ReleaseUnused();  // the file may be another by now
    _mViewBase = nullptr;
    Load(model.isPopup, [=, this] {
        Tell("OnOpenStart", [](UIViewBase& view) { view.OnOpenStart(); });
        JustOpen(UITweenType::None, [callback](bool over) {
            if (over && callback) callback();
        });
        Refresh(model.lastUI, model.args);
    });
}

}  // namespace Module
