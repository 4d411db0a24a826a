#pragma once

#include "engine/core/Curve.h"
#include "fight/effects/VFXSampler.h"
#include "render/characters/MxCharacterEffects.h"

namespace fight {

/// Lets the character effects and intents beside it come and go while a timeline shows their node,
/// and a renderer by its `_Fade`.
class EffectWeight final : public engine::Component, public IVFXSampler {
public:
    engine::Curve Weight = engine::Curve::Linear(0, 1, 1, 0);  ///< over its time, 0 to 1
    OBJECT_FIELDS(EffectWeight, Component, Weight)

    bool IsLooping() const override { return false; }
    void SetRandomSeed(std::uint32_t) override {}
    void Play() override { Apply(0); }
    bool Stop(bool) override { return false; }
    void Simulate(float seconds, bool restart, float share) override { Apply(share); }

private:
    void Apply(float share);

    engine::PropertySet _properties;  // kept for its memory
};

}  // namespace fight
