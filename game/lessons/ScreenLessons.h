#pragma once

#include "game/lessons/Teaching.h"

class InteractiveToBag;

// The first thing that is picked up brings the bag.
class BagTeaching : public Teaching {
public:
    BagTeaching() : Teaching(TeachingName::BagTeaching) {}
    void Listen() override;
    bool isFoundOut() const override;
    Method Lesson() override;

private:
    void OnPickUp(const Ref<InteractiveToBag>& prop);
};

// To carry a sword that lies in the bag.
class WeaponEquipTeaching : public Teaching {
public:
    WeaponEquipTeaching() : Teaching(TeachingName::WeaponEquipTeaching) {}
    void Listen() override;
    bool isFoundOut() const override;
    bool isOccasion() const override;
    float breather() const override { return someTime; }
    Method Lesson() override;
    void EndTeaching() override;
};

// One that begins beside a lantern, as soon as it is time.
class LanternTeaching : public Teaching {
public:
    using Teaching::Teaching;
    void Listen() override;
    bool CanBegin() const override;

protected:
    virtual bool IsTime() const = 0;

private:
    void OnUIOpen(const std::string& screen);
};

// The grave of swords, with a first sword for the first ticket.
class WeaponRandomTeaching : public LanternTeaching {
public:
    WeaponRandomTeaching() : LanternTeaching(TeachingName::WeaponRandomTeaching) {}
    void Listen() override;
    bool IsTime() const override;
    float breather() const override { return 0; }  // without it the grave stays shut
    Method Lesson() override;
};

class WeaponUpgradeTeaching : public LanternTeaching {
public:
    WeaponUpgradeTeaching() : LanternTeaching(TeachingName::WeaponUpgradeTeaching) {}
    bool isFoundOut() const override;
    bool IsTime() const override;
    float breather() const override { return someTime; }
    Method Lesson() override;
};

// To wear an artifact and to refine it, once one is found that spares his health. Who wears one already
// learns the rest the next time that he looks at it.
class FaqiTeaching : public Teaching {
public:
    FaqiTeaching() : Teaching(TeachingName::FaqiTeaching) {}
    void Listen() override { BeginAt("faqiTeaching"); }
    bool CanBegin() const override;
    bool isFoundOut() const override;
    bool isOccasion() const override;
    Method Lesson() override;
};

// A page that a screen shows over itself, by the name "Teaching", until its button was pressed once.
class PageTeaching : public Teaching {
public:
    PageTeaching(TeachingName name, std::string screen) : Teaching(name), screen(std::move(screen)) {}
    void Listen() override;

private:
    void OnUIOpen(const std::string& opened);
    void OnButton();

    const std::string screen;
    Ref<SceneObject> page;
};
