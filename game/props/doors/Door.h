#pragma once

#include "engine/math/Curve.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/time/Method.h"
#include "engine/time/Tween.h"
#include "framework/kit/AudioSourceProxy.h"
#include "game/props/PropsBase.h"

// What closes a way. Closed, it carries Off; monsters open those by Interactive(true), and wait openDoorTime.
// Each opening and closing is told to the rooms of sound (Events::OnOpenCloseRoomPortal). Doors.h has those
// that there are.
class Door : public PropsBase {
    LAMPLIT_OBJECT(Door, (PropsBase), animDoorGo, openDoorTime, closeDoorTime, doorOpenAudio, doorCloseAudio,
                   navObstacle, curve, singleDirectionOpen, haveChain, Open, Close)

public:
    Ref<SceneObject> animDoorGo;                // the leaf
    float openDoorTime = 3, closeDoorTime = 3;  // seconds
    std::string doorOpenAudio = "Wood_open", doorCloseAudio = "Wood_close";
    Ref<NavObstacle> navObstacle;
    Curve curve = Curve::EaseInOut(0, 0, 1, 1);
    bool singleDirectionOpen = false;  // only from the side that its first look point faces
    bool haveChain = false;            // nobody can use it
    bool forceLock = false;            // the level holds it shut

    void Open() { Open(true); }
    void Close() { Close(true); }
    void Open(bool withAnimator);
    void Close(bool withAnimator);
    void SetObstacle(bool enable);

    bool canInteractive() const override { return !IsAnimating && PropsBase::canInteractive(); }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    std::string tips() const override;
    std::string deed() const override;
    int ActiveLayer() const override { return MaskLayer::Door; }
    bool mapIsGet() const override { return !ContainStation(PropsStation::Locked) || forceLock; }
    bool CanInteractiveDeep(bool fromMonster) override;
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;
    void MatchSuccess() override;

protected:
    bool PlayerIsInFront() const;  // of the first look point
    bool IsRefused() const;        // the prompt says so already
    // Closed, it is in everybody's way; others open for whoever walks up to them.
    virtual bool isWallWhenClosed() const { return singleDirectionOpen; }
    void PlaySound(const std::string& name, AudioFlag flag = AudioFlag::None) const;

    // What a kind of door does when it opens or closes; at once in no time.
    virtual void MoveLeaves(bool open, float seconds) {}
    void TurnLeaf(const Ref<SceneObject>& leaf, float yaw, float seconds);
    void SlideLeaf(const Ref<SceneObject>& leaf, const Vector3& to, float seconds);

private:
    void Shut();  // its state, not its leaf
    void StopLeaves();
    void Follow(Tween& tween);
    Method SoundOpening();
    Method Settle(Ref<BoxCollider> leaf, bool isOpen, float seconds);
    int turns = 0;      // of its leaves, so far
    float opensIn = 0;  // seconds: after the key has turned
};
