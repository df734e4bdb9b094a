#pragma once

#include "engine/object/Component.h"
#include "framework/core/settings/Config.h"
#include "game/flow/IHurtObject.h"

// Scenery that weapons can hit.
class SceneLayer : public Component, public IHurtObject {
    LAMPLIT_OBJECT(SceneLayer, (Component), material)

public:
    Hurtmaterial material = Hurtmaterial::Stone;
    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override {
        return material == Hurtmaterial::None ? Hurtmaterial::Stone : material;
    }
    Damage& OnHurt(const Ref<ITarget>&, Damage& damage) override { return damage; }
};

// Something that follows the player's choice of picture quality while its scene stands.
class FollowsQuality : public Component {
public:
    void OnStart() override;

protected:
    virtual void Apply(QualityType quality) = 0;

private:
    void OnQualityChange();
};

// On a ground whose children are the small things that grow and lie on it: how many of them are there, and
// from how far one sees them, as the game's configuration says for each quality.
class TerrainQuality : public FollowsQuality {
    LAMPLIT_OBJECT(TerrainQuality, (Component))

public:
    void OnFrame() override;

protected:
    void Apply(QualityType quality) override;

private:
    TerrainSetting setting;
    size_t next = 0;
};

namespace GameSetting {

// An effect for machines that can afford it.
class VolumeSetting : public FollowsQuality {
    LAMPLIT_OBJECT(VolumeSetting, (Component), volume)

public:
    Ref<Component> volume;

protected:
    void Apply(QualityType quality) override;
};

}  // namespace GameSetting

// An opening through which one part of a scene sees another, by its name.
class OcclusionPortalLabel : public Component {
    LAMPLIT_OBJECT(OcclusionPortalLabel, (Component), key, portal)

public:
    static inline std::vector<Ref<OcclusionPortalLabel>> labels;
    std::string key;
    Ref<SceneObject> portal;  // its own object unless the scene says otherwise
    void OnCreated() override;
    void OnEnabled() override { labels.push_back(this); }
    void OnDisabled() override { std::erase(labels, Ref<OcclusionPortalLabel>(this)); }
};
