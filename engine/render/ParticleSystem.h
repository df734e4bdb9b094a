#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Random.h"
#include "engine/render/LiveRenderer.h"

namespace Engine {

// Sparks, smoke, embers, paper money: many small pictures that are born, fly and fade. They fly the same way
// with and without a window.
class ParticleSystem : public LiveRenderer {
    LAMPLIT_OBJECT(ParticleSystem, (LiveRenderer), duration, loop, startDelay, playOnEnable, prewarm,
                   emitting, rate, burst, most, life, speed, size, direction, spread, area, roundArea,
                   gravity, drag, turbulence, spin, startColor, colors, sizeOverLife, localSpace, tumbling,
                   stretch, Play, Stop, Clear)

public:
    float duration = 5;  // seconds of giving birth
    bool loop = true;
    float startDelay = 0;
    bool playOnEnable = true;
    bool prewarm = false;        // begins as if it had long been running
    bool emitting = true;        // off: those that live go on, none are born
    float rate = 10;             // a second
    int burst = 0;               // at once, at the beginning of each duration
    int most = 500;              // alive at a time
    Vector2 life{1, 1};          // seconds; this and the next are from … to
    Vector2 speed{1, 1};         // metres a second
    Vector2 size{0.1f, 0.1f};    // metres
    Vector3 direction{0, 1, 0};  // as the object sees it
    float spread = 15;           // degrees around the direction; 180: every way
    Vector3 area;                // where they are born: this far to each side
    bool roundArea = true;       // a ball, else a box
    float gravity = 0;           // metres a second squared, down
    float drag = 0;              // part of the speed lost in a second
    float turbulence = 0;        // metres a second of wandering
    Vector2 spin;                // degrees a second
    Color startColor;
    std::vector<Color> colors;  // over each life, evenly, times startColor; none: it stays
    Curve sizeOverLife;         // times the size; time runs from 0 to 1
    bool localSpace = false;    // they move along with the object
    bool tumbling = false;      // little sheets turning in the air, instead of pictures that face the eye
    float stretch = 0;          // longer along their way, by this much for each metre a second

    // With all systems below, as are the next three.
    void Play();
    void Stop();  // none are born any more
    void Clear();
    // Advances by hand; from then on it stands still between two calls, until Play. With restart, from the
    // beginning.
    void Simulate(float seconds, bool withChildren = true, bool restart = false);

    bool isPlaying() const { return playing; }
    bool isAlive() const { return playing || !particles.empty(); }
    int count() const { return int(particles.size()); }

    void Lay(std::vector<MeshVertex>& corners, const Eye& eye) const override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    struct Particle {
        Vector3 at, velocity, axis;
        float age, life, size, angle, spin, seed;
        Color color;
    };
    template <class Call>
    void EachBelow(Call call);
    void Restart();
    void Advance(float seconds);
    void Emit(float seconds);
    void Bear(float age);

    std::vector<Particle> particles;
    float time = 0;  // since Play, the delay included
    float due = 0;   // part of the next particle
    bool playing = false, byHand = false;
    Dice dice{0};
};

}  // namespace Engine
