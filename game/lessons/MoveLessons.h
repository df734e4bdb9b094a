#pragma once

#include "game/lessons/Teaching.h"

// To look around, to walk and to strike: the first that a player learns.
class RotateTeaching : public Teaching {
public:
    RotateTeaching() : Teaching(TeachingName::MoveTeaching) {}
    void Listen() override;
    bool isFoundOut() const override;
    bool comesAgain() const override { return true; }  // who doesn't strike yet is told of all else
    Method Lesson() override;
    void EndTeaching() override;

private:
    int learnt = 0;  // steps
    bool hasRested = false, hasStruck = false;
    void OnPlayerComplete() { StartSoon(); }
    void OnScreenOpen(const std::string& screen) { hasRested = hasRested || screen == "LanternUI"; }
    void OnStoryEnd(const std::string& story);
    Method TellOfEnd();
};

// After the first blow, else when somebody comes too close.
class DodgeTeaching : public Teaching {
public:
    DodgeTeaching() : Teaching(TeachingName::DodgeTeaching) {}
    void Listen() override;
    bool isFoundOut() const override;
    bool isForFights() const override { return true; }
    bool isOccasion() const override;
    Method Lesson() override;

private:
    void OnStoryEnd(const std::string& story);
};

class RunTeaching : public Teaching {
public:
    RunTeaching() : Teaching(TeachingName::RunTeaching) {}
    void Listen() override;
    bool isFoundOut() const override;
    Method Lesson() override;
};

class CrouchTeaching : public Teaching {
public:
    CrouchTeaching() : Teaching(TeachingName::CrouchTeaching) {}
    void Listen() override { BeginAt("106"); }
    bool isFoundOut() const override;
    Method Lesson() override;
};

// The old woman's lantern tells how it began. From then on one has errands, and a map.
class TaleTeaching : public Teaching {
public:
    TaleTeaching() : Teaching(TeachingName::PoPoAnim) {}
    void Listen() override;
    Method Lesson() override;

private:
    void OnStoryEnd(const std::string& story);  // whoever had it told
};
