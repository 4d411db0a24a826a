#pragma once

#include "engine/graphics/LineRenderer.h"

namespace engine {

/// Leaves a band behind its node, which fades from its end: a `LineRenderer` along the way that the
/// node has come in the last `Lifetime` seconds. The node's own place comes first.
class TrailRenderer final : public Component {
public:
    using Requires = std::tuple<LineRenderer>;

    float Lifetime = 0.3f;
    float MinDistance = 0.05f;  ///< between two points of the band
    bool Emits = true;
    OBJECT_FIELDS(TrailRenderer, Component, Lifetime, MinDistance, Emits)

    void Clear();

    void LateUpdate() override;
    void OnDisable() override { Clear(); }

private:
    struct Past {
        Vector3 At;
        float Time;
    };
    std::vector<Past> _way;  // the latest at the end
};

}  // namespace engine
