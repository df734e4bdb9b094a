#pragma once

#include "PlayerTest.h"
#include "framework/core/space/MaskLayer.h"
#include "game/player/weapons/GameWeaponManager.h"

// One collider of a stand-in's body, which counts the blows that it takes.
struct StandInPart : Component, IMonsterPart, IHurtObject, IAimObject {
    Ref<IMonster> monster;
    std::vector<Damage> taken;

    Ref<IMonster> owner() const override { return monster; }
    MonsterPartType partType() const override { return MonsterPartType::Body; }
    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Meat; }
    Damage& OnHurt(const Ref<ITarget>&, Damage& damage) override {
        taken.push_back(damage);
        return damage;
    }
};

// Blows at monsters that stand in the yard.
struct ArmsTest : PlayerTest {
    void SetUp() override {
        PlayerTest::SetUp();
        Stand({-5, 0, -9});
        Me().playerAtt.violentAttP = FloatField();  // no luck
    }

    // With a body of so many parts, this far to the right and ahead of the player.
    std::vector<Ref<StandInPart>> Put(float right, float ahead, int parts = 1) {
        auto& monster = Monster(Me().transform().position() + Vector3{right, 0, ahead});
        auto& object = monster.sceneObject();
        std::vector<Ref<StandInPart>> made;
        for (int i = 0; i < parts; i++) {
            auto& piece = SceneObject::Create("Part", &object);
            piece.layer = MaskLayer::monster;
            float height = 1.8f / float(parts);
            piece.transform().localPosition({0, height * (float(i) + 0.5f), 0});
            auto& zone = piece.AddComponent<BoxCollider>();
            zone.size = {0.4f, height, 0.4f};
            zone.isTrigger = true;  // as those of real ones are
            made.push_back(Ref(piece.AddComponent<StandInPart>()));
            made.back()->monster = Ref<IMonster>(&monster);
        }
        Frames(2, 0.02f);
        return made;
    }
    static size_t Blows(const std::vector<Ref<StandInPart>>& parts) {
        size_t count = 0;
        for (auto& part : parts) count += part->taken.size();
        return count;
    }
    static void Press(float held, float frame = 1 / 60.0f) {
        Me().AttackBtnDown();
        for (; held > frame / 2; held -= frame) Stage::Frame(frame);
        Me().AttackBtnUp();
    }
    static void Take(int weapon) {
        Me().GetWeapon(weapon);
        Me().ChangeWeapon(Me().weaponManager->FindWeapon(weapon));
        Wait(0.6f);
    }
};
