/*
 * Records where its node has been and rebuilds the points of the node's `LineRenderer` from that
 * in `LateUpdate`. `_way` is ordered by time, so expired points can be cut off at its front, while
 * the line gets them in reverse.
 */
#include "engine/graphics/TrailRenderer.h"

#include <algorithm>

#include "engine/core/World.h"

namespace engine {

void TrailRenderer::Clear() {
    _way.clear();
    if (auto* const line = SceneNode().GetComponent<LineRenderer>()) line->Points.clear();
}

void TrailRenderer::LateUpdate() {
    const float now = Time().time;
    const Vector3 at = SceneNode().Position();
    const auto alive = std::find_if(_way.begin(), _way.end(),
                                    [&](const Past& past) { return now - past.Time <= Lifetime; });
    _way.erase(_way.begin(), alive);
    if (Emits && (_way.empty() || Distance(_way.back().At, at) >= MinDistance)) {
        _way.push_back({at, now});
    }
    auto* const line = SceneNode().GetComponent<LineRenderer>();
    if (!line) return;
    line->Points.clear();
    // A node that moved less than `MinDistance` has no stored point yet at its position. Adding it
    // to the line alone keeps the band attached to the node.
    if (Emits && !_way.empty() && _way.back().At != at) line->Points.push_back(at);
    for (auto past = _way.rbegin(); past != _way.rend(); ++past) line->Points.push_back(past->At);
    line->Apply();
}

}  // namespace engine
