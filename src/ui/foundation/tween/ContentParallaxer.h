#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Moves elements with the tilt of the device, the deeper ones further. Its owner calls `Update`
/// once a frame.
class ContentParallaxer : public VisualElementWithSubscriptions {
public:
    struct ContentParallaxItem {
        toolkit::ElementPtr Item;
        std::optional<float> Depth;
        std::optional<toolkit::Vector3> StartingPosition;  ///< at rest; where it is if not given
    };
    int MinDepth = 1, DepthMultiplier = 2;

    void AddItem(ContentParallaxItem item);
    void Update();
    /// Forgets the elements and stops.
    void Reset();
    /// Goes on from the present tilt.
    void Continue();

protected:
    void Awake() override { Continue(); }

private:
    std::vector<ContentParallaxItem> _items;
    toolkit::Vector3 _gravityAtStart;
    bool _canParallax = false;
};

}  // namespace ui
