#pragma once

#include "engine/particles/ParticleSystem.h"
#include "fight/effects/VFXSampler.h"

namespace fight {

/// Lets a timeline control the time of the particle system on the same node.
class ParticleSystemController final : public engine::Component, public IVFXSampler {
public:
    bool KillOnStop = false;  ///< whether stopping removes all particles at once
    OBJECT_FIELDS(ParticleSystemController, Component, KillOnStop)
    using Requires = std::tuple<engine::ParticleSystem>;

    bool IsLooping() const override { return Particles().Loops; }
    void SetRandomSeed(std::uint32_t seed) override { Particles().SetRandomSeed(seed); }
    void Play() override { Particles().Play(); }
    bool Stop(bool clear) override {
        Particles().Stop(clear || KillOnStop);
        return !Particles().Particles().empty();
    }
    void Simulate(float seconds, bool restart, float) override {
        Particles().Simulate(seconds, restart);
    }

private:
    engine::ParticleSystem& Particles() const {
        return *SceneNode().GetComponent<engine::ParticleSystem>();
    }
};

}  // namespace fight
