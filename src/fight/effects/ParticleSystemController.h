#pragma once

#include "engine/particles/ParticleSystem.h"
#include "fight/effects/VFXSampler.h"

namespace fight {

/// Lets a timeline keep the time of the particles on its node.
class ParticleSystemController final : public engine::Component, public IVFXSampler {
public:
    bool KillOnStop = false;  ///< nothing flies on once it is stopped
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
