#pragma once

#include "engine/asset/Asset.h"
#include "engine/math/Curve.h"
#include "game/player/IBattlePlayer.h"

// One flag that ends others: those that it pushes out when it comes, or those that can't be without it.
struct PlayerStationConfig {
    LAMPLIT_DESCRIBE(PlayerStationConfig, (), inStation, outStations)
    PlayerStation inStation{};
    std::vector<PlayerStation> outStations;
};

// How the player moves, tires, heals and is heard.
class PlayerArgConfig : public Asset {
    LAMPLIT_OBJECT(PlayerArgConfig, (Asset), standHeight, squatHeight, rotateSpeed, aimRotateSpeed,
                   strengthRecover, runStrengthExpend, energyRecover, dodgeExpend, rotateCurve, pillCount,
                   pillRate, squatWalkAudioTime, squatWalkAudio, walkAudioTime, runAudioTime, walkAudio,
                   hurtAudioTime, hurtAudio, stepRange, squatStepRange, runStepRange, assDistance, assAngle,
                   excDistance, excAngle, rejectStationConfig, baseStationConfig)

public:
    float standHeight = 1.72f, squatHeight = 0.8f;  // of the eyes
    float rotateSpeed = 0.16f;                      // degrees for each pixel
    float aimRotateSpeed = 0.05f;
    float strengthRecover = 0.01f;  // a second, of the most
    float runStrengthExpend = 15;   // a second
    float energyRecover = 15;       // a second
    float dodgeExpend = 10;
    // What a pad's stick turns for how far it is pushed, each way by itself: slow near the middle.
    Curve rotateCurve = Curve::Linear(0, 0, 1, 1);
    int pillCount = 2;
    float pillRate = 0.5f;  // of the most health
    // Seconds from step to step, and the names of their sounds, to which the ground is added: "Step_" and
    // "wood". The lists are played in turn.
    float squatWalkAudioTime = 1, walkAudioTime = 1, runAudioTime = 1;
    std::vector<std::string> squatWalkAudio, walkAudio;
    float hurtAudioTime = 0.6f;  // at least, between two of them
    std::vector<std::string> hurtAudio;
    float stepRange = 0.5f, squatStepRange = 0.5f, runStepRange = 0.5f;  // how far monsters hear the feet
    float assDistance = 3, assAngle = 60, excDistance = 3, excAngle = 60;
    std::vector<PlayerStationConfig> rejectStationConfig, baseStationConfig;

    // The first rule of just this value; absent when it ends nothing.
    const PlayerStationConfig* GetRejectStation(PlayerStation station) const;
    const PlayerStationConfig* GetBaseStation(PlayerStation station) const;
};
