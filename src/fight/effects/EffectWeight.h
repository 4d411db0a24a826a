#pragma once

#include "engine/core/Curve.h"
#include "fight/effects/VFXSampler.h"
#include "render/characters/MxCharacterEffects.h"

namespace fight {

/// Fades effects in and out while a timeline shows their node. Affects the character effects, the
/// intents and the renderer on the same node, the latter by its property `_Fade`.
class EffectWeight final : public engine::Component, public IVFXSampler {
public:
    engine::Curve Weight = engine::Curve::Linear(0, 1, 1, 0);  ///< over the clip's normalized time
    OBJECT_FIELDS(EffectWeight, Component, Weight)

    bool IsLooping() const override { return false; }
    void SetRandomSeed(std::uint32_t) override {}
    void Play() override { Apply(0); }
    bool Stop(bool) override { return false; }
    void Simulate(float seconds, bool restart, float share) override { Apply(share); }

private:
    void Apply(float share);

    engine::PropertySet _properties;  // a member so that its memory is reused
};

}  // namespace fight
