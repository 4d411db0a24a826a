#pragma once

#include "engine/graphics/LineRenderer.h"

namespace engine {

/// Draws a band behind its node that fades towards its end: a `LineRenderer` along the node's path
/// during the last `Lifetime` seconds. The node's own position comes first.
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
    std::vector<Past> _way;  // the latest point comes last
};

}  // namespace engine
