#pragma once

#include <memory>
#include <vector>

#include "toolkit/core/StyleSheet.h"

namespace toolkit {

/// A panel's running style transitions. They start when a class or state changes. Values set by
/// code take effect immediately.
class Transitions {
public:
    /// Starts the element's transitions to the values in `next`, and sets the properties that they
    /// animate back to their current values there.
    void Hold(Element& element, Resolved& next, const std::vector<Transition>* transitions);
    void Step(double now);

private:
    struct Way {
        std::weak_ptr<Element> Of;
        StyleProperty Property;
        StyleValue From, To;
        double Begin;
        float Duration;
        engine::Ease Ease;
    };

    std::vector<Way> _ways;
    double _now = 0;
};

}  // namespace toolkit
