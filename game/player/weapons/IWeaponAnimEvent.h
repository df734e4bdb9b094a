#pragma once

#include <string>

#include "engine/math/Vector.h"

// What the animation of a held weapon tells it.
class IWeaponAnimEvent {
public:
    virtual ~IWeaponAnimEvent() = default;
    virtual void Attack() = 0;
    virtual void StartReload() = 0;
    virtual void SkillEvent(const std::string& key) = 0;
    virtual void PlayAudio(const std::string& audioName, const Engine::Vector3& position) = 0;
    virtual void StopAnimAudio() = 0;
    virtual void OnAnimStateEnter(const std::string& stateName) = 0;
    virtual void OnAnimStateExit(const std::string& stateName) = 0;
};
