#pragma once

#include "base/Subscription.h"
#include "engine/core/Component.h"

namespace render {

/// Adapts the particle system of its node to the particle detail, which the config defines.
class MxParticleLodHelper final : public engine::Component {
public:
    // Values at a detail of 0 and of 1.
    engine::Vector2 lodRangeEmitRate;          ///< factor for the emission rate; unused if `y` is 0
    engine::Vector2 lodRangeColorScale{1, 1};  ///< the lower, the brighter each particle
    /// The particles are visible only if the detail is above `x` and at most `y`.
    engine::Vector2 lodRangeActive{0, 1};
    OBJECT_FIELDS(MxParticleLodHelper, Component, lodRangeEmitRate, lodRangeColorScale,
                  lodRangeActive)

    void OnCreate() override;
    void OnDestroy() override { _changes = {}; }
    void OnParticleLod(float lod);

private:
    base::Subscription _changes;
};

}  // namespace render
