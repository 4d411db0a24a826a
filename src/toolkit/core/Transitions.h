#pragma once

#include <memory>
#include <vector>

#include "toolkit/core/StyleSheet.h"

namespace toolkit {

/// The styles of a panel that are on their way from one value to another, after a class or state
/// changed. Values that code sets don't take the way.
class Transitions {
public:
    /// Keeps in `next` what the element looks like now, where a transition leads on to the new
    /// value.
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
