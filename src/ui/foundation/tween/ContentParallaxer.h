#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Shifts elements when the device is tilted, deeper ones by a larger distance. The owner must call
/// `Update` once per frame.
class ContentParallaxer : public VisualElementWithSubscriptions {
public:
    struct ContentParallaxItem {
        toolkit::ElementPtr Item;
        std::optional<float> Depth;
        /// The position without a tilt. Defaults to the current one.
        std::optional<toolkit::Vector3> StartingPosition;
    };
    int MinDepth = 1, DepthMultiplier = 2;

    void AddItem(ContentParallaxItem item);
    void Update();
    /// Removes all elements and stops.
    void Reset();
    /// Starts with the current tilt as the neutral one.
    void Continue();

protected:
    void Awake() override { Continue(); }

private:
    std::vector<ContentParallaxItem> _items;
    toolkit::Vector3 _gravityAtStart;
    bool _canParallax = false;
};

}  // namespace ui
