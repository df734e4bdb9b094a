/*
 * Opens queued screens one at a time. Next takes the front entry, opens it and listens for its
 * onSequenceComplete, which leads back to Next; an empty queue tells onComplete and forgets the
 * sequence. Two static containers own sequences: mDic those with an ID, underWay those that have
 * begun.
 */
#include "framework/ui/UISequence.h"

#include <map>

#include "framework/core/run/GameDebug.h"
#include "framework/ui/UIController.h"

namespace Module {

static std::map<std::string, Pin<UISequence>> mDic;
static std::vector<Pin<UISequence>> underWay;  // whoever began one needn't keep it

Pin<UISequence> UISequence::Create(const std::string& ID) {
    auto sequence = New<UISequence>();
    // With a duplicate ID the first sequence keeps the entry. The new one is still returned and
    // usable, but without an ID, so GetSequence doesn't find it.
    if (mDic.try_emplace(ID, sequence).second)
        sequence->ID = ID;
    else
        GameDebug::LogError("已有", ID, "的UI队列");
    return sequence;
}

Ref<UISequence> UISequence::GetSequence(const std::string& ID) {
    auto found = mDic.find(ID);
    return found == mDic.end() ? Ref<UISequence>() : Ref<UISequence>(found->second);
}

void UISequence::Clear() {
    mDic.clear();
    underWay.clear();
}

void UISequence::Add(const std::string& name, UITweenType tweenType, OpenFlag flag, Args args) {
    winQueue.push_back({name, std::move(args), tweenType, flag});
}

void UISequence::Begin(bool asPopups) {
    popups = asPopups;
    underWay.push_back(Pin<UISequence>(this));
    Next();
}

void UISequence::Next() {
    // Forget may drop the last owner, so this pin keeps the members valid until the method
    // returns.
    Pin<UISequence> stays(this);
    // A screen doesn't clear onSequenceComplete after closing. Without this removal, a later
    // closing of the same screen would advance the queue again.
    if (currentUI) currentUI->onSequenceComplete.Remove({this, &UISequence::AfterClose});
    if (winQueue.empty()) {
        onComplete();
        onComplete.Clear();
        return Forget();
    }
    QueueAtrribute next = std::move(winQueue.front());
    winQueue.pop_front();
    currentUI = popups ? UIController::Popup(next.name, next.tweenType, next.flag, std::move(next.args))
                       : UIController::Open(next.name, next.tweenType, next.flag, std::move(next.args));
    currentUI->onSequenceComplete.Add({this, &UISequence::AfterClose});
}

void UISequence::AfterClose(UITweenType) {
    Next();
}

// Listeners of onComplete hear of an interruption just as they do of a normal end. Detaching from
// the current screen keeps its later closing from calling Next.
void UISequence::Interrupt() {
    Pin<UISequence> stays(this);
    winQueue.clear();
    Forget();
    if (currentUI) currentUI->onSequenceComplete.Remove({this, &UISequence::AfterClose});
    onComplete();
}

void UISequence::Forget() {
    std::erase(underWay, Pin<UISequence>(this));
    // The entry is erased only if it is this very sequence, so another one registered under the
    // same key stays.
    if (auto found = mDic.find(ID); found != mDic.end() && found->second.Get() == this) mDic.erase(found);
}

}  // namespace Module
