#pragma once

#include <deque>

#include "framework/ui/UIObject.h"

namespace Module {

// Screens shown one after another, each when the one before has closed:
//     auto rewards = New<UISequence>();
//     rewards->Add("RewardUI", UITweenType::Fade, OpenFlag::Inorder, {reward});
//     rewards->Popup();
class UISequence : public Object {
public:
    UISequence() = default;
    static Pin<UISequence> Create(const std::string& ID);       // found by its ID until it is over
    static Ref<UISequence> GetSequence(const std::string& ID);  // or absent
    static void Clear();

    void Add(const std::string& name, UITweenType tweenType, OpenFlag flag = OpenFlag::Inorder,
             Args args = {});
    int count() const { return int(winQueue.size()); }
    void Open() { Begin(false); }
    void Popup() { Begin(true); }
    void OnComplete(Callback<> callback) { onComplete.Add(std::move(callback)); }
    void Interrupt();  // the screen that is shown stays

    std::string ID;
    Ref<UIObject> currentUI;

private:
    struct QueueAtrribute {
        std::string name;
        Args args;
        UITweenType tweenType;
        OpenFlag flag;
    };
    void Begin(bool asPopups);
    void Next();
    void AfterClose(UITweenType);
    void Forget();

    std::deque<QueueAtrribute> winQueue;
    bool popups = false;
    Event<> onComplete;
};

}  // namespace Module
