#pragma once

#include "engine/time/Method.h"
#include "game/flow/IHurtObject.h"
#include "game/props/things/PaperPeople.h"
#include "game/props/things/SimpleProps.h"

// Candles at the wayside. Whoever comes by can light them again.
class CandlesProp : public OnlyInteractive {
    LAMPLIT_OBJECT(CandlesProp, (OnlyInteractive))

public:
    static void Light(Transform& candles, bool on);  // with those that belong to them
    static bool IsLit(const Transform& candles);
    bool canInteractive() const override;
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    void OnFrame() override;
    void OnInteractive() override;
};

// The wedding's sash, on the way to the bridal chamber: the player holds one end, and behind him the groom
// has taken the other. He follows slowly, only where there is light, and each candle goes out behind him.
// Whoever looks back sees him nearer, with more life in his face, and at the third time is known for somebody
// else. At the way's end, before a mirror, he lifts the bride's veil, and lets go. From then on it is Locked.
//
// It stands where the way begins and looks along it. The mirror is none: behind its glass lies another piece
// of the way, and whoever is seen there moves as those before it do.
class SashProp : public OnlyReceiveEventProp {
    LAMPLIT_OBJECT(SashProp, (OnlyReceiveEventProp), groom, groomSeen, brideSeen, veil, candles, cloth, hand,
                   fire, back, begin, mirror, width, pace, rests, words, harm)

public:
    Ref<Transform> groom;                 // has "Body/Faces", from the mask to the living one
    Ref<Transform> groomSeen, brideSeen;  // he and the player, in the mirror
    Ref<Transform> veil;                  // hers
    Ref<Transform> candles;               // pairs, in their order, each with its "Flame"
    Ref<Transform> cloth;                 // the sash: a row of pieces of one metre
    Ref<Transform> hand;                  // that holds it, while it has no talisman
    Ref<SceneObject> fire;                // he doesn't pass it; with it go out the candles beyond
    Ref<Transform> back;                  // here whoever was known begins again
    float begin = 4, mirror = 30;         // metres along the way: where he takes the sash, and its end
    float width = 4;
    float pace = 1;                  // his, in metres a second
    std::vector<float> rests;        // where he stands still for a while
    std::vector<std::string> words;  // what he says there
    float harm = 0.15f;              // of the player's most health, by whom he has known

    static constexpr int stepOrder = 2;  // after the player
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;
    void OnFrame() override;
    void OnDestroyed() override;
    void Recognise(const std::string& line);  // that this isn't his bride

private:
    Vector3 Along(const Vector3& place) const { return transform().InverseTransformPoint(place); }
    bool IsSeen() const;
    void Take(const Vector3& player);
    void Drop();
    void Look(bool seen);
    void Walk(const Vector3& player, float seconds);
    void Rest(float seconds);
    float Reach() const;  // of the taut sash
    void Hold(const Vector3& player);
    void ShowFace(int number);
    float NearestDark() const;
    void PutOut(float from, float until);
    float FireAt() const;
    void LightCandles(float from);
    void MindFire();
    void TellOfFire(const Vector3& player);
    void Mirror(const Vector3& player);
    void HangCloth();
    Method SendBack();
    Method LiftVeil();

    bool isHeld = false;  // he has the other end
    bool isSeen = false;
    bool isBusy = false;  // with what happens at its end
    bool toldMirror = false, isBurning = false;
    int looks = 0;
    size_t rested = 0;   // of the rests
    float stands = 0;    // seconds that he still does
    bool halts = false;  // before the fire, or the dark
    float furthest = 0;  // that he has come, or the player without him
    float step = 0;      // metres since his last one
    double toldTaut = -100, toldFire = -100;
    Vector3 place;      // of his feet, along the way
    Vector3 veilPlace;  // on her head
};

// The groom himself. A bride has no blade.
class GroomBody : public PaperBody {
    LAMPLIT_OBJECT(GroomBody, (PaperBody))

public:
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;
};

// What closes the way. The bride in it has no blade either.
class MirrorGlass : public Component, public IHurtObject {
    LAMPLIT_OBJECT(MirrorGlass, (Component))

public:
    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Glass; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;
};
