#pragma once

#include "base/Subscription.h"
#include "engine/core/Component.h"

namespace render {

/// Beside a particle system: how it changes with the detail of particles, which the config gives.
class MxParticleLodHelper final : public engine::Component {
public:
    // At a detail of 0 and of 1.
    engine::Vector2 lodRangeEmitRate;          ///< a share of its particles; 0 for all of them
    engine::Vector2 lodRangeColorScale{1, 1};  ///< the lower, the brighter is each
    /// It is only seen above the first and up to the second.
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
