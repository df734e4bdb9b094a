/*
 * Moves many small particles in short steps and turns them into quads that face the eye, tumble or
 * stretch along their way. OnFrame or Simulate calls Advance, which ages and moves the living,
 * removes the dead and then lets Emit work out how many are born, each through Bear. Lay only
 * reads the result. Two flags steer this: playing allows births, byHand keeps OnFrame from
 * advancing.
 */
#include "engine/render/ParticleSystem.h"

#include "engine/math/Scalar.h"
#include "engine/object/SceneObject.h"
#include "engine/time/Time.h"

namespace Engine {

constexpr float longestStep = 1 / 20.0f;

template <class Call>
void ParticleSystem::EachBelow(Call call) {
    for (auto& system : sceneObject().GetComponentsInChildren<ParticleSystem>(true)) call(*system);
}

// The seed counts up with each enabling, so systems enabled in the same order roll the same dice
// in every run.
void ParticleSystem::OnEnabled() {
    static int seeds = 0;
    dice = Dice(++seeds);
    LiveRenderer::OnEnabled();
    if (!playOnEnable) return;
    Restart();
    // A loop runs at least as long as the longest life: with a duration of 5 and lives up to 8 it
    // advances 8 seconds.
    if (prewarm) Advance(loop ? std::max(duration, life.y) : duration);
}

void ParticleSystem::OnDisabled() {
    particles.clear();
    playing = byHand = false;
    LiveRenderer::OnDisabled();
}

void ParticleSystem::OnFrame() {
    // After Stop the living still fly on until the last has died.
    if (!byHand && isAlive()) Advance(Time::deltaTime());
}

void ParticleSystem::Restart() {
    particles.clear();
    time = due = 0;
    playing = true;
    byHand = false;
}

void ParticleSystem::Play() {
    EachBelow([](ParticleSystem& system) {
        // A system that plays already goes on from where it is; one that was stopped loses its
        // remaining particles and begins anew.
        if (system.playing)
            system.byHand = false;
        else
            system.Restart();
    });
}

void ParticleSystem::Stop() {
    EachBelow([](ParticleSystem& system) { system.playing = false; });
}

void ParticleSystem::Clear() {
    EachBelow([](ParticleSystem& system) { system.particles.clear(); });
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restart) {
    auto simulate = [&](ParticleSystem& system) {
        if (restart) system.Restart();
        // Must follow Restart, which sets byHand to false.
        system.byHand = true;
        system.Advance(seconds);
    };
    if (withChildren)
        EachBelow(simulate);
    else
        simulate(*this);
}

void ParticleSystem::Advance(float seconds) {
    // A long leap is taken in steps, so that forces and births spread over it. Beyond a minute nothing is
    // left to see.
    for (seconds = std::min(seconds, 60.0f); seconds > 0; seconds -= longestStep) {
        // 0.12 seconds become steps of 0.05, 0.05 and 0.02. The lower bound keeps a strong drag
        // from turning the flight around: 30 * 0.05 would leave -0.5 of the speed.
        float step = std::min(seconds, longestStep), kept = std::max(1 - drag * step, 0.0f);
        for (auto& p : particles) {
            p.age += step;
            p.velocity.y -= gravity * step;
            p.velocity = p.velocity * kept;
            p.at += p.velocity * step;
            // Wandering shifts the place and leaves the velocity alone, so it neither builds up
            // nor suffers drag. The seed keeps neighbours from swaying in step.
            if (turbulence > 0) {
                float t = p.age * 2 + p.seed;
                p.at += Vector3{std::sin(t * 1.3f + p.at.y), 0.5f * std::sin(t * 1.9f + p.at.x),
                                std::cos(t * 1.1f + p.at.y)} *
                        (turbulence * step);
            }
            p.angle += p.spin * step;
        }
        std::erase_if(particles, [](auto& p) { return p.age >= p.life; });
        if (playing) Emit(step);
    }
}

void ParticleSystem::Emit(float seconds) {
    float before = time - startDelay;
    time += seconds;
    float now = time - startDelay;
    if (now <= 0) return;
    // With a duration of 5, a step from 4.98 to 5.03 begins the second round. A step over several
    // short rounds still gives one burst.
    bool begins =
        before <= 0 || (loop && duration > 0 && std::floor(now / duration) > std::floor(before / duration));
    // A beginning goes first, so that a duration of 0 without loop still gives its burst. The step
    // after it ends the playing.
    if (!loop && before >= duration && !begins) {
        playing = false;
        return;
    }
    // Time has moved on already: bursts that fall due while this is off are not made up for.
    if (!emitting) return;
    if (begins)
        for (int i = 0; i < burst; i++) Bear(0);
    // The part of the step in which births are allowed. Without loop and with a duration of 5, a
    // step from 4.98 to 5.03 counts 0.02.
    float open = std::min(now, loop ? now : duration) - std::max(before, 0.0f);
    // At a rate of 100, a due of 3.5 bears three, aged 0.025, 0.015 and 0.005 seconds, and leaves
    // 0.5 for the next step.
    for (due += std::max(open, 0.0f) * std::min(rate, 100000.0f); due >= 1; due--)
        Bear(std::min((due - 1) / rate, seconds));
}

// Some were born a moment ago, within this step.
void ParticleSystem::Bear(float age) {
    // Births beyond the limit are lost, not put off, since Emit counts them as done.
    if (int(particles.size()) >= most) return;
    Particle p;
    auto inBall = [&] {
        for (;;) {
            Vector3 v{dice.Roll(-1, 1), dice.Roll(-1, 1), dice.Roll(-1, 1)};
            if (v.SquaredLength() <= 1) return v;
        }
    };
    Vector3 place = roundArea ? inBall() : Vector3{dice.Roll(-1, 1), dice.Roll(-1, 1), dice.Roll(-1, 1)};
    place = {place.x * area.x, place.y * area.y, place.z * area.z};
    // The root spreads them evenly over the cone instead of crowding its middle: with a spread of
    // 15, a roll of 0.25 leans 7.5 degrees.
    float turn = dice.Roll(0, 2 * pi), lean = std::sqrt(dice.Roll(0, 1)) * spread * toRadians;
    // The cross product needs a second direction that isn't nearly parallel, so a steep way takes
    // right instead of up.
    Vector3 ahead = direction.Normalized(),
            side =
                Vector3::Cross(ahead, std::abs(ahead.y) < 0.9f ? Vector3::up : Vector3::right).Normalized();
    Vector3 way = ahead * std::cos(lean) +
                  (side * std::cos(turn) + Vector3::Cross(side, ahead) * std::sin(turn)) * std::sin(lean);
    p.velocity = way * dice.Roll(speed.x, speed.y);
    p.at = place;
    p.size = dice.Roll(size.x, size.y);
    // In the world's space the object's place and scale count once, at birth; later moves of the
    // object don't carry the particle along. Lay does the same afresh for local ones.
    if (!localSpace) {
        float scale = transform().lossyScale().x;
        p.at = transform().TransformPoint(p.at);
        p.velocity = transform().TransformDirection(p.velocity) * scale;
        p.size *= scale;
    }
    p.at += p.velocity * age;
    p.age = age;
    // Lay divides by the life, so it must not be zero.
    p.life = std::max(dice.Roll(life.x, life.y), 0.001f);
    p.axis = inBall().Normalized();
    p.seed = dice.Roll(0, 100);
    p.spin = dice.Roll(spin.x, spin.y) * toRadians * (dice.Roll(0, 1) < 0.5f ? -1.0f : 1.0f);
    p.angle = spin.SquaredLength() == 0 && !tumbling ? 0 : dice.Roll(0, 2 * pi);
    p.color = startColor;
    particles.push_back(p);
}

static Color At(const std::vector<Color>& colors, float part) {
    if (colors.empty()) return {};
    // Of three colours, 0.75 gives place 1.5, halfway between the second and the third. The clamp
    // matters for the newborn, whose age may exceed a very short life until the next step removes
    // them.
    float place = Clamp01(part) * float(colors.size() - 1);
    size_t first = size_t(place);
    return Color::Lerp(colors[first], colors[std::min(first + 1, colors.size() - 1)], place - float(first));
}

void ParticleSystem::Lay(std::vector<MeshVertex>& corners, const Eye& eye) const {
    float scale = localSpace ? transform().lossyScale().x : 1;
    for (auto& p : particles) {
        float part = p.age / p.life,
              half = p.size * scale * (sizeOverLife.keys.empty() ? 1 : sizeOverLife.Evaluate(part)) / 2;
        Vector3 at = localSpace ? transform().TransformPoint(p.at) : p.at;
        Vector3 right = eye.right, up = eye.up;
        if (tumbling) {
            Quaternion turn = Quaternion::AngleAxis(p.angle * toDegrees, p.axis);
            right = turn * Vector3::right;
            up = turn * Vector3::up;
        } else if (stretch > 0 && p.velocity.SquaredLength() > 0) {
            Vector3 way = localSpace ? transform().TransformDirection(p.velocity) : p.velocity;
            // With a stretch of 0.5, a particle at 4 metres a second is three times as long. Its
            // other side stands across both the way and the line from the eye.
            up = way.Normalized() * (1 + stretch * way.Length());
            right = Vector3::Cross(way, at - eye.position).Normalized();
        } else if (p.angle != 0) {
            float c = std::cos(p.angle), s = std::sin(p.angle);
            right = eye.right * c + eye.up * s;
            up = eye.up * c - eye.right * s;
        }
        AddQuad(corners, at, right * half, up * half, p.color * At(colors, part));
    }
}

}  // namespace Engine
